/*
 * Moves an object through its stops segment by segment, and fades a text. SetDurations turns
 * shares into end times, and Reset rewinds to the start and reads the first stop, so the stops
 * must be set before Play. Each frame then advances the clock, places the object and changes
 * segment once an end time is reached. When the total time and the delay after it have passed,
 * Finish ends the playback.
 */
#include "foundation/util/interpolators.h"

#include "engine/ui/graphic.h"

void TransformInterpolator::SetStart(const SceneObject& place) {
    startPosition = place.WorldPosition();
    startRotation = place.WorldRotation();
}

void TransformInterpolator::SetDurations(float total, float delay, const std::vector<float>& percs) {
    // Float shares that should add up to 1 can miss it slightly, so the checks allow this much.
    constexpr float kRounding = 1e-5f;
    if (!stops.empty() && stops.size() != percs.size()) Log::Warning("Stops count doesn't match percs count!");
    finishDelay = delay;
    totalDuration = total;
    durationsFromBeginning.clear();
    float sum = 0;
    for (const float share : percs) {
        sum += share;
        // Shares of 0.25 and 0.75 with a total of 4 seconds give end times of 1 and 4.
        durationsFromBeginning.push_back(sum * total);
        if (sum > 1 + kRounding) Log::Error("Total percentage larger than 1, please adjust the values!");
    }
    if (sum < 1 - kRounding) Log::Error("Total percentage not equal to 1, please adjust the values!");
}

void TransformInterpolator::Play() {
    shouldPlay = true;
    Reset();
}

void TransformInterpolator::Reset() {
    currentDestIndex = 0;
    elapsed = finishedDelayElapsed = 0;
    if (start) SetStart(*start);
    // Compares the squared length, so a start closer to the origin than 0.00001 counts as none and
    // the object isn't moved here.
    if (Dot(startPosition, startPosition) >= 1e-10f) {
        currentStartPosition = startPosition;
        Object().SetWorldPosition(startPosition);
    }
    if (!stops.empty()) currentDestination = stops.front()->WorldPosition();
}

void TransformInterpolator::SnapToDestination() {
    if (!stops.empty()) Object().SetWorldPosition(stops.back()->WorldPosition());
    Finish();
}

void TransformInterpolator::OnActivated() {
    if (startOnEnable) Play();
}

void TransformInterpolator::OnFrame() {
    if (!shouldPlay) return;
    if (elapsed <= totalDuration) {
        elapsed += Clock::DeltaTime();
        // The last step ends on the last segment, however many a long frame has skipped.
        while (elapsed > totalDuration && IsNextSegmentDue()) BeginNextSegment();
        UpdatePosition();
        UpdateRotationAndScale();
        // Checked after the update, so the frame that crosses an end time still shows the old
        // segment, with a progress of 1 or more.
        if (IsNextSegmentDue()) BeginNextSegment();
    } else if (finishedDelayElapsed <= finishDelay) {
        finishedDelayElapsed += Clock::DeltaTime();
    } else {
        Finish();
    }
}

void TransformInterpolator::UpdatePosition() {
    if (positionCurves.IsEmpty() || currentDestIndex >= durationsFromBeginning.size()) return;
    const float begin = currentDestIndex == 0 ? 0 : durationsFromBeginning[currentDestIndex - 1];
    const float length = durationsFromBeginning[currentDestIndex] - begin;
    // With end times of 1 and 4, the second segment at 2.5 seconds has a progress of 1.5 / 3 =
    // 0.5. A segment without length counts as complete, which avoids a division by zero.
    const Vec3 progress = positionCurves.Evaluate(length > 0 ? (elapsed - begin) / length : 1);
    Object().SetWorldPosition(currentStartPosition + (currentDestination - currentStartPosition) * progress);
}

void TransformInterpolator::UpdateRotationAndScale() {
    if (!rotationCurve.IsEmpty())
        Object().SetWorldRotation(Slerp(startRotation, Quat(), rotationCurve.Evaluate(elapsed)));
    if (!scaleCurves.IsEmpty()) Object().SetLocalScale(scaleCurves.Evaluate(InverseLerp(0, totalDuration, elapsed)));
}

bool TransformInterpolator::IsNextSegmentDue() const {
    // The shorter list sets the limit, so BeginNextSegment can't index past the stops.
    return currentDestIndex + 1 < std::min(stops.size(), durationsFromBeginning.size()) &&
           elapsed >= durationsFromBeginning[currentDestIndex];
}

void TransformInterpolator::BeginNextSegment() {
    // The new segment starts at the stop itself, not at the object's position, so an overshoot
    // isn't carried along.
    currentStartPosition = stops[currentDestIndex]->WorldPosition();
    currentDestination = stops[++currentDestIndex]->WorldPosition();
}

void TransformInterpolator::Finish() {
    shouldPlay = false;
    if (startOnEnable) Object().SetActive(false);
}

void AlphaInterpolator::OnFrame() {
    // A duration of zero ends here, before UpdateAlpha could divide by it.
    if (elapsed >= duration) {
        Object().SetActive(false);
        return;
    }
    elapsed += Clock::DeltaTime();
    UpdateAlpha();
}

void AlphaInterpolator::UpdateAlpha() {
    if (text) text->SetAlpha(opacityCurve.Evaluate(elapsed / duration));
}
