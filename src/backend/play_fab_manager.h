#pragma once

#include <string_view>

#include "engine/core.h"
#include "engine/system/json.h"

struct TitleData;

// The game's side of the cloud back end. Nobody signs in, so there is no player with tags, and events wait.
class PlayFabManager {
public:
    struct PendingEvent {
        std::string eventName;
        Json::Object args;
    };

    static constexpr std::string_view LoginNotification = "playfabLogin";

    static bool IsLoggedIn() { return false; }
    static std::string PlayFabId() { return {}; }
    // Answers once, with the items or an error.
    static void ReloadInventory(const std::function<void(const Json::List&, const std::string&)>& callback) {
        callback({}, "Not logged in");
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
    static inline Global<std::vector<PendingEvent>> _pendingEvents;
};
