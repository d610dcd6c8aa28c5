#pragma once

#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace engine {

class DatabaseError : public std::runtime_error {
public:
    DatabaseError(const std::string& message, bool damaged) : std::runtime_error(message), isDamage(damaged) {}

    bool isDamage;  // the file's content is at fault, not the disk or another process
};

// An SQLite file with a write-ahead log: a kill loses no finished transaction. Every failure throws DatabaseError.
class Database {
public:
    using Value = std::variant<std::monostate, long long, double, std::string>;
    using Row = std::vector<Value>;

    // Makes the file and its folder if they are missing.
    explicit Database(const std::filesystem::path& file);

    // One statement, with a value for each "?". Statements are prepared once and kept.
    std::vector<Row> Run(const char* sql, std::initializer_list<Value> values = {});
    // All that `work` runs, or, if it throws, nothing.
    void Transaction(const std::function<void()>& work);

    // Renames a closed database and its log, so that a new one can take its place. Returns the new name.
    static std::filesystem::path SetAside(const std::filesystem::path& file);

private:
    struct Closer {
        void operator()(sqlite3* connection) const;
        void operator()(sqlite3_stmt* statement) const;
    };

    sqlite3_stmt* Prepared(const char* sql);
    void Check(int result) const;

    std::unique_ptr<sqlite3, Closer> _connection;
    std::map<std::string, std::unique_ptr<sqlite3_stmt, Closer>, std::less<>> _statements;
};

}  // namespace engine
