#include "backend/catalog_records.h"
#include "backend/manager/requests.h"
#include "engine/system/http.h"
#include "services/service_settings.h"

using namespace play_fab;

namespace {

constexpr const char* kGems = "GM";
constexpr int kLargestOrderLine = 25;

using Catalog = std::vector<CatalogItem>;

Global<std::map<std::string, PlayfabStore>> StoreCache;

bool CostsRealMoney(const CatalogItem& item) { return item.VirtualCurrencyPrices.contains("RM"); }

void LogCatalogError(const PlayFabError& error) {
    Log::Error(Format("Failed to get default catalog: {0}", error.ErrorMessage));
}

Routine GetStoresRoutine(Store::Ids storeIdentifiers, std::function<void(const PlayFabManager::Stores&)> handler) {
    PlayFabManager::Stores stores;
    for (const std::string& identifier : storeIdentifiers) {
        const auto step = std::make_shared<WaitForPlayFabResult<const PlayfabStore*>>();
        PlayFabManager::GetStore(identifier, [step](const PlayfabStore* store) { step->Complete(store); });
        co_await step;
        if (*step->result) stores.push_back(*step->result);
    }
    Inform(handler, stores);
}

void StartGetStores(PlayFabManager& manager, const Store::Ids& storeIdentifiers,
                    std::function<void(const PlayFabManager::Stores&)> handler) {
    manager.StartRoutine(GetStoresRoutine(storeIdentifiers, std::move(handler)));
}

std::string ProductPage(std::string_view storeId, std::string_view catalogVersion, std::string_view itemId) {
    return services::SettingsOf("backEnd")["address"].Or("") +
           Format("/OpenGraphProduct/{0}/{1}/{2}/{3}", Http::Escape(connection->titleId), Http::Escape(storeId),
                  Http::Escape(catalogVersion), Http::Escape(itemId));
}

void PurchaseByOrder(const std::string& itemId, int quantity, const PlayFabManager::ItemsHandler& handler) {
    const auto fail = [handler](const PlayFabError& error) {
        Log::Error("ERROR: " + error.ErrorMessage);
        PlayFabManager::ReloadInventory();  // the answer may get lost after the work
        Inform(handler, PlayFabManager::Items(), error.ErrorMessage);
    };
    const auto onConfirmed = [handler](const ConfirmPurchaseResult& result) {
        DebugLog("Purchase success!");
        PlayFabManager::SyncCurrency();
        Inform(handler, result.Items, std::nullopt);
    };
    const auto onStarted = [=](const StartPurchaseResult& order) {
        const auto onPaid = [=](const PayForPurchaseResult&) {
            PlayFabManager::ConfirmPurchase(order.OrderId, Either<ConfirmPurchaseResult>(onConfirmed, fail));
        };
        PlayFabManager::PayForPurchase(order, Either<PayForPurchaseResult>(onPaid, fail));
    };
    PlayFabManager::StartPurchase(quantity, itemId, Either<StartPurchaseResult>(onStarted, fail));
}

}  // namespace

void PlayFabManager::GetCatalogItems(const Text& catalog, Reply<GetCatalogItemsResult> handler) {
    if (!Session().IsLoggedIn()) {
        const PlayFabError error = NotLoggedInError();
        return Inform(handler, nullptr, &error);
    }
    Json::Object request;
    if (catalog) request["CatalogVersion"] = *catalog;
    SendOn(Session(), "GetCatalogItems", request, Reading(std::move(handler)));
}

void PlayFabManager::GetDefaultCatalog(Handler<const Catalog*> handler) {
    if (Store::defaultCatalog()) return Inform(handler, Store::defaultCatalog());
    GetCatalogItems({}, [handler](const GetCatalogItemsResult* result, const PlayFabError* error) {
        result ? Store::SetDefaultCatalog(result->Catalog) : LogCatalogError(*error);
        Inform(handler, Store::defaultCatalog());
    });
}

void PlayFabManager::GetDefaultCatalogItem(const std::string& itemId, Handler<const CatalogItem*> handler) {
    GetDefaultCatalog([=](const Catalog*) { Inform(handler, Store::GetItemFromDefaultCatalog(itemId)); });
}

void PlayFabManager::GetDefaultCatalogItem(const StoreItem& storeItem,
                                           Handler<const StoreItem&, const CatalogItem*> handler) {
    GetDefaultCatalogItem(storeItem.ItemId, [=](const CatalogItem* item) { Inform(handler, storeItem, item); });
}

void PlayFabManager::GetCatalogItem(const Text& catalogID, const std::string& itemID,
                                    Handler<const CatalogItem*> handler) {
    GetCatalogItems(catalogID, [=](const GetCatalogItemsResult* result, const PlayFabError* error) {
        if (result) return Inform(handler, FindItem(result->Catalog, itemID));
        LogCatalogError(*error);
        const CatalogItem blank;
        Inform(handler, &blank);
    });
}

void PlayFabManager::GetRealMoneyCatalogItems(Handler<const Catalog&> handler) {
    GetDefaultCatalog([handler](const Catalog* catalog) {
        Catalog items;
        if (catalog) std::ranges::copy_if(*catalog, std::back_inserter(items), CostsRealMoney);
        Inform(handler, items);
    });
}

void PlayFabManager::GetRealMoneyCatalogItemIds(Handler<const Ids&> handler) {
    GetRealMoneyCatalogItems([handler](const Catalog& items) {
        Ids ids;
        for (const CatalogItem& item : items) ids.push_back(item.ItemId);
        Inform(handler, ids);
    });
}

void PlayFabManager::GetRealMoneyCatalogItem(const std::string& itemId, Handler<const CatalogItem*> handler) {
    if (itemId.empty()) return Inform(handler, nullptr);
    GetDefaultCatalogItem(itemId, [handler](const CatalogItem* item) {
        Inform(handler, item && CostsRealMoney(*item) ? item : nullptr);
    });
}

void PlayFabManager::GetStoreItems(const std::string& storeId, Reply<GetStoreItemsResult> handler) {
    SendIfLoggedIn("GetStoreItems", Json::Object{{"StoreId", storeId}}, std::move(handler));
}

void PlayFabManager::GetStore(const std::string& storeIdentifier, Handler<const PlayfabStore*> handler) {
    if (StoreCache->contains(storeIdentifier)) return Inform(handler, &StoreCache->at(storeIdentifier));
    GetStoreItems(storeIdentifier, [=](const GetStoreItemsResult* result, const PlayFabError* error) {
        if (result) return Inform(handler, &StoreCache->try_emplace(storeIdentifier, *result).first->second);
        Log::Error("Store Id = " + storeIdentifier + "  GetStore: " + error->ErrorMessage);
        Inform(handler, nullptr);
    });
}

void PlayFabManager::GetStores(const Ids& storeIdentifiers, Handler<const Stores&> handler) {
    StartGetStores(sharedManager(), storeIdentifiers, std::move(handler));
}

std::string PlayFabManager::GetFacebookPurchaseItemURL(const CatalogItem& item) {
    return ProductPage("none", item.CatalogVersion, item.ItemId);
}

std::string PlayFabManager::GetFacebookPurchaseItemURL(const PlayfabStore& store, const StoreItem& item) {
    return ProductPage(store.storeId(), store.catalogVersion(), item.ItemId);
}

void PlayFabManager::PurchaseItem(const std::string& storeId, const std::string& itemId, const std::string& currency,
                                  int quantity, int price, ItemsHandler handler) {
    if (quantity != 1) return PurchaseByOrder(itemId, quantity, handler);
    PurchaseItem(storeId, itemId, currency, price,
                 [handler](const PurchaseItemResult* result, const PlayFabError* error) {
                     error ? ReloadInventory() : SyncCurrency();  // the answer may get lost after the work
                     if (error) return Inform(handler, Items(), error->ErrorMessage);
                     Inform(handler, result->Items, std::nullopt);
                 });
}

void PlayFabManager::PurchaseItem(const std::string& storeId, const std::string& itemId, const std::string& currency,
                                  int price, Reply<PurchaseItemResult> handler) {
    Json::Object request{{"ItemId", itemId}, {"Price", price}, {"VirtualCurrency", currency}};
    if (!storeId.empty()) request["StoreId"] = storeId;
    SendIfLoggedIn("PurchaseItem", request, std::move(handler));
}

void PlayFabManager::StartPurchase(int quantity, const std::string& itemId, Reply<StartPurchaseResult> handler) {
    Json::List lines;
    for (int left = quantity; left > 0; left -= kLargestOrderLine)
        lines.push_back(Json::Object{{"ItemId", itemId}, {"Quantity", std::min(left, kLargestOrderLine)}});
    SendIfLoggedIn("StartPurchase", Json::Object{{"CatalogVersion", MainStoreId}, {"Items", lines}},
                   std::move(handler));
}

void PlayFabManager::PayForPurchase(const StartPurchaseResult& startPurchaseResult, Reply<EmptyResult> handler) {
    Json::Object request{{"OrderId", startPurchaseResult.OrderId}, {"Currency", kGems}};
    const std::vector<PaymentOption>& options = startPurchaseResult.PaymentOptions;
    if (const auto option = std::ranges::find(options, kGems, &PaymentOption::Currency); option != options.end())
        request["ProviderName"] = option->ProviderName;
    Send("PayForPurchase", request, std::move(handler));
}

void PlayFabManager::ConfirmPurchase(const std::string& orderId, Reply<PurchaseItemResult> handler) {
    Send("ConfirmPurchase", Json::Object{{"OrderId", orderId}}, std::move(handler));
}

int PlayFabManager::GetAdditionalCoinsRequired(const StoreItem& storeItem) {
    return std::max(0, Sum(storeItem.VirtualCurrencyPrices.at(kGems), -std::int64_t{CoinBalance()}));
}

void PlayFabManager::DumpPurchases() {
    std::string text = PurchasedItems().empty() ? "Purchases:\n\tNone" : "Purchases:";
    for (const std::string& id : PurchasedItems()) text += "\n\t" + id;
    Log::Warning(text);
}
