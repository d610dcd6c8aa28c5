#pragma once

#include <string>
#include <vector>

#include "engine/system/json.h"

namespace services {

// The device's service for showing a notification at a set time. Here it shows none: what is scheduled is a list in the
// player's folder, reminders.json. Every call has done its work when it returns.
class DeviceNotifications {
public:
    struct Channel {
        enum class Importance { Low = 2, Default = 3, High = 4 };
        enum class Visibility { Secret = -1, Private = 0, Public = 1 };

        std::string id, name, description;
        Importance importance = Importance::Default;
        bool bypassesDoNotDisturb = false, showsBadge = false, lights = false, vibrates = false;
        Visibility onLockScreen = Visibility::Private;
    };
    struct Entry {
        std::string channel, title, text;
        engine::LocalTime fireTime;
        std::string smallIcon;
        JSON_FIELDS(channel, title, text, fireTime, smallIcon)
    };

    static void RegisterChannel(const Channel& channel);
    // One for an unknown channel, or beyond the device's limit, is logged and dropped.
    static void Send(Entry entry);
    static void CancelAll();
    static std::vector<Entry> Scheduled();
};

}  // namespace services
