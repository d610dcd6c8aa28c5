#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "foundation/audio/audio_clip_data.h"
#include "ui/views/ui_view.h"

struct GameEndEventArgs;

// Offers a reward after a game. The reward is always 0, which leaves only its continue button; and no game opens it.
class GameEndRewardStateView : public UIView {
public:
    static constexpr const char* RewardTitleOneOption = "COLLECT YOUR REWARD";

    static void Build(SceneObject& root);

    void Initialize() override;
    void Uninitialize() override;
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
