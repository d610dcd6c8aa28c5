#pragma once

#include "engine/core.h"

// The service container: finds a manager by the interface under which it was registered.
class ProviderManager {
public:
    template <class T>
    static void RegisterManager(Ref<T> manager) {
        _registered<T> = std::move(manager);
    }
    // None if there is no such manager.
    template <class T>
    static Ref<T> GetManager() {
        return *_registered<T>;
    }

private:
    template <class T>
    static inline Global<Ref<T>> _registered;
};
