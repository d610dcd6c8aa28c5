/*
 * Decides when the club's offer may interrupt the player, and gives the popup queue something to
 * wait on. A check puts the popup on the manager's list, and ShowPopup then opens the dialog
 * through the club's controller and wraps it in a wait object. The resubscription popup also
 * listens for the club's updates, so a membership found expired only after the check still gets
 * its popup.
 */
#include "store/club/club_popups.h"

#include "backend/offer_records.h"
#include "engagement/ads/ad_manager.h"
#include "foundation/core/notification_manager.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/subscription_interstitial_show_manager.h"
#include "store/club/subscription_manual_controller.h"
#include "ui/dialogs/presentable_canvas.h"

using Club = SubscriptionManualController;

void SubscriptionLobbyDialogueController::CheckIsCanBeShown(IUIPopupManager& popupManager) {
    if (!SubscriptionTriggerController::IsDialogueAlreadyShown() &&
        SubscriptionManagerAuxiliaryGetters::IsSubscriptionReadyAndNotActivated() && AdManager::FirstAdShown())
        popupManager.SetPopupWaitList(this);
}

std::shared_ptr<WaitObject> SubscriptionLobbyDialogueController::ShowPopup() {
    const Ref<PresentableCanvas> offer = Club::Current()->ShowOffer({}, {}, "LobbyPromo");
    // Marked without looking at what ShowOffer returned, so CheckIsCanBeShown won't queue this
    // popup again.
    SubscriptionTriggerController::SetDialogueShown();
    return WaitForDialogResult::For(offer);
}

void ResubscriptionDialogController::CheckIsCanBeShown(IUIPopupManager& popupManager) {
    _popupManager = popupManager;
    // An observer left from an earlier visit goes first, so repeated checks don't pile them up. It
    // also goes when the popup is queued directly below.
    NotificationManager::RemoveObserver(this);
    const Ref<Club> club = Club::Current();
    if (club && club->IsSubscriptionExpired()) return popupManager.SetPopupWaitList(this);
    NotificationManager::AddObserver(ClubSubscriptionManager::SubscriptionUpdateEvent, this,
                                     [this](const Notification&) { ContinueInitialization(); });
}

void ResubscriptionDialogController::ContinueInitialization() {
    if (added || !Club::Current()->IsSubscriptionExpired()) return;
    added = true;
    _popupManager->ShowPopup(this);
}

std::shared_ptr<WaitObject> ResubscriptionDialogController::ShowPopup() {
    return WaitForDialogResult::For(Club::Current()->ShowResubscribeOffer({}, {}));
}

void ResubscriptionDialogController::ClosePopup() { Club::Current()->CloseDialog(); }

std::shared_ptr<WaitObject> SubscriptionInterstitialShowPopupController::ShowPopup() {
    return WaitForDialogResult::For(Club::Current()->ShowOffer({}, _onComplete, "InGamePromo"));
}

bool SubscriptionInterstitialShowPopupController::CheckForShowDialogSalePopup() const {
    return _manager.PopupTypeID() == Club::POPUP_TYPE_ID;
}

// The offer comes by value, so the caller's own stays as it was. For another popup type it goes
// back untouched; otherwise its nested extraData text is parsed, given the club's prefab and
// written back as text.
std::optional<ItemInstance> SubscriptionInterstitialShowPopupController::OfferCustomDataOverride(
    ItemInstance offer) const {
    if (!CheckForShowDialogSalePopup()) return offer;
    const std::string text = RevampedInstanceCustomData::Parse(offer.CustomData).extraData;
    if (text.empty()) return std::nullopt;
    RevampedInstanceExtraData extraData = RevampedInstanceExtraData::Parse(text);
    extraData.prefabId = "DovraneClubSaleDialog";
    offer.CustomData["extraData"] = Json::From(extraData).Dump();
    return offer;
}
