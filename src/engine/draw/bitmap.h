#pragma once

#include <memory>

#include "engine/core/math.h"
#include "engine/draw/pixels.h"

namespace engine {

// Finished pixels on their way to a texture, in memory or in a mapped file. Any thread may make one.
struct Bitmap {
    static Bitmap Of(Pixels pixels);

    explicit operator bool() const { return rows != nullptr; }
    // A large rectangle around the middle through which nothing shows, in fractions from the top left; often empty.
    Rect FindOpaqueMiddle() const;

    int width = 0, height = 0;
    std::shared_ptr<const Pixel> rows;
};

}  // namespace engine
