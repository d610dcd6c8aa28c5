#pragma once

#include "tournament/screens/tournament_dialog.h"

// Says when the tournament starts, or how to join it.
class LeaderboardInfoDialog : public TournamentDialog {
public:
    enum class LeaderboardInfoType { Intro, Announce, Condition };

    static inline Global<Ref<LeaderboardInfoDialog>> main;
    static inline Global<bool> isPopupActive;  // one is set up and not closed

    static Ref<LeaderboardInfoDialog> Show(LeaderboardInfoType type, Callback callback);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void OnDestroyed() override;
    void CloseDialog() override;
    void PlayButtonPress();

private:
    void SetDialogData(LeaderboardInfoType type);
    static const char* TakeIntroText();

    Ref<SceneObject> _panel, dismissTextObject, playButton;
    Ref<Label> descriptionText;
    Ref<CountdownTimer> countdownTimer;
    LeaderboardInfoType leaderboardInfoType = LeaderboardInfoType::Intro;
};
