#include "challenges/screens/in_progress_challenge.h"

#include "analytics/ftue_analytics.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/challenge_pieces.h"
#include "challenges/screens/challenges_dialog.h"
#include "lobby/leagues/league_manager.h"
#include "tutorial/ftue_manager.h"

using namespace house;

namespace {

// The one that its parameter "icon" names, if we have that.
Sprite PictureOf(const Challenge& challenge) {
    static constexpr const char* kPictures[] = {"goal_avoid_queen", "goal_hearts", "goal_no_points", "goal_place",
                                                "goal_rounds",      "goal_spades", "goal_streak",    "goal_win"};
    const auto found = std::ranges::find(kPictures, challenge.Parameter("icon").value_or(""));
    return found == std::end(kPictures) ? "challenge" : *found;
}

}  // namespace

void InProgressChallenge::BuildOnCard(SceneObject& root) {
    using namespace challenge_card;
    auto& view = root.Add<InProgressChallenge>();
    Begin(view);
    AddRewardWindow(view, "window_dawn");
    view._goalImage = AddProgressPage(view, "challenge");

    StockButton& skip = AddButton(AddButtonRow(view), ButtonKind::Gold, "COMPLETE", {{620, kButton}});
    skip.Caption().Object().Place({340, kButton}, {-85, 0});
    auto& price = AddBox(skip.Content(), "Price").Add<CanvasGroup>();
    AddPicture(price.Object(), "gem", {{76, 76}, {138, 0}});
    view.skipCoinsText = AddText(price.Object(), "", type::Number(60).Colored(color::OnGold).Aligned(anchor::Left),
                                 {{104, kButton}, {236, 0}});
    skip.onStateChanged.Add(&price,
                            [&price](ControlState state) { price.alpha = state == ControlState::Disabled ? 0.5f : 1; });
    view.skipCoinsButton = skip;
    skip.onClick.Add(&view, &InProgressChallenge::CheckInternetForSkipCoins);
}

void InProgressChallenge::BuildNewOnCard(SceneObject& root) {
    BuildOnCard(root);
    SceneObject& medallion = *root.Get<InProgressChallenge>()->_goalImage->Object().Parent();
    medallion.SetScale(1.6f);
    Tween::Scale(medallion, 1, 0.32f).With(Ease::OutBack).InRealTime();
}

void InProgressChallenge::BuildInWidget(SceneObject& root) {
    auto& view = root.Add<InProgressChallenge>();
    challenge_widget::AddProgress(view);
    StockButton& skip = challenge_widget::AddAction(view, ButtonKind::Gold, "");
    skip.SetIcon("gem");
    view.skipCoinsText = skip.Caption();
    view.skipCoinsButton = skip;
    // A price alone doesn't say what it buys: the dialog does.
    skip.onClick.Add(&view, [] { ChallengesDialog::Show(ChallengesDialog::From::InGame, {}); });
}

bool InProgressChallenge::IsStarted() const {
    return activeChallenge && activeChallenge->state == ChallengeState::Started;
}

void InProgressChallenge::LoadChallenge() {
    if (!IsStarted()) return;
    ShowProgress();
    if (_goalImage) _goalImage->sprite = PictureOf(activeChallenge->challenge());

    OfferForGems(*skipCoinsButton, false);  // nothing is sold at a price that isn't shown
    AskPrice(ChallengeManager::ChallengeCompleteItemId(), [this](int price) {
        skipCoinsText->SetText(std::to_string(price));
        OfferForGems(*skipCoinsButton, price > 0 && !FtueManager::IsFtueNow());
        CheckForDisableSkipButton();
    });
}

// In the top league there is no medal to pay for.
void InProgressChallenge::CheckForDisableSkipButton() {
    if (!LeagueManager::IsNextLeagueAvailable()) OfferForGems(*skipCoinsButton, false);
}

void InProgressChallenge::OnFirstFrame() {
    ChallengeController::OnFirstFrame();
    if (FtueManager::IsFtueNow() && Dialog()) PointAtCloseButton();
}

void InProgressChallenge::OnFrame() {
    if (IsStarted()) ShowProgress();
}

void InProgressChallenge::PointAtCloseButton() {
    FtueManager::SetEndNeedSelectedTakeReward();
    FtueManager::SetEndNeedPushFreeChallenge();
    Dialog()->HardSetAction(ChallengesDialog::ReturnToLobby);
    Dialog()->SetFtueStepAfterFinish(TypeFtueTextBlock::newChallenge, FtueAnalytics::Send_lobby_instant_complete_2);
}

void InProgressChallenge::CheckInternetForSkipCoins() {
    CheckNet([this](bool isOnline) { SkipCoins(isOnline); });
}

void InProgressChallenge::SkipCoins(bool isInternetAvailable) {
    if (!RequireBackEnd(isInternetAvailable, "SkipCoins") || !IsStarted()) return;
    BuyWithGems({.itemId = ChallengeManager::ChallengeCompleteItemId(),
                 .trigger = "skipRecharge",
                 .skipError = true,
                 .offlineSource = "InProgressChallenge",
                 .deliver = [](ActiveChallenge& challenge, int) { challenge.Complete(true); }});
}
