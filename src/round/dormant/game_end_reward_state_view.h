#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "foundation/audio/audio_clip_data.h"
#include "round/screens/round_screen_view.h"

// Offers a reward after a game. The reward is always 0, which leaves only its continue button; and no game opens it.
class GameEndRewardStateView : public RoundScreenView {
public:
    static constexpr const char* RewardTitleOneOption = "COLLECT YOUR REWARD";

    static void Build(SceneObject& root);

    void Initialize() override;
    Routine OnEnter(StateMachineCommandArgs args) override;

private:
    void OnGameEndScoresSet(Sender, const GameEndEventArgs& args);
    void OnContinueButtonClicked();
    void OnNormalRewardButtonClicked();
    void ResetSpinners();

    Ref<Label> rewardTitle, normalRewardText;
    Ref<Button> continueButton, normalRewardButton;
    Ref<SceneObject> rewardButtonTextContainer, normalRewardSpinnerImage;
    AudioClipData normalRewardButtonClickedAudio, continueButtonClickedAudio;
    bool showContinueButton = false;
};
