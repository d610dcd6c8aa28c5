/*
 * Keeps the preferences in a map in memory, filled from a database table at the first use, so that
 * reading a value costs a lookup and no disk access. A change goes into the map at once and its
 * key into a set of changed keys. A commit, started by SavePoints or by Flush, writes those keys
 * in one transaction, or the whole table after a mass deletion or damage. If writing fails, the
 * set stays as it is and a later commit tries again.
 */
#include "engine/system/preferences.h"

#include <set>

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/save_points.h"
#include "engine/system/data_folder.h"
#include "engine/system/database.h"
#include "engine/system/files.h"

namespace engine {
namespace {

constexpr const char* kSelectAll = "SELECT key, value FROM preferences";
constexpr double kSecondsBetweenRetries = 2;

class Store : public Trackable {
public:
    Store() {
        SavePoints::OnCommit().Add(this, &Store::Commit);
        SavePoints::OnClosing().Add(this, &Store::MendFile);
    }

    // Apart from the constructor, since whoever listens to the log may ask for a preference.
    Store& Loaded() {
        // The flag is set before the load, so a preference asked for while Load reports an error
        // doesn't start a second load. Without a stored file nothing is opened here; the first
        // save does that.
        if (!std::exchange(_loaded, true) && Database::IsStored(_file)) Load();
        return *this;
    }

    template <class T>
    const T* Find(std::string_view key) const {
        // The map's std::less<> compares a string_view directly, so a lookup builds no string.
        const auto found = _values.find(key);
        return found == _values.end() ? nullptr : std::get_if<T>(&found->second);
    }
    bool Contains(std::string_view key) const { return _values.contains(key); }
    bool WasRestored() const { return _wasRestored; }

    void Set(std::string_view key, Database::Value value) {
        Database::Value& kept = _values[std::string(key)];
        // Setting the value that is already there marks nothing, so code that repeats it in every
        // frame causes no writes.
        if (kept == value) return;
        kept = std::move(value);
        MarkChanged(key);
    }

    void Delete(std::string_view key) {
        // The key is now among the changed ones but not among the values, which is how Save knows
        // that its row must go. An absent key marks nothing.
        if (_values.erase(std::string(key))) MarkChanged(key);
    }

    void DeleteAllBut(const std::vector<std::string>& keptKeys) {
        std::erase_if(_values, [&](const auto& entry) { return std::ranges::count(keptKeys, entry.first) == 0; });
        // Instead of noting each deleted key, this has Save empty the table and write what is
        // left.
        _rewriteAll = _copyMustGo = true;
    }

    void Wipe(const std::vector<std::string>& keptKeys) {
        DeleteAllBut(keptKeys);
        // From now on Save writes this snapshot. After a wipe, SetInt("level", 3) can still be
        // read back in this run, but the next run won't find it.
        _final = _values;
    }

    void Commit() {
        // A handler below may call Flush and so come back here. The inner call returns at once,
        // and the outer one saves what the handler has set.
        if (std::exchange(_committing, true)) return;
        onCommitting.InvokeGuarded("a handler of the preferences' commit");
        // After a failure at 10.0 seconds, commits inside a frame do nothing until 12.0; one
        // between frames tries at once.
        const bool resting = _retryTime && SavePoints::IsInFrame() && Clock::RealTime() < *_retryTime;
        if ((_rewriteAll || !_changed.empty()) && !resting) Attempt([&] { Save(); });
        _committing = false;
    }

    Event<> onCommitting;

private:
    using Values = std::map<std::string, Database::Value, std::less<>>;

    Database& Open() {
        if (!_database) _database.emplace(_file, kSelectAll);
        // Repeated at every save, so that the table is there again if the file lacks it after a
        // Reopen.
        _database->Run("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        return *_database;
    }

    void Load() {
        try {
            for (Database::Row& row : Open().Run(kSelectAll))
                if (const auto* key = std::get_if<std::string>(&row[0])) _values[*key] = std::move(row[1]);
            _wasRestored = _database->WasRestored();
        } catch (const DatabaseError& error) {
            // From here on Attempt refuses all work, so the file isn't overwritten with the few
            // values that this run knows.
            _unread = true;
            _database.reset();
            UnreadableData::Report(Format("{0} can't be opened ({1}).", _file.string(), error.what()));
        }
    }

    void MarkChanged(std::string_view key) {
        // After a wipe nothing that is set can reach the file, so it mustn't cause a commit
        // either.
        if (!_final) _changed.emplace(key);
    }

    void Save() {
        const Values& values = _final ? *_final : _values;
        Database& database = Open();
        // The old copy goes before the transaction and a new one is made after it, so that no copy
        // with deleted values outlives the save.
        if (_copyMustGo) database.DropCopy();
        database.Transaction([&] {
            if (_rewriteAll) {
                database.Run("DELETE FROM preferences");
                // The table is empty at this point, so unchanged values have to be written again
                // too.
                for (const auto& [key, value] : values) _changed.insert(key);
            }
            for (const std::string& key : _changed) {
                if (const auto found = values.find(key); found != values.end()) {
                    database.Run("REPLACE INTO preferences VALUES (?, ?)", {key, found->second});
                } else {
                    database.Run("DELETE FROM preferences WHERE key = ?", {key});
                }
            }
        });
        // Reached only if the transaction didn't throw: after a failure the keys and flags must
        // survive for the next attempt.
        _changed.clear();
        _rewriteAll = false;
        if (std::exchange(_copyMustGo, false)) database.RenewCopy();
    }

    // Damage that no commit came across would otherwise cost this whole run.
    void MendFile() {
        // While writes are failing there is no point in a check. A damage error from Verify leads
        // to a rewrite from memory, as it does for a save.
        if (_database && !_retryTime) Attempt([&] { _database->Verify(); });
    }

    // A lasting failure, such as a full disk, is logged once and not in every frame.
    void Attempt(const Callback& work) {
        if (_unread) return;
        try {
            RewritingDamagedFile(work);
            _retryTime.reset();
            UnsavedData::Report(false);
        } catch (const DatabaseError& error) {
            UnsavedData::Report(true);
            // The exchange gives back the previous time: none at the first failure, which is
            // logged, and some time at each further one until a success resets it.
            if (!std::exchange(_retryTime, Clock::RealTime() + kSecondsBetweenRetries))
                Log::Error(Format("Preferences can't be written: {0}", error.what()));
        }
    }

    void RewritingDamagedFile(const Callback& work) {
        try {
            work();
        } catch (const DatabaseError& error) {
            // Other errors, and damage met before there was a database to reopen, go on to
            // Attempt. Otherwise the values in memory are complete, so the table is made anew from
            // them; if that fails as well, its error also goes to Attempt.
            if (!error.isDamage || !_database) throw;
            _rewriteAll = true;
            _database->Reopen();
            Save();
        }
    }

    const Files::Path _file = Files::PathOf(Folder::Persistent, "preferences.db");
    std::optional<Database> _database;
    Values _values;
    std::optional<Values> _final;  // after a wipe: all that the file is to hold
    std::set<std::string> _changed;
    std::optional<double> _retryTime;  // while writing fails
    bool _loaded = false, _unread = false, _wasRestored = false;
    bool _rewriteAll = false, _copyMustGo = false, _committing = false;
};

Global<Store> store;

Store& Loaded() { return store->Loaded(); }

}  // namespace

int Preferences::GetInt(std::string_view key, int fallback) {
    const auto* value = Loaded().Find<long long>(key);
    return value ? static_cast<int>(*value) : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) {
    const auto* value = Loaded().Find<double>(key);
    return value ? static_cast<float>(*value) : fallback;
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) {
    const auto* value = Loaded().Find<std::string>(key);
    return value ? *value : std::string(fallback);
}

bool Preferences::HasKey(std::string_view key) { return Loaded().Contains(key); }
void Preferences::SetInt(std::string_view key, int value) { Loaded().Set(key, static_cast<long long>(value)); }
// GetFloat finds nothing but a double, so the type stored here matters.
void Preferences::SetFloat(std::string_view key, float value) { Loaded().Set(key, double{value}); }
void Preferences::SetString(std::string_view key, std::string value) { Loaded().Set(key, std::move(value)); }
void Preferences::DeleteKey(std::string_view key) { Loaded().Delete(key); }
void Preferences::DeleteAll() { Loaded().DeleteAllBut({}); }

void Preferences::Wipe(const std::vector<std::string>& keptKeys) {
    Loaded().Wipe(keptKeys);
    Flush();
}

void Preferences::Flush() {
    // Loaded isn't needed: every setter loads first, so an unloaded store has no changes.
    if (!SavePoints::IsInFrame()) store->Commit();
}

Event<>& Preferences::OnCommitting() { return store->onCommitting; }
bool Preferences::WasRestored() { return Loaded().WasRestored(); }
void Preferences::Load() { Loaded(); }

}  // namespace engine
