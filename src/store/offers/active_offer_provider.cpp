#include "store/offers/active_offer_provider.h"

#include "analytics/system_info_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "store/offers/special_offer_manager_v2.h"
#include "store/store_manager.h"

using Offers = ActiveOfferProvider::Offers;

namespace {

const AccountKeys offerKeys({ActiveOfferProvider::LOCAL_OFFER_DICTIONARY_KEY});
Global<OrderedMap<std::string, bool>> mdlocalOffersShownState;  // by instance id

void SaveShownState() {
    Preferences::SetString(ActiveOfferProvider::LOCAL_OFFER_DICTIONARY_KEY,
                           Json::From(*mdlocalOffersShownState).Dump());
}

bool IsSupportedLegacyOffer(const ItemInstance& offer) {
    const CatalogItem* item = PlayFabManager::CatalogItemForOffer(offer);
    if (!item) return false;
    if (item->HasTag("test")) {
        Log::Warning("Skipping test offer");
        PlayFabManager::RemoveOffer(offer);
        return false;
    }
    if (item->ItemClass == "TimedSpecialOffer") return true;
    Log::Warning("Skipping unsupported offer");
    return false;
}

Offers Those(Offers offers, bool (*wanted)(const ItemInstance&)) {
    std::erase_if(offers, std::not_fn(wanted));
    return offers;
}

}  // namespace

ActiveOfferProvider::ActiveOfferProvider() {
    InitDictionary();
    AccountKeys::OnSwitched->Add(this, InitDictionary);
    NotificationManager::AddObserver(OfferNotifications::OfferCreatedNotification, this, [](const Notification& news) {
        CheckLocalOffersState(news.Data<ItemInstance>());
    });
    NotificationManager::AddObserver(OfferNotifications::OfferExpiredNotification, this, [](const Notification& news) {
        RemoveLocalOfferShownStateList(news.Data<std::string>());
    });
}

bool ActiveOfferProvider::IsRevampedOfferActive() { return bool(*SpecialOfferManagerV2::sharedManager); }

Offers ActiveOfferProvider::GetActiveOffers() {
    return IsRevampedOfferActive() ? SpecialOfferManagerV2::ActiveOffers() : ActiveOffers();
}

Offers ActiveOfferProvider::GetAvailableOffers() {
    return IsRevampedOfferActive() ? SpecialOfferManagerV2::ActiveOffers() : allAvailableOffersV1();
}

Offers ActiveOfferProvider::GetTimeSortedTimedOffers() {
    Offers offers = GetAvailableOffers();
    std::ranges::sort(offers, std::greater(), &ItemInstance::PurchaseDate);
    return offers;
}

bool ActiveOfferProvider::HasSaleOfferActive() {
    return std::ranges::any_of(SpecialOfferManagerV2::ActiveOffers(), CheckForRevampedSaleOfferClass);
}

Offers ActiveOfferProvider::ActiveOffers() {
    return Those(PlayFabManager::Offers(), [](const ItemInstance& offer) {
        const CatalogItem* item = PlayFabManager::CatalogItemForOffer(offer);
        return item && !item->CustomData.empty() && (!offer.Expiration || *offer.Expiration > Clock::UtcNow());
    });
}

Offers ActiveOfferProvider::allAvailableOffersV1() {
    return StoreManager::IsReady() ? Those(PlayFabManager::Offers(), IsSupportedLegacyOffer) : Offers();
}

bool ActiveOfferProvider::CheckForRevampedSaleOfferClass(const ItemInstance& offer) {
    return offer.ItemClass == SpecialOfferManagerV2::OfferCalssName;
}

bool ActiveOfferProvider::CheckForLegacySaleOfferClass(const ItemInstance& offer) {
    const CatalogItem* item = PlayFabManager::CatalogItemForOffer(offer);
    return !item || item->HasTag(SpecialOfferManagerV2::LegacyOffersTagName);
}

bool ActiveOfferProvider::CheckMinimunVersion(const ItemInstance& offer) {
    const CatalogItem* item = PlayFabManager::CatalogItemForOffer(offer);
    const auto data = item ? RevampedCatalogCustomData::Parse(item->CustomData) : std::nullopt;
    return data && Ombrix::SystemInfoManager::CheckMinimumBundleVersiovnV2(data->minVersion);
}

Offers ActiveOfferProvider::allAvailablePreviewOffers() {
    if (!StoreManager::IsReady()) return {};
    return Those(GetAvailableOffers(),
                 [](const ItemInstance& offer) { return CheckLocalOfferInstanceID(offer.ItemInstanceId); });
}

bool ActiveOfferProvider::CheckLocalOfferInstanceID(const std::string& id) {
    const bool* shown = mdlocalOffersShownState->Find(id);
    return shown && !*shown;
}

bool ActiveOfferProvider::HasOffersForFullScreenPreviewShow() {
    for (const auto& [id, shown] : *mdlocalOffersShownState)
        if (!shown) return true;
    return false;
}

void ActiveOfferProvider::SetLocalOfferShownStateList(const std::string& id, bool state) {
    if (!mdlocalOffersShownState->contains(id)) return;
    (*mdlocalOffersShownState)[id] = state;
    SaveShownState();
}

void ActiveOfferProvider::RemoveLocalOfferShownStateList(const std::string& id) {
    if (!mdlocalOffersShownState->contains(id)) return;
    mdlocalOffersShownState->erase(id);
    SaveShownState();
}

void ActiveOfferProvider::CheckLocalOffersState(const ItemInstance& offer) {
    if (!mdlocalOffersShownState->contains(offer.ItemInstanceId))
        (*mdlocalOffersShownState)[offer.ItemInstanceId] = false;
}

void ActiveOfferProvider::InitDictionary() {
    mdlocalOffersShownState->clear();
    const std::string stored = Preferences::GetString(LOCAL_OFFER_DICTIONARY_KEY);
    if (stored.empty()) return;
    Guard("reading which offers were shown", [&] { Json::Parse(stored).ReadInto(*mdlocalOffersShownState); });
}
