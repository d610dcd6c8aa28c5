#pragma once

#include "engine/core.h"
#include "engine/ui/image.h"

// A shard, which flies the way that its object's top points.
class OnePartHeart : public Component {
public:
    explicit OnePartHeart(Ref<Image> img) : img(std::move(img)) {}

    void Hide();
    void Move();

private:
    Ref<Image> img;
};

class SmallHeart : public Component {
public:
    void Setup();
    void Splash(Vec2 position, float time, float scale);

private:
    Ref<Image> img;
};

// A heart grows over the trick and bursts, and a ribbon tells why.
class Hearts2DBrokenAnimation : public Component {
public:
    static Hearts2DBrokenAnimation& Create(SceneObject& canvas);

    // Gives the card time to land first. During a run it starts over.
    void ShowAnim();

    bool isRun = false;  // holds the game

private:
    void Play();
    void Break();
    void WaveSmallHearts();

    Ref<SceneObject> fullHearts;
    Ref<Image> oneImageHearts;
    Ref<CanvasGroup> imageBrokenHearts;
    std::vector<Ref<OnePartHeart>> listOnePartHearts;
    std::vector<Ref<SmallHeart>> listSmallHeart;
};
