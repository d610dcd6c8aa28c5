#include "services/cloud/tables.h"

#include "engine/core.h"
#include "engine/system/files.h"

namespace services::cloud {
namespace {

// What no login can do without. Only what every file has had from the first: one that lacks any of it counts as
// damaged.
constexpr const char* kProbe = R"(SELECT
    v.feature, v.version, a.id, a.created, a.display_name, a.push_token, l.kind, l.identity, l.account,
    t.account, t.tag, h.account, h.kind, h.number, h.id, u.account, u.key, u.value, u.updated,
    s.account, s.name, s.value, b.account, b.currency, b.amount, o.account, o.name, o.json,
    i.instance, i.account, i.item, i.catalog, i.uses, i.bought, i.expires, i.currency, i.price, i.custom_data
FROM versions v, accounts a, links l, tags t, handled h, user_data u, statistics s, balances b, settings o, inventory i
LIMIT 0)";

std::map<std::string, std::vector<const char*>>& Schemas() {
    static std::map<std::string, std::vector<const char*>> schemas;
    return schemas;
}

void Upgrade(Database& database) {
    database.Run("CREATE TABLE IF NOT EXISTS versions (feature TEXT PRIMARY KEY, version INTEGER NOT NULL) STRICT");
    std::map<std::string, long long> versions;
    for (const Row& row : database.Run("SELECT feature, version FROM versions")) {
        const auto known = Schemas().find(TextIn(row, 0));
        if (known == Schemas().end() || NumberIn(row, 1) > std::ssize(known->second))
            throw DatabaseError("cloud.db was written by a newer version of the game", false);
        versions[TextIn(row, 0)] = NumberIn(row, 1);
    }
    for (const auto& [feature, statements] : Schemas())
        for (long long next = versions[feature]; next < std::ssize(statements); ++next) {
            database.Run(statements[next]);
            database.Run("INSERT OR REPLACE INTO versions VALUES (?, ?)", {feature, next + 1});
        }
}

struct Storage {
    void Open() {
        isReady = false;
        database.reset();
        database.emplace(Files::PathOf(Folder::Persistent, "cloud.db"), kProbe);
        database->Run("PRAGMA foreign_keys = ON");
        database->Transaction([&] { Upgrade(*database); });
        isReady = true;
    }

    std::optional<Database> database;
    bool isReady = false;
};

Global<Storage> storage;

}  // namespace

Schema::Schema(const std::string& feature, std::vector<const char*> statements) {
    Schemas()[feature] = std::move(statements);
}

void InTransaction(const std::function<void()>& work) {
    if (!storage->isReady) storage->Open();
    try {
        storage->database->Transaction(work);
    } catch (const DatabaseError& error) {
        // Opening it again checks it, and goes back to the last good copy.
        if (error.isDamage) storage->isReady = false;
        throw;
    }
}

std::vector<Row> Run(const char* sql, Values values) { return storage->database.value().Run(sql, values); }

std::optional<Row> FirstRow(const char* sql, Values values) {
    std::vector<Row> rows = Run(sql, values);
    return rows.empty() ? std::nullopt : std::optional(std::move(rows.front()));
}

}  // namespace services::cloud
