/*
 * Turns the rectangle, the mode and the fill amount into a single painter call. The filled part is
 * worked out first, so that an empty one ends the drawing early, and a missing sprite is dealt
 * with before anything divides by its size.
 */
#include "engine/ui/image.h"

namespace engine {

// The mode is chosen once, from this sprite; assigning another one later leaves it as it is.
Image::Image(Sprite sprite, Color tint)
    : sprite(sprite), mode(sprite.Borders() == Slices() ? Mode::Stretched : Mode::Sliced) {
    color = tint;
}

void Image::Draw(Painter& painter) {
    const Rect whole = Object().LocalRect();
    const Rect piece{{0, 0}, {Clamp01(fillAmount), 1}};
    const Rect filled{whole.min, whole.At(piece.max)};
    if (filled.IsEmpty()) return;
    if (!sprite) return painter.Quad(nullptr, filled, Painter::kWhole, gradient.Of(piece));

    // The scale along each axis that would fill the rectangle. For a 100 x 100 sprite in 200 x 100
    // it is (2, 1): Fitted takes 1, Covering takes 2 and shows the middle half of the height.
    const Vec2 fit = whole.Size() * Vec2(1 / sprite.Size().x, 1 / sprite.Size().y);
    switch (mode) {
        case Mode::Stretched: return painter.Picture(sprite, whole, gradient, piece);
        case Mode::Fitted:
            return painter.Picture(sprite, Rect::Around(whole.Centre(), sprite.Size() * std::min(fit.x, fit.y)),
                                   gradient, piece);
        case Mode::Covering: {
            const float scale = std::max(fit.x, fit.y);
            return painter.Picture(sprite, Rect::Around(whole.Centre(), sprite.Size() * scale), gradient,
                                   Rect::Around(anchor::Centre, fit / scale));
        }
        case Mode::Sliced: {
            // Narrower than high, the round ends of a bar would meet in a point.
            const float narrowest = std::min(whole.Width(), whole.Height());
            // At a fill of 0.1, a bar of 200 x 40 is drawn 40 wide, not 20.
            const Vec2 size(std::max(filled.Width(), narrowest), filled.Height());
            return painter.SlicedPicture(sprite, {filled.min, filled.min + size}, pictureScale, gradient);
        }
        case Mode::Tiled: return painter.TiledPicture(sprite, filled, pictureScale);
    }
}

}  // namespace engine
