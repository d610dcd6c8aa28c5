#pragma once

#include "engine/motion/tween.h"

namespace engine {
class Image;
}

// The splash screen's heart. It bounces in from below the screen, then beats, and each beat sends out three rings.
class LoadingHeart : public Component {
public:
    void OnFirstFrame() override { ResetHearts(); }

    void ResetHearts();
    // In these three the action, if any, is called at the end of every wave.
    void StartMove(bool isLoop, Callback action);
    void HeartsPlaceLoop(bool isLoop, Callback action);
    void Wave(Callback action);
    // It never beats again. The action, if any, is called once it is out of sight.
    void MoveDown(Callback action);

    Ref<Image> imgMainHeart, imgHearts1, imgHearts2, imgHearts3;
    // The launch waits for the drop and the first wave.
    float timeMove = 0.22f;
    Ease easeMoveHearts1 = Ease::OutQuad, easeMoveHearts2 = Ease::InOutQuad;
    float heartScale = 1.9f, timeHeartScale = 0.36f, timeAlfa = 0.36f;
    float timePauseBetween = 0.07f, timePause = 0.55f;

private:
    TweenSequence _drop;
    bool stopWave = false;
};
