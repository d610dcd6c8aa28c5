#pragma once

#include "engine/core.h"

namespace LocalPushNotification {

// A reminder as its feature keeps it. It is read when the game goes to the background, so it may change until then.
class ILocalPushNotifierObject {
public:
    virtual ~ILocalPushNotifierObject() = default;

    virtual std::string Title() const = 0;
    virtual std::string Message() const = 0;
    virtual std::string Ticker() const = 0;
    virtual LocalTime ScheduledDate() const = 0;
    virtual std::string NotificationID() const = 0;
};

// A platform's way to schedule them.
class Impl {
public:
    virtual ~Impl() = default;

    virtual void CreateNotification(LocalTime scheduledDate, const std::string& title, const std::string& message,
                                    const std::string& ticker) = 0;
    virtual void ClearNotifications() = 0;
    virtual void Register(Callback /*callback*/) {}
    virtual void ReRegister() {}
    virtual bool IsRegistered() const { return false; }
    virtual std::string DeviceToken() const { return {}; }
};

}  // namespace LocalPushNotification

// The reminders that the device shows while the game isn't running. They are handed over when it goes to the background
// or ends, and taken back when it returns. The list isn't stored: features add theirs in every run.
class LocalNotificationManager : public Component {
public:
    using Notifier = LocalPushNotification::ILocalPushNotifierObject;

    static void CreateSingleton();
    static Ref<LocalNotificationManager> SharedManager() { return *sharedManager; }

    // Takes the place of one with the same id. One whose time has passed only removes that.
    static void AddNotificationObject(std::shared_ptr<const Notifier> notification);
    static void RemoveNotificationObject(const Notifier& notification);  // by its id
    static void ManualUpdateLocalPushNotifications();                    // refreshes the debug console's list

    static void Register(Callback callback);
    static bool IsRegistered();
    static std::string DeviceToken();

    static int SDKVersion();
    static bool ShouldRemoveEmojis();  // old devices can't draw them
    static std::string CleanUpEmojisIfNeeded(std::string text);

    void OnCreated() override;
    void OnPauseChanged(bool paused) override;
    void OnQuit() override { Schedule(); }

private:
    static LocalNotificationManager& Needed();
    void Schedule();
    void TraceNotifications() const;

    static inline Global<Ref<LocalNotificationManager>> sharedManager;
    static inline Global<int> _sSDKVersion;

    std::vector<std::shared_ptr<const Notifier>> _notifications;
    std::unique_ptr<LocalPushNotification::Impl> notificationImpl;
};
