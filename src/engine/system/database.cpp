/*
 * Keeps an SQLite file together with a last good copy of it. Opening checks the file; a damaged
 * one is set aside and the copy takes its place, and if that is damaged too, a new file is
 * created. The copy is renewed after the file has passed its check on opening, and again when
 * SavePoints announces the closing. Statements and transactions all go through the one connection
 * that Reopen sets up.
 */
#include "engine/system/database.h"

#include <thread>

#include "engine/core/format.h"
#include "engine/core/save_points.h"
#include "engine/system/data_folder.h"
#include "engine/system/database_connection.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using IfMissing = DatabaseConnection::IfMissing;

constexpr std::chrono::milliseconds kPauseBeforeSecondTry{100};
constexpr std::uintmax_t kPageSize = 4096;

fs::path CopyOf(const fs::path& file) { return file.string() + ".last-good"; }
fs::path DraftOf(const fs::path& file) { return file.string() + ".draft"; }

// A file whose state can't be found out counts as there, so that it isn't taken for a first start.
bool MayExist(const fs::path& file) {
    std::error_code error;
    return fs::status(file, error).type() != fs::file_type::not_found;
}

bool MayExceed(std::uintmax_t size, const fs::path& file) {
    std::error_code unknown;  // gives the largest number
    return MayExist(file) && fs::file_size(file, unknown) > size;
}

DatabaseConnection Verified(const fs::path& file, const char* probe) {
    std::error_code reportedByOpening;
    if (!MayExist(file)) throw DatabaseError("it is gone", true);
    // SQLite would accept an empty file as a new database, so this has to be asked before opening.
    if (fs::file_size(file, reportedByOpening) <= 1) throw DatabaseError("it is empty", true);
    DatabaseConnection connection(file, IfMissing::Fail);
    connection.Verify(probe);
    return connection;
}

// The copy is written under another name and then renamed, so that being killed halfway leaves the
// old copy whole.
void WriteCopy(DatabaseConnection& sound, const fs::path& file, const fs::path& copy) {
    fs::remove(DraftOf(file));
    sound.CopyTo(DraftOf(file));
    fs::rename(DraftOf(file), copy);
}

void KeepingOldCopyOnFailure(const fs::path& file, const Callback& renew) {
    try {
        renew();
    } catch (const std::runtime_error& error) {
        std::error_code mayBeMissing;
        fs::remove(DraftOf(file), mayBeMissing);
        Log::Warning(Format("The last good copy of {0} can't be renewed: {1}", file.filename().string(), error.what()));
    }
}

}  // namespace

Database::Database(fs::path file, const char* probe) : _file(std::move(file)), _probe(probe) {
    // Asked before Reopen, which may move files away or create them.
    const bool isStored = IsStored(_file);
    try {
        Reopen();
    } catch (const DatabaseError&) {
        // With nothing stored there is nothing to protect: the caller gets the error, and the
        // program isn't ended.
        if (!isStored) throw;
        std::this_thread::sleep_for(kPauseBeforeSecondTry);
        try {
            Reopen();
        } catch (const DatabaseError& error) {
            UnreadableData::Report(
                Format("{0} can't be opened ({1}). Nothing in it was changed; try again once that is put right.",
                       _file.string(), error.what()));
            throw;
        }
    }
    SavePoints::OnClosing().Add(this, &Database::RenewCopy);
}

Database::~Database() = default;

// A table takes a second page, in the file or still in the log.
bool Database::IsStored(const fs::path& file) {
    // In the log each page takes 4096 + 24 bytes after a header of 32. One page makes 4152, below
    // the limit of 8192, and two make 8272, above it.
    return MayExist(CopyOf(file)) || MayExceed(kPageSize, file) || MayExceed(2 * kPageSize, file.string() + "-wal");
}

std::vector<Database::Row> Database::Run(const char* sql, std::initializer_list<Value> values) {
    return Connection().Run(sql, values);
}

void Database::Transaction(const std::function<void()>& work) {
    // Takes the write lock at once, so that a busy database fails before `work` has done anything.
    // It stands outside the try: SQLite refuses a transaction inside another, and then only the
    // outer one rolls back.
    Run("BEGIN IMMEDIATE");
    try {
        work();
        Run("COMMIT");
    } catch (...) {
        if (_connection) _connection->RollBack();
        throw;
    }
}

// A connection of its own, since ours answers from memory.
void Database::Verify() const { Verified(_file, _probe); }

void Database::Reopen() {
    _connection.reset();
    try {
        OpenChecked();
        // OpenChecked found nothing sound, so a new file is made.
        if (!_connection) {
            fs::create_directories(_file.parent_path());
            _connection = std::make_unique<DatabaseConnection>(_file, IfMissing::Create);
        }
    } catch (const fs::filesystem_error& error) {
        throw DatabaseError(error.code().message(), false);
    }
    // With a write-ahead log, NORMAL waits for the disk at checkpoints and not at each commit. A
    // power cut can cost the last commits, but leaves the file consistent.
    Run("PRAGMA synchronous = NORMAL");
    Run("PRAGMA journal_mode = WAL");
    // The log would grow to four megabytes, many times the file. Much less, and too many commits wait for the disk.
    Run("PRAGMA wal_autocheckpoint = 600");
}

void Database::DropCopy() {
    std::error_code error;
    fs::remove(CopyOf(_file), error);
    if (error) throw DatabaseError(error.message(), false);
}

// A file deleted during play is first written back from the open connection. What gets copied has
// just been checked through a second connection, so damage never replaces a good copy.
void Database::RenewCopy() {
    KeepingOldCopyOnFailure(_file, [&] {
        if (_connection && !MayExist(_file)) WriteDeletedFile();
        DatabaseConnection verified = Verified(_file, _probe);
        WriteCopy(verified, _file, CopyOf(_file));
    });
}

// Leaves no connection where nothing sound is stored.
void Database::OpenChecked() {
    // False means damage, now set aside. Any other error goes on to the caller, with the file left
    // where it is.
    const auto open = [&](const fs::path& blamed) {
        try {
            _connection = std::make_unique<DatabaseConnection>(Verified(_file, _probe));
        } catch (const DatabaseError& error) {
            if (!error.isDamage) throw;
            SetAside(blamed, error);
        }
        return _connection != nullptr;
    };
    // An empty one is what a kill leaves of a file that was just being made.
    if (!MayExist(CopyOf(_file)) && !MayExceed(0, _file)) return;

    if (open(_file)) return KeepingOldCopyOnFailure(_file, [&] { WriteCopy(*_connection, _file, CopyOf(_file)); });
    if (!MayExist(CopyOf(_file))) return;
    Restore();
    // The file has just been made from the copy, so damage in it is blamed on the copy, which is
    // set aside. The file itself is then removed to make room for a new one.
    _wasRestored = open(CopyOf(_file));
    if (!_wasRestored) fs::remove(_file);
}

void Database::SetAside(const fs::path& file, const DatabaseError& damage) {
    std::string aside;
    // Takes the first free number: if damaged-1 exists, damaged-2.
    for (int number = 1; aside.empty() || fs::exists(aside); ++number)
        aside = Format("{0}.damaged-{1}", file.string(), number);
    // The log goes first: it must never meet another file under this name.
    for (const char* ending : {"-wal", "-shm", "-journal"})
        if (const std::string log = file.string() + ending; MayExist(log)) fs::rename(log, aside + ending);
    std::string message = Format("{0} was damaged ({1})", file.filename().string(), damage.what());
    if (MayExist(file)) {
        fs::rename(file, aside);
        message += " and is kept as " + fs::path(aside).filename().string();
    }
    // Asked after the renaming: when the copy itself was set aside, nothing is promised.
    Log::Error(message + (MayExist(CopyOf(_file)) ? "; its last good copy takes its place" : ""));
}

void Database::Restore() {
    // Copied, not moved, so that the last good copy is still there if this is interrupted.
    fs::copy_file(CopyOf(_file), DraftOf(_file), fs::copy_options::overwrite_existing);
    // The copy's permissions may come along, and it may be read-only.
    fs::permissions(DraftOf(_file), fs::perms::owner_write, fs::perm_options::add);
    fs::rename(DraftOf(_file), _file);
}

// The open connection still has all of it.
void Database::WriteDeletedFile() {
    fs::create_directories(_file.parent_path());
    // A log left under this name would otherwise be taken for the new file's.
    for (const char* ending : {"-wal", "-shm"}) fs::remove(_file.string() + ending);
    WriteCopy(*_connection, _file, _file);
}

DatabaseConnection& Database::Connection() {
    // Reached when a Reopen has failed: it drops the old connection before it tries.
    if (!_connection) throw DatabaseError("the file isn't open", true);
    return *_connection;
}

}  // namespace engine
