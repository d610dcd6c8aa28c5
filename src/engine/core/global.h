#pragma once

#include <functional>
#include <type_traits>
#include <utility>

namespace engine {

class GlobalBase {
public:
    // Ends every value in use, the one first used last.
    static void ResetAll();

protected:
    GlobalBase() = default;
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
    Global() = default;
    explicit Global(T initial) : _make([initial] { return new T(initial); }) {}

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
            if (!_make) return new T();
        }
        return _make();
    }

    std::function<T*()> _make;
};

}  // namespace engine
