#pragma once

#include "engine/core.h"
#include "engine/ui/image.h"

// Goes on an object with an Image.
class SmallStarPerfectRound : public Component {
public:
    void Setup();
    void Splash(float popTime, float smallScale, float bigScale);

private:
    Ref<Image> img;
};

// The praise for a round without a point. It doesn't hold the game.
class PerfectRoundAnimation : public Component {
public:
    static PerfectRoundAnimation& Create(SceneObject& canvas);

    void Initialize();
    void Reset();
    // `action`, which may be empty, is called when the text has faded.
    void AnimationShow(Callback action);

private:
    static constexpr float timeScaleBigText = 0.25f, textBigScale = 1.15f;
    static constexpr float timeScaleSmallText = 0.15f, textSmallScale = 1;

    void WaveSmallStars();

    Ref<Image> backStar;
    Ref<CanvasGroup> backText;
    std::vector<Ref<SmallStarPerfectRound>> listSmallStarPerfectRound;
};
