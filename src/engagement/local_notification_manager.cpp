/*
 * Keeps the features' reminders in a list and hands them to the device whenever the game pauses or
 * quits. Features add and remove them by id through static methods, which create the manager if
 * need be. OnCreated picks the platform's Impl; Schedule then reads title, message and time from
 * each object afresh, and coming back clears what was scheduled. Each change of the list is also
 * copied to the log manager.
 */
#include "engagement/local_notification_manager.h"

#include "analytics/system_info_manager.h"
#include "engagement/persistent_manager.h"
#include "foundation/logging/log_managers.h"
#include "foundation/logging/log_utils.h"
#include "services/device_notifications.h"

using Ombrix::SystemInfoManager;
using services::DeviceNotifications;

namespace LocalPushNotification {
namespace {

class AndroidImpl : public Impl {
public:
    static constexpr const char* k_channelId = "default";

    // Every notification sent below names this channel, so it is registered before the first can
    // be sent.
    AndroidImpl() {
        DeviceNotifications::RegisterChannel({.id = k_channelId,
                                              .name = "Notifications",
                                              .description = "Game notifications",
                                              .importance = DeviceNotifications::Channel::Importance::High,
                                              .lights = true,
                                              .vibrates = true});
    }

    // The ticker has no use here; the channel decides on sound, lights and importance.
    void CreateNotification(LocalTime scheduledDate, const std::string& title, const std::string& message,
                            const std::string&) override {
        Log::Info("CreatingNotification: " + title);
        DeviceNotifications::Send({k_channelId, title, message, scheduledDate, "ic_stat_onesignal_default"});
    }
    void ClearNotifications() override {
        Log::Info("Clearing Notifications");
        CancelNotifications();
    }
    bool IsRegistered() const override { return true; }

private:
    static void CancelNotifications() { DeviceNotifications::CancelAll(); }
};

// For the other platforms: it only writes to the log, and IsRegistered stays false as in the base.
class DefaultImpl : public Impl {
public:
    void CreateNotification(LocalTime, const std::string& title, const std::string&, const std::string&) override {
        Log::Info(Format("CreatingNotfication: {0}", title));
    }
    void ClearNotifications() override { Log::Info("Clearing Notfications"); }
};

}  // namespace
}  // namespace LocalPushNotification

void LocalNotificationManager::CreateSingleton() {
    CreateManagerOnce(*sharedManager);
    LogUtils::Log("Initialize LocalNotificaton", "red");
}

// Creates the manager at the first use, and relies on OnCreated to set sharedManager before the
// last line reads it.
LocalNotificationManager& LocalNotificationManager::Needed() {
    if (!*sharedManager) CreateManagerOnce(*sharedManager);
    return **sharedManager;
}

void LocalNotificationManager::OnCreated() {
    sharedManager = this;
    Object().KeepAcrossLoads();
    if (SystemInfoManager::IsRuntimeAndroid()) {
        notificationImpl = std::make_unique<LocalPushNotification::AndroidImpl>();
    } else {
        notificationImpl = std::make_unique<LocalPushNotification::DefaultImpl>();
    }
    // What an earlier run scheduled goes away here, as this run's list is still empty. The Impl
    // must have been chosen before.
    notificationImpl->ClearNotifications();
}

void LocalNotificationManager::AddNotificationObject(std::shared_ptr<const Notifier> notification) {
    // Taken first, because the pointer is moved from further down.
    const std::string id = notification->NotificationID();
    if (notification->ScheduledDate() < Clock::LocalNow()) {
        Log::Warning("Attempt to schedule an invalid notification '$" + id + "' detected! Removing...");
        // An earlier reminder with the same id must go too, or it would still be shown in place of
        // the one refused.
        return RemoveNotificationObject(*notification);
    }
    LocalNotificationManager& manager = Needed();
    const auto listed = std::ranges::find(manager._notifications, id, &Notifier::NotificationID);
    if (listed == manager._notifications.end()) {
        manager._notifications.push_back(std::move(notification));
    } else {
        *listed = std::move(notification);
    }
    manager.TraceNotifications();
}

void LocalNotificationManager::RemoveNotificationObject(const Notifier& notification) {
    LocalNotificationManager& manager = Needed();
    const auto listed =
        std::ranges::find(manager._notifications, notification.NotificationID(), &Notifier::NotificationID);
    if (listed != manager._notifications.end()) manager._notifications.erase(listed);
    manager.TraceNotifications();
}

void LocalNotificationManager::ManualUpdateLocalPushNotifications() {
    // Asks first, as Needed would otherwise create a manager just to refresh a list.
    if (*sharedManager) Needed().TraceNotifications();
}

void LocalNotificationManager::Register(Callback callback) { Needed().notificationImpl->Register(std::move(callback)); }
bool LocalNotificationManager::IsRegistered() { return Needed().notificationImpl->IsRegistered(); }
std::string LocalNotificationManager::DeviceToken() { return Needed().notificationImpl->DeviceToken(); }

// 0 stands for "not asked yet"; later calls use the kept value.
int LocalNotificationManager::SDKVersion() {
    if (*_sSDKVersion == 0) _sSDKVersion = static_cast<int>(SystemInfoManager::ApiLevel());
    return *_sSDKVersion;
}

// The platform comes first, so the API level is only asked for on Android builds. 23 is Android
// 6.0.
bool LocalNotificationManager::ShouldRemoveEmojis() { return SystemInfoManager::IsBuildAndroid() && SDKVersion() < 23; }

std::string LocalNotificationManager::CleanUpEmojisIfNeeded(std::string text) {
    if (!ShouldRemoveEmojis()) return text;
    // What lies above U+FFFF takes four bytes, the first of them 0xF0 or more.
    for (std::size_t i = 0; i < text.size();) {
        if (static_cast<unsigned char>(text[i]) >= 0xF0) {
            // The index stays where it is, since the next character moves into its place. In "Hi",
            // a four-byte emoji and "!", the erase happens at 2, and "!" is then looked at, also
            // at 2. Symbols up to U+FFFF, of three bytes or fewer, remain.
            text.erase(i, 4);
        } else {
            ++i;
        }
    }
    return text;
}

// While the player is in the game, nothing should be shown by the device, so returning withdraws
// it all. The list itself stays for the next pause.
void LocalNotificationManager::OnPauseChanged(bool paused) {
    if (paused) return Schedule();
    notificationImpl->ClearNotifications();
}

void LocalNotificationManager::Schedule() {
    // A pause and a quit can follow each other, and both come here; without clearing, each
    // reminder would be scheduled twice.
    notificationImpl->ClearNotifications();
    notificationImpl->ReRegister();
    for (const auto& each : _notifications) {
        const LocalTime time = each->ScheduledDate();
        // The time was checked when the reminder was added, but may have passed or changed since.
        // Such an entry is skipped, not removed.
        if (time < Clock::LocalNow()) continue;
        notificationImpl->CreateNotification(time, CleanUpEmojisIfNeeded(each->Title()),
                                             CleanUpEmojisIfNeeded(each->Message()), each->Ticker());
    }
}

// Writes the whole list anew with the present texts. A reminder that changes by itself shows up
// only at the next call.
void LocalNotificationManager::TraceNotifications() const {
    LocalNotificationLogManager& log = LocalNotificationLogManager::Instance();
    log.ResetLog();
    for (const auto& each : _notifications)
        log.AddNotificationByList(each->ScheduledDate(), each->Title(), each->Message(), each->Ticker(),
                                  each->NotificationID());
    log.NotificationsWereUpdated();
}
