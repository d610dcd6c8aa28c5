#include "engine/system/database.h"

#include <sqlite3.h>

#include "engine/core/format.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr int kLockWaitMilliseconds = 250;

int BindValue(sqlite3_stmt* statement, int place, const Database::Value& value) {
    if (const auto* integer = std::get_if<long long>(&value)) return sqlite3_bind_int64(statement, place, *integer);
    if (const auto* number = std::get_if<double>(&value)) return sqlite3_bind_double(statement, place, *number);
    if (const auto* text = std::get_if<std::string>(&value))
        return sqlite3_bind_text64(statement, place, text->data(), text->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    return sqlite3_bind_null(statement, place);
}

Database::Value ColumnValue(sqlite3_stmt* statement, int column) {
    switch (sqlite3_column_type(statement, column)) {
        case SQLITE_NULL: return {};
        case SQLITE_INTEGER: return sqlite3_column_int64(statement, column);
        case SQLITE_FLOAT: return sqlite3_column_double(statement, column);
    }
    const unsigned char* bytes = sqlite3_column_text(statement, column);
    return std::string(bytes, bytes + sqlite3_column_bytes(statement, column));
}

}  // namespace

void Database::Closer::operator()(sqlite3* connection) const { sqlite3_close(connection); }
void Database::Closer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Database::Database(const fs::path& file) {
    std::error_code reportedByOpening;
    fs::create_directories(file.parent_path(), reportedByOpening);
    sqlite3* connection = nullptr;
    const int result = sqlite3_open(file.c_str(), &connection);
    _connection.reset(connection);
    Check(result);
    sqlite3_busy_timeout(connection, kLockWaitMilliseconds);
    Run("PRAGMA synchronous = NORMAL");
    Run("PRAGMA journal_mode = WAL");
}

std::vector<Database::Row> Database::Run(const char* sql, std::initializer_list<Value> values) {
    sqlite3_stmt* statement = Prepared(sql);
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> rewind(statement, sqlite3_reset);
    int place = 0;
    for (const Value& value : values) Check(BindValue(statement, ++place, value));

    std::vector<Row> rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int i = 0; i < sqlite3_column_count(statement); ++i) row.push_back(ColumnValue(statement, i));
    }
    Check(result);
    return rows;
}

void Database::Transaction(const std::function<void()>& work) {
    Run("BEGIN IMMEDIATE");
    try {
        work();
        Run("COMMIT");
    } catch (...) {
        sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

fs::path Database::SetAside(const fs::path& file) {
    std::string aside;
    for (int number = 1; aside.empty() || fs::exists(aside); ++number)
        aside = Format("{0}.damaged-{1}", file.string(), number);
    std::error_code mayBeMissing;
    for (const char* ending : {"-wal", "-shm"}) fs::rename(file.string() + ending, aside + ending, mayBeMissing);
    fs::rename(file, aside);
    return aside;
}

sqlite3_stmt* Database::Prepared(const char* sql) {
    if (const auto found = _statements.find(sql); found != _statements.end()) return found->second.get();
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(_connection.get(), sql, -1, &statement, nullptr));
    _statements[sql].reset(statement);
    return statement;
}

void Database::Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_DONE) return;
    throw DatabaseError(sqlite3_errmsg(_connection.get()), result == SQLITE_CORRUPT || result == SQLITE_NOTADB);
}

}  // namespace engine
