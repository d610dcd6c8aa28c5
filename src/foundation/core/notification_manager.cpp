/*
 * Maps each name to an event that holds its observers, in one manager shared by the whole program.
 * The static functions forward to that manager. Every handler is wrapped when it is added, so an
 * exception is caught around that one handler, and neither the other observers nor the poster are
 * affected.
 */
#include "foundation/core/notification_manager.h"

namespace {

Global<NotificationManager> sharedManager;

void Deliver(const NotificationManager::Handler& handler, const Notification& notification) {
    const auto report = [&](std::string_view message) {
        Log::Error(Format("Exception when posting notification {0}: {1}\n", notification.name, message));
        Log::Exception(Format("an observer of {0}", notification.name));
    };
    try {
        handler(notification);
    } catch (const std::exception& error) {
        report(error.what());
    } catch (...) {
        // Catches thrown values that aren't a std::exception; without it they would end the post
        // for the observers still waiting.
        report("unknown exception");
    }
}

}  // namespace

NotificationManager& NotificationManager::SharedManager() { return *sharedManager; }

void NotificationManager::AddObserver(std::string_view name, Handler handler) {
    SharedManager()._AddObserver(name, nullptr, std::move(handler));
}

void NotificationManager::RemoveObserver(const Trackable* observer, std::string_view name) {
    SharedManager()._RemoveObserver(observer, name);
}

void NotificationManager::PostNotification(Sender sender, std::string_view name, std::any data) {
    SharedManager().PostNotification(Notification{sender, name, std::move(data)});
}

void NotificationManager::PostNotification(const Notification& notification) const {
    if (notification.name.empty()) {
        Log::Error("Null name sent to PostNotification.");
    } else if (const auto found = notifications.find(notification.name); found != notifications.end()) {
        // A name that nobody observes is passed over quietly, and the lookup with find adds no
        // entry for it.
        found->second.Invoke(notification);
    }
}

void NotificationManager::_AddObserver(std::string_view name, const Trackable* observer, Handler handler) {
    if (name.empty()) {
        Log::Info("Null name specified for notification in AddObserver.");
        return;
    }
    auto guarded = [handler = std::move(handler)](const Notification& notification) { Deliver(handler, notification); };
    // Creates the event for the first observer of a name. The key is a string of its own, because
    // the view may not outlive the call.
    auto& observers = notifications[std::string(name)];
    if (observer) {
        observers.Add(observer, std::move(guarded));
    } else {
        // Has no owner to be removed by, so it stays for good.
        observers.Add(nullptr, std::move(guarded));
    }
}

void NotificationManager::_RemoveObserver(const Trackable* observer, std::string_view name) {
    if (!observer) return;
    // Removal goes by owner: all handlers that the observer has under a matching name go together,
    // and an empty name matches every entry.
    for (auto& [observed, observers] : notifications)
        if (name.empty() || observed == name) observers.RemoveOwner(observer);
    std::erase_if(notifications, [](const auto& entry) { return entry.second.IsEmpty(); });
}
