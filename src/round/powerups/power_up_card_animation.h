#pragma once

#include "engine/core.h"
#include "engine/motion/tween.h"

namespace engine {
class Image;
class Trail;
}  // namespace engine

// The widths of a trail's two ends during one kind of flight.
struct TrailCurves {
    Curve start = Curve::Constant(1), end = Curve::Constant(1);
};

struct TrailData {
    Ref<Trail> trail;
    TrailCurves show, hide, reDeal;
};

// A power-up's card on its way between its place and the middle of the screen. Points are anchored positions, angles
// degrees. One flight at a time: a new one, or deactivation, cuts the last one short, without its callback.
class PowerUpCardAnimation : public Component {
public:
    void Show(Vec3 start, Vec3 through, Vec3 end, float startAngle, float endAngle, float time, Callback shown);
    // `hidden` comes on landing; the object stays active a little longer, for its trails.
    void Hide(Vec3 through, Vec3 end, float endAngle, float time, float itemsHideTime, float afterCloseTime,
              Callback hidden);
    void KillSequence() { Sequence.Kill(); }

    void OnLateFrame() override;
    void OnDeactivated() override { KillSequence(); }

    Vec2 smallSize{368, 512}, bigSize{756, 1058};
    Ref<SceneObject> face;  // all that is on the card, laid out for the big size
    Ref<Image> image;
    std::vector<Ref<CanvasGroup>> enableOnShow;
    std::vector<TrailData> trailsData;

protected:
    // Of the four control points: from the start, twice from the point passed through, and from the end.
    using BezierOffsets = std::array<Vec2, 4>;
    static constexpr BezierOffsets showBezier{{{0, 300}, {150, -150}, {-100, 100}, {300, 100}}};
    static constexpr BezierOffsets hideBezier{{{0, -300}, {-150, 150}, {100, -100}, {-300, -100}}};

    // Begins the sequence that all flights share: the size and the way.
    void Fly(Vec2 size, float resizeTime, Vec3 through, Vec3 end, const BezierOffsets& offsets, float time);
    void JoinTrails(TrailCurves TrailData::*curves, float time);
    void JoinEnableOnShowCanvasGroupsAlpha(float alpha, float time);

    TweenSequence Sequence;
};

class ReDealPowerUpCardAnimation : public PowerUpCardAnimation {
public:
    struct ReDealTimingParameters {
        float totalDuration = 1, resizeDuration = 0.2f, additionalElementsFadeDuration = 0.2f;
        float cardRotateDuration = 0.2f, cardHidingDuration = 0.25f, cardFadeDuration = 0.1f;
        float enableGlowingDelay = 0.3f;
    };

    // Sweeps along the hand, then sinks to `hidePoint` and takes all hands along.
    void StarReDealAnimation(const ReDealTimingParameters& timing, Vec3 through, Vec3 end, Vec3 hidePoint,
                             float endAngle, Callback readyToGlow, Callback readyToReDeal, Callback completed);

private:
    Tween CreateTweenHideAllCards(float duration);
};

// Fades what is stuck on a card in, whenever the card appears.
class PowerUpCardAdditionalElementsController : public Component {
public:
    void OnActivated() override;

    float additionalElementsAppearTime = 0.2f;
    std::vector<Ref<Graphic>> additionalElements;
};
