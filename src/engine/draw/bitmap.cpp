#include "engine/draw/bitmap.h"

namespace engine {

Bitmap Bitmap::Of(Pixels pixels) {
    if (pixels.ByteCount() == 0) return {};
    const auto kept = std::make_shared<const Pixels>(std::move(pixels));
    return {kept->Width(), kept->Height(), {kept, kept->Data()}};
}

// Grows a rectangle from the middle, a row at a time on the side that keeps it wider, and returns it at its largest.
Rect Bitmap::FindOpaqueMiddle() const {
    struct Run {
        int left, right;
        int Width() const { return right - left; }
    };
    const int middle = width / 2;
    const auto runIn = [&](int y, Run within) {
        Run run{middle, middle};
        if (y < 0 || y >= height || within.Width() == 0) return run;
        const Pixel* row = rows.get() + static_cast<std::size_t>(y) * width;
        while (run.right < within.right && row[run.right].a == 255) ++run.right;
        while (run.left > within.left && row[run.left - 1].a == 255) --run.left;
        return run;
    };

    int top = height / 2, bottom = top;
    Rect largest;
    for (Run run{0, width}; run.Width() > 0;) {
        const Run above = runIn(top - 1, run), below = runIn(bottom, run);
        if (above.Width() > below.Width()) {
            run = above;
            --top;
        } else {
            run = below;
            ++bottom;
        }
        if (run.Width() * (bottom - top) > largest.Width() * largest.Height())
            largest = {Vec2(run.left, top), Vec2(run.right, bottom)};
    }
    largest = largest.Grown(-1);  // filtering mixes the neighbours in
    if (largest.IsEmpty()) return {};
    const Vec2 texel(1.0f / width, 1.0f / height);
    return {largest.min * texel, largest.max * texel};
}

}  // namespace engine
