#pragma once

#include "backend/play_fab_records.h"

// Catalogs, stores, the inventory and purchases.

using PriceMap = OrderedMap<std::string, unsigned>;  // "GM": gems; "RM": real money, in hundredths

struct CatalogItemBundleInfo {
    std::vector<std::string> BundledItems{};  // an entry for each copy
    OrderedMap<std::string, unsigned> BundledVirtualCurrencies{};
    JSON_FIELDS(BundledItems, BundledVirtualCurrencies)
};

struct CatalogItemConsumableInfo {
    std::optional<unsigned> UsageCount{}, UsagePeriod{};  // the period is in seconds
    JSON_FIELDS(UsageCount, UsagePeriod)
};

struct CatalogItem {
    bool HasTag(std::string_view tag) const { return std::ranges::count(Tags, tag) > 0; }

    std::string ItemId{}, ItemClass{}, CatalogVersion{}, DisplayName{}, Description{};
    std::vector<std::string> Tags{};
    PriceMap VirtualCurrencyPrices{};
    std::string CustomData{};  // JSON
    std::optional<CatalogItemBundleInfo> Bundle{};
    std::optional<CatalogItemConsumableInfo> Consumable{};
    JSON_FIELDS(ItemId, ItemClass, CatalogVersion, DisplayName, Description, Tags, VirtualCurrencyPrices, CustomData,
                Bundle, Consumable)
};

struct GetCatalogItemsResult {
    std::vector<CatalogItem> Catalog{};
    void Describe(JsonFields& fields);
};

struct StoreItem {
    std::string ItemId{};
    PriceMap VirtualCurrencyPrices{};
    Json CustomData{};
    JSON_FIELDS(ItemId, VirtualCurrencyPrices, CustomData)
};

struct GetStoreItemsResult {
    std::string StoreId{}, CatalogVersion{};
    std::vector<StoreItem> Store{};
    Json CustomData{}, MarketingData{};
    void Describe(JsonFields& fields);
};

class PlayfabStore {
public:
    explicit PlayfabStore(GetStoreItemsResult definition) : storeDefinition(std::move(definition)) {}

    const std::string& storeId() const { return storeDefinition.StoreId; }
    const std::string& catalogVersion() const { return storeDefinition.CatalogVersion; }
    const std::vector<StoreItem>& items() const { return storeDefinition.Store; }

    GetStoreItemsResult storeDefinition;
};

struct GetUserInventoryResult {
    std::vector<ItemInstance> Inventory{};
    std::optional<CurrencyMap> VirtualCurrency{};
    void Describe(JsonFields& fields);
};

struct ConsumeItemResult {
    int RemainingUses = 0;
    void Describe(JsonFields& fields);
};

struct ModifyUserVirtualCurrencyResult {
    std::string VirtualCurrency{};
    int BalanceChange = 0, Balance = 0;
    void Describe(JsonFields& fields);
};

struct PurchaseItemResult {
    std::vector<ItemInstance> Items{};  // what was granted
    JSON_FIELDS(Items)
};
using ConfirmPurchaseResult = PurchaseItemResult;
using PayForPurchaseResult = EmptyResult;

struct PaymentOption {
    std::string Currency{}, ProviderName{};
    JSON_FIELDS(Currency, ProviderName)
};

struct StartPurchaseResult {
    std::string OrderId{};
    std::vector<PaymentOption> PaymentOptions{};
    JSON_FIELDS(OrderId, PaymentOptions)
};

// What catalogs and stores carry as custom data. Each Parse throws JsonError for a text of another form.

NAMED_ENUM(RewardType, None, Coins, XPBonus, GameDoubleXP, GoldenHand, ReDeal, LevelUpDoubleCoins, InstantComplete, XP,
           Undo, PointDoubler, PointBlocker, NoAds, DiscardHint);
NAMED_ENUM(StoreItemIcon, None, Small, Medium, Large);
enum class UnlockType;

struct QuickStoreCustomData {
    std::string title{};
    JSON_FIELDS(title)
};

struct CatalogItemCustomData {
    static CatalogItemCustomData Parse(std::string_view json);

    std::string promo{};
    std::optional<QuickStoreCustomData> quickStore{};
    RewardType rewardType = RewardType::None;
    int rewardAmount = 0;
    JSON_FIELDS(promo, quickStore, rewardType, rewardAmount)
};

struct StoreCustomData {
    std::string minStoreVersion{};
    JSON_FIELDS(minStoreVersion)
};

struct StoreItemCustomData {
    StoreItemIcon icon = StoreItemIcon::None;
    std::string minVersion{}, segment{};
    std::vector<UnlockType> mustBeUnlocked{};
    void Describe(JsonFields& fields);
};

struct BundleCustomData {
    static BundleCustomData Parse(std::string_view json);

    std::string promo{};
    JSON_FIELDS(promo)
};

struct BundleStoreItemCustomData {
    static std::optional<BundleStoreItemCustomData> Parse(std::string_view json);  // none for an empty text

    std::string prefabId{}, iconName{};
    bool subscriptionFlag = false;
    JSON_FIELDS(prefabId, iconName, subscriptionFlag)
};
