#pragma once

#include <filesystem>
#include <functional>
#include <initializer_list>
#include <memory>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/ref.h"

namespace engine {

class DatabaseConnection;

class DatabaseError : public std::runtime_error {
public:
    DatabaseError(const std::string& message, bool damaged) : std::runtime_error(message), isDamage(damaged) {}

    bool isDamage;  // the file's content is at fault, not the disk or another process
};

// An SQLite file that looks after itself. A kill loses no finished transaction. Beside it lies its last good copy,
// NAME.last-good, renewed on opening and at the quit, and only from a file that has just passed a check.
// Every failure throws DatabaseError.
class Database : public Trackable {
public:
    using Value = std::variant<std::monostate, long long, double, std::string>;
    using Row = std::vector<Value>;

    // Makes the file and its folder if nothing is stored yet. A file that is damaged, emptied or gone gives way to the
    // copy, and what is left of it stays as NAME.damaged-N. One that can't be read at a second try is left alone and
    // reported as UnreadableData, which ends the program.
    // `probe` is a query that any sound file with tables answers: it finds damage to the names of the columns.
    explicit Database(std::filesystem::path file, const char* probe = nullptr);
    Database(const Database&) = delete;
    ~Database() override;

    // False only if there is certainly nothing to lose: no copy, and no file, or one that never got a table.
    static bool IsStored(const std::filesystem::path& file);
    // The copy has taken the file's place: what was stored since the copy was made is gone.
    bool WasRestored() const { return _wasRestored; }

    // One statement, with a value for each "?". Statements are prepared once and kept.
    std::vector<Row> Run(const char* sql, std::initializer_list<Value> values = {});
    // All that `work` runs, or, if it throws, nothing.
    void Transaction(const std::function<void()>& work);

    // Reads the whole file as it is on the disk, and throws if it isn't sound.
    void Verify() const;
    // For damage that shows in mid-run: opens the file anew, as the constructor does, but a failure only throws.
    void Reopen();
    // Around a deletion that must be for good. A copy that can't be renewed is logged, and the old one stays.
    void DropCopy();
    // Brings the file back first, if it has been deleted since it was opened.
    void RenewCopy();

private:
    void OpenChecked();
    void SetAside(const std::filesystem::path& file, const DatabaseError& damage);
    void Restore();
    void WriteDeletedFile();
    DatabaseConnection& Connection();

    const std::filesystem::path _file;
    const char* _probe;
    std::unique_ptr<DatabaseConnection> _connection;
    bool _wasRestored = false;
};

}  // namespace engine
