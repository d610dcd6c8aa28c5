#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/math.h"

namespace engine {

class Artwork;
class Pixels;

// The borders of a nine-slice picture, in its own units.
struct Slices {
    float left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Slices&) const = default;
};

// A picture, or none: a handle that is cheap to copy and belongs to the running program, so not for a static.
// Drawings are rasterised at the size at which they are shown.
class Sprite {
public:
    Sprite() = default;
    Sprite(std::nullptr_t) {}
    // The drawing assets/art/NAME.svg; an empty name is none. A missing one is logged once and shows a placeholder.
    Sprite(std::string_view name);
    Sprite(const char* name) : Sprite(std::string_view(name)) {}
    Sprite(const std::string& name) : Sprite(std::string_view(name)) {}
    // A picture that isn't ours, such as a player's photograph.
    static Sprite FromPixels(Pixels pixels, std::string name);

    explicit operator bool() const { return _artwork != nullptr; }
    bool operator==(const Sprite&) const = default;

    const std::string& Name() const;
    Vec2 Size() const;
    Slices Borders() const;  // from assets/art/slices.json

    // Begins rasterising in the background for being shown this high, in world units. Whatever wasn't prepared is made
    // in the frame that first shows it. Does nothing without a window.
    void Prepare(float height) const;

private:
    friend class Painter;
    std::shared_ptr<Artwork> _artwork;
};

}  // namespace engine
