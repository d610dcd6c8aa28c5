/*
 * Keeps small account and screen values on the device. Nearly all go through StorageManager's
 * local values under a fixed key; the preferred language goes to Preferences instead. The typed
 * getters decide what a missing value means, and the two login flags read the raw Json first
 * because they accept more than one stored form.
 */
#include "foundation/core/local_user_settings.h"

#include "engine/system/preferences.h"
#include "foundation/core/storage_manager.h"

namespace {

constexpr const char* kLoginScreenDisplayed = "LoginScreenDisplayedKey";
constexpr const char* kAutoLogin = "AutoLoginToFacebook";
constexpr const char* kLastTitleId = "lastPlayFabTitleId";
constexpr const char* kPreferredLanguage = "PreferredLanguage";

}  // namespace

LocalUserSettings::Text LocalUserSettings::GetString(const std::string& key) {
    return StorageManager::LocalValue<Text>(key);
}

void LocalUserSettings::SetString(const std::string& key, const Text& value) {
    // None for a key that isn't stored changes nothing, since the clear runs only for a key that
    // exists.
    if (value) {
        StorageManager::SetLocalValue(key, *value);
    } else if (StorageManager::HasLocalValues({key})) {
        StorageManager::ClearLocalValues({key});
    }
}

int LocalUserSettings::GetInt(const std::string& key, int defaultValue) {
    // Read as an optional so that a stored 0 stays 0 and only a missing value becomes the default.
    return StorageManager::LocalValue<std::optional<int>>(key).value_or(defaultValue);
}

void LocalUserSettings::SetInt(const std::string& key, int value) { StorageManager::SetLocalValue(key, value); }

bool LocalUserSettings::LoginScreenDisplayed() {
    const Json stored = StorageManager::LocalValue(kLoginScreenDisplayed);
    // The flag may be stored as a number or as a bool: any number but 0 counts as true, and
    // anything else is read as a bool.
    return stored.IsNumber() ? stored != 0 : StorageManager::LocalValue<bool>(kLoginScreenDisplayed);
}

void LocalUserSettings::SetLoginScreenDisplayed(bool value) {
    StorageManager::SetLocalValue(kLoginScreenDisplayed, value);
}

bool LocalUserSettings::HasLoggedInToFacebook() {
    const Json stored = StorageManager::LocalValue(kAutoLogin);
    // Changes only the storage. The result still comes from the copy read before, and null equals
    // neither 1 nor true.
    if (stored.IsNull()) SetHasLoggedInToFacebook(false);
    return stored == 1 || stored == true;
}

// Goes through SetInt, so the flag is stored as 1 or 0, while the login screen flag is stored as a
// bool.
void LocalUserSettings::SetHasLoggedInToFacebook(bool value) { SetBool(kAutoLogin, value); }

LocalUserSettings::Text LocalUserSettings::lastPlayFabTitleId() { return GetString(kLastTitleId); }
void LocalUserSettings::SetLastPlayFabTitleId(const Text& value) { StorageManager::SetLocalValue(kLastTitleId, value); }

SystemLanguage LocalUserSettings::PreferredLanguage() {
    const auto stored = static_cast<SystemLanguage>(Preferences::GetInt(kPreferredLanguage, -1));
    // Going to the name and back turns a number whose name doesn't parse into Unknown.
    return ParseEnum<SystemLanguage>(EnumName(stored)).value_or(SystemLanguage::Unknown);
}

void LocalUserSettings::SetPreferredLanguage(SystemLanguage value) {
    Preferences::SetInt(kPreferredLanguage, static_cast<int>(value));
}
