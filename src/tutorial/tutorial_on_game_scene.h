#pragma once

#include "engine/core.h"

// The slides that explain the rules before the first game.
class TutorialOnGameScene : public Component {
public:
    static inline Global<Ref<TutorialOnGameScene>> inst;

    void OnCreated() override { inst = this; }

    bool isPlayerSeeNowSlides = false;  // holds the game
};
