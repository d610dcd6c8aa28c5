#pragma once

#include "engine/core.h"

// The loading screen. While it is up, a game waits until it is released.
class SplashLoadScreen : public Component {
public:
    static inline Global<Ref<SplashLoadScreen>> inst;

    void OnCreated() override { inst = this; }

    bool canStartGame = false;
};
