#include "services/cloud/content.h"

#include "engine/system/assets.h"
#include "services/cloud/request.h"

namespace services::cloud {
namespace {

using enum CloudErrorCode;
constexpr unsigned kRequired = JsonFields::Required;

void Expect(bool holds, std::string_view key, std::string_view form) {
    if (!holds) throw JsonError(Format("{0}: expected {1}", key, form));
}

void ExpectAmounts(const Amounts& amounts, std::string_view key) {
    for (const auto& [currency, amount] : amounts)
        Expect((currency == kGems || currency == kRealMoney) && amount >= 0, key, "amounts of GM or RM, from 0 up");
}

void ExpectInMainCatalog(const std::string& itemId) {
    Expect(Catalog::Main().Find(itemId) != nullptr, itemId, "an item of the main catalog");
}

struct Bundle {
    std::vector<std::string> BundledItems;
    Amounts BundledVirtualCurrencies;
    JSON_FIELDS(BundledItems, BundledVirtualCurrencies)
};

struct Consumable {
    int UsagePeriod = 0;
    JSON_FIELDS(UsagePeriod)
};

struct CatalogFile {
    void Describe(JsonFields& fields) { fields("CatalogVersion", version, kRequired)("Catalog", items, kRequired); }

    std::string version;
    std::vector<CatalogItem> items;
};

struct StoreItem {
    void Describe(JsonFields& fields) { fields("ItemId", id, kRequired)("VirtualCurrencyPrices", prices, kRequired); }

    std::string id;
    Amounts prices;
};

struct StoreEntry {
    void Describe(JsonFields& fields) { fields("StoreId", id, kRequired)("Store", items, kRequired); }

    std::string id;
    std::vector<StoreItem> items;
};

struct StoresFile {
    std::vector<Store> Stores;
    JSON_FIELDS(Stores)
};

struct Drop {
    void Describe(JsonFields& fields) {
        fields("ResultItemId", itemId, kRequired)("Weight", weight, kRequired);
        ExpectInMainCatalog(itemId);
        Expect(weight > 0, "Weight", "a number above 0");
    }

    std::string itemId;
    int weight = 0;
};

}  // namespace

void CatalogItem::Describe(JsonFields& fields) {
    Bundle bundle;
    Consumable consumable;
    fields("ItemId", id, kRequired)("ItemClass", itemClass, kRequired)("DisplayName", displayName);
    fields("CatalogVersion", catalogVersion, kRequired)("VirtualCurrencyPrices", prices);
    fields("Holding", holding, kRequired)("Bundle", bundle)("Consumable", consumable);
    bundledItems = std::move(bundle.BundledItems);
    bundledCurrencies = std::move(bundle.BundledVirtualCurrencies);
    usagePeriod = std::chrono::seconds(consumable.UsagePeriod);
    ExpectAmounts(prices, "VirtualCurrencyPrices");
    ExpectAmounts(bundledCurrencies, "BundledVirtualCurrencies");
    Expect(!bundledCurrencies.contains(kRealMoney), "BundledVirtualCurrencies", "no real money");
    Expect(holding != Holding::Timed || consumable.UsagePeriod > 0, "UsagePeriod", "seconds above 0 for a timed item");
}

Catalog Catalog::FromJson(const Json& file) {
    CatalogFile read = file.As<CatalogFile>();
    Catalog catalog{std::move(read.version), std::move(read.items), file["Catalog"]};
    for (const CatalogItem& item : catalog.items) {
        Expect(catalog.Find(item.id) == &item, item.id, "an id that no other item has");
        Expect(item.catalogVersion == catalog.version, item.id, "the file's CatalogVersion");
        for (const std::string& id : item.bundledItems)
            Expect(catalog.Find(id) && catalog.Find(id)->bundledItems.empty(), item.id, "a bundle of plain items");
    }
    for (Json& item : catalog.served.Items()) {
        item.Members().erase("Holding");
        if (item.Contains("CustomData")) item.Set("CustomData", item["CustomData"].Dump());
    }
    return catalog;
}

const Catalog& Catalog::Main() { return Assets::Load<Catalog>("cloud/catalog"); }
const Catalog& Catalog::Offers() { return Assets::Load<Catalog>("cloud/offers_catalog"); }

const Catalog& Catalog::Named(std::string_view version) {
    if (version.empty() || version == Main().version) return Main();
    if (version == Offers().version) return Offers();
    throw Refusal(CatalogNotFound, Format("There is no catalog {0}", version));
}

const CatalogItem* Catalog::Find(std::string_view id) const {
    const auto found = std::ranges::find(items, id, &CatalogItem::id);
    return found == items.end() ? nullptr : &*found;
}

const CatalogItem& Catalog::Item(std::string_view id) const {
    if (const CatalogItem* item = Find(id)) return *item;
    throw Refusal(ItemNotFound, Format("There is no item {0}", id));
}

Store Store::FromJson(const Json& entry) {
    const StoreEntry read = entry.As<StoreEntry>();
    Store store{read.id, {}, entry};
    for (const StoreItem& item : read.items) {
        ExpectInMainCatalog(item.id);
        ExpectAmounts(item.prices, item.id);
        store.pricesOfItem[item.id] = item.prices;
    }
    return store;
}

const Store& Store::Named(std::string_view id) {
    for (const Store& store : Assets::Load<StoresFile>("cloud/stores").Stores)
        if (store.id == id) return store;
    throw Refusal(StoreNotFound, Format("There is no store {0}", id));
}

const CatalogItem& DrawFromDropTable(const std::string& table) {
    const auto* drops = Assets::Load<OrderedMap<std::string, std::vector<Drop>>>("cloud/drop_tables").Find(table);
    if (!drops || drops->empty()) throw Refusal(DropTableNotFound, "There is no drop table " + table);
    int total = 0;
    for (const Drop& drop : *drops) total += drop.weight;
    auto drop = drops->begin();
    for (int lot = Random::Range(0, total); lot >= drop->weight; ++drop) lot -= drop->weight;
    return Catalog::Main().Item(drop->itemId);
}

const NewAccount& NewAccount::Get() { return Assets::Load<NewAccount>("cloud/new_account"); }

void NewAccount::OnLoaded() const {
    ExpectAmounts(VirtualCurrency, "VirtualCurrency");
    for (const Stock& stock : Inventory) {
        ExpectInMainCatalog(stock.ItemId);
        Expect(stock.RemainingUses > 0, "RemainingUses", "a number above 0");
    }
}

}  // namespace services::cloud
