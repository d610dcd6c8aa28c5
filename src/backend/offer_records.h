/*
 * Holds the records for offers: the custom data of their catalog items and instances, the lists
 * they come in, and the request and results of granting and consuming them. An instance of a
 * queued offer is read in two steps, first its string map and then the JSON text in its extraData.
 * Members have defaults, so a record is usable before anything has been read into it.
 */
#pragma once

#include "backend/asset_bundle.h"
#include "backend/catalog_records.h"

// Timed offers are item instances. Each Parse throws JsonError for a text of another form.

struct OpenUrl {
    std::string url{}, buttonText{};
    JSON_FIELDS(url, buttonText)
};

// Of the catalog item of an offer of the older kind.
struct OfferCustomData {
    static OfferCustomData Parse(std::string_view json);

    std::string icon{};
    // Optional, so that an offer without a bundle differs from one with an empty bundle.
    std::optional<AssetBundleInfo> assetBundle{};
    std::string storePrefabPath{}, popperPrefabPath{}, dialogPrefabPath{}, mainMenuPrefabPath{};
    std::string purchaseItem{}, bonusText{}, bonusText2{};
    int discountValue = 0;
    std::optional<QuickStoreCustomData> quickStore{};
    std::optional<OpenUrl> openUrl{};
    bool dialogAutoDisplayDisabled = false;
    // Multipliers start at 1, which leaves an amount unchanged, where the other numbers here start
    // at 0.
    int coinMultiplier = 1, expMultiplier = 1, medalMultiplier = 1;
    std::string taskType{};
    int taskTargetAmount = 0;
    std::string dropTableId{};
    JSON_FIELDS(icon, assetBundle, storePrefabPath, popperPrefabPath, dialogPrefabPath, mainMenuPrefabPath,
                purchaseItem, bonusText, bonusText2, discountValue, quickStore, openUrl, dialogAutoDisplayDisabled,
                coinMultiplier, expMultiplier, medalMultiplier, taskType, taskTargetAmount, dropTableId)
};

// Of the catalog item of a queued offer.
struct RevampedCatalogCustomData {
    static std::optional<RevampedCatalogCustomData> Parse(std::string_view json);  // an empty text is logged

    std::string purchaseItem{}, bonusText{};
    int discountPercent = 0;
    std::string saleTagSprite{}, mainImageSprite{}, popperSprite{}, minVersion{};
    JSON_FIELDS(purchaseItem, bonusText, discountPercent, saleTagSprite, mainImageSprite, popperSprite, minVersion)
};

NAMED_ENUM(EnumGrandOfferType, NoAdsSale, NPO, DUS, SubscriptionSale, ReSubscriptionSale, TournamentOffer);

// Of the instance of a queued offer.
struct RevampedInstanceCustomData {
    static RevampedInstanceCustomData Parse(const StringMap& instanceCustomData);

    // NoAdsSale is also the starting value, so finding it here does not prove that a type was
    // given.
    EnumGrandOfferType offerType = EnumGrandOfferType::NoAdsSale;
    std::string titleOverride{};
    std::int64_t expiration = 0;
    std::string extraData{};  // a RevampedInstanceExtraData as JSON
    std::string popperIcon{};
    JSON_FIELDS(offerType, titleOverride, expiration, extraData, popperIcon)
};

// The second step of reading an instance: its text is the extraData of a
// RevampedInstanceCustomData.
struct RevampedInstanceExtraData {
    static RevampedInstanceExtraData Parse(std::string_view json);

    // Empty means that no difficulty was given, which is not the same as 0.
    std::optional<int> difficulty{};
    std::string prefabId{};
    JSON_FIELDS(difficulty, prefabId)
};

// Two lists of item instances that arrive together in one text.
struct OfferContainer {
    static OfferContainer Parse(std::string_view json);

    std::vector<ItemInstance> ExpiredOffers{}, NewOffers{};
    JSON_FIELDS(ExpiredOffers, NewOffers)
};

// Asks for one offer.
struct OfferRequestData {
    RevampedInstanceCustomData revampedInstanceCustomData{};
    std::optional<std::string> offerId{};  // of a specific one
    bool isSpecific = false;
    std::string id{};
    JSON_FIELDS(revampedInstanceCustomData, offerId, isSpecific, id)
};

// Each part can be absent. An Inventory that is absent says nothing of what the player owns, while
// an empty one says that nothing is left.
struct OnConsumeOfferResult {
    std::optional<std::string> error{};
    std::optional<std::vector<ItemInstance>> Inventory{};
    std::optional<CurrencyMap> VirtualCurrency{};
    JSON_FIELDS(error, Inventory, VirtualCurrency)
};

// An item instance together with the outcome of granting it.
struct GrantedItemInstance : ItemInstance {
    std::string Annotation{}, PlayFabId{};
    bool Result = false;  // whether it was granted
    std::optional<int> UsesIncrementedBy{};
    // Takes the place of the inherited Describe, and therefore calls it before adding its own
    // fields.
    void Describe(JsonFields& fields);
};

// Each entry has its own Result beside the error of the whole answer, so the two are separate
// things to check.
struct OnGrantOfferResult {
    std::vector<GrantedItemInstance> ItemGrantResults{};
    std::optional<std::string> error{};
    JSON_FIELDS(ItemGrantResults, error)
};
