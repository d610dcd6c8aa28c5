#pragma once

#include "store/screens/store_item_button.h"

namespace engine {
class Button;
}

// The club's doors on other screens. Where there is no club, or for a member, a tap opens nothing.

// Opens the offer. Once the club is bought, the store around it, if there is one, closes.
//     card.Add<SubscriptionStoreButton>(joinButton);
class SubscriptionStoreButton : public StoreItemButton {
public:
    static constexpr const char* STORE_SOURCE = "StoreSource";

    explicit SubscriptionStoreButton(Button& buyButton);
    void OnCreated() override;
    void OnClickBuyButton();

protected:
    virtual void OnJoined() { DismissStore(); }
    void ReloadData() override;

private:
    Ref<Button> _buyButton;
};

// On a challenge that is recharging.
class SubscriptionChallengeChargeButton : public SubscriptionStoreButton {
public:
    SubscriptionChallengeChargeButton(Button& buyButton, Label& label);
    void OnFirstFrame() override;

private:
    Ref<Label> _label;
};

// One that also hides itself once the club is bought.
class SubscriptionSaleButtonOldStore : public SubscriptionStoreButton {
public:
    using SubscriptionStoreButton::SubscriptionStoreButton;

private:
    void OnJoined() override;
};

// In the lobby. It wears a lock until the first ad, but opens the offer all the same. Either icon may be absent.
class SubscriptionButtonView : public Component {
public:
    explicit SubscriptionButtonView(Button& promoButton);
    void OnFirstFrame() override;

    static bool IsLocked();
    void CheckSubscriptionStatus();
    void CheckSubPromoBannerPosition() {}

    Ref<SceneObject> lockIcon, promoIcon;

private:
    static void OnPromoButtonClickHandler();

    Ref<Button> _promoButton;
};

// A member's time left; a tap shows the benefits. Others don't see it.
class SubscriptionStatus : public Component {
public:
    static SubscriptionStatus& AddTo(SceneObject& holder);  // fills it; 272 x 64

    void OnCreated() override;
    void OnActivated() override;

private:
    void RefreshStatusBarVisibility();
    Routine CountDown();
    static void OnStatusButtonClickedHandler();

    Ref<Label> _timerLabel;
    Ref<Button> _statusButton;
};

// Hides its object from members, or from all others. Showing it again is its owner's business.
class SubscriptionGoStateSetter : public Component {
public:
    void OnFrame() override;

    bool ActiveWithSubscription = false;
};
