#include "challenges/screens/recharging_challenge.h"

#include "analytics/analytics_data.h"
#include "analytics/analytics_manager.h"
#include "analytics/ftue_analytics.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/challenge_pieces.h"
#include "challenges/screens/challenges_dialog.h"
#include "engagement/ads/rewarded_ads_attemptable_dialog.h"
#include "engine/ui/layout.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "lobby/levels/progress_events.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/club_widgets.h"
#include "store/reward.h"
#include "tutorial/ftue_manager.h"
#include "ui/widgets/labels.h"

using namespace house;

namespace {

constexpr const char* kNextChallengeCountKey = "rc:challengesRemaining";
constexpr const char* kOfflineSource = "RechargingChallenge";
constexpr auto kPlacement = AdManager::RewardedAdLocation::OFFER_RECHARGE;
constexpr int kVideoAttempts = 3, kSecondsBetweenAttempts = 2, kChallengesBetweenVideos = 2;
constexpr std::chrono::seconds kShortestWaitToSkip{10};
constexpr int kCostOfVideo = 0, kCostOfGift = -1;

int CompletedCount() { return static_cast<int>(PlayFabManager::CompletedChallenges().size()); }

CountdownTimer& CountDownOn(Label& label) {
    auto& timer = label.Object().Add<CountdownTimer>();
    timer.countLabelPro = label;
    return timer;
}

// The label's parent is the whole block.
Label& AddClubBlock(SceneObject& page, std::string name, std::string text) {
    SceneObject& block =
        AddBox(page, std::move(name), {{580, 140}}).Add<Surface>("panel_royal", Surface::kLowShadow).Object();
    AddPicture(block, "club_fast_challenges", {{156, 156}, {66, 4}, anchor::Left});
    return AddText(block, std::move(text), type::Body(32).Colored(color::OnNight).Fitted(TextFit::Block),
                   {{420, 100}, {62, 4}});
}

}  // namespace

void RechargingChallenge::BuildOnCard(SceneObject& root) {
    using namespace challenge_card;
    auto& view = root.Add<RechargingChallenge>();
    Begin(view);
    AddPicture(AddWindow(view, "window_midnight", "RECHARGING"), "hourglass", {{270, 270}, {0, -6}});

    SceneObject& page = AddPage(view);
    page.Add<VerticalLayout>(56, anchor::Centre);
    SceneObject& clock = AddBox(page, "Clock", {{580, 216}});
    AddText(clock, "Next challenge in", type::Body(), Box::Band(56, 32));
    SceneObject& face = AddNightPanel(clock, {{460, 136}, {0, 68}, anchor::Bottom}).Object();
    view.countdownTimer = CountDownOn(AddText(face, "", type::Number(104).Colored(color::Gold), {{420, 120}, {0, 4}}));

    Label& offer = AddClubBlock(page, "ClubOffer", "");
    view._subscriptionPromoParent = offer.Object().Parent();
    view._subscriptionPromoParent->Add<SubscriptionChallengeChargeButton>(MakeTappable(*view._subscriptionPromoParent),
                                                                          offer);
    view._subscriptionActiveParent =
        AddClubBlock(page, "ClubMember", "DOVRANE CLUB\n<color=#FCD937>FASTER RECHARGE</color>").Object().Parent();

    SceneObject& buttons = AddButtonRow(view);
    view._waysToSkip = buttons;
    StockButton& purchase = AddButton(buttons, ButtonKind::Gold, "", {{404, kButton}});
    view.currencyImage = purchase.SetIcon("gem");
    view.skipRechargePriceText = purchase.Caption();
    view.purchaseButton = purchase;
    purchase.onClick.Add(&view, [&view] { view.CompleteRecharge(); });
    view.orConnectorObject = AddBox(buttons, "Or", {{100, kButton}});
    AddText(*view.orConnectorObject, "OR", type::Title(46).Colored(color::OnPaperSoft), Box::Band(56, 24));
    StockButton& video = AddButton(buttons, ButtonKind::Paper, "FREE", {{404, kButton}});
    video.SetIcon("video_watch", {132, 132});
    view.watchVideoButton = video;
}

void RechargingChallenge::BuildInWidget(SceneObject& root) {
    using namespace challenge_widget;
    auto& view = root.Add<RechargingChallenge>();
    AddIcon(view, "hourglass");
    AddLine(view, "Next challenge in", type::Body(28).Colored(color::OnNightSoft), 36, 40);
    view.countdownTimer = CountDownOn(AddLine(view, "", type::Number(52).Colored(color::Gold), 82, 60));
}

int RechargingChallenge::nextChallengeCount() { return PlayFabManager::GetIntValue(kNextChallengeCountKey); }

bool RechargingChallenge::canShowAd() { return CompletedCount() >= nextChallengeCount(); }

void RechargingChallenge::OnFirstFrame() {
    ChallengeController::OnFirstFrame();
    if (!activeChallenge) return;
    if (watchVideoButton) InitAdsAttemptableDialog();
    if (IsFreeStepDue()) PointAtFreeFinish();
}

void RechargingChallenge::OnFrame() {
    if (_waysToSkip && activeChallenge) ShowWaysToSkip();
}

void RechargingChallenge::SetupRechargingData() {
    activeChallenge->TryToActivateChallengeIfChargedManually();
    countdownTimer->SetTimeRemaining(activeChallenge->ChargeTimeRemaining());
    countdownTimer->OnFrame();
    countdownTimer->SetEnabled(!activeChallenge->challenge().countDownDisabled);
    if (!purchaseButton) return;
    CheckSubscription();
    SetupCompleteChallengePrice();
    ShowWaysToSkip();
}

void RechargingChallenge::ShowWaysToSkip() {
    _waysToSkip->SetActive(activeChallenge->ChargeTimeRemaining() >= kShortestWaitToSkip || IsFreeStepDue());
}

void RechargingChallenge::SetupCompleteChallengePrice() {
    if (IsFreeStepDue()) {
        skipRechargePriceText->SetText("FINISH NOW");
        skipRechargePriceText->format.size = 40;
        for (const Ref<SceneObject>& hidden : {_subscriptionPromoParent, _subscriptionActiveParent, orConnectorObject,
                                               Ref(watchVideoButton->Object()), Ref(currencyImage->Object())})
            hidden->SetActive(false);
        return;
    }
    const auto showPrice = [this](int price) {
        skipRechargePriceText->SetText(std::to_string(price));
        OfferForGems(*purchaseButton, price > 0);
        orConnectorObject->SetActive(price > 0);
    };
    showPrice(0);
    AskPrice(ChallengeManager::ChallengeRechargeItemId(), showPrice);
}

void RechargingChallenge::CheckSubscription() {
    const auto club = ClubSubscriptionManager::Instance();
    const bool clubIsFaster =
        club && club->SubscriptionInfoController().WithSubscription() &&
        club->AuxiliaryGetters().CheckOnBenefitInSubscription(EnumSubscriptionBenefit::ChallengeReloadSpeedup);
    const bool isMember = clubIsFaster && club->SubscriptionInfoController().IsSubscribed();
    _subscriptionPromoParent->SetActive(clubIsFaster && !isMember && AdManager::FirstAdShown());
    _subscriptionActiveParent->SetActive(isMember);
}

// Gems.

void RechargingChallenge::CompleteRecharge() {
    CheckNet([this](bool isOnline) { CompleteRecharge(isOnline); });
}

void RechargingChallenge::CompleteRecharge(bool isAvailableOffline) {
    if (!activeChallenge || activeChallenge->state != ChallengeState::Charging) return ActivityOverlayDismiss();
    if (IsFreeStepDue()) {
        FtueManager::SetEndNeedPushFreeChallenge();
        activeChallenge->CompleteRecharge(kCostOfGift);
        using Step = FtueStatisticEventNameHolder;
        NotificationManager::PostNotification(this, StatisticEventsHolder::FtueStepNotification,
                                              FtueAnalyticData{0, Step::SourceFinishRecharge, Step::Common});
        SoundManager::PlaySound("purchaseWithCoins");
        ActivityOverlayDismiss();
    } else if (RequireBackEnd(isAvailableOffline, kOfflineSource)) {
        BuyWithGems({.itemId = ChallengeManager::ChallengeRechargeItemId(),
                     .trigger = "complete",
                     .skipError = false,
                     .offlineSource = kOfflineSource,
                     .deliver = &ActiveChallenge::CompleteRecharge});
    }
}

// The video. It may outlast the recharge, and with it this view.

void RechargingChallenge::InitAdsAttemptableDialog() {
    const auto onWatched = [challenge = activeChallenge, button = watchVideoButton](bool success, int) {
        if (success && button) button->SetInteractable(false);
        OnWatchedVideo(challenge, success);
    };
    const auto dialog = RewardedAdsAttemptableDialog::Init(
        kPlacement, kVideoAttempts, kSecondsBetweenAttempts, onWatched, [] { PostAnalyticsEventAdsAttempted(false); },
        false);
    watchVideoButton->onClick.Clear();
    watchVideoButton->onClick.Add(this, [this, dialog] {
        if (dialog) return dialog->TryShowAds();
        // It ends with its video, also one that was broken off.
        InitAdsAttemptableDialog();
        watchVideoButton->Click();
    });
}

void RechargingChallenge::OnWatchedVideo(Ref<ActiveChallenge> challenge, bool success) {
    if (success) {
        if (challenge) challenge->CompleteRecharge(kCostOfVideo);
        PlayFabManager::SetIntValue(kNextChallengeCountKey, CompletedCount() + kChallengesBetweenVideos);
    }
    AnalyticsManager::LogVideoWatched(InstantCompleteReward(), success);
    PostAnalyticsEventAdsAttempted(success);
}

void RechargingChallenge::PostAnalyticsEventAdsAttempted(bool isSuccess) {
    NotificationManager::PostNotification(nullptr, GameProcessEventsHolder::RvViewAttempt,
                                          WatchRvAttemptEventData{isSuccess, "OFFER_RECHARGE"});
}

// The first recharge is on the house.

bool RechargingChallenge::IsFreeStepDue() const { return Dialog() && FtueManager::NeedPushFreeChallenge(); }

void RechargingChallenge::PointAtFreeFinish() {
    const Ref<ChallengesDialog> dialog = Dialog();
    dialog->btnForFTUESelected = purchaseButton;
    dialog->rtForFTUESelected = Object();
    dialog->SetFtueStep(TypeFtueTextBlock::finishNow, Bind(this, &RechargingChallenge::ActionAfterStep));
    coroWaitEndTimer = StartRoutine(IEnumWaitEndTimer());
}

Routine RechargingChallenge::IEnumWaitEndTimer() {
    while (!countdownTimer->DisableUpdate()) co_await NextFrame{};
    CompleteRecharge(true);
    if (const Ref<FtueObjectSelected> highlight = Dialog()->ftueObjectSelected1) highlight->OnClick();
}

void RechargingChallenge::ActionAfterStep() {
    coroWaitEndTimer.Stop();
    FtueAnalytics::Send_lobby_instant_complete_1();
    FtueManager::SetEndNeedSelectedTakeReward();
    Dialog()->SetFtueStepAfterFinish(TypeFtueTextBlock::newChallenge, FtueAnalytics::Send_lobby_instant_complete_2);
}
