#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// What the cloud serves and sells, from assets/data/cloud/. Each file is checked when it is first needed.
namespace services::cloud {

constexpr const char* kGems = "GM";
constexpr const char* kRealMoney = "RM";  // in cents; a price, never a balance
constexpr int kLeagues = 12;

using Amounts = OrderedMap<std::string, int>;  // by currency

// What a grant leaves in the inventory: nothing, a counted stack, a single one, or one that runs out.
NAMED_ENUM(Holding, None, Stack, Once, Timed);

struct CatalogItem {
    void Describe(JsonFields& fields);

    std::string id, itemClass, displayName, catalogVersion;
    Amounts prices;
    Holding holding = Holding::None;
    std::chrono::seconds usagePeriod{0};
    std::vector<std::string> bundledItems;  // one entry for each copy
    Amounts bundledCurrencies;
};

struct Catalog {
    static Catalog FromJson(const Json& file);
    static const Catalog& Main();
    static const Catalog& Offers();
    // The main one for an empty version. These two refuse what they don't have.
    static const Catalog& Named(std::string_view version);
    const CatalogItem& Item(std::string_view id) const;

    const CatalogItem* Find(std::string_view id) const;

    std::string version;
    std::vector<CatalogItem> items;
    Json served;  // the items as the game gets them
};

// A choice from the main catalog, at prices of its own.
struct Store {
    static Store FromJson(const Json& entry);
    static const Store& Named(std::string_view id);  // or refuses
    Json ToJson() const { return served; }

    std::string id;
    OrderedMap<std::string, Amounts> pricesOfItem;
    Json served;
};

// One of the table's items, by their weights. Refuses an unknown table.
const CatalogItem& DrawFromDropTable(const std::string& table);

struct NewAccount {
    struct Stock {
        std::string ItemId;
        int RemainingUses = 1;
        JSON_FIELDS(ItemId, RemainingUses)
    };
    static const NewAccount& Get();
    void OnLoaded() const;

    Amounts VirtualCurrency;
    std::vector<Stock> Inventory;
    OrderedMap<std::string, int> Statistics;
    OrderedMap<std::string, std::string> UserData;
    std::vector<std::string> Tags;
    JSON_FIELDS(VirtualCurrency, Inventory, Statistics, UserData, Tags)
};

}  // namespace services::cloud
