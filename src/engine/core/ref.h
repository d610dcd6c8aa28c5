#pragma once

#include <concepts>
#include <cstddef>
#include <stdexcept>
#include <type_traits>
#include <utility>

#include "engine/core/census.h"

namespace engine {

// Ending: destroyed in this frame, and still readable until the frame is over.
enum class Life : unsigned char { Alive, Ending, Gone };

// A counted share in one object's state of life. It outlives the object. Main thread only.
class LifeToken {
public:
    LifeToken() = default;
    LifeToken(const LifeToken& other) : _cell(other._cell) {
        if (_cell) ++_cell->shares;
    }
    LifeToken(LifeToken&& other) noexcept : _cell(std::exchange(other._cell, nullptr)) {}
    LifeToken& operator=(LifeToken other) noexcept {
        std::swap(_cell, other._cell);
        return *this;
    }
    ~LifeToken() {
        if (_cell) Release();
    }

    Life State() const { return _cell ? _cell->life : Life::Gone; }
    bool IsAlive() const { return State() == Life::Alive; }
    bool IsEmpty() const { return !_cell; }
    bool Outlived() const { return _cell && _cell->life != Life::Alive; }  // had an owner, and it has ended
    bool operator==(const LifeToken&) const = default;

private:
    friend class Trackable;
    struct Cell {
        unsigned shares = 1;
        Life life = Life::Alive;
    };
    void Release();

    Cell* _cell = nullptr;
};

// Base of whatever can be the target of a Ref or own a subscription, a routine, a tween or a timer.
// A copy is another object: references to the original don't follow it.
class Trackable {
public:
    Trackable();
    Trackable(const Trackable&) : Trackable() {}
    Trackable& operator=(const Trackable&) { return *this; }
    virtual ~Trackable();

    bool IsAlive() const { return _life.IsAlive(); }
    const LifeToken& Token() const { return _life; }

protected:
    void BeginEnd() { _life._cell->life = Life::Ending; }

private:
    LifeToken _life;
    [[no_unique_address]] Counted<Census::trackables> _counted;
};

struct GoneError : std::logic_error {
    using std::logic_error::logic_error;
};

[[noreturn]] void ThrowGone(bool wasEmpty);

template <class U, class T>
concept KindOf = std::is_convertible_v<U*, T*>;

// A reference that knows when its target is gone: it tests false from the moment of Destroy, can still be read until
// that frame is over, and throws GoneError after that. T may be incomplete, or an interface of a Trackable.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <KindOf<T> U>
    Ref(U* target) : _target(target) {
        if (!target) return;
        if constexpr (std::is_base_of_v<Trackable, U>) {
            _life = static_cast<const Trackable*>(target)->Token();
        } else {
            _life = dynamic_cast<const Trackable&>(*target).Token();
        }
    }
    template <KindOf<T> U>
    Ref(U& target) : Ref(&target) {}
    template <KindOf<T> U>
    Ref(const Ref<U>& other)
        : _target(other._life.State() == Life::Gone ? nullptr : other._target), _life(other._life) {}

    explicit operator bool() const { return _life.IsAlive(); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (_life.State() == Life::Gone) ThrowGone(_life.IsEmpty());
        return *_target;
    }

    // For use on the spot; null unless the target is alive.
    T* Get() const { return *this ? _target : nullptr; }
    template <class U>
    Ref<U> As() const {
        return dynamic_cast<U*>(Get());
    }

    const LifeToken& Token() const { return _life; }
    bool operator==(std::nullptr_t) const { return !*this; }
    bool operator==(const Ref& other) const { return _life == other._life; }

private:
    template <class>
    friend class Ref;

    T* _target = nullptr;
    LifeToken _life;
};

template <class T>
Ref(T*) -> Ref<T>;
template <std::derived_from<Trackable> T>
Ref(T&) -> Ref<T>;

}  // namespace engine
