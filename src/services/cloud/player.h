#pragma once

#include "services/cloud/content.h"

namespace services::cloud {

// What a player holds of one catalog item; never two of the same.
struct ItemInstance {
    Json ToJson() const;

    std::string instanceId, itemId, catalogVersion;
    std::optional<int> remainingUses;
    UtcTime purchaseDate;
    std::optional<UtcTime> expiration;
    std::string unitCurrency;  // empty unless it was bought
    int unitPrice = 0;
    Json customData;  // texts by name, or null
};

struct Price {
    std::string currency;
    int amount = 0;
};

// One account's rows. Every call reads or writes the tables, inside the request's transaction.
class Player {
public:
    explicit Player(std::string id) : _id(std::move(id)) {}
    // With all that a new account starts with, and no link yet.
    static Player Create();

    const std::string& Id() const { return _id; }
    std::string DisplayName() const;  // empty until one is chosen
    std::vector<std::string> Tags() const;
    void RequireDeveloper() const;  // refuses a player without the tag "Debug"

    // For what must count once, however often it is sent. Only the newest few thousand ids of a kind are remembered;
    // the empty id is new each time.
    bool IsFirstTime(const std::string& kind, const std::string& id);

    std::optional<std::string> Data(const std::string& key) const;
    void SetData(const std::string& key, const std::string& value);
    void RemoveData(const std::string& key);
    Json AllData() const;  // by key: "Value", "LastUpdated", "Permission"

    std::optional<int> Statistic(const std::string& name) const;
    void SetStatistic(const std::string& name, int value);
    void AddToStatistic(const std::string& name, int change);  // stops at the ends of 32 bits
    Json AllStatistics() const;                                // by name

    int Balance(const std::string& currency) const;
    // Both return the new balance. It stops at the end of 32 bits; to spend more than there is, is refused.
    int Credit(const std::string& currency, int amount);
    int Spend(const Price& price);
    int AddGems(int amount) { return Credit(kGems, amount); }
    Json AllBalances() const;  // by currency

    // What has run out is kept apart, so that a clock that is set back finds it again.
    std::vector<ItemInstance> Inventory() const;
    std::vector<ItemInstance> ExpiredItems() const;
    // The item as it is held afterwards, with this price; then each kind of item in its bundle, without one.
    std::vector<ItemInstance> Grant(const CatalogItem& item, const Price& paid = {});
    // Writes its uses, expiration and custom data.
    void Update(const ItemInstance& instance);
    void Remove(const ItemInstance& instance);

private:
    std::vector<ItemInstance> AllItems() const;
    ItemInstance Hold(const CatalogItem& item, const Price& paid);

    std::string _id;
};

}  // namespace services::cloud
