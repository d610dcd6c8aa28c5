#include "services/device_notifications.h"

#include <set>

#include "engine/core.h"
#include "engine/system/files.h"

namespace services {
namespace {

constexpr std::size_t kMostEntries = 64;

Global<std::set<std::string>> channelIds;

Files::Path ListFile() { return Files::PathOf(Folder::Persistent, "reminders.json"); }

}  // namespace

void DeviceNotifications::RegisterChannel(const Channel& channel) { channelIds->insert(channel.id); }

void DeviceNotifications::Send(Entry entry) {
    std::vector<Entry> entries = Scheduled();
    if (!channelIds->contains(entry.channel) || entries.size() >= kMostEntries)
        return Log::Error("The device refuses the notification " + entry.title);
    entries.push_back(std::move(entry));
    Guard("scheduling a notification", [&] { Files::Write(ListFile(), Json::From(entries).Dump(true)); });
}

void DeviceNotifications::CancelAll() { Files::Delete(ListFile()); }

std::vector<DeviceNotifications::Entry> DeviceNotifications::Scheduled() {
    std::vector<Entry> entries;
    if (const std::optional<std::string> text = Files::Read(ListFile()))
        Guard("reading the scheduled notifications", [&] { Json::Parse(*text).ReadInto(entries); });
    return entries;
}

}  // namespace services
