// Catalogs, stores, the inventory, and the three ways to buy: one item, an order, a paid product.

#include "services/cloud/player.h"
#include "services/cloud/request.h"
#include "services/cloud/secrets.h"
#include "services/cloud/tables.h"

namespace services::cloud {
namespace {

using enum CloudErrorCode;

constexpr int kMostInLine = 25, kMostLines = 40, kOpenOrders = 20;
constexpr const char* kGemProvider = "Gems";

const Schema goodsSchema("goods", {
                                      R"(CREATE TABLE orders (
        number INTEGER PRIMARY KEY, id TEXT NOT NULL UNIQUE, account TEXT NOT NULL REFERENCES accounts,
        lines TEXT NOT NULL, approved INTEGER NOT NULL DEFAULT 0
    ) STRICT)",
                                      R"(CREATE TABLE purchases (
        transaction_id TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts, item TEXT NOT NULL,
        cents INTEGER NOT NULL CHECK (cents >= 0), time INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID)",
                                  });

void RequireGems(const Json& request, std::string_view name) {
    if (Text(request, name) != kGems) throw Refusal(WrongVirtualCurrency, "Only gems can be spent here");
}

int PriceIn(const std::string& currency, const Amounts& prices) {
    if (const int* price = prices.Find(currency)) return *price;
    throw Refusal(WrongVirtualCurrency, "The item has no price in " + currency);
}

// At the store's price, if the request names one.
int GemPriceOf(const CatalogItem& item, const Json& request) {
    const std::string storeId = OptionalText(request, "StoreId");
    const Amounts* prices = storeId.empty() ? &item.prices : Store::Named(storeId).pricesOfItem.Find(item.id);
    if (!prices) throw Refusal(ItemNotFound, Format("{0} doesn't sell {1}", storeId, item.id));
    return PriceIn(kGems, *prices);
}

const Catalog& CatalogIn(const Json& request) { return Catalog::Named(OptionalText(request, "CatalogVersion")); }

Json GetCatalogItems(Player&, const Json& request) {
    Json answer;
    answer.Set("Catalog", CatalogIn(request).served);
    return answer;
}

Json GetStoreItems(Player&, const Json& request) { return Store::Named(Text(request, "StoreId")).served; }

Json GetInventory(Player& player, const Json&) {
    return Json::Object{{"Inventory", Json::From(player.Inventory())}, {"VirtualCurrency", player.AllBalances()}};
}

// What isn't counted has one use.
Json ConsumeItem(Player& player, const Json& request) {
    const int count = Whole(request, "ConsumeCount", 1);
    std::vector<ItemInstance> inventory = player.Inventory();
    const auto instance = std::ranges::find(inventory, Text(request, "ItemInstanceId"), &ItemInstance::instanceId);
    if (instance == inventory.end()) throw Refusal(ItemNotFound, "The player has no such item");
    const int left = instance->remainingUses.value_or(1) - count;
    if (left < 0) throw Refusal(NoRemainingUses, "The item has fewer uses left");
    instance->remainingUses = left;
    if (left == 0) {
        player.Remove(*instance);
    } else {
        player.Update(*instance);
    }
    return Json::Object{{"ItemInstanceId", instance->instanceId}, {"RemainingUses", left}};
}

Json PurchaseItem(Player& player, const Json& request) {
    RequireGems(request, "VirtualCurrency");
    const CatalogItem& item = CatalogIn(request).Item(Text(request, "ItemId"));
    const Price price{kGems, GemPriceOf(item, request)};
    if (Whole(request, "Price", 0) != price.amount) throw Refusal(WrongPrice, "That is not the item's price");
    player.Spend(price);
    return Json::Object{{"Items", Json::From(player.Grant(item, price))}};
}

struct OrderLine {
    std::string catalog, item;
    int quantity = 0, unitPrice = 0;
    JSON_FIELDS(catalog, item, quantity, unitPrice)
};

struct Order {
    std::string id;
    std::vector<OrderLine> lines;
    bool isApproved = false;

    int Total() const {
        long long total = 0;
        for (const OrderLine& line : lines) total += 1LL * line.quantity * line.unitPrice;
        if (total > kMostInt) throw Refusal(LimitExceeded, "The order is too large");
        return static_cast<int>(total);
    }
};

Order OrderIn(const Player& player, const Json& request) {
    const std::string id = Text(request, "OrderId");
    const auto row = FirstRow("SELECT lines, approved FROM orders WHERE id = ? AND account = ?", {id, player.Id()});
    if (!row) throw Refusal(OrderNotFound, "There is no such open order");
    return {id, Json::Parse(TextIn(*row, 0)).As<std::vector<OrderLine>>(), NumberIn(*row, 1) != 0};
}

Json StartPurchase(Player& player, const Json& request) {
    const Json::List& lines = List(request, "Items");
    if (lines.empty() || lines.size() > kMostLines) RefuseValue("Items", Format("1 to {0} lines", kMostLines));
    Order order{.id = RandomHex(16)};
    for (const Json& line : lines) {
        const CatalogItem& item = CatalogIn(request).Item(Text(line, "ItemId"));
        order.lines.push_back(
            {item.catalogVersion, item.id, Whole(line, "Quantity", 1, kMostInLine), GemPriceOf(item, request)});
    }
    Run("INSERT INTO orders (id, account, lines) VALUES (?, ?, ?)",
        {order.id, player.Id(), Json::From(order.lines).Dump()});
    Run("DELETE FROM orders WHERE number IN (SELECT number FROM orders WHERE account = ? ORDER BY number DESC "
        "LIMIT -1 OFFSET ?)",
        {player.Id(), kOpenOrders});
    const Json option = Json::Object{{"Currency", kGems}, {"ProviderName", kGemProvider}, {"Price", order.Total()}};
    return Json::Object{{"OrderId", order.id}, {"PaymentOptions", Json::List{option}}};
}

// Only approves. The gems go when the goods come, so that an order which is never confirmed costs nothing.
Json PayForPurchase(Player& player, const Json& request) {
    RequireGems(request, "Currency");
    if (Text(request, "ProviderName") != kGemProvider) RefuseValue("ProviderName", "that of a payment option");
    const Order order = OrderIn(player, request);
    if (order.Total() > player.Balance(kGems)) throw Refusal(InsufficientFunds, "Insufficient funds");
    Run("UPDATE orders SET approved = 1 WHERE id = ?", {order.id});
    return Json::Object{{"OrderId", order.id}, {"PurchaseCurrency", kGems}, {"PurchasePrice", order.Total()}};
}

// Lists each unit with its price: the game adds these up.
Json ConfirmPurchase(Player& player, const Json& request) {
    const Order order = OrderIn(player, request);
    if (!order.isApproved) throw Refusal(InvalidOrderState, "The order has not been paid for");
    Run("DELETE FROM orders WHERE id = ?", {order.id});
    player.Spend({kGems, order.Total()});
    Json items = Json::List();
    for (const OrderLine& line : order.lines)
        for (int unit = 0; unit < line.quantity; ++unit)
            for (const ItemInstance& granted :
                 player.Grant(Catalog::Named(line.catalog).Item(line.item), {kGems, line.unitPrice}))
                items.Add(granted.ToJson());
    return Json::Object{{"OrderId", order.id}, {"Items", items}};
}

// From the purchase service, with "ItemId" and "TransactionId". A repeated one succeeds, with no "Items".
Json RedeemPurchase(Player& player, const Json& request) {
    const std::string transaction = Digest(Text(request, "TransactionId"));
    const CatalogItem& item = Catalog::Main().Item(Text(request, "ItemId"));
    const Price price{kRealMoney, PriceIn(kRealMoney, item.prices)};
    if (const auto before = FirstRow("SELECT account, item FROM purchases WHERE transaction_id = ?", {transaction})) {
        if (TextIn(*before, 0) != player.Id() || TextIn(*before, 1) != item.id)
            throw Refusal(ReceiptAlreadyUsed, "The transaction has paid for something else");
        return Json::Object{{"Items", Json::List()}};
    }
    Run("INSERT INTO purchases VALUES (?, ?, ?, ?, ?)", {transaction, player.Id(), item.id, price.amount, StoredNow()});
    return Json::Object{{"Items", Json::From(player.Grant(item, price))}};
}

Json GetContentDownloadUrl(Player&, const Json& request) {
    throw Refusal(ContentNotFound, "There is no content " + Text(request, "Key"));  // all art comes with the game
}

const Request goodsRequests[] = {
    {"GetCatalogItems", GetCatalogItems}, {"GetStoreItems", GetStoreItems},
    {"GetUserInventory", GetInventory},   {"ConsumeItem", ConsumeItem},
    {"PurchaseItem", PurchaseItem},       {"StartPurchase", StartPurchase},
    {"PayForPurchase", PayForPurchase},   {"ConfirmPurchase", ConfirmPurchase},
    {"RedeemPurchase", RedeemPurchase},   {"GetContentDownloadUrl", GetContentDownloadUrl},
};

}  // namespace
}  // namespace services::cloud
