#pragma once

#include "engine/core.h"
#include "engine/ui/canvas.h"

// The slides that explain the rules before the first game.
class TutorialOnGameScene : public Component {
public:
    static inline Global<Ref<TutorialOnGameScene>> inst;

    void OnCreated() override { inst = this; }
    void StartFromController() {}
    void SetPlayerSeeSlides() {}

    Ref<CanvasGroup> tipsSelectThisCard;  // the pass screen's
    bool isPlayerSeeNowSlides = false;    // holds the game
};
