#include "store/offers/offer_data_extractor.h"

#include "backend/play_fab_manager.h"
#include "store/offers/local_offers.h"

namespace {

constexpr float kSecondsBetweenRequests = 3;
constexpr long long kLastUnixTime = 253'402'300'799;  // of the year 9999

std::string Trimmed(std::string_view text) { return std::string(Trim(text)); }

}  // namespace

std::optional<UtcTime> FormatExpirationTime(const ItemInstance& offer) {
    if (offer.Expiration) return offer.Expiration;
    const std::string* text = offer.CustomData.Find(LocalOfferStringHolder::OFFER_CUSTOMDATA_EXPIRATION);
    const long long seconds = text ? ParseInteger(*text).value_or(0) : 0;
    if (seconds <= 0 || seconds > kLastUnixTime) return std::nullopt;
    return UtcTime(std::chrono::seconds(seconds));
}

void OfferDataExtractor::Extract() {
    ParseOfferItemData();
    if (!revampedCatalogCustomData) throw std::runtime_error("The catalog has no data for " + itemInstance.ItemId);
    AskForPurchaseItem({});
}

void OfferDataExtractor::Extract(Callback callback) {
    ParseOfferItemData();
    if (revampedCatalogCustomData) AskForPurchaseItem(std::move(callback));
}

void OfferDataExtractor::AskForPurchaseItem(Callback callback) {
    const auto onAnswer = [this, callback](const CatalogItem* item) {
        if (item) purchaseCatalogItem = *item;
        if (!callback) return;
        if (item) return callback();
        Timers::After(this, kSecondsBetweenRequests, [this, callback] { AskForPurchaseItem(callback); });
    };
    PlayFabManager::GetDefaultCatalogItem(revampedCatalogCustomData->purchaseItem, Bind(this, onAnswer));
}

void OfferDataExtractor::ParseOfferItemData() {
    if (const CatalogItem* item = PlayFabManager::CatalogItemForOffer(itemInstance)) {
        catalogOfferItem = *item;
        if (!item->CustomData.empty()) revampedCatalogCustomData = RevampedCatalogCustomData::Parse(item->CustomData);
    }
    if (!itemInstance.CustomData.empty())
        revampedInstanceCustomData = RevampedInstanceCustomData::Parse(itemInstance.CustomData);
}

std::string OfferDataExtractor::CatalogText(std::string RevampedCatalogCustomData::*field) const {
    return revampedCatalogCustomData ? Trimmed(*revampedCatalogCustomData.*field) : "";
}

std::string OfferDataExtractor::GetPurchaseItemId() const {
    return purchaseCatalogItem ? Trimmed(purchaseCatalogItem->ItemId) : "";
}

std::optional<EnumGrandOfferType> OfferDataExtractor::GetOfferType() const {
    if (!revampedInstanceCustomData) return std::nullopt;
    return revampedInstanceCustomData->offerType;
}

std::string OfferDataExtractor::GetTitleLabelText() const {
    if (catalogOfferItem && !catalogOfferItem->DisplayName.empty()) return Trimmed(catalogOfferItem->DisplayName);
    return revampedInstanceCustomData ? Trimmed(revampedInstanceCustomData->titleOverride) : "";
}

std::string OfferDataExtractor::GetDescription() const {
    return catalogOfferItem ? Trimmed(catalogOfferItem->Description) : "";
}

std::optional<int> OfferDataExtractor::GetDiscountPercent() const {
    if (GetOfferType() == EnumGrandOfferType::NPO) return 0;
    if (!revampedCatalogCustomData) return std::nullopt;
    return revampedCatalogCustomData->discountPercent;
}

std::optional<int> OfferDataExtractor::GetDifficulty() const {
    if (!revampedInstanceCustomData || revampedInstanceCustomData->extraData.empty()) return std::nullopt;
    return RevampedInstanceExtraData::Parse(revampedInstanceCustomData->extraData).difficulty;
}

std::optional<LocalTime> OfferDataExtractor::GetExpireTimeLocal() const {
    if (const std::optional<UtcTime> end = GetExpireTimeUTC()) return Clock::ToLocal(*end);
    return std::nullopt;
}

std::string OfferDataExtractor::GetTitleImageId() const {
    using enum EnumGrandOfferType;
    const auto type = GetOfferType();
    if (type == NoAdsSale || type == NPO || type == SubscriptionSale) return "YellowTopTitle";
    if (type == DUS) return "RedTopTitle";
    return type == TournamentOffer ? "BlueTopTitle" : "";
}

std::string OfferDataExtractor::GetPopperSpriteId() const {
    if (GetOfferType() == EnumGrandOfferType::TournamentOffer) return Trimmed(revampedInstanceCustomData->popperIcon);
    return CatalogText(&RevampedCatalogCustomData::popperSprite);
}

bool OfferDataExtractor::CheckForCustomizeCorrectBundleData() const {
    return purchaseCatalogItem && CheckForCustomizeCorrectFromCatalogItem(*purchaseCatalogItem);
}

bool OfferDataExtractor::CheckForCustomizeCorrectFromCatalogItem(const CatalogItem& item) {
    const auto hasOne = [&](std::string_view kind) {
        return std::ranges::count_if(item.Bundle->BundledItems,
                                     [&](const std::string& id) { return Contains(id, kind); }) == 1;
    };
    return item.Bundle && hasOne(AVATAR_ID) && hasOne(FRAME_ID);
}
