#pragma once

#include <optional>
#include <stdexcept>
#include <type_traits>
#include <vector>

#include "engine/core.h"
#include "foundation/core/sender.h"

// The payload of an event that has nothing to tell.
struct EventArgs {};

namespace Hearts {

// The bus of game and screen events, each an object in a catalogue with a payload of a fixed type. A post calls, at
// once and in order, those who observed the event when it began; an exception ends it and reaches the poster.
class NotificationManager {
public:
    // Always a static. Its observers end with the program.
    template <class T>
    class NotificationEvent {
    public:
        constexpr NotificationEvent() : NotificationEvent(false) {}
        constexpr explicit NotificationEvent(bool hasArgsQueue) : hasArgsQueue(hasArgsQueue) {}

    private:
        friend class NotificationManager;
        Global<Event<Sender, const T&>> observers;
        Global<std::vector<T>> argsQueue;
        const bool hasArgsQueue;
    };

    template <class T>
    static NotificationEvent<T> GenerateEvent(bool hasArgsQueue) {
        return NotificationEvent<T>(hasArgsQueue);
    }

    // `action` takes (Sender, const T&): a member function of the observer or a lambda, or a static function with
    // nullptr as its observer. A function is added only once; a lambda can't be removed. Ends with the observer.
    template <class T, class Observer, class F>
    static void AddObserverToEvent(NotificationEvent<T>& event, Observer observer, F action) {
        Delegate<Sender, const T&> handler(observer, std::move(action));
        if (!event.observers->Contains(handler)) event.observers->Add(std::move(handler));
    }
    template <class T, class Observer, class F>
    static void RemoveObserverFromEvent(NotificationEvent<T>& event, Observer observer, F action) {
        static_assert(!std::is_class_v<F>, "a lambda equals nothing, so it can't be removed");
        event.observers->Remove(observer, action);
    }

    template <class T>
    static void PostEventNotification(NotificationEvent<T>& event, Sender sender,
                                      const std::type_identity_t<T>& eventArgs) {
        Record(event, sender, eventArgs);
        event.observers->Invoke(sender, eventArgs);
    }
    // For a poster that must go on whatever its listeners do: an exception is logged, and the next one is called.
    template <class T>
    static void PostGuarded(NotificationEvent<T>& event, Sender sender, const std::type_identity_t<T>& eventArgs) {
        static const std::string where = "a listener for " + TypeName<T>();
        Record(event, sender, eventArgs);
        event.observers->InvokeGuarded(where, sender, eventArgs);
    }

    // An event with a queue keeps every payload until it is taken out, oldest first.
    template <class T>
    static bool HasArgsQueued(NotificationEvent<T>& event) {
        return !event.argsQueue->empty();
    }
    template <class T>
    static std::optional<T> DequeueArg(NotificationEvent<T>& event) {
        if (!HasArgsQueued(event)) return std::nullopt;
        T oldest = std::move(event.argsQueue->front());
        event.argsQueue->erase(event.argsQueue->begin());
        return oldest;
    }
    template <class T>
    static std::vector<T> GetArgs(NotificationEvent<T>& event) {
        return *event.argsQueue;
    }

private:
    template <class T>
    static void Record(NotificationEvent<T>& event, Sender sender, const T& eventArgs) {
        if (!sender) throw std::invalid_argument("sender");
        if (event.hasArgsQueue) event.argsQueue->push_back(eventArgs);
    }
};

}  // namespace Hearts

// An entry of a catalogue: `static inline INotificationEvent<LockInputEventArgs> OnLockInput;`
template <class T>
using INotificationEvent = Hearts::NotificationManager::NotificationEvent<T>;
