#pragma once

#include <optional>

#include "engine/core/clock.h"
#include "engine/system/database.h"

// cloud.db, opened by the first request.
namespace services::cloud {

using Row = engine::Database::Row;
using Values = std::initializer_list<engine::Database::Value>;

// A feature's tables, as the statements that make them. Each runs once on a file, in order: to change the tables, add
// a statement at the end, and never alter one that has shipped. A file that has had more of them is left alone.
//     const Schema prizesSchema("prizes", {"CREATE TABLE prizes (account TEXT NOT NULL REFERENCES accounts, ...)"});
struct Schema {
    Schema(const std::string& feature, std::vector<const char*> statements);
};

void InTransaction(const std::function<void()>& work);

// Only inside a transaction, as every request is. With a value for each "?".
std::vector<Row> Run(const char* sql, Values values = {});
std::optional<Row> FirstRow(const char* sql, Values values = {});

inline long long NumberIn(const Row& row, int column) { return std::get<long long>(row.at(column)); }
inline const std::string& TextIn(const Row& row, int column) { return std::get<std::string>(row.at(column)); }
inline bool IsNullIn(const Row& row, int column) { return row.at(column).index() == 0; }

// Times are stored as milliseconds since 1970.
inline long long Stored(engine::UtcTime time) { return time.time_since_epoch().count(); }
inline long long StoredNow() { return Stored(engine::Clock::UtcNow()); }
inline engine::UtcTime TimeIn(const Row& row, int column) {
    return engine::UtcTime(engine::Duration(NumberIn(row, column)));
}

}  // namespace services::cloud
