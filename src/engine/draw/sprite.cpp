/*
 * Passes each question about a picture to the shared artwork behind the handle, and answers with
 * an empty name, size or borders when there is none.
 */
#include "engine/draw/sprite.h"

#include "engine/core/screen.h"
#include "engine/draw/artwork.h"
#include "engine/draw/renderer.h"

namespace engine {

Sprite::Sprite(std::string_view name) : _artwork(name.empty() ? nullptr : Artwork::Named(name)) {}

Sprite Sprite::FromPixels(Pixels pixels, std::string name) {
    Sprite sprite;
    sprite._artwork = std::make_shared<Artwork>(std::move(name), std::move(pixels));
    return sprite;
}

const std::string& Sprite::Name() const {
    static const std::string none;
    return _artwork ? _artwork->Name() : none;
}

Vec2 Sprite::Size() const { return _artwork ? _artwork->Size() : Vec2(); }
Slices Sprite::Borders() const { return _artwork ? _artwork->Borders() : Slices(); }

void Sprite::Prepare(float height) const {
    // Pixels per unit of the drawing: shown 2 units high at 100 pixels each, a drawing of height 4
    // gets 50.
    if (_artwork && Renderer::IsDrawing()) _artwork->Prepare(height * Screen::PixelsPerUnit() / Size().y);
}

}  // namespace engine
