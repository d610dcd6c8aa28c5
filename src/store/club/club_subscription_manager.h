#pragma once

#include "store/club/benefit_queries.h"
#include "store/club/subscription_manager_auxiliary_getters.h"

class IStatisticsManager;

struct SubscriptionInfoController {
    bool WithSubscription() const { return false; }  // the club is offered to this player
    bool IsSubscribed() const { return false; }
};

// The subscription club. It isn't offered, and nobody is a member.
class ClubSubscriptionManager : public Trackable {
public:
    static constexpr std::string_view SubscriptionUpdateEvent = "subscriptionUpdateEvent";
    static constexpr std::string_view ShowSubscriptionOfferNotification = "ShowSubscriptionOfferNotification";

    static Ref<ClubSubscriptionManager> Instance() { return *_instance; }  // the first one made, if any

    explicit ClubSubscriptionManager(IStatisticsManager&) {
        if (!*_instance) _instance = this;
    }

    ::SubscriptionInfoController SubscriptionInfoController() const { return {}; }
    SubscriptionManagerAuxiliaryGetters AuxiliaryGetters() const { return {}; }
    void CheckBenefitModifier(BenefitModifyData&) const {}
    bool CheckNoAdsBenefitsModifier() const { return false; }

private:
    static inline Global<Ref<ClubSubscriptionManager>> _instance;
};
