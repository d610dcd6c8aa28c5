#include "round/dormant/game_end_reward_state_view.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/user_action_manager.h"
#include "ui/house/buttons.h"
#include "ui/views/view_template.h"

using namespace house;

namespace {

using RewardView = GameEndRewardStateView;

constexpr int kSortingOrder = 10, kReward = 0;

const ViewTemplate reward("GameEndRewardStateView", RewardView::Build);

}  // namespace

void GameEndRewardStateView::Build(SceneObject& root) {
    auto& view = root.Add<RewardView>();
    view.canvases = {MakeScreen(root, kSortingOrder)};
    SceneObject& content = AddFade(root).Object();
    view.rewardTitle = AddText(content, "", type::Title().Colored(color::OnNight), {{1300, 140}, {0, 160}});

    constexpr Box kPlace{{500, kButton}};
    view.continueButton = AddButton(content, ButtonKind::Go, "CONTINUE", kPlace).Silent();
    view.continueButton->Object().SetActive(false);
    auto& collect = AddButton(content, ButtonKind::Gold, std::to_string(kReward), kPlace).Silent();
    view.normalRewardButton = collect;
    view.normalRewardText = collect.Caption();
    view.rewardButtonTextContainer = collect.Content();
    view.normalRewardSpinnerImage = AddSpinner(collect.Object(), {{72, 72}});
    view.ResetSpinners();

    view.continueButtonClickedAudio = view.normalRewardButtonClickedAudio =
        AudioClipData::Of(eAudioTypes::SFX_ui_click_generic);
    view.AnimateWith(FadeIn(content), FadeOut(content));
}

void GameEndRewardStateView::Initialize() {
    UIView::Initialize();
    Observe(HeartsGameEvents::GameEndScoresSetEvent, &RewardView::OnGameEndScoresSet);
    normalRewardButton->onClick.Add(this, &RewardView::OnNormalRewardButtonClicked);
    continueButton->onClick.Add(this, &RewardView::OnContinueButtonClicked);
}

void GameEndRewardStateView::OnGameEndScoresSet(Sender, const GameEndEventArgs&) {
    normalRewardText->SetText(std::to_string(kReward));
    showContinueButton = kReward < 1;
}

Routine GameEndRewardStateView::OnEnter(StateMachineCommandArgs args) {
    ResetSpinners();
    AudioManager::SetCurrentSnapshot(AudioManager::Settings().gameScoreboardSnapshot);
    rewardTitle->SetText(showContinueButton ? "" : RewardTitleOneOption);
    normalRewardButton->Object().SetActive(!showContinueButton);
    continueButton->Object().SetActive(showContinueButton);
    co_await UIView::OnEnter(args);
}

void GameEndRewardStateView::ResetSpinners() {
    rewardButtonTextContainer->SetActive(true);
    normalRewardSpinnerImage->SetActive(false);
}

void GameEndRewardStateView::OnContinueButtonClicked() {
    AudioManager::Play(continueButtonClickedAudio);
    continueButton->Object().SetActive(false);
    if (const auto root = GameHeartsManager::Instance()) root->ShowLobby();
    NotificationManager::PostNotification(this, GameProcessNotificationsHolder::RvDoubleXpNotification, false);
}

void GameEndRewardStateView::OnNormalRewardButtonClicked() {
    if (!UserActionManager::IsUIInputAllowed()) return;
    AudioManager::Play(normalRewardButtonClickedAudio);
    rewardButtonTextContainer->SetActive(false);
    normalRewardSpinnerImage->SetActive(true);
    if (const auto games = GameInstanceManager::Instance()) games->ExitGame();
}
