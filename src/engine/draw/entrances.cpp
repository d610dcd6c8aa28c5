/*
 * Spreads costly first paintings over frames: BeginFrame sets a deadline, and Admit, asked for one
 * graphic after another, turns away hardly visible newcomers once it has passed.
 */
#include "engine/draw/entrances.h"

#include <algorithm>

#include "engine/ui/graphic.h"

namespace engine {
namespace {

constexpr float kFaint = 0.5f;
constexpr int kLongestWait = 2;  // frames

bool IsHardlySeen(const Shown& shown) {
    const Rect bounds = shown.graphic->Object().WorldBounds();
    return shown.alpha < kFaint || (!bounds.IsEmpty() && bounds.Intersection(shown.clip).IsEmpty());
}

}  // namespace

void Entrances::BeginFrame() {
    _deadline = std::chrono::steady_clock::now() + kTimeOfAFrame;
    // Counts frames in a row that turned something away; at kLongestWait everything is admitted,
    // which resets the count a frame later.
    _framesWaited = std::exchange(_anyWaits, false) ? _framesWaited + 1 : 0;
    _admittedBefore = _admitted;
    _admitted.clear();
}

bool Entrances::Admit(const Shown& shown) {
    if (_framesWaited < kLongestWait && std::chrono::steady_clock::now() > _deadline && IsHardlySeen(shown) &&
        std::ranges::count(_admittedBefore, shown.graphic) == 0) {
        _anyWaits = true;
        return false;
    }
    _admitted.push_back(shown.graphic);
    return true;
}

}  // namespace engine
