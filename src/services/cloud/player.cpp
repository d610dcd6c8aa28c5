#include "services/cloud/player.h"

#include "engine/system/unicode.h"
#include "services/cloud/request.h"
#include "services/cloud/secrets.h"
#include "services/cloud/tables.h"
#include "services/service_settings.h"

namespace services::cloud {
namespace {

constexpr int kRememberedIds = 2000;

const Schema playersSchema("players", {
                                          R"(CREATE TABLE accounts (
        id TEXT PRIMARY KEY, created INTEGER NOT NULL, display_name TEXT NOT NULL DEFAULT '', push_token TEXT
    ) STRICT, WITHOUT ROWID)",
                                          R"(CREATE TABLE tags (
        account TEXT NOT NULL REFERENCES accounts, tag TEXT NOT NULL, PRIMARY KEY (account, tag)
    ) STRICT, WITHOUT ROWID)",
                                          R"(CREATE TABLE handled (
        account TEXT NOT NULL REFERENCES accounts, kind TEXT NOT NULL, number INTEGER NOT NULL, id TEXT NOT NULL,
        PRIMARY KEY (account, kind, number), UNIQUE (account, kind, id)
    ) STRICT, WITHOUT ROWID)",
                                          R"(CREATE TABLE user_data (
        account TEXT NOT NULL REFERENCES accounts, key TEXT NOT NULL, value TEXT NOT NULL, updated INTEGER NOT NULL,
        PRIMARY KEY (account, key)
    ) STRICT)",
                                          R"(CREATE TABLE statistics (
        account TEXT NOT NULL REFERENCES accounts, name TEXT NOT NULL, value INTEGER NOT NULL,
        PRIMARY KEY (account, name)
    ) STRICT, WITHOUT ROWID)",
                                          R"(CREATE TABLE balances (
        account TEXT NOT NULL REFERENCES accounts, currency TEXT NOT NULL, amount INTEGER NOT NULL CHECK (amount >= 0),
        PRIMARY KEY (account, currency)
    ) STRICT, WITHOUT ROWID)",
                                          R"(CREATE TABLE inventory (
        instance TEXT NOT NULL UNIQUE, account TEXT NOT NULL REFERENCES accounts, item TEXT NOT NULL,
        catalog TEXT NOT NULL, uses INTEGER CHECK (uses > 0), bought INTEGER NOT NULL, expires INTEGER,
        currency TEXT NOT NULL, price INTEGER NOT NULL CHECK (price >= 0), custom_data TEXT NOT NULL DEFAULT 'null',
        UNIQUE (account, item)
    ) STRICT)",
                                      });

int Saturated(long long number) { return static_cast<int>(std::clamp<long long>(number, kLeastInt, kMostInt)); }

Json NumbersByName(const std::vector<Row>& rows) {
    Json numbers = Json::Object();
    for (const Row& row : rows) numbers.Set(TextIn(row, 0), NumberIn(row, 1));
    return numbers;
}

Database::Value OrNull(const std::optional<int>& number) {
    return number ? Database::Value(*number) : Database::Value();
}
Database::Value OrNull(const std::optional<UtcTime>& time) {
    return time ? Database::Value(Stored(*time)) : Database::Value();
}

bool HasRunOut(const ItemInstance& instance) { return instance.expiration && *instance.expiration <= Clock::UtcNow(); }

}  // namespace

Json ItemInstance::ToJson() const {
    Json json = Json::Object{{"ItemId", itemId},
                             {"ItemInstanceId", instanceId},
                             {"CatalogVersion", catalogVersion},
                             {"PurchaseDate", IsoText(purchaseDate)},
                             {"UnitPrice", unitPrice}};
    // An item may have left the catalog since.
    if (const CatalogItem* item = Catalog::Named(catalogVersion).Find(itemId)) {
        json.Set("ItemClass", item->itemClass);
        json.Set("DisplayName", item->displayName);
    }
    if (remainingUses) json.Set("RemainingUses", *remainingUses);
    if (expiration) json.Set("Expiration", IsoText(*expiration));
    if (!unitCurrency.empty()) json.Set("UnitCurrency", unitCurrency);
    if (!customData.IsNull()) json.Set("CustomData", customData);
    return json;
}

Player Player::Create() {
    Player player(Unicode::ToUpper(RandomHex(16)));
    Run("INSERT INTO accounts (id, created) VALUES (?, ?)", {player._id, StoredNow()});

    const NewAccount& start = NewAccount::Get();
    for (const auto& [currency, amount] : start.VirtualCurrency) player.Credit(currency, amount);
    for (const NewAccount::Stock& stock : start.Inventory)
        for (int i = 0; i < stock.RemainingUses; ++i) player.Grant(Catalog::Main().Item(stock.ItemId));
    for (const auto& [name, value] : start.Statistics) player.SetStatistic(name, value);
    for (const auto& [key, value] : start.UserData) player.SetData(key, value);
    for (const std::string& tag : start.Tags) Run("INSERT OR IGNORE INTO tags VALUES (?, ?)", {player._id, tag});

    player.SetStatistic("FirstSessionDay", Saturated(StoredNow() / 1000));
    player.SetData("sessionCount", "0");
    for (const char* key : {"firstSession", "lastSession"}) player.SetData(key, IsoText(Clock::UtcNow()));
    return player;
}

std::string Player::DisplayName() const {
    return TextIn(Run("SELECT display_name FROM accounts WHERE id = ?", {_id}).at(0), 0);
}

// The tags of the settings aren't stored: they go when the setting goes.
std::vector<std::string> Player::Tags() const {
    std::set<std::string> tags;
    for (const Row& row : Run("SELECT tag FROM tags WHERE account = ?", {_id})) tags.insert(TextIn(row, 0));
    if (const Json& added = SettingsOf("backEnd")["playerTags"]; added.IsList())
        for (const Json& tag : added.Items()) tags.insert(tag.ToText());
    return {tags.begin(), tags.end()};
}

void Player::RequireDeveloper() const {
    if (std::ranges::count(Tags(), "Debug") == 0)
        throw Refusal(CloudErrorCode::NotAuthorized, "This is for players with the tag Debug");
}

bool Player::IsFirstTime(const std::string& kind, const std::string& id) {
    if (id.empty()) return true;
    if (FirstRow("SELECT 1 FROM handled WHERE account = ? AND kind = ? AND id = ?", {_id, kind, id})) return false;
    const auto last =
        FirstRow("SELECT number FROM handled WHERE account = ? AND kind = ? ORDER BY number DESC LIMIT 1", {_id, kind});
    const long long number = last ? NumberIn(*last, 0) + 1 : 1;
    Run("INSERT INTO handled VALUES (?, ?, ?, ?)", {_id, kind, number, id});
    Run("DELETE FROM handled WHERE account = ? AND kind = ? AND number <= ?", {_id, kind, number - kRememberedIds});
    return true;
}

std::optional<std::string> Player::Data(const std::string& key) const {
    const auto row = FirstRow("SELECT value FROM user_data WHERE account = ? AND key = ?", {_id, key});
    return row ? std::optional(TextIn(*row, 0)) : std::nullopt;
}

void Player::SetData(const std::string& key, const std::string& value) {
    Run("INSERT INTO user_data VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET value = ?3, updated = ?4 "
        "WHERE value <> ?3",
        {_id, key, value, StoredNow()});
}

void Player::RemoveData(const std::string& key) {
    Run("DELETE FROM user_data WHERE account = ? AND key = ?", {_id, key});
}

Json Player::AllData() const {
    Json data = Json::Object();
    for (const Row& row : Run("SELECT key, value, updated FROM user_data WHERE account = ? ORDER BY key", {_id}))
        data.Set(TextIn(row, 0),
                 Json::Object{
                     {"Value", TextIn(row, 1)}, {"LastUpdated", IsoText(TimeIn(row, 2))}, {"Permission", "Private"}});
    return data;
}

std::optional<int> Player::Statistic(const std::string& name) const {
    const auto row = FirstRow("SELECT value FROM statistics WHERE account = ? AND name = ?", {_id, name});
    return row ? std::optional(Saturated(NumberIn(*row, 0))) : std::nullopt;
}

void Player::SetStatistic(const std::string& name, int value) {
    Run("INSERT OR REPLACE INTO statistics VALUES (?, ?, ?)", {_id, name, value});
}

void Player::AddToStatistic(const std::string& name, int change) {
    SetStatistic(name, Saturated(0LL + Statistic(name).value_or(0) + change));
}

Json Player::AllStatistics() const {
    return NumbersByName(Run("SELECT name, value FROM statistics WHERE account = ? ORDER BY name", {_id}));
}

int Player::Balance(const std::string& currency) const { return AllBalances()[currency].Or(0); }

int Player::Credit(const std::string& currency, int amount) {
    const int balance = Saturated(0LL + Balance(currency) + amount);
    Run("INSERT OR REPLACE INTO balances VALUES (?, ?, ?)", {_id, currency, balance});
    return balance;
}

int Player::Spend(const Price& price) {
    if (price.amount > Balance(price.currency)) throw Refusal(CloudErrorCode::InsufficientFunds, "Insufficient funds");
    return Credit(price.currency, -price.amount);
}

Json Player::AllBalances() const {
    return NumbersByName(Run("SELECT currency, amount FROM balances WHERE account = ? ORDER BY currency", {_id}));
}

std::vector<ItemInstance> Player::AllItems() const {
    std::vector<ItemInstance> items;
    for (const Row& row : Run("SELECT instance, item, catalog, uses, bought, expires, currency, price, custom_data "
                              "FROM inventory WHERE account = ? ORDER BY rowid",
                              {_id}))
        items.push_back({.instanceId = TextIn(row, 0),
                         .itemId = TextIn(row, 1),
                         .catalogVersion = TextIn(row, 2),
                         .remainingUses = IsNullIn(row, 3) ? std::nullopt : std::optional(Saturated(NumberIn(row, 3))),
                         .purchaseDate = TimeIn(row, 4),
                         .expiration = IsNullIn(row, 5) ? std::nullopt : std::optional(TimeIn(row, 5)),
                         .unitCurrency = TextIn(row, 6),
                         .unitPrice = Saturated(NumberIn(row, 7)),
                         .customData = Json::Parse(TextIn(row, 8))});
    return items;
}

std::vector<ItemInstance> Player::Inventory() const {
    std::vector<ItemInstance> items = AllItems();
    std::erase_if(items, HasRunOut);
    return items;
}

std::vector<ItemInstance> Player::ExpiredItems() const {
    std::vector<ItemInstance> items = AllItems();
    std::erase_if(items, std::not_fn(HasRunOut));
    return items;
}

std::vector<ItemInstance> Player::Grant(const CatalogItem& item, const Price& paid) {
    std::vector<ItemInstance> granted{Hold(item, paid)};
    for (const auto& [currency, amount] : item.bundledCurrencies) Credit(currency, amount);
    for (const std::string& id : item.bundledItems) {
        const ItemInstance part = Grant(Catalog::Named(item.catalogVersion).Item(id)).front();
        std::erase_if(granted, [&](const ItemInstance& earlier) { return earlier.itemId == id; });
        granted.push_back(part);
    }
    return granted;
}

ItemInstance Player::Hold(const CatalogItem& item, const Price& paid) {
    const UtcTime now = Clock::UtcNow();
    ItemInstance instance{
        .instanceId = RandomHex(16), .itemId = item.id, .catalogVersion = item.catalogVersion, .purchaseDate = now};
    if (item.holding != Holding::None) {
        const std::vector<ItemInstance> held = AllItems();
        const auto before = std::ranges::find(held, item.id, &ItemInstance::itemId);
        if (before != held.end() && !HasRunOut(*before)) {
            instance = *before;
        } else {
            Run("INSERT OR REPLACE INTO inventory (instance, account, item, catalog, bought, currency, price) "
                "VALUES (?, ?, ?, ?, ?, ?, ?)",
                {instance.instanceId, _id, item.id, item.catalogVersion, Stored(now), paid.currency, paid.amount});
        }
        if (item.holding == Holding::Stack)
            instance.remainingUses = Saturated(instance.remainingUses.value_or(0) + 1LL);
        if (item.holding == Holding::Timed) instance.expiration = instance.expiration.value_or(now) + item.usagePeriod;
        Update(instance);
    }
    instance.unitCurrency = paid.currency;
    instance.unitPrice = paid.amount;
    return instance;
}

void Player::Update(const ItemInstance& instance) {
    Run("UPDATE inventory SET uses = ?, expires = ?, custom_data = ? WHERE account = ? AND instance = ?",
        {OrNull(instance.remainingUses), OrNull(instance.expiration), instance.customData.Dump(), _id,
         instance.instanceId});
}

void Player::Remove(const ItemInstance& instance) {
    Run("DELETE FROM inventory WHERE account = ? AND instance = ?", {_id, instance.instanceId});
}

}  // namespace services::cloud
