#pragma once

#include "backend/play_fab_records.h"

namespace services {
struct PurchaseEventArgs;
}

struct SubSaleOfferAnalytics {
    ItemInstance offer;
    std::string location;
};

// Turns purchases of the club, and the ends of its sales, into analytics events.
class SubscriptionAnalyticsController : public Trackable {
public:
    NESTED_NAMED_ENUM(SubscriptionOfferType, NewPlayer, Resubscribe);
    NESTED_NAMED_ENUM(SubscriptionOfferConsumedResult, Expired, Purchased);

    static constexpr const char* NEWPLAYOFFER_CONSUMED_FIRST_TIME = "NewPlayOffer_Consumed_First_Time";
    static constexpr const char* RESUB_NEWPLAYOFFER_CONSUMED_FIRST_TIME = "NewPlayOffer_ResubPlayerOffer_Consumed";
    static constexpr const char* LAST_SUBSCRIPTION_STARTED_TIME_KEY = "LastSubscriptionStartedTimeKey";
    static constexpr std::string_view SUBSCRIPTION_OFFER_SHOWN = "Subscription_Offer_First_Time_shown";  // with its id
    // With a SubSaleOfferAnalytics.
    static constexpr std::string_view SubSaleOfferConsumedNotification = "itemdInstanceConsumed";

    SubscriptionAnalyticsController();

    static bool HasFirstTimeOfferNewPlayer();
    static bool HasFirstTimeOfferResubPlater();
    // These two report only what was offered after an ad.
    static void SubscriptionAfterADPurchase(const std::string& location);
    static void SubscriptionAfterADExpired(const std::string& location, int shownPopupCount);

private:
    static void ProductSubscribedNotification(const services::PurchaseEventArgs& purchase);
    static bool IsProductIdSameAsSubscriptionId(const std::string& productId);
    static void SendSubscripitonStartAnalytics(const services::PurchaseEventArgs& purchase);
    static void CheckForFirstShownSubSaleOffer(const std::string& offerId);
    static void SubscriptionSaleExpiredOffer(const std::string& offerId);
    static void SubscriptionSaleConsumedOffer(const SubSaleOfferAnalytics& sale);
    static void OnOfferConsumed(const std::string& offerId, SubscriptionOfferConsumedResult result,
                                std::optional<std::string> location, std::optional<double> minutesFromGrant);
};
