/*
 * Gives access to the player's settings, flags, user data, client config, display name and tags.
 * Settings and flags each have a confirmed table and a queue of changes, and a read looks in the
 * queue first, so a change made on the device shows at once. A flag goes from the queue to the
 * back end as part of one full list, and leaves the queue when the answer confirms it.
 * UpdateUserData takes in fresh user data, replaces what was derived from the old, and then sends
 * the flags that still differ.
 */
#include "backend/account_records.h"
#include "backend/client_config.h"
#include "backend/manager/requests.h"
#include "backend/title_data.h"
#include "foundation/core/configuration.h"

using namespace play_fab;

namespace {

// The player's own client config, held in memory only. While it is empty, clientConfig() falls
// back to the defaults of the title data.
Global<std::optional<ClientConfig>> accountConfig;
// The cloud keeps the flags as one list, so of two uploads at a time the later would undo the earlier.
Global<bool> isUploadingFlags;

// The list stands for the whole table: a flag that is not in it is dropped, and GetFlag then reads
// it as false unless the queue says otherwise.
void UpdateFlags(const Store::Ids& flags) {
    Change(Store::userFlags()).clear();
    for (const std::string& name : flags) Store::userFlags()[name] = true;
}

// A missing or empty record counts as an empty list, so the confirmed flags are cleared. Queued
// changes survive this and are sent on top of the list that has just come in.
void SyncFlags(const UserDataMap& userData) {
    const UserDataRecord* record = userData.Find("flags");
    UpdateFlags(Json::Parse(record && !record->Value.empty() ? record->Value : "[]").As<Store::Ids>());
    UploadFlagsData();
}

Json::Object UserDataRequest(const StringMap& data) { return {{"Data", Json::From(data)}}; }

}  // namespace

// With 3 confirmed and 5 queued the answer is 5. A name in neither table gives null, which the
// typed getters below turn into their own defaults.
Json PlayFabManager::GetValue(std::string_view settingName) {
    const Json* value = Store::settingsQueue().Find(settingName);
    if (!value) value = Store::settings().Find(settingName);
    return value ? *value : Json();
}

bool PlayFabManager::HasValue(std::string_view settingName) {
    return Store::settings().contains(settingName) || Store::settingsQueue().contains(settingName);
}

// A stored bool reads as 1 or 0, so a setting written by SetBoolValue can be read here too.
int PlayFabManager::GetIntValue(std::string_view settingName) {
    const Json value = GetValue(settingName);
    return value.IsBool() ? value.As<bool>() : value.Or(0);
}

// The reverse of GetIntValue: a stored number is true unless it is 0.
bool PlayFabManager::GetBoolValue(std::string_view settingName) {
    const Json value = GetValue(settingName);
    return value.IsNumber() ? value != 0 : value.Or(false);
}

// An empty optional means that there is no value, which keeps it apart from a stored empty text.
PlayFabManager::Text PlayFabManager::GetStringValue(std::string_view settingName) {
    const Json value = GetValue(settingName);
    return value.IsNull() ? Text() : value.ToText();
}

void PlayFabManager::SetIntValue(std::string_view settingName, int value) {
    Change(Store::settingsQueue())[std::string(settingName)] = value;
}

void PlayFabManager::SetBoolValue(std::string_view settingName, bool value) {
    Change(Store::settingsQueue())[std::string(settingName)] = value;
}

// The object is queued as its JSON text, not as nested JSON, so whoever reads it back gets a
// string and has to parse it.
void PlayFabManager::SetObjectValue(std::string_view settingName, const Json& value) {
    Change(Store::settingsQueue())[std::string(settingName)] = value.Dump();
}

// A queued false hides a confirmed true, which is why the queue is asked first.
bool PlayFabManager::GetFlag(std::string_view flagName) {
    const bool* value = Store::userFlagQueue().Find(flagName);
    if (!value) value = Store::userFlags().Find(flagName);
    return value && *value;
}

void PlayFabManager::SetFlag(std::string_view flagName, bool value) {
    const bool* confirmed = Store::userFlags().Find(flagName);
    // Only a confirmed value with nothing queued can be skipped. With true confirmed and false
    // queued, a new true has to replace the queued false, or the old change would still win.
    if (confirmed && *confirmed == value && !Store::userFlagQueue().contains(flagName)) return;
    Change(Store::userFlagQueue())[std::string(flagName)] = value;
    if (IsLoggedIn()) UploadFlagsData();
}

// Builds the full list from the confirmed names, the queued trues added and the queued falses
// removed. Confirmed a and b with b=false and c=true in the queue give [a, c].
void play_fab::UploadFlagsData() {
    // A change made during an upload is not lost: it stays in the queue, and a successful answer
    // calls this method again.
    if (*isUploadingFlags) return;
    Store::Ids confirmed;
    for (const auto& [name, value] : Store::userFlags()) confirmed.push_back(name);
    Store::Ids flags = confirmed;
    const Store::Flags changes = Store::userFlagQueue();
    for (const auto& [name, value] : changes) {
        if (value && !Has(flags, name)) flags.push_back(name);
        if (!value) std::erase(flags, name);
    }
    // This also ends the chain of calls from the answer below, once the queue asks for nothing
    // new.
    if (flags == confirmed) return;

    isUploadingFlags = true;
    // The list and the changes are captured as copies, because the queue can change before the
    // answer comes.
    const auto onAnswer = [flags, changes](const EmptyResult*, const PlayFabError* error) {
        isUploadingFlags = false;
        // After an error the queue stays as it is, and the next call of UploadFlagsData tries
        // again.
        if (error) return Log::Error(Format("Failed to update flags: {0}", error->ErrorMessage));
        UpdateFlags(flags);
        // An entry leaves the queue only if it still has the value that was sent. If c=true was
        // sent and c was set to false meanwhile, the false stays for the next upload.
        for (const auto& [name, value] : changes)
            if (PlayFabManager::GetFlag(name) == value) Change(Store::userFlagQueue()).erase(name);
        UploadFlagsData();
    };
    // The list travels as JSON text inside the value, the form that SyncFlags parses.
    Send<EmptyResult>("UpdateUserData", UserDataRequest({{"flags", Json::From(flags).Dump()}}), onAnswer);
}

// Without user data the stored tables are left alone, and only the queued flags are sent.
void play_fab::UpdateUserData(const std::optional<UserDataMap>& userData) {
    if (!userData) return UploadFlagsData();
    Store::SetUserData(*userData);
    // Cleared before the new one is read, so an account with no config of its own does not keep
    // the previous one.
    accountConfig->reset();
    if (const UserDataRecord* config = userData->Find("clientConfig"))
        Guard("clientConfig", [&] { accountConfig = Json::Parse(config->Value).As<ClientConfig>(); });
    SyncFlags(*userData);
}

PlayFabManager::Text PlayFabManager::GetUserDataByKey(std::string_view key) {
    const UserDataRecord* record = Store::userData().Find(key);
    return record ? record->Value : Text();
}

// Changes the local copy only. An entry that exists keeps its date and permission, and a new one
// gets the present time and public permission.
void PlayFabManager::UpdateCachedUserDataEntry(const std::string& key, const std::string& value) {
    UserDataMap& userData = Change(Store::userData());
    if (!userData.contains(key)) userData[key] = {{}, Clock::UtcNow(), UserDataPermission::Public};
    userData[key].Value = value;
}

// The local copy follows only after the back end has accepted the data. The handler hears of both
// outcomes, as true or false.
void PlayFabManager::SetUserData(const StringMap& data, Handler<bool> handler) {
    const auto onAnswer = [data, handler](const EmptyResult*, const PlayFabError* error) {
        if (error) {
            Log::Info("Got error setting user data");
            Log::Info(error->GenerateErrorReport());
        } else {
            Log::Info("Successfully updated user data");
            for (const auto& [key, value] : data) UpdateCachedUserDataEntry(key, value);
        }
        Inform(handler, !error);
    };
    Send<EmptyResult>("UpdateUserData", UserDataRequest(data), onAnswer);
}

// Unlike SetUserData, this leaves the local copy as it was.
void PlayFabManager::UpdateUserData(const StringMap& data, Reply<EmptyResult> handler) {
    SendIfLoggedIn("UpdateUserData", UserDataRequest(data), std::move(handler));
}

// On an error the handler is not called; the report only goes to the log.
void PlayFabManager::GetUserData(Handler<const GetUserDataResult&> handler) {
    const auto onAnswer = [handler](const GetUserDataResult* result, const PlayFabError* error) {
        Log::Info(error ? "Got error retrieving user data:" : "Got user data:");
        if (error) return Log::Info(error->GenerateErrorReport());
        Inform(handler, *result);
    };
    Send<GetUserDataResult>("GetUserData", Json::Object{{"PlayFabId", PlayFabId()}}, onAnswer);
}

OrderedMap<std::string, JoinedABTests> PlayFabManager::JoinedABTests() {
    // The type needs its leading :: because the method of the same name hides it here.
    return Json::Parse(GetUserDataByKey("abTests").value_or("{}")).As<OrderedMap<std::string, ::JoinedABTests>>();
}

// Returns a copy, so a change to it has no effect until it is given to SetClientConfig.
ClientConfig PlayFabManager::clientConfig() {
    if (*accountConfig) return **accountConfig;
    const auto& defaults = TitleData().defaults;
    return defaults ? Json::From(defaults->clientConfig).Or(ClientConfig{}) : ClientConfig{};
}

void PlayFabManager::SetClientConfig(const ClientConfig& value) { accountConfig = value; }

void PlayFabManager::UpdateUserName(const std::string& newName,
                                    Handler<const UpdateUserTitleDisplayNameResult&> handler,
                                    ErrorHandler errorHandler) {
    // The stored profile changes only once the new name is accepted; after a failure the old name
    // remains.
    const auto onRenamed = [newName, handler](const UpdateUserTitleDisplayNameResult& result) {
        Store::SetPlayerProfile(PlayerProfileModel{newName});
        Inform(handler, result);
    };
    Send("UpdateUserTitleDisplayName", Json::Object{{"DisplayName", newName}},
         Either<UpdateUserTitleDisplayNameResult>(onRenamed, errorHandler));
}

void PlayFabManager::GetPlayerTags(Reply<GetPlayerTagsResult> handler) {
    Send("GetPlayerTags", Json::Object{{"PlayFabId", PlayFabId()}}, std::move(handler));
}

bool PlayFabManager::HasPlayerTag(std::string_view tagName) {
    // A name with a dot must equal the whole tag. One without a dot is compared with the end, so
    // "vip" fits "title.1.vip".
    const bool isWhole = tagName.find('.') != std::string_view::npos;
    return std::ranges::any_of(
        Store::PlayerTags(), [&](const std::string& tag) { return isWhole ? tag == tagName : tag.ends_with(tagName); });
}
