#pragma once

#include "engine/core.h"

// In each of these, T is the deriving class. One that overrides OnCreated calls the base's.

// A component that exists once: found or made on first use, and kept across scene loads.
template <class T>
class SceneSingleton : public Component {
public:
    static T& Instance() {
        if (!*_instance) _instance = SceneObject::Find<T>();
        if (!*_instance) _instance = SceneObject::Create(TypeName<T>()).template Add<T>();
        return **_instance;
    }

    // The first one stays; a later one destroys its own object.
    void OnCreated() override {
        if (*_instance && _instance->Get() != this) {
            Object().Destroy();
            return;
        }
        _instance = static_cast<T*>(this);
        AfterCreated();
        Object().KeepAcrossLoads();
    }

protected:
    virtual void AfterCreated() {}

private:
    static inline Global<Ref<T>> _instance;
};

// A component that lives and dies with its scene. The one created last is the instance; there may be none.
template <class T>
class Singleton : public Component {
public:
    static Ref<T> Instance() { return *_instance; }

    void OnCreated() override { _instance = static_cast<T*>(this); }

private:
    static inline Global<Ref<T>> _instance;
};

// A plain object, made on first use.
template <class T>
class SingleToneClass {
public:
    static T& Instance() { return *_instance; }

private:
    static inline Global<T> _instance;
};
