#pragma once

#include <set>
#include <string_view>

#include "engine/core.h"
#include "engine/system/json.h"

struct TitleData;

// One stack of an item in the player's inventory.
struct ItemInstance {
    std::string ItemId, ItemClass;
    std::optional<int> RemainingUses;
};

// The game's side of the cloud back end. Nobody signs in, so there is no player with tags, and events wait.
class PlayFabManager {
public:
    struct PendingEvent {
        std::string eventName;
        Json::Object args;
    };

    static constexpr std::string_view LoginNotification = "playfabLogin";
    // With the whole inventory, as std::vector<ItemInstance>.
    static constexpr std::string_view InventoryUpdatedNotification = "pfm:inventoryUpdated";

    static bool IsLoggedIn() { return false; }
    static std::string PlayFabId() { return {}; }
    // Answers once, with the items or an error.
    static void ReloadInventory(const std::function<void(const Json::List&, const std::string&)>& callback) {
        callback({}, "Not logged in");
    }
    // Takes one use. Answers once, with an error or none.
    static void ConsumeItem(std::string_view /*itemID*/,
                            const std::function<void(const std::optional<std::string>&)>& handler) {
        handler("Could not load requested item");
    }
    // The account's flags wait, in memory, for a login.
    static bool GetFlag(const std::string& flagName) { return _raisedFlags->contains(flagName); }
    static void SetFlag(const std::string& flagName, bool value) {
        _raisedFlags->erase(flagName);
        if (value) _raisedFlags->insert(flagName);
    }
    // Sessions are counted on this device.
    static void RecordSession(UtcTime date);
    static std::int64_t sessionCount();

    static ::TitleData& TitleData();  // what the game comes with
    static bool HasPlayerTag(std::string_view /*tagName*/) { return false; }

    // From keys and values in turn. An odd count is logged and gives an empty map; a repeated key throws.
    static Json::Object Parameters(const Json::List& args);
    static void LogEvent(const std::string& eventName, Json::Object args);
    static const std::vector<PendingEvent>& PendingEvents() { return *_pendingEvents; }

private:
    static inline Global<std::set<std::string>> _raisedFlags;
    static inline Global<std::vector<PendingEvent>> _pendingEvents;
};
