#pragma once

#include <optional>

#include "engine/draw/draw_list.h"

namespace engine {

// Leaves out of a frame what opaque pictures cover: each large quad gets one hole, the largest that a later one allows.
class Occlusion {
public:
    // The same picture from fewer pixels. Quads that fill less than `leastArea` aren't worth a look. The result holds
    // until the next call.
    const DrawList& Uncovered(const DrawList& list, float leastArea);

private:
    // A parallelogram on the screen. Its own coordinates run from 0 to 1 along both sides.
    struct Patch {
        Vec2 origin, across, down;

        float SignedArea() const { return across.x * down.y - across.y * down.x; }
        Vec2 At(Vec2 own) const { return origin + across * own.x + down * own.y; }
        Vec2 Own(Vec2 point) const;
        Rect Bounds() const;
    };
    struct Cover {
        Patch patch;
        Rect bounds, clip;
        std::size_t batch, index;  // where in the list it is drawn
    };

    static std::optional<Patch> QuadAt(const DrawList::Batch& batch, std::size_t index, float leastArea);
    static Rect Hidden(const Patch& quad, const Patch& cover);
    void FindCovers(const DrawList& list, float leastArea);
    Rect LargestHole(const Patch& quad, Rect clip, std::size_t batch, std::size_t index) const;
    void AddAround(Rect hole, const Patch& quad, const DrawList::Batch& batch, int firstCorner);

    std::vector<Cover> _covers;
    DrawList _uncovered;
};

}  // namespace engine
