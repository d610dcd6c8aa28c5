/*
 * Keeps the settings as a dictionary in memory and mirrors it to one preference text. Reads go
 * through sharedManager to the dictionary; writes go through Store or ClearLocalValues, which
 * change it and then call WriteBack. On the way out WithCollectionTypes adds type markers to the
 * Json, and on the way in WithoutCollectionTypes takes them off again. Load has to run before the
 * first read or write, and OnCreated sees to that.
 */
#include "foundation/core/storage_manager.h"

#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/codecs.h"

namespace {

constexpr std::string_view kUnreadableSettingsKey = "localSettings.unreadable";
constexpr const char* kFlags = "flags";
constexpr const char *kType = "$type", *kValues = "$values", *kMapType = "map", *kListType = "list";

Global<Ref<StorageManager>> registered;
Global<std::set<std::string>> reportedNames;

}  // namespace

StorageManager& StorageManager::sharedManager() {
    if (*registered) return **registered;
    const Ref<StorageManager> placed = SceneObject::Find<StorageManager>();
    StorageManager& manager = placed ? *placed : SceneObject::Create("StorageManager").Add<StorageManager>();
    // One that is found before it is awake must not answer from, or save, an empty dictionary.
    manager.OnCreated();
    return manager;
}

void StorageManager::OnCreated() {
    // A repeated call on the registered component changes nothing, so sharedManager can call
    // OnCreated by hand even if it has already run. Another component destroys its own object.
    if (*registered) {
        if (registered->Get() != this) Object().Destroy();
        return;
    }
    registered = this;
    Object().KeepAcrossLoads();
    Load();
    // Posted after loading, so an observer that reads a setting at once gets the stored value.
    NotificationManager::PostNotification(this, StorageManagerInitializedNotification);
}

void StorageManager::OnPauseChanged(bool paused) {
    // Commits at once instead of waiting for the end of the frame.
    if (paused) Save();
}

Json StorageManager::LocalValue(std::string_view settingName) {
    const Json* value = sharedManager().localSettings.Find(settingName);
    return value ? *value : Json();
}

bool StorageManager::HasLocalValues(const std::vector<std::string>& names) {
    return std::ranges::any_of(names, [](const auto& name) { return sharedManager().localSettings.contains(name); });
}

void StorageManager::ClearLocalValues(const std::vector<std::string>& names) {
    StorageManager& manager = sharedManager();
    // Erases all the names first, so the dictionary is written out once and not once for each
    // name.
    for (const std::string& name : names) manager.localSettings.erase(name);
    manager.WriteBack();
}

Json::Object StorageManager::LocalFlags() {
    const Json flags = LocalValue(kFlags);
    return flags.IsObject() ? flags.Members() : Json::Object();
}

// Goes through Read, so a flag that was stored as a number gives false, not a converted value.
bool StorageManager::LocalFlag(std::string_view flagName) { return Read<bool>(flagName, LocalValue(kFlags)[flagName]); }

void StorageManager::SetLocalFlag(const std::string& flagName, bool value) {
    // Works on a copy and stores the whole set again, which keeps the other flags. If "flags"
    // holds something that is no object, a new set replaces it.
    Json::Object flags = LocalFlags();
    flags[flagName] = value;
    Store(kFlags, std::move(flags));
}

void StorageManager::Save() { Preferences::Flush(); }
void StorageManager::Reload() { sharedManager().Load(); }

Json::Object StorageManager::LoadLocalAppState() {
    const std::string text = Preferences::GetString("localAppState");
    return text.empty() ? Json::Object() : ObjectFromJson<Json::Object>(text).value_or(Json::Object());
}

std::string StorageManager::Zip(std::string_view text) { return Base64::Encode(Lzf::Compress(text)); }
std::string StorageManager::UnZip(std::string_view text) { return Lzf::Decompress(Base64::Decode(text)); }

void StorageManager::ReportWrongType(std::string_view name, const JsonError& error) {
    // The key is the name alone: a different error under the same name isn't logged again.
    if (reportedNames->emplace(name).second)
        Log::Error(Format("The setting \"{0}\" counts as absent: {1}", name, error.what()));
}

void StorageManager::Store(const std::string& settingName, Json value) {
    StorageManager& manager = sharedManager();
    manager.localSettings[settingName] = std::move(value);
    manager.WriteBack();
}

// Read passes the stored value and its converted form, written back to Json. A stored true that
// was converted to a number differs in IsBool and is rejected. Numbers, lists and objects aren't
// told apart here.
void StorageManager::RequireSameKind(const Json& stored, const Json& asked) {
    if (stored.IsBool() == asked.IsBool() && stored.IsText() == asked.IsText()) return;
    stored.Reject(asked.IsBool() ? "true or false" : asked.IsText() ? "a text" : "a number");
}

// Works from the outside in: {"a": [1, 2]} becomes {"$type": "map", "a": {"$type": "list",
// "$values": [1, 2]}}. Plain values pass through unchanged.
Json StorageManager::WithCollectionTypes(const Json& json) {
    if (json.IsList()) {
        Json::List values;
        for (const Json& item : json.Items()) values.push_back(WithCollectionTypes(item));
        return Json::Object{{kType, kListType}, {kValues, std::move(values)}};
    }
    if (!json.IsObject()) return json;
    Json typed = Json::Object{{kType, kMapType}};  // a record brings its own
    for (const auto& [name, member] : json.Members()) typed.Set(name, WithCollectionTypes(member));
    return typed;
}

Json StorageManager::WithoutCollectionTypes(const Json& json) {
    // A wrapped list is replaced by its bare elements, whatever its "$type" says. Lists without a
    // wrapper are accepted too, by the next branch.
    if (json.Contains(kValues)) return WithoutCollectionTypes(json[kValues]);
    if (json.IsList()) {
        Json::List items;
        for (const Json& item : json.Items()) items.push_back(WithoutCollectionTypes(item));
        return items;
    }
    if (!json.IsObject()) return json;
    Json::Object members;
    // Drops only the "map" marker. Any other "$type" belongs to a record and stays, since the
    // typed read is asked for with type names on.
    for (const auto& [name, member] : json.Members())
        if (name != kType || member != kMapType) members[name] = WithoutCollectionTypes(member);
    return members;
}

void StorageManager::Load() {
    // These two empty sections remain if nothing is stored or the text can't be read. A readable
    // text replaces the whole dictionary, with no merging.
    localSettings = {{"sessions", Json::Object()}, {"statistics", Json::Object()}};
    const std::string text = Preferences::GetString(PreferenceKey);
    if (text.empty()) return;
    if (auto stored = ObjectFromJson<Json::Object>(text)) {
        localSettings = std::move(*stored);
    } else {
        // The next WriteBack overwrites the main key, so the text is first copied to a key of its
        // own.
        Preferences::SetString(kUnreadableSettingsKey, text);
    }
}

void StorageManager::WriteBack() const {
    Preferences::SetString(PreferenceKey, localSettings.empty() ? "" : ObjectToJson(localSettings));
}
