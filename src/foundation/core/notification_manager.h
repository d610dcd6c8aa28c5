#pragma once

#include <any>
#include <map>
#include <string>
#include <string_view>

#include "engine/core.h"
#include "foundation/core/sender.h"

struct Notification {
    Sender sender = nullptr;
    std::string_view name;  // valid during the post
    std::any data = {};

    // Throws unless the data is exactly a T. Texts travel as std::string, objects as plain pointers.
    template <class T>
    const T& Data() const {
        return std::any_cast<const T&>(data);
    }
};

// The bus between areas that don't know each other. A post calls, at once and in order, those who observed the name
// when it began; one that throws is logged, and the poster never hears of it.
class NotificationManager {
public:
    using Handler = std::function<void(const Notification&)>;

    static NotificationManager& SharedManager();

    // A member function or lambda that takes the notification. Lasts until the observer is removed or ends; what is
    // added twice is called twice.
    template <std::derived_from<Trackable> T, class F>
    static void AddObserver(std::string_view name, T* observer, F function) {
        SharedManager()._AddObserver(name, observer, Bind(observer, std::move(function)));
    }
    // Without an observer it lasts as long as the program.
    static void AddObserver(std::string_view name, Handler handler);
    // Without a name: under every name.
    static void RemoveObserver(const Trackable* observer, std::string_view name = {});

    static void PostNotification(std::string_view name) { PostNotification(nullptr, name); }
    static void PostNotification(Sender sender, std::string_view name, std::any data = {});
    void PostNotification(const Notification& notification) const;

private:
    void _AddObserver(std::string_view name, const Trackable* observer, Handler handler);
    void _RemoveObserver(const Trackable* observer, std::string_view name);

    std::map<std::string, Event<const Notification&>, std::less<>> notifications;
};
