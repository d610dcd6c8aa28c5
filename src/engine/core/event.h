#pragma once

#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/ref.h"

namespace engine {

using Callback = std::function<void()>;

// Tells one function or member function from another. Empty for a lambda, which equals nothing.
class FunctionKey {
public:
    FunctionKey() = default;
    template <class F>
    explicit FunctionKey(const F& function) {
        if constexpr (std::is_member_function_pointer_v<F> || std::is_pointer_v<F>) {
            static_assert(sizeof function <= sizeof _words);
            std::memcpy(_words.data(), &function, sizeof function);
        }
    }
    bool Matches(const FunctionKey& other) const { return _words[0] != 0 && _words == other._words; }

private:
    std::array<std::size_t, 2> _words{};
};

// A member function or lambda tied to its owner: once the owner has ended, calling it does nothing.
// This is how `this` is handed to something that may answer late: `Ask(Bind(this, &Shop::OnAnswer))`.
template <class T, class F>
auto Bind(T* owner, F function) {
    if constexpr (std::is_member_function_pointer_v<F>) {
        return [life = Ref<T>(owner).Token(), owner, function](auto&&... args) {
            if (life.IsAlive()) (owner->*function)(std::forward<decltype(args)>(args)...);
        };
    } else {
        return [life = Ref<T>(owner).Token(), function = std::move(function)](auto&&... args) mutable {
            if (life.IsAlive()) function(std::forward<decltype(args)>(args)...);
        };
    }
}

// A handler with an identity: its owner and, unless it is a lambda, its function.
template <class... Args>
class Delegate {
public:
    Delegate() = default;
    template <class T, class F>
    Delegate(T* owner, F function)
        : _owner(Ref<T>(owner).Token()), _key(function), _call(Bind(owner, std::move(function))) {}
    // Without an owner: a static function, or a lambda that captures nothing that can end.
    template <class F>
    Delegate(std::nullptr_t, F function) : _key(function), _call(std::move(function)) {}

    explicit operator bool() const { return _call && !_owner.Outlived(); }
    void operator()(Args... args) const {
        if (_call) _call(args...);
    }
    bool operator==(const Delegate& other) const { return _owner == other._owner && _key.Matches(other._key); }
    bool IsOwnedBy(const Trackable* owner) const { return owner ? _owner == owner->Token() : _owner.IsEmpty(); }

private:
    LifeToken _owner;
    FunctionKey _key;
    std::function<void(Args...)> _call;
};

// Names one Add of one event; the way to remove a single lambda.
enum class Subscription : unsigned { None = 0 };

// Handlers are called in the order in which they were added, over the list as it was when the call began; only those
// whose owner has ended are passed over. A handler may add, remove, invoke again or end the event itself.
// Invoking allocates nothing.
template <class... Args>
class Event {
public:
    using Handler = Delegate<Args...>;

    Subscription Add(Handler handler) {
        Change().push_back({std::move(handler), Subscription{++_added}});
        return Subscription{_added};
    }
    template <class Owner, class F>
    Subscription Add(Owner owner, F function) {
        return Add(Handler(owner, std::move(function)));
    }

    // Takes out one subscription, the latest, if the same handler was added several times.
    void Remove(const Handler& handler) {
        auto& entries = Change();
        auto found =
            std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& e) { return e.handler == handler; });
        if (found != entries.rend()) entries.erase(std::next(found).base());
    }
    template <class Owner, class F>
    void Remove(Owner owner, F function) {
        Remove(Handler(owner, function));
    }
    void Remove(Subscription subscription) {
        std::erase_if(Change(), [&](const Entry& e) { return e.subscription == subscription; });
    }
    void RemoveOwner(const Trackable* owner) {
        std::erase_if(Change(), [&](const Entry& e) { return e.handler.IsOwnedBy(owner); });
    }
    void Clear() { _entries = nullptr; }

    bool Contains(const Handler& handler) const {
        return _entries && std::ranges::any_of(*_entries, [&](const Entry& e) { return e.handler == handler; });
    }
    bool IsEmpty() const {
        return !_entries || std::ranges::none_of(*_entries, [](const Entry& e) { return bool(e.handler); });
    }

    // A handler's exception ends the call and reaches the caller.
    void Invoke(Args... args) const {
        if (auto entries = _entries)
            for (const Entry& entry : *entries) entry.handler(args...);
    }
    // A handler's exception is logged under `where`, and the next handler runs.
    void InvokeGuarded(std::string_view where, Args... args) const {
        if (auto entries = _entries)
            for (const Entry& entry : *entries) Guard(where, [&] { entry.handler(args...); });
    }
    // Empties the event, then calls those that were in it.
    void InvokeOnce(Args... args) {
        if (auto entries = std::exchange(_entries, nullptr))
            for (const Entry& entry : *entries) entry.handler(args...);
    }

private:
    struct Entry {
        Handler handler;
        Subscription subscription;
        [[no_unique_address]] Counted<Census::listeners> counted = {};
    };

    std::vector<Entry>& Change() {
        if (!_entries) {
            _entries = std::make_shared<std::vector<Entry>>();
        } else if (_entries.use_count() > 1) {
            _entries = std::make_shared<std::vector<Entry>>(*_entries);
        }
        std::erase_if(*_entries, [](const Entry& e) { return !e.handler; });
        return *_entries;
    }

    std::shared_ptr<std::vector<Entry>> _entries;
    unsigned _added = 0;
};

}  // namespace engine
