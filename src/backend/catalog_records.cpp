#include "backend/catalog_records.h"

#include "lobby/levels/unlockable_item.h"

// What is required here would, if it were taken as empty, wipe something in the mirror or be cached for good.

void GetCatalogItemsResult::Describe(JsonFields& fields) { fields("Catalog", Catalog, JsonFields::Required); }

void GetStoreItemsResult::Describe(JsonFields& fields) {
    fields("StoreId", StoreId)("CatalogVersion", CatalogVersion);
    fields("Store", Store, JsonFields::Required)("CustomData", CustomData)("MarketingData", MarketingData);
}

void GetUserInventoryResult::Describe(JsonFields& fields) {
    fields("Inventory", Inventory, JsonFields::Required)("VirtualCurrency", VirtualCurrency);
}

void ConsumeItemResult::Describe(JsonFields& fields) { fields("RemainingUses", RemainingUses, JsonFields::Required); }

void ModifyUserVirtualCurrencyResult::Describe(JsonFields& fields) {
    fields("VirtualCurrency", VirtualCurrency, JsonFields::Required)("BalanceChange", BalanceChange);
    fields("Balance", Balance, JsonFields::Required);
}

void StoreItemCustomData::Describe(JsonFields& fields) {
    fields("icon", icon)("minVersion", minVersion)("segment", segment)("mustBeUnlocked", mustBeUnlocked);
}

CatalogItemCustomData CatalogItemCustomData::Parse(std::string_view json) {
    return Json::Parse(json).As<CatalogItemCustomData>();
}

BundleCustomData BundleCustomData::Parse(std::string_view json) { return Json::Parse(json).As<BundleCustomData>(); }

std::optional<BundleStoreItemCustomData> BundleStoreItemCustomData::Parse(std::string_view json) {
    if (json.empty()) return std::nullopt;
    return Json::Parse(json).As<std::optional<BundleStoreItemCustomData>>();
}
