#include "store/club/subscription_manager_auxiliary_getters.h"

#include "store/club/benefits_controller.h"
#include "store/club/club_promo.h"
#include "store/club/club_subscription_manager.h"

using Getters = SubscriptionManagerAuxiliaryGetters;

namespace {

const SubscriptionInfoController subscription;

const BenefitsController* Benefits() {
    const auto club = ClubSubscriptionManager::Instance();
    return club ? club->BenefitsController() : nullptr;
}

}  // namespace

bool Getters::SubscriptionTestActive() { return !subscription.SubscriptionItem().empty(); }
bool Getters::SubscriptionsAvailable() { return subscription.WithSubscription(); }
bool Getters::IsSubscriptionReadyAndNotActivated() {
    return subscription.WithSubscription() && !subscription.IsSubscribed();
}
bool Getters::IsSubscriptionsActivated() { return SubscriptionTriggerController::IsSubscriptionsActivated(); }
bool Getters::SubscriptionPromoActive() { return subscription.Activated() && !subscription.IsSubscribed(); }
bool Getters::CheckOnBannerShowing() { return subscription.Activated(); }
bool Getters::CheckPromoOnDuration() { return subscription.Activated() && PromoDurationActive(); }
bool Getters::BenefitControllerActivated() {
    return subscription.WithSubscription() && Benefits() && Benefits()->IsReady();
}
bool Getters::IsBasicSubscriptionType() { return Benefits() && Benefits()->GetBenefitsAmount() == 1; }

bool Getters::PromoDurationActive() {
    const auto club = ClubSubscriptionManager::Instance();
    const SubscriptionPromoDurationController* period = club ? club->SubscriptionPromoDurationController() : nullptr;
    return period && period->PromoFinished();
}

bool Getters::CheckOnBenefitInSubscription(EnumSubscriptionBenefit benefit) {
    return BenefitControllerActivated() && Benefits()->CheckIsBenefitTypeInSubscription(benefit);
}
