#include "engine/system/database_connection.h"

#include <sqlite3.h>

#include <cstring>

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

void DatabaseConnection::Closer::operator()(sqlite3* connection) const { sqlite3_close(connection); }
void DatabaseConnection::Closer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

DatabaseConnection::DatabaseConnection(const fs::path& file, IfMissing ifMissing) {
    const int flags = SQLITE_OPEN_READWRITE | (ifMissing == IfMissing::Create ? SQLITE_OPEN_CREATE : 0);
    sqlite3* handle = nullptr;
    const int result = sqlite3_open_v2(file.c_str(), &handle, flags, nullptr);
    _handle.reset(handle);
    Check(result);
    if (sqlite3_db_readonly(handle, "main") == 1) throw DatabaseError("it is write-protected", false);
    sqlite3_busy_timeout(handle, kLockWaitMilliseconds);
}

std::vector<Database::Row> DatabaseConnection::Run(const char* sql, std::initializer_list<Database::Value> values) {
    sqlite3_stmt* statement = Prepared(sql);
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> rewind(statement, sqlite3_reset);
    int place = 0;
    for (const Database::Value& value : values) Check(BindValue(statement, ++place, value));

    std::vector<Database::Row> rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        Database::Row& row = rows.emplace_back();
        for (int i = 0; i < sqlite3_column_count(statement); ++i) row.push_back(ColumnValue(statement, i));
    }
    Check(result);
    return rows;
}

void DatabaseConnection::RollBack() { sqlite3_exec(_handle.get(), "ROLLBACK", nullptr, nullptr, nullptr); }

void DatabaseConnection::Verify(const char* probe) {
    ReadEveryByte();
    _verifying = true;
    const std::string finding = std::get<std::string>(Run("PRAGMA integrity_check(1)").at(0).at(0));
    if (finding != "ok") throw DatabaseError(finding.substr(finding.rfind('\n') + 1), true);
    if (probe && !Run("SELECT 1 FROM sqlite_schema LIMIT 1").empty()) Run(probe);
    _verifying = false;
}

// SQLite's own check takes a failing disk for damage, and a file that claims a later format for a sound one.
void DatabaseConnection::ReadEveryByte() {
    constexpr int kChunk = 1 << 16, kWriteVersionByte = 18, kLatestWriteVersion = 2;
    sqlite3_file* file = nullptr;
    Check(sqlite3_file_control(_handle.get(), "main", SQLITE_FCNTL_FILE_POINTER, &file));
    std::vector<unsigned char> bytes(kChunk);
    int result = SQLITE_OK;
    for (sqlite3_int64 offset = 0; result == SQLITE_OK; offset += kChunk) {
        result = file->pMethods->xRead(file, bytes.data(), kChunk, offset);
        if (result != SQLITE_OK && result != SQLITE_IOERR_SHORT_READ)
            throw DatabaseError(sqlite3_errstr(SQLITE_IOERR), false);
        if (offset == 0 && bytes[kWriteVersionByte] > kLatestWriteVersion)
            throw DatabaseError("its header is garbled", true);
    }
}

void DatabaseConnection::CopyTo(const fs::path& file) {
    DatabaseConnection copy(file, IfMissing::Create);
    copy.Run("PRAGMA journal_mode = OFF");
    sqlite3_backup* backup = sqlite3_backup_init(copy._handle.get(), "main", _handle.get(), "main");
    if (!backup) copy.Check(SQLITE_ERROR);
    const int result = sqlite3_backup_step(backup, -1);
    copy.Check(sqlite3_backup_finish(backup));
    if (result != SQLITE_DONE) throw DatabaseError(sqlite3_errstr(result), false);
}

sqlite3_stmt* DatabaseConnection::Prepared(const char* sql) {
    if (const auto found = _statements.find(sql); found != _statements.end()) return found->second.get();
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(_handle.get(), sql, -1, &statement, nullptr));
    _statements[sql].reset(statement);
    return statement;
}

void DatabaseConnection::Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_DONE) return;
    std::string message = sqlite3_errmsg(_handle.get());
    const int cause = sqlite3_system_errno(_handle.get());
    if (cause != 0 && (result == SQLITE_IOERR || result == SQLITE_CANTOPEN))
        message += Format(": {0}", std::strerror(cause));
    // The statements of the check are right, so there a plain error is the file's too.
    throw DatabaseError(message,
                        result == SQLITE_CORRUPT || result == SQLITE_NOTADB || (_verifying && result == SQLITE_ERROR));
}

}  // namespace engine
