#include "engine/system/preferences.h"

#include <set>

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/system/database.h"
#include "engine/system/files.h"

namespace engine {
namespace {

class Store {
public:
    Store() {
        Program::OnSuspending().Add(nullptr, &Preferences::Flush);
        if (Files::Exists(_file)) Attempt("read", &Store::Load);
    }

    template <class T>
    const T* Find(std::string_view key) const {
        const auto found = _values.find(key);
        return found == _values.end() ? nullptr : std::get_if<T>(&found->second);
    }
    bool Contains(std::string_view key) const { return _values.contains(key); }

    void Set(std::string_view key, Database::Value value) {
        Database::Value& kept = _values[std::string(key)];
        if (kept == value) return;
        kept = std::move(value);
        _changed.emplace(key);
    }

    void Delete(std::string_view key) {
        if (_values.erase(std::string(key))) _changed.emplace(key);
    }

    void DeleteAll() {
        MarkAllChanged();
        _values.clear();
    }

    void Flush() {
        if (!_changed.empty()) Attempt("written", &Store::Save);
    }

private:
    Database& Open() {
        if (!_database) {
            _database.emplace(_file);
            _database->Run("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        }
        return *_database;
    }

    void Load() {
        for (Database::Row& row : Open().Run("SELECT key, value FROM preferences"))
            if (const auto* key = std::get_if<std::string>(&row[0])) _values[*key] = std::move(row[1]);
    }

    void Save() {
        Database& database = Open();
        database.Transaction([&] {
            for (const std::string& key : _changed) {
                if (const auto found = _values.find(key); found != _values.end()) {
                    database.Run("REPLACE INTO preferences VALUES (?, ?)", {key, found->second});
                } else {
                    database.Run("DELETE FROM preferences WHERE key = ?", {key});
                }
            }
        });
        _changed.clear();
    }

    // A lasting failure, such as a full disk, is logged once and not in every frame.
    void Attempt(const char* verb, void (Store::*work)()) {
        try {
            ReplacingDamagedFile(work);
            _failing = false;
        } catch (const std::runtime_error& error) {
            _database.reset();
            if (!std::exchange(_failing, true)) Log::Error(Format("Preferences can't be {0}: {1}", verb, error.what()));
        }
    }

    void ReplacingDamagedFile(void (Store::*work)()) {
        try {
            (this->*work)();
        } catch (const DatabaseError& error) {
            if (!error.isDamage) throw;
            _database.reset();
            const std::string aside = Database::SetAside(_file).filename();
            Log::Error(Format("The preferences were damaged ({0}) and are kept as {1}", error.what(), aside));
            MarkAllChanged();
            (this->*work)();
        }
    }

    void MarkAllChanged() {
        for (const auto& [key, value] : _values) _changed.insert(key);
    }

    const Files::Path _file = Files::PathOf(Folder::Persistent, "preferences.db");
    std::optional<Database> _database;
    std::map<std::string, Database::Value, std::less<>> _values;
    std::set<std::string> _changed;
    bool _failing = false;
};

Global<Store> store;

}  // namespace

int Preferences::GetInt(std::string_view key, int fallback) {
    const auto* value = store->Find<long long>(key);
    return value ? static_cast<int>(*value) : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) {
    const auto* value = store->Find<double>(key);
    return value ? static_cast<float>(*value) : fallback;
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) {
    const auto* value = store->Find<std::string>(key);
    return value ? *value : std::string(fallback);
}

bool Preferences::HasKey(std::string_view key) { return store->Contains(key); }
void Preferences::SetInt(std::string_view key, int value) { store->Set(key, static_cast<long long>(value)); }
void Preferences::SetFloat(std::string_view key, float value) { store->Set(key, double{value}); }
void Preferences::SetString(std::string_view key, std::string value) { store->Set(key, std::move(value)); }
void Preferences::DeleteKey(std::string_view key) { store->Delete(key); }
void Preferences::DeleteAll() { store->DeleteAll(); }
void Preferences::Flush() { store->Flush(); }

}  // namespace engine
