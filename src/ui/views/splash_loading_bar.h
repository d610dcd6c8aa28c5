#pragma once

#include "engine/motion/tween.h"

namespace engine {
class Label;
}

// The splash screen's progress bar. Once it is all but full, it sets SplashLoadScreen::barLoadEnd.
class SplashLoadingBar : public Component {
public:
    void Setup();
    // From the fraction reached so far, in the place of any earlier call.
    void UpdateView(float value, float time);

    Ref<SceneObject> bar;  // the fill
    Ref<Label> text;
    int maxNumber = 3;

private:
    void Show(float value);

    float width = 0, lastValue = 0;
    Tween tween;
};
