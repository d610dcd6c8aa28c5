#pragma once

#include <vector>

#include "engine/core.h"
#include "foundation/util/transition_curves.h"

namespace engine {
class Graphic;
}

// Carries its object through a list of stops, in game time. A curve that isn't given leaves its property alone.
class TransformInterpolator : public Component {
public:
    // The progress from one stop to the next, over that segment's time from 0 to 1.
    void SetPositionCurves(TransitionCurves curves) { positionCurves = std::move(curves); }
    // The progress from the start's rotation to none, over seconds.
    void SetRotationCurve(Curve curve) { rotationCurve = std::move(curve); }
    // The scale itself, over the whole time from 0 to 1.
    void SetScaleCurves(TransitionCurves curves) { scaleCurves = std::move(curves); }

    void SetStart(const SceneObject& place);
    void SetStart(Vec3 position) { startPosition = position; }                    // zero is no start
    void SetStartTransform(Ref<SceneObject> place) { start = std::move(place); }  // read at every reset
    void SetStops(std::vector<Ref<SceneObject>> places) { stops = std::move(places); }
    void SetStop(int index, Ref<SceneObject> stop) { stops.at(index) = std::move(stop); }
    // `percs` are the segments' shares of the total; they should add up to 1.
    void SetDurations(float total, float delay, const std::vector<float>& percs);

    void Play();
    void Reset();
    void SnapToDestination();

    void OnActivated() override;
    void OnFrame() override;

    // Plays at every activation, and switches its object off at the end.
    bool startOnEnable = true;

private:
    void UpdatePosition();
    void UpdateRotationAndScale();
    bool IsNextSegmentDue() const;
    void BeginNextSegment();
    void Finish();

    TransitionCurves positionCurves;
    Curve rotationCurve;
    TransitionCurves scaleCurves;
    Ref<SceneObject> start;
    std::vector<Ref<SceneObject>> stops;
    float finishDelay = 0, totalDuration = 0;
    std::vector<float> durationsFromBeginning;
    float elapsed = 0, finishedDelayElapsed = 0;
    Vec3 startPosition, currentStartPosition, currentDestination;
    std::size_t currentDestIndex = 0;
    Quat startRotation;
    bool shouldPlay = false;
};

// From every activation, fades a text along a curve over the time from 0 to 1, then switches its own object off.
class AlphaInterpolator : public Component {
public:
    void SetOpacityCurve(Curve curve) { opacityCurve = std::move(curve); }
    void SetDuration(float seconds) { duration = seconds; }
    void SetText(Ref<Graphic> label) { text = std::move(label); }

    void OnActivated() override { elapsed = 0; }
    void OnFrame() override;

private:
    void UpdateAlpha();

    float duration = 0, elapsed = 0;
    Curve opacityCurve;
    Ref<Graphic> text;
};
