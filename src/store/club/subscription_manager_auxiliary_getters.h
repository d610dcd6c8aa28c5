#pragma once

enum class EnumSubscriptionBenefit;

// What the screens ask about the club, which isn't on offer.
struct SubscriptionManagerAuxiliaryGetters {
    static bool PromoDurationActive() { return false; }
    static bool IsSubscriptionReadyAndNotActivated() { return false; }
    static bool CheckOnBenefitInSubscription(EnumSubscriptionBenefit) { return false; }
};
