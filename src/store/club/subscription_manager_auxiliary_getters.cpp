#include "store/club/subscription_manager_auxiliary_getters.h"

#include "store/club/benefits_controller.h"
#include "store/club/club_promo.h"
#include "store/club/club_subscription_manager.h"

using Getters = SubscriptionManagerAuxiliaryGetters;

namespace {

const SubscriptionInfoController info;

const BenefitsController* Benefits() {
    const auto club = ClubSubscriptionManager::Instance();
    return club ? club->BenefitsController() : nullptr;
}

}  // namespace

bool Getters::SubscriptionTestActive() { return !info.SubscriptionItem().empty(); }
bool Getters::SubscriptionsAvailable() { return info.WithSubscription(); }
bool Getters::IsSubscriptionReadyAndNotActivated() { return info.WithSubscription() && !info.IsSubscribed(); }
bool Getters::IsSubscriptionsActivated() { return SubscriptionTriggerController::IsSubscriptionsActivated(); }
bool Getters::SubscriptionPromoActive() { return info.Activated() && !info.IsSubscribed(); }
bool Getters::CheckOnBannerShowing() { return info.Activated(); }
bool Getters::CheckPromoOnDuration() { return info.Activated() && PromoDurationActive(); }
bool Getters::BenefitControllerActivated() { return info.WithSubscription() && Benefits() && Benefits()->IsReady(); }
bool Getters::IsBasicSubscriptionType() { return Benefits() && Benefits()->GetBenefitsAmount() == 1; }

bool Getters::PromoDurationActive() {
    const auto club = ClubSubscriptionManager::Instance();
    const SubscriptionPromoDurationController* period = club ? club->SubscriptionPromoDurationController() : nullptr;
    return period && period->PromoFinished();
}

bool Getters::CheckOnBenefitInSubscription(EnumSubscriptionBenefit benefit) {
    return BenefitControllerActivated() && Benefits()->CheckIsBenefitTypeInSubscription(benefit);
}
