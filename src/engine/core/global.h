#pragma once

#include <type_traits>
#include <utility>

namespace engine {

class GlobalBase {
public:
    // Ends every value in use, the one first used last.
    static void ResetAll();

protected:
    constexpr GlobalBase() = default;
    GlobalBase(const GlobalBase&) = delete;
    ~GlobalBase() = default;
    void Adopt(void* value, void (*destroy)(void*));

    void* _value = nullptr;

private:
    void (*_destroy)(void*) = nullptr;
};

// A static variable that belongs to the running program: made on first use, gone when the program ends, so that every
// test starts with a fresh one. All mutable static state of engine and game lives in these.
template <class T>
class Global : GlobalBase {
public:
    constexpr Global() = default;
    explicit Global(T initial)
        : _initial(new T(std::move(initial))), _copy([](const T& value) { return new T(value); }) {}

    T& operator*() {
        if (!_value) Adopt(Make(), [](void* value) { delete static_cast<T*>(value); });
        return *static_cast<T*>(_value);
    }
    T* operator->() { return &**this; }
    operator T&() { return **this; }
    template <class U = T>
    Global& operator=(U&& value) {
        **this = std::forward<U>(value);
        return *this;
    }

private:
    T* Make() const {
        if constexpr (std::is_default_constructible_v<T>) {
            if (!_initial) return new T();
        }
        return _copy(*_initial);
    }

    // Lasts as long as the process. With nothing to destroy, a Global in a header costs its includers no code.
    const T* _initial = nullptr;
    T* (*_copy)(const T&) = nullptr;
};

}  // namespace engine
