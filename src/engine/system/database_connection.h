#pragma once

#include <map>

#include "engine/system/database.h"

struct sqlite3;
struct sqlite3_stmt;

namespace engine {

// The bare SQLite file below a Database; nothing else uses this. Every failure throws DatabaseError.
class DatabaseConnection {
public:
    enum class IfMissing { Fail, Create };

    DatabaseConnection(const std::filesystem::path& file, IfMissing ifMissing);

    std::vector<Database::Row> Run(const char* sql, std::initializer_list<Database::Value> values = {});
    void RollBack();
    void Verify(const char* probe);
    // Into a file that isn't there yet. It is on the disk when this returns.
    void CopyTo(const std::filesystem::path& file);

private:
    struct Closer {
        void operator()(sqlite3* connection) const;
        void operator()(sqlite3_stmt* statement) const;
    };

    void ReadEveryByte();
    sqlite3_stmt* Prepared(const char* sql);
    void Check(int result) const;

    std::unique_ptr<sqlite3, Closer> _handle;
    std::map<std::string, std::unique_ptr<sqlite3_stmt, Closer>, std::less<>> _statements;
    bool _verifying = false;
};

}  // namespace engine
