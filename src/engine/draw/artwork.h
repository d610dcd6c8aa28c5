#pragma once

#include <list>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/sprite.h"
#include "engine/draw/texture.h"

namespace engine {

class RasterJob;

// One picture at one size.
struct Raster {
    Texture texture;
    Vec2 textureSize;
    Rect uv;                         // of the picture, within its transparent border
    float scale = 1;                 // pixels for each of the picture's units
    std::shared_ptr<RasterJob> job;  // while its pixels are on their way
    double lastUsed = 0;
};

// What a Sprite stands for: a drawing with the rasters that have been made of it.
class Artwork {
public:
    static std::shared_ptr<Artwork> Named(std::string_view name);
    explicit Artwork(std::string name);
    Artwork(std::string name, Pixels pixels);

    const std::string& Name() const { return _name; }
    Vec2 Size();
    Slices Borders() const { return _borders; }

    // The best there is for `scale`. `restingScale` is what it will want once nothing above it is scaled. A better one
    // is made in the background when a size has lasted a few frames, so that a growing dialog makes no raster a frame.
    // Only a still picture waits for a large raster that has never been made; in a frame a coarser one stands in.
    Raster& RasterFor(float scale, float restingScale, bool still);
    void Prepare(float scale);

    // Waits for every raster that has been handed out unfinished; they are made side by side.
    static void FinishNeeded();
    // Of a raster that was made in the background and hasn't been drawn yet; each is handed out once.
    static Texture* TakePrepared();
    static void DropUnused();

private:
    struct Wish {
        float scale;
        std::int64_t sinceFrame, lastFrame;
    };

    void Load();
    void UsePixels(const Pixels& pixels);
    void UsePlaceholder(std::string_view why);
    float Possible(float scale) const;
    Raster* Closest(float scale, bool finishedOnly);
    Raster& Add(float scale, bool urgent);
    Raster& StandIn();
    void WishFor(float scale);
    void Finish(Raster& raster);

    std::string _name;
    Slices _borders;
    Vec2 _size;
    float _finest = 0;  // a blurred drawing gains nothing above the scale that it gives as "data-finest"
    std::shared_ptr<const std::string> _svg;  // none for a picture that has just the one raster
    std::list<Raster> _rasters;
    std::vector<Wish> _wishes;
};

}  // namespace engine
