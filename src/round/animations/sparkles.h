#pragma once

#include "engine/core.h"
#include "engine/motion/ease.h"
#include "engine/motion/particles.h"
#include "engine/ui/image.h"

// The lower left corner of one of the area's 10 by 5 cells.
Vec2 RandomGridPoint(Vec2 leftDownCorner, Vec2 rightUpCorner);

// A star that swells and fades. Goes on an object with an Image.
class SmallPulseStar : public Component {
public:
    void Setup();  // hides it; comes before the other calls
    void SetPos(Vec2 position) { Object().SetAnchoredPosition(position); }
    void SetSprite(Sprite sprite) { img->sprite = std::move(sprite); }
    void Splash(float popTime, float scale, Color color);

private:
    Ref<Image> img;
};

// A star that flies from one mark to another, growing and vanishing on the way. The marks are siblings of `parent`.
class StarMove : public Component {
public:
    void OnFirstFrame() override;
    void Move(float timeMove, Ease ease, float alfa, bool needRotate);

    Ref<SceneObject> parent;  // what flies
    Ref<Image> img;           // what may spin; optional
    Ref<CanvasGroup> canvasGroup;
    Ref<SceneObject> start, end;

private:
    void Rewind();

    bool _moved = false;
};

// The particle systems below its object, played together.
class ParticleSystemGroup : public Component {
public:
    void Setup();  // hides them, and shrinks them to 0.4
    void Play();

private:
    std::vector<Ref<ParticleSystem>> listParticleSystems;
};
