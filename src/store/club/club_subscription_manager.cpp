/*
 * Answers whether the player is a member, whether the club can be sold and which benefits hold,
 * and owns the objects that run it. The manual controller is made with the manager; the others,
 * gathered in Controllers, are made once OnManualSubscriptionsControllerInitialized finds the club
 * available, which also starts the promotion period. Until then their accessors return null, so
 * callers have to check. Membership isn't cached here: info asks the current manual controller at
 * each call. A club product with a receipt is announced as SubscriptionUpdateEvent.
 */
#include "store/club/club_subscription_manager.h"

#include "backend/play_fab_manager.h"
#include "engagement/ads/ad_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/date_utils.h"
#include "services/purchase_record.h"
#include "store/club/benefits_controller.h"
#include "store/club/club_promo.h"
#include "store/club/subscription_analytics_controller.h"
#include "store/club/subscription_interstitial_show_manager.h"
#include "store/club/subscription_manual_controller.h"
#include "store/offers/active_offer_provider.h"
#include "store/store_item_custom_data.h"

namespace {

using Getters = SubscriptionManagerAuxiliaryGetters;

constexpr const char* kDialogueShownKey = "SubscriptionDialogueShowed";

// The promotion and banner controllers keep a reference to this object, so it can't become a local
// of the function that makes them.
const PlayFabABTestSubscriptions variables;
const SubscriptionInfoController info;

// May be null, so the getters below test it and fall back to false, kZeroDate or a zero Duration.
Ref<SubscriptionManualController> TimedItem() { return SubscriptionManualController::Current(); }

void Trace(std::string_view text, const Json& data = {}) { SubscriptionLogicCommand::Instance().AddLog(text, data); }

// Called before and after a benefit check, so the log shows what the check changed. Outside debug
// it returns before any JSON is built.
void TraceQuery(std::string_view text, const BenefitModifyData& query) {
    if (!AppController::IsDebug()) return;
    Trace(text, Json::Object{{"BenefitID", EnumName(query.BenefitID())},
                             {"subscribed", query.subscribed},
                             {"benefitInSubscription", query.benefitInSubscription}});
}

}  // namespace

// The state.

bool SubscriptionInfoController::IsSubscribed() const { return TimedItem() && TimedItem()->IsSubscribed(); }

UtcTime SubscriptionInfoController::ExpireDate() const {
    return TimedItem() ? TimedItem()->SubscribeExpiredTime() : kZeroDate;
}

// Three things may be missing: the controller, the item the player owns, and the date on that
// item. Each of them ends in kZeroDate.
UtcTime SubscriptionInfoController::PurchaseDate() const {
    if (!TimedItem() || !TimedItem()->ItemInstance()) return kZeroDate;
    return TimedItem()->ItemInstance()->PurchaseDate.value_or(kZeroDate);
}

Duration SubscriptionInfoController::SubscriptionPeriod() const {
    return TimedItem() ? TimedItem()->UsagePeriod() : Duration();
}

std::string SubscriptionInfoController::SubscriptionItem() const {
    return variables.GetAbTestVariable(AbSubscriptionVariables::DovraneClubSubscriptionBasicID);
}

bool SubscriptionInfoController::WithSubscription() const {
    return TimedItem() && TimedItem()->SubscriptionsAvailable() && Getters::SubscriptionTestActive();
}

bool SubscriptionInfoController::Activated() const { return WithSubscription() && Getters::IsSubscriptionsActivated(); }

// A member passes even before the first ad, and also when WithSubscription is false. Everyone else
// needs both the club on offer and an ad behind them.
bool SubscriptionTriggerController::IsSubscriptionsActivated() {
    return (info.WithSubscription() && AdManager::FirstAdShown()) || info.IsSubscribed();
}

bool SubscriptionTriggerController::IsDialogueAlreadyShown() { return Preferences::GetInt(kDialogueShownKey) == 1; }
void SubscriptionTriggerController::SetDialogueShown() { Preferences::SetInt(kDialogueShownKey, 1); }

bool SubscriptionUtils::IsTrueSubscriptionItem(const CatalogItem& item) { return item.HasTag("Subscription"); }
bool SubscriptionUtils::IsManualSubscriptionItem(const CatalogItem& item) { return item.HasTag("SubscriptionManual"); }

bool SubscriptionUtils::IsSubscriptionItem(const CatalogItem& item) {
    return IsTrueSubscriptionItem(item) || IsManualSubscriptionItem(item);
}

// Goes by the type the store gives the product, whereas the checks above go by catalog tags. A
// SubscriptionManual item can therefore pass there and fail here.
bool SubscriptionUtils::CheckOnSubscriptionProductType(const services::Product& product) {
    return product.definition.type == services::ProductType::Subscription;
}

// The manager.

struct ClubSubscriptionManager::Controllers {
    ::BenefitsController benefits{info.SubscriptionItem()};
    ::DovraneClubBannerPeriodController banner{variables};
    ::SubscriptionPromoDurationController promoDuration{variables};
    ::SubscriptionInterstitialShowManager afterAds;
    // No accessor hands this one out; it is held so that it lives as long as the others.
    SubscriptionAnalyticsController analytics;
};

ClubSubscriptionManager::ClubSubscriptionManager(IStatisticsManager& statisticsManager)
    : _statisticsManager(statisticsManager) {
    // The first manager takes the place, and a later one doesn't displace it. This comes before
    // the manual controller is made, so _instance is already set while that constructor runs.
    if (!*_instance) _instance = this;
    _manualController = std::make_unique<::SubscriptionManualController>(variables);
}

// Defaulted here, where Controllers is a complete type, because a unique_ptr can't destroy an
// incomplete one.
ClubSubscriptionManager::~ClubSubscriptionManager() = default;

// Safe to repeat: once the controllers exist, it does nothing. If the club isn't available,
// _controllers stays null and the next call tries again.
void ClubSubscriptionManager::OnManualSubscriptionsControllerInitialized(::SubscriptionManualController&) {
    if (_controllers) return;
    if (!info.WithSubscription()) return Trace("Player doesn't have subscription AB test");
    _controllers = std::make_unique<Controllers>();
    ActivateSubscriptions();
}

void ClubSubscriptionManager::ActivateSubscriptions() {
    if (_controllers) _controllers->promoDuration.Activate();
}

// Returns a reference, unlike the accessors below, because this controller exists from the
// constructor on.
SubscriptionManualController& ClubSubscriptionManager::SubscriptionManualController() const {
    return *_manualController;
}

const IAbTestSubscriptions& ClubSubscriptionManager::AbTestSubscriptions() const { return variables; }

BenefitsController* ClubSubscriptionManager::BenefitsController() const {
    return _controllers ? &_controllers->benefits : nullptr;
}

DovraneClubBannerPeriodController* ClubSubscriptionManager::DovraneClubBannerPeriodController() const {
    return _controllers ? &_controllers->banner : nullptr;
}

SubscriptionPromoDurationController* ClubSubscriptionManager::SubscriptionPromoDurationController() const {
    return _controllers ? &_controllers->promoDuration : nullptr;
}

SubscriptionInterstitialShowManager* ClubSubscriptionManager::SubscriptionInterstitialShowManager() const {
    return _controllers ? &_controllers->afterAds : nullptr;
}

// The dereference of _controllers relies on BenefitControllerActivated being false while it is
// null. When the check is skipped, the query keeps the values its caller gave it. Otherwise
// subscribed is filled in first, so that the benefits controller can judge by it.
void ClubSubscriptionManager::CheckBenefitModifier(BenefitModifyData& modifyData) const {
    if (!Getters::BenefitControllerActivated()) return;
    TraceQuery("Check on benefit", modifyData);
    modifyData.subscribed = info.IsSubscribed();
    _controllers->benefits.CheckBenefitModifier(modifyData);
    TraceQuery("After", modifyData);
}

bool ClubSubscriptionManager::CheckNoAdsBenefitsModifier() const {
    // Before the manual controller is initialized, the answer is that ads stay.
    if (!_manualController->IsInitialized()) return false;
    RemoveAdsModifyData query;
    CheckBenefitModifier(query);
    return query.BenefitActivated();
}

// True means the item may stay in the catalog's offer, so anything that isn't a subscription
// passes. A subscription passes only if it is the club's configured item and the club is ready but
// not yet activated.
bool ClubSubscriptionManager::CheckCatalogItemOnSubscription(const CatalogItem& catalogItem) const {
    if (!SubscriptionUtils::IsSubscriptionItem(catalogItem)) return true;
    return Getters::IsSubscriptionReadyAndNotActivated() && catalogItem.ItemId == info.SubscriptionItem();
}

bool ClubSubscriptionManager::NeedHideSubscriptionStoreItem(const StoreItem& storeItem) const {
    if (!BundleStoreExpandedMethods::IsSubscriptionItem(&storeItem)) return false;
    // The order matters: the catalog item is dereferenced only while the promotion is active.
    // During it the club's own item stays visible and other subscription items are hidden; outside
    // it all of them are hidden.
    return !Getters::SubscriptionPromoActive() || storeItem.ItemId != _manualController->CatalogItem()->ItemId;
}

// The event goes out only if the product is the club's item, the club is available, the store
// calls it a subscription and it has a receipt. "Not added 1" and "Not added 2" in the log tell
// which of the middle two failed; a missing receipt leaves no line of its own.
void ClubSubscriptionManager::CheckItemOnPurchasedSubscriptionItem(const services::Product& product) const {
    if (product.definition.id != info.SubscriptionItem()) return;
    Trace("CheckItemOnPurchasedSubscriptionItem");
    Trace("product.definition", product.definition.storeSpecificId);
    Trace("product.metadata", product.metadata.localizedPriceString);
    if (!info.WithSubscription()) return Trace("Not added 1");
    if (!SubscriptionUtils::CheckOnSubscriptionProductType(product)) return Trace("Not added 2");
    if (product.hasReceipt) NotificationManager::PostNotification(SubscriptionUpdateEvent);
}

// If several sales are active, the first in the provider's order wins. It is returned as a copy,
// so changing it leaves the provider's list alone.
std::optional<ItemInstance> ClubSubscriptionManager::GetActiveSaleInstance() const {
    for (const ItemInstance& offer : ActiveOfferProvider::GetActiveOffers())
        if (SubscriptionUtils::IsSale(offer.ItemId)) return offer;
    return std::nullopt;
}

bool ClubSubscriptionManager::CheckForActiveSale() const { return GetActiveSaleInstance().has_value(); }

// Consumes at most one sale per call, the one GetActiveSaleInstance finds first, and does nothing
// without one.
void ClubSubscriptionManager::ForceConsumeSaleOffer() const {
    if (const auto sale = GetActiveSaleInstance()) PlayFabManager::ConsumeOffer(*sale);
}

// For "club" this gives "offer.club" while a revamped offer is active and "offer.v1.club"
// otherwise. The parentheses are needed: + binds tighter than ?:, so without them the first case
// would lose the name.
std::string ClubSubscriptionManager::GetGrantedSubscriptionOfferID(const std::string& offerMain) const {
    return (ActiveOfferProvider::IsRevampedOfferActive() ? "offer." : "offer.v1.") + offerMain;
}
