/*
 * Does the work that the views of a challenge share: the reward picture, the progress bar, prices
 * in gems, the network check and the purchase. SetChallenge fills a view, and a login runs it
 * again with the same challenge. A purchase goes from the catalog item through payment to
 * delivery, and looks at the challenge again after both waits, because it can change or vanish
 * meanwhile.
 */
#include "challenges/screens/challenge_controller.h"

#include "backend/catalog_records.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/challenge_pieces.h"
#include "challenges/screens/challenges_dialog.h"
#include "challenges/screens/progress_bar.h"
#include "engine/motion/animator.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/resources_helper.h"
#include "store/purchase_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/activity_overlay.h"

namespace {

constexpr float kFillSeconds = 0.6f, kDeafSeconds = 1;

// Gives 0 for a missing item as well as for one without a price in gems, so a caller that must
// tell them apart has to test the item itself.
int GemPrice(const CatalogItem* item) {
    const bool isForGems = item && item->VirtualCurrencyPrices.contains(PurchaseManager::GemsCurrencyID);
    return isForGems ? PurchaseManager::GetCurrencyCost(PurchaseManager::GemsCurrencyID, item) : 0;
}

void ShowOffline(std::string_view source) {
    InfoDialog::ShowFeatureOffline(source, "!PlayFabManager.IsSafeToMakeRequest");
}

}  // namespace

void ChallengeController::SetChallenge(Ref<ActiveChallenge> challenge) {
    activeChallenge = std::move(challenge);
    // A negative ratio means that nothing has been shown yet. It makes ShowProgress write the
    // labels even if the new challenge has the same ratio as the last.
    _shownRatio = -1;
    if (!activeChallenge) return;
    SetRewardIcon();
    LoadChallenge();
}

void ChallengeController::OnFirstFrame() {
    // The login brings prices, and perhaps another league.
    NotificationManager::AddObserver(PlayFabManager::LoginNotification, this,
                                     [this](const auto&) { SetChallenge(activeChallenge); });
}

void ChallengeController::ShowChallengeController() { Object().Get<Animator>()->SetTrigger("trig-show"); }

void ChallengeController::HideChallengeController() {
    Object().Get<Animator>()->SetTrigger("trig-close");
    // The old view is still there while it fades out, and must not catch touches meant for the one
    // that replaces it.
    Object().GetOrAdd<CanvasGroup>().takesTouches = false;
    SetEnabled(false);
}

Ref<ChallengesDialog> ChallengeController::Dialog() const { return Object().GetAbove<ChallengesDialog>(); }

void ChallengeController::SetRewardIcon() {
    const bool isMedal = LeagueManager::IsNextLeagueAvailable();
    const auto reward =
        ResourcesHelper::GetRewardAsset(isMedal ? ChallengeRewardType::Medal : ChallengeRewardType::Gem);
    if (!reward) return;
    // The large medal is for this image alone; the button keeps the usual picture.
    if (_rewardImage) _rewardImage->sprite = isMedal && largeMedal ? largeMedal : reward->Sprite;
    if (_buttonRewardImage) _buttonRewardImage->sprite = reward->Sprite;
}

// The bar grows to a new value, but stands at its first.
void ChallengeController::ShowProgress() {
    const float ratio = activeChallenge->CurrentProgressRatio();
    const float before = std::exchange(_shownRatio, ratio);
    // The labels change only together with the ratio, and a fill that is still running goes on.
    if (ratio == before) return;
    descriptionLabel->SetPlainText(activeChallenge->ChallengeDescription());
    progressLabel->SetText(activeChallenge->ProgressString());
    // Two fills at once would both set the bar. The new one starts at the last target, not where
    // the bar stands: after a fill from 0.2 to 0.5, the next starts at 0.5 even if the first was
    // cut short.
    _filling.Kill();
    if (before < 0) return progressBar->SetProgressBarValue(ratio);
    _filling =
        Tween::Value(this, before, ratio, kFillSeconds, [this](float at) { progressBar->SetProgressBarValue(at); });
}

void ChallengeController::AskPrice(const std::string& itemId, std::function<void(int)> shown) {
    PurchaseManager::GetCatalogItem(itemId, Bind(this, [shown](const CatalogItem* item) { shown(GemPrice(item)); }));
}

void ChallengeController::OfferForGems(Button& button, bool offered) {
    button.Object().SetActive(offered);
    button.SetInteractable(false);
    // Ends the wait of an earlier call, which could otherwise enable the button too early, or
    // after the offer has been withdrawn.
    _hearing.Cancel();
    if (offered) _hearing = Timers::After(&button, kDeafSeconds, [&button] { button.SetInteractable(true); });
}

void ChallengeController::ShowSpinner() { _activityOverlay = ActivityOverlay::Show(); }

void ChallengeController::ActivityOverlayDismiss() {
    if (_activityOverlay) _activityOverlay->Dismiss();
}

void ChallengeController::CheckNet(std::function<void(bool)> checked) {
    // The spinner of BuyWithGems counts as well, so no check starts while a catalog item is being
    // fetched.
    if (_activityOverlay) return;
    ShowSpinner();
    NetCheckerManager::Instance().CheckNetUpdateWithCallback(Bind(this, std::move(checked)));
}

bool ChallengeController::RequireBackEnd(bool isOnline, std::string_view source) {
    ActivityOverlayDismiss();
    // Being online is not enough: PlayFabManager must also be ready for a request.
    const bool canAsk = isOnline && PlayFabManager::IsSafeToMakeRequest();
    if (!canAsk) ShowOffline(source);
    return canAsk;
}

void ChallengeController::BuyWithGems(Purchase purchase) {
    const Ref<ActiveChallenge> challenge = activeChallenge;
    // Keeps the state from the moment of the tap. Both callbacks compare it with the current one,
    // so that what was bought for one state is not delivered in another.
    const auto onItem = [this, purchase, challenge, state = challenge->state](const CatalogItem* item) {
        ActivityOverlayDismiss();
        if (!challenge || challenge->state != state) return;
        if (!item) return ShowOffline(purchase.offlineSource);
        // Captures the challenge but not the view, which may be gone when the payment is answered.
        // The price is fixed here, so delivery and refund use the same number.
        const auto onBought = [purchase, challenge, state, price = GemPrice(item)](bool bought) {
            if (!bought || !challenge) return;  // it goes only with its account
            // The gems are already spent at this point, so the price goes back as a refund and
            // nothing is delivered.
            if (challenge->state != state) return PlayFabManager::LogCoinReward("ChallengeRefund", price);
            SoundManager::PlaySound("purchaseWithCoins");
            purchase.deliver(*challenge, price);
        };
        PurchaseManager::PurchaseItemByGems({}, item->ItemId, 1, "Challenge", purchase.trigger, onBought, nullptr,
                                            purchase.skipError);
    };
    ShowSpinner();
    PurchaseManager::GetCatalogItem(purchase.itemId, Bind(this, onItem));
}

void AvailableChallenge::BuildInWidget(SceneObject& root) {
    using namespace challenge_widget;
    auto& view = root.Add<AvailableChallenge>();
    AddIcon(view, "challenge");
    AddLine(view, "A new challenge\nis ready", house::type::Body(32).Colored(house::color::OnNight), 60, 80);
    AddAction(view, house::ButtonKind::Go, "START").onClick.Add(&view, &AvailableChallenge::StartChallenge);
}

void AvailableChallenge::StartChallenge() {
    // Without a challenge a tap does nothing.
    if (activeChallenge) activeChallenge->Start();
}
