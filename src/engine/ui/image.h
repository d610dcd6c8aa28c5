#pragma once

#include "engine/ui/graphic.h"

namespace engine {

// A picture over its object's rectangle; without a sprite, a rectangle of plain colour.
class Image : public Graphic {
public:
    enum class Mode {
        Stretched,
        Fitted,    // as large as fits, in its own proportions
        Covering,  // as small as covers, in its own proportions; the rest is cut off
        Sliced,
        Tiled,
    };

    // Sliced if the sprite has borders, else stretched.
    explicit Image(Sprite sprite = {}, Color tint = {});

    void SetNativeSize() { Object().SetSize(sprite.Size()); }
    Vec2 PreferredSize() override { return sprite ? sprite.Size() : Object().Size(); }
    void Draw(Painter& painter) override;

    Sprite sprite;
    Mode mode;
    float pictureScale = 1;  // of borders and tiles
    float fillAmount = 1;    // how much of it shows, from the left; a sliced one gets narrower instead
    Shading gradient;
};

}  // namespace engine
