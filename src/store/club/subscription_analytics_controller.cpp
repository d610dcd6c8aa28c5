#include "store/club/subscription_analytics_controller.h"

#include "analytics/analytics_manager.h"
#include "backend/catalog_records.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "services/purchase_record.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/subscription_interstitial_show_manager.h"
#include "store/offers/special_offer_manager_v2.h"
#include "store/store_manager.h"

namespace {

using AfterAds = SubscriptionInterstitialShowManager;
using OfferType = SubscriptionAnalyticsController::SubscriptionOfferType;
using Result = SubscriptionAnalyticsController::SubscriptionOfferConsumedResult;

constexpr const char* kOfferConsumed = "Monetize_Club_Offer_Consumed";

void ReportAfterAd(const std::string& location, Result result, int showCount) {
    if (location != AfterAds::AFTER_ADS_SOURCE) return;
    AnalyticsManager::LogEvent(kOfferConsumed, {{"Type", EnumName(OfferType::NewPlayer)},
                                                {"Result", EnumName(result)},
                                                {"Location", location},
                                                {"AdPromoShowCount", showCount}});
}

// Data of another kind is passed over.
template <class Data>
void Observe(std::string_view name, Trackable* observer, void (*handler)(const Data&)) {
    NotificationManager::AddObserver(name, observer, [handler](const Notification& notification) {
        if (const Data* data = std::any_cast<Data>(&notification.data)) handler(*data);
    });
}

}  // namespace

SubscriptionAnalyticsController::SubscriptionAnalyticsController() {
    Observe(StoreManager::ProductPurchasedNotification, this, ProductSubscribedNotification);
    Observe(SUBSCRIPTION_OFFER_SHOWN, this, CheckForFirstShownSubSaleOffer);
    Observe(OfferNotifications::OfferTimeExpiredNotificationByID, this, SubscriptionSaleExpiredOffer);
    Observe(SubSaleOfferConsumedNotification, this, SubscriptionSaleConsumedOffer);
}

void SubscriptionAnalyticsController::ProductSubscribedNotification(const services::PurchaseEventArgs& purchase) {
    if (IsProductIdSameAsSubscriptionId(purchase.productId)) SendSubscripitonStartAnalytics(purchase);
}

bool SubscriptionAnalyticsController::IsProductIdSameAsSubscriptionId(const std::string& productId) {
    return productId == SubscriptionInfoController().SubscriptionItem();
}

void SubscriptionAnalyticsController::SendSubscripitonStartAnalytics(const services::PurchaseEventArgs& purchase) {
    // The period just bought is in the inventory by now. Whoever has more than that was a member before.
    const SubscriptionInfoController club;
    if (club.ExpireDate() - Clock::UtcNow() > club.SubscriptionPeriod()) return;
    StorageManager::SetLocalValue(LAST_SUBSCRIPTION_STARTED_TIME_KEY, Clock::LocalNow());
    AnalyticsManager::LogEvent("subscription_Purchased", {{"productId", purchase.storeSpecificId}});
}

bool SubscriptionAnalyticsController::HasFirstTimeOfferNewPlayer() {
    return !Preferences::HasKey(NEWPLAYOFFER_CONSUMED_FIRST_TIME);
}

bool SubscriptionAnalyticsController::HasFirstTimeOfferResubPlater() {
    return !Preferences::HasKey(RESUB_NEWPLAYOFFER_CONSUMED_FIRST_TIME);
}

void SubscriptionAnalyticsController::CheckForFirstShownSubSaleOffer(const std::string& offerId) {
    if (!SubscriptionUtils::IsSale(offerId)) return;
    if (Contains(offerId, "new")) {
        Preferences::SetInt(NEWPLAYOFFER_CONSUMED_FIRST_TIME, 1);
    } else if (Contains(offerId, "resub")) {
        Preferences::SetInt(RESUB_NEWPLAYOFFER_CONSUMED_FIRST_TIME, 1);
    }
}

void SubscriptionAnalyticsController::SubscriptionSaleExpiredOffer(const std::string& offerId) {
    if (SubscriptionUtils::IsSale(offerId)) OnOfferConsumed(offerId, Result::Expired, std::nullopt, std::nullopt);
}

void SubscriptionAnalyticsController::SubscriptionSaleConsumedOffer(const SubSaleOfferAnalytics& sale) {
    using Minutes = std::chrono::duration<double, std::chrono::minutes::period>;
    if (!SubscriptionUtils::IsSale(sale.offer.ItemId)) return;
    const CatalogItem* item = PlayFabManager::CatalogItemForOffer(sale.offer);
    const Minutes period(item && item->Consumable ? item->Consumable->UsagePeriod.value_or(0) / 60 : 0);
    const Minutes left = sale.offer.Expiration ? *sale.offer.Expiration - Clock::UtcNow() : period;
    OnOfferConsumed(sale.offer.ItemId, Result::Purchased, sale.location, (period - left).count());
}

void SubscriptionAnalyticsController::OnOfferConsumed(const std::string& offerId, Result result,
                                                      std::optional<std::string> location,
                                                      std::optional<double> minutesFromGrant) {
    if (location == "MainMenu" && HasFirstTimeOfferNewPlayer()) location = "first time";
    const OfferType type = Contains(offerId, "new") ? OfferType::NewPlayer : OfferType::Resubscribe;
    Json showCount;
    if (location == AfterAds::AFTER_ADS_SOURCE) showCount = AfterAds::SubscriptionAfterAdTotalShowedCount();
    AnalyticsManager::LogEvent(kOfferConsumed, {{"Type", EnumName(type)},
                                                {"Result", EnumName(result)},
                                                {"Location", Json::From(location)},
                                                {"PurchaseTime", Json::From(minutesFromGrant)},
                                                {"AdPromoShowCount", showCount}});
}

void SubscriptionAnalyticsController::SubscriptionAfterADPurchase(const std::string& location) {
    ReportAfterAd(location, Result::Purchased, AfterAds::SubscriptionAfterAdTotalShowedCount());
}

void SubscriptionAnalyticsController::SubscriptionAfterADExpired(const std::string& location, int shownPopupCount) {
    ReportAfterAd(location, Result::Expired, shownPopupCount);
}
