#pragma once

#include "engine/ui/pooled_list.h"
#include "tournament/screens/tournament_dialog.h"
#include "tournament/tournament_data.h"

class ActivityOverlay;
class CrownScrollBuilder;
class UILeaderboardItem;

// The player's group, best first, under the season's crowns. Once the player has a final place it hands out the result.
class LeaderboardTableDialog : public TournamentDialog, public IListSource {
public:
    using Participants = Tournament::Participants;

    static inline Global<Ref<LeaderboardTableDialog>> main;

    // It opens when the list has come.
    static Ref<LeaderboardTableDialog> Show(Callback callback, bool isShowDismiss);
    static void SetDismissActive();

    static void Build(SceneObject& root);
    void OnCreated() override;
    void OnDestroyed() override;
    void CloseDialog() override;
    void ShowHowToPlayDialog();
    void AddCrowns();  // for developers

    int GetItemCount() const { return static_cast<int>(tournamentParticipantDatas.size()); }
    int GetPlayerIndex() const { return playerIndex; }
    void SetCell(UILeaderboardItem& cell, int index) const;

private:
    static constexpr int crownPointsTest = 30;

    int ItemCount() const override { return GetItemCount(); }
    int FollowedIndex() const override { return GetPlayerIndex(); }
    void BindRow(SceneObject& row, int index) override;

    void InitLeaderbordTable(bool isShowDismiss);
    static void CheckForShowHowToPlay(Callback then);
    void LoadParticipants();
    void InitTable(const Participants& participants);
    void SetupTable();
    void InitPlayerDataPanel();
    void InitTableTimer();
    void ShowResult();
    void ShowSeasonEndPopup();
    void ShowSeasonEndDialog(int crownLevel);

    Ref<PooledList> _list;
    Ref<Animator> dismissTextAnimator;
    Ref<CountdownTimer> countdownTimer;
    Ref<UILeaderboardItem> playerDataPanel;
    Ref<SceneObject> dissmisTextObject;
    Ref<CrownScrollBuilder> crownScrollBuilder;  // none without crowns
    Ref<ActivityOverlay> activityOverlay;
    Participants tournamentParticipantDatas;
    int playerIndex = 0;
    int _finalCrown = -1;        // of a season whose end is still to be shown
    bool isPopupActive = false;  // set up and not closing
};
