#pragma once

#include "ui/dialogs/popup_manager.h"

struct ItemInstance;
class SubscriptionInterstitialShowManager;

struct SubscriptionInterstitialUIPopupData : BaseUIPopupData {};
struct ReSubscriptionUIPopupData : BaseUIPopupData {};

// The club's offer as a popup. Where the offer doesn't open, the popup is over at once.

// In the lobby, once, after the first ad.
class SubscriptionLobbyDialogueController : public BaseUIPopup<SubscriptionInterstitialUIPopupData> {
public:
    void CheckIsCanBeShown(IUIPopupManager& popupManager) override;
    std::shared_ptr<WaitObject> ShowPopup() override;
};

// When a membership runs out, and at every visit to the lobby from then on.
class ResubscriptionDialogController : public BaseUIPopup<ReSubscriptionUIPopupData> {
public:
    int GetPriority() const override { return 10; }
    void CheckIsCanBeShown(IUIPopupManager& popupManager) override;
    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;

private:
    void ContinueInitialization();

    Ref<IUIPopupManager> _popupManager;
    bool added = false;  // it has queued itself on news of the club
};

// After an ad at the table. It is shown directly, and may end before its dialog does.
class SubscriptionInterstitialShowPopupController : public BaseUIPopup<SubscriptionInterstitialUIPopupData> {
public:
    SubscriptionInterstitialShowPopupController(const SubscriptionInterstitialShowManager& manager, Callback onComplete)
        : _manager(manager), _onComplete(std::move(onComplete)) {}

    bool IsMainPriority() const override { return true; }
    std::shared_ptr<WaitObject> ShowPopup() override;

    bool CheckForShowDialogSalePopup() const;
    // A sale in the form in which this popup would show it; none if it doesn't say how it is shown.
    std::optional<ItemInstance> OfferCustomDataOverride(ItemInstance offer) const;

private:
    const SubscriptionInterstitialShowManager& _manager;
    Callback _onComplete;
};
