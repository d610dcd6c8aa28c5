#pragma once

enum class EnumSubscriptionBenefit;

// What the screens ask about the club. Each is false until the club is set up, and where there is no manager.
struct SubscriptionManagerAuxiliaryGetters {
    static bool SubscriptionTestActive();              // a product has been named for this player
    static bool SubscriptionsAvailable();              // and the catalog has it: the club is offered
    static bool IsSubscriptionReadyAndNotActivated();  // offered, and no member
    static bool IsSubscriptionsActivated();            // offered and past the first ad, or a member
    static bool SubscriptionPromoActive();             // offered, past the first ad, and no member
    static bool CheckOnBannerShowing();

    static bool PromoDurationActive();   // the introductory period runs
    static bool CheckPromoOnDuration();  // and the club is activated

    static bool BenefitControllerActivated();
    static bool CheckOnBenefitInSubscription(EnumSubscriptionBenefit benefit);  // for members and others alike
    static bool IsBasicSubscriptionType();                                      // it has a single benefit

    bool IsOfferSaleRequestSend = false;
};
