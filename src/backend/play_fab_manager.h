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

    static ::TitleData& TitleData();  // what the game comes with
    static bool HasPlayerTag(std::string_view /*tagName*/) { return false; }

    // From keys and values in turn. An odd count is logged and gives an empty map; a repeated key throws.
    static Json::Object Parameters(const Json::List& args);
    static void LogEvent(const std::string& eventName, Json::Object args);
    static const std::vector<PendingEvent>& PendingEvents() { return *_pendingEvents; }

private:
    static inline Global<std::vector<PendingEvent>> _pendingEvents;
};
