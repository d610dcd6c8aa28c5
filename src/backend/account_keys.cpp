/*
 * Swaps the values that features keep on the device for an account when another account takes
 * over. AccountKeys objects register the names; Exchange moves the matching preferences, settings
 * and flags onto a shelf for the former account and puts back what the new one had. It also leaves
 * a marker, which DataWasLoaded removes before it raises OnSwitchLoaded. A name must be registered
 * before Exchange runs, or its value stays behind for the next account.
 */
#include "backend/account_keys.h"

#include "backend/play_fab_data_store.h"
#include "engine/system/preferences.h"
#include "foundation/core/storage_manager.h"

namespace {

constexpr const char* kAwaitsLoadKey = "pfm:awaitsLoad";

std::vector<std::string>& Keys() {
    // Local to the function, so that it exists for AccountKeys objects at namespace scope, in
    // whatever order the files' statics are built.
    static std::vector<std::string> keys;
    return keys;
}

bool IsOfAccount(std::string_view name) {
    return std::ranges::any_of(Keys(), [name](std::string_view key) {
        // "StatisticChallengeActivated*" fits "StatisticChallengeActivated7" and also the bare
        // name with nothing after it. A star elsewhere than at the end is an ordinary character.
        return key.ends_with('*') ? name.starts_with(key.substr(0, key.size() - 1)) : name == key;
    });
}

Json::Object StoredSettings() {
    const std::string text = Preferences::GetString(StorageManager::PreferenceKey);
    // Missing and unreadable settings both count as none.
    return text.empty() ? Json::Object() : StorageManager::ObjectFromJson<Json::Object>(text).value_or(Json::Object());
}

// What an account has on this device while another one is played.
struct Shelf {
    OrderedMap<std::string, int> integers;
    OrderedMap<std::string, float> floats;
    OrderedMap<std::string, std::string> texts;
    Json::Object settings;
    std::vector<std::string> flags;
    JSON_FIELDS(integers, floats, texts, settings, flags)

    // A preference gives the fallback unless it has the type that is asked for.
    void TakePreference(const std::string& key) {
        // Asks twice with different fallbacks. A stored int 0 gives 0 both times, while a key of
        // another type gives 0 and then 1, so the test moves on to float and finally to text.
        if (Preferences::GetInt(key, 0) == Preferences::GetInt(key, 1)) {
            integers[key] = Preferences::GetInt(key);
        } else if (Preferences::GetFloat(key, 0) == Preferences::GetFloat(key, 1)) {
            floats[key] = Preferences::GetFloat(key);
        } else {
            texts[key] = Preferences::GetString(key);
        }
        Preferences::DeleteKey(key);
    }

    void TakeAll() {
        for (const std::string& key : Keys())
            if (Preferences::HasKey(key)) TakePreference(key);
        for (const auto& [name, value] : StoredSettings())
            if (IsOfAccount(name)) settings[name] = StorageManager::LocalValue(name);
        for (const auto& [name, value] : settings) StorageManager::ClearLocalValues({name});
        // Only flags that are set are noted, which is why PutBack can set each of them to true.
        for (const auto& [name, value] : StorageManager::LocalFlags())
            if (IsOfAccount(name) && StorageManager::LocalFlag(name)) flags.push_back(name);
        // Cleared in a loop of its own, so that the flags don't change while they are being
        // walked.
        for (const std::string& name : flags) StorageManager::SetLocalFlag(name, false);
    }

    void PutBack() const {
        for (const auto& [key, value] : integers) Preferences::SetInt(key, value);
        for (const auto& [key, value] : floats) Preferences::SetFloat(key, value);
        for (const auto& [key, value] : texts) Preferences::SetString(key, value);
        for (const auto& [name, value] : settings) StorageManager::SetLocalValue(name, value);
        for (const std::string& name : flags) StorageManager::SetLocalFlag(name, true);
    }
};

std::string ShelfKey(const std::string& account) { return "pfm:shelf:" + account; }

}  // namespace

AccountKeys::AccountKeys(std::vector<std::string> keys) { Keys().insert(Keys().end(), keys.begin(), keys.end()); }

bool AccountKeys::AwaitsLoad() { return Preferences::HasKey(kAwaitsLoadKey); }

void AccountKeys::Exchange(const std::string& formerAccount, const std::string& account) {
    Shelf former;
    // Must come before PutBack, or the new account's values would land on the former one's shelf.
    former.TakeAll();
    PlayFabDataStore::Set(ShelfKey(formerAccount), Json::From(former));
    if (const auto shelf = PlayFabDataStore::Get<Shelf>(ShelfKey(account))) shelf->PutBack();
    Preferences::DeleteKey(ShelfKey(account));
    // Only the key's presence counts, not its value.
    Preferences::SetInt(kAwaitsLoadKey, 1);
}

void AccountKeys::DataWasLoaded() {
    // A load without a preceding switch raises no event.
    if (!AwaitsLoad()) return;
    // Removed before the event, so that AwaitsLoad is already false for the handlers.
    Preferences::DeleteKey(kAwaitsLoadKey);
    OnSwitchLoaded->InvokeGuarded("AccountKeys.OnSwitchLoaded");
}
