#pragma once

#include "backend/offer_records.h"

// When it runs out: as the cloud says, or else as was asked for with the grant.
std::optional<UtcTime> FormatExpirationTime(const ItemInstance& offer);

// What there is to show of one offer, gathered from its instance, its catalog item and the item that it sells. A text
// that is missing is empty.
class OfferDataExtractor : public Trackable {
public:
    static constexpr const char* AVATAR_ID = "avataritem";
    static constexpr const char* FRAME_ID = "frameitem";

    explicit OfferDataExtractor(ItemInstance offer) : itemInstance(std::move(offer)) {}

    // The item that it sells may come later; then the callback is called. Throws if the catalog doesn't say which it
    // is.
    void Extract();
    // Instead of throwing, never calls back.
    void Extract(Callback callback);
    void ParseOfferItemData();

    const std::optional<CatalogItem>& OfferCatalogItem() const { return catalogOfferItem; }
    const std::optional<CatalogItem>& PurchaseCatalogItem() const { return purchaseCatalogItem; }
    std::string GetPurchaseItemId() const;
    std::optional<EnumGrandOfferType> GetOfferType() const;
    std::optional<EnumGrandOfferType> OfferType() const { return GetOfferType(); }
    std::string GetTitleLabelText() const;
    std::string GetDescription() const;
    std::string GetSaleBonusText() const { return CatalogText(&RevampedCatalogCustomData::bonusText); }
    std::optional<int> GetDiscountPercent() const;
    std::optional<int> GetDifficulty() const;
    std::optional<UtcTime> GetExpireTimeUTC() const { return FormatExpirationTime(itemInstance); }
    std::optional<LocalTime> GetExpireTimeLocal() const;

    std::string GetTitleImageId() const;
    std::string GetSaleTagSpriteId() const { return CatalogText(&RevampedCatalogCustomData::saleTagSprite); }
    std::string GetMasterImageID() const { return CatalogText(&RevampedCatalogCustomData::mainImageSprite); }
    std::string GetPopperSpriteId() const;

    // A bundle with exactly one avatar and one frame.
    bool CheckForCustomizeCorrectBundleData() const;
    static bool CheckForCustomizeCorrectFromCatalogItem(const CatalogItem& item);

private:
    std::string CatalogText(std::string RevampedCatalogCustomData::*field) const;
    void AskForPurchaseItem(Callback callback);

    ItemInstance itemInstance;
    std::optional<CatalogItem> catalogOfferItem, purchaseCatalogItem;
    std::optional<RevampedCatalogCustomData> revampedCatalogCustomData;
    std::optional<RevampedInstanceCustomData> revampedInstanceCustomData;
};
