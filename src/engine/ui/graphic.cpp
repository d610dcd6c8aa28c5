#include "engine/ui/graphic.h"

namespace engine {

bool Graphic::Covers(Vec2 worldPoint) const {
    // As it is seen: flattened onto the screen, however it is turned in space.
    const Matrix& m = Object().LocalToWorld();
    const float area = m.x.x * m.y.y - m.x.y * m.y.x;
    if (std::abs(area) < 1e-8f) return false;
    const Vec2 offset = worldPoint - m.origin.XY();
    const Vec2 local((offset.x * m.y.y - offset.y * m.y.x) / area, (offset.y * m.x.x - offset.x * m.x.y) / area);
    return Object().LocalRect().Grown(touchMargin).Contains(local);
}

}  // namespace engine
