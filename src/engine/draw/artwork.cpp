/*
 * Gives pictures as textures drawn at about the scale they are shown at. An artwork reads its SVG
 * when its size is first needed and keeps several rasters of it, while one made from pixels or
 * from the placeholder has a single raster for every scale. RasterFor picks or starts a raster and
 * notes it if its job is unfinished; FinishNeeded must then run before its texture is used.
 * Rasters prepared ahead are completed through TakePrepared, and DropUnused removes old ones.
 */
#include "engine/draw/artwork.h"

#include <map>

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/draw/raster_jobs.h"
#include "engine/system/files.h"
#include "engine/system/json.h"

namespace engine {
namespace {

constexpr float kBorder = RasterJob::kBorder;
constexpr float kSketchPixels = RasterJob::kQuickPixels / 2;
// For how many frames about the same scale must be wished for before it is drawn exactly.
constexpr int kFramesToSettle = 6;
constexpr double kSecondsKeptUnused = 30;

// Artworks asked for by name stay here, so each name keeps one artwork. The pointers in the needed
// list must stay valid until FinishNeeded has taken them.
struct Shelf {
    std::map<std::string, std::shared_ptr<Artwork>, std::less<>> named;
    std::vector<std::pair<Artwork*, Raster*>> needed;
};
Global<Shelf> shelf;

std::filesystem::path ArtFile(const std::string& name) { return Files::PathOf(Folder::Assets, "art/" + name); }

struct SliceTable : std::map<std::string, Slices> {
    SliceTable() {
        Guard("art/slices.json", [this] {
            const Json table = Json::Parse(Files::Read(ArtFile("slices.json")).value_or(""));
            for (const auto& [name, borders] : table.Members()) {
                const auto [left, top, right, bottom] = borders.As<std::array<float, 4>>();
                (*this)[name] = {left, top, right, bottom};
            }
        });
    }
};
Global<SliceTable> sliceTable;

float SvgAttribute(std::string_view svg, std::string_view name) {
    const auto tag = svg.find("<svg");
    if (tag == svg.npos) return 0;
    // Only the opening tag is searched, so the width of a shape inside the drawing isn't taken for
    // that of the whole.
    svg = svg.substr(tag, svg.find('>', tag) - tag);
    // The space in front keeps "width" from matching within "stroke-width".
    const auto at = svg.find(Format(" {0}=\"", name));
    if (at == svg.npos) return 0;
    // Skips the name and three more characters: the space, the equals sign and the quote. A value
    // with a unit, such as "100px", is no number to ParseNumber and counts as 0.
    svg.remove_prefix(at + name.size() + 3);
    return static_cast<float>(ParseNumber(svg.substr(0, svg.find('"'))).value_or(0));
}

Pixels Chequers(int width, int height) {
    Pixels pixels(width, height, {255, 0, 255, 255});
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if ((x * 4 / width + y * 4 / height) % 2) pixels.At(x, y) = {30, 0, 30, 255};
    return pixels;
}

// Made a little smaller, a picture stays crisp; blown up, it doesn't.
bool Suits(const Raster& raster, float scale) { return raster.scale >= scale * 0.97f && raster.scale <= scale * 1.3f; }

// Lower is better. For a wanted scale of 1, a raster of 1.5 scores 1.5 and one of 0.8 scores 2.5,
// so one too large is preferred until it is rather far off.
float Misfit(const Raster& raster, float scale) {
    return raster.scale >= scale * 0.97f ? raster.scale / scale : 2 * scale / raster.scale;
}

bool TakesLong(const Raster& raster) { return raster.job && raster.job->TakesLong(); }

void Frame(Raster& raster, Vec2 content) {
    // The small tolerance keeps a rounding error, as in 100.004, from costing another pixel. The
    // texture coordinates leave out the border and end at the exact content, even in the middle of
    // a pixel.
    raster.textureSize = {std::ceil(content.x - 0.01f) + 2 * kBorder, std::ceil(content.y - 0.01f) + 2 * kBorder};
    const Vec2 texel(1 / raster.textureSize.x, 1 / raster.textureSize.y);
    raster.uv = {texel * kBorder, texel * kBorder + content * texel};
}

}  // namespace

std::shared_ptr<Artwork> Artwork::Named(std::string_view name) {
    auto found = shelf->named.find(name);
    if (found == shelf->named.end())
        found = shelf->named.emplace(name, std::make_shared<Artwork>(std::string(name))).first;
    return found->second;
}

Artwork::Artwork(std::string name) : _name(std::move(name)) {
    if (const auto found = sliceTable->find(_name); found != sliceTable->end()) _borders = found->second;
    // Told now, though it is read only when needed, so that a test without a window notices too.
    if (!Files::StaysInside(_name) || !Files::Exists(ArtFile(_name + ".svg"))) UsePlaceholder("is missing");
}

Artwork::Artwork(std::string name, Pixels pixels) : _name(std::move(name)) {
    if (pixels.ByteCount() > 0) {
        UsePixels(pixels);
    } else {
        UsePlaceholder("is empty");
    }
}

Vec2 Artwork::Size() {
    // A placeholder or given pixels have set the size already, so those never reach Load.
    if (_size == Vec2()) Load();
    return _size;
}

void Artwork::Load() {
    std::string svg = Files::Read(ArtFile(_name + ".svg")).value_or("");
    _size = {SvgAttribute(svg, "width"), SvgAttribute(svg, "height")};
    if (_size.x < 1 || _size.y < 1) return UsePlaceholder("is no SVG drawing with a width and a height");
    _finest = SvgAttribute(svg, "data-finest");
    // Set last, after the checks: an artwork without it counts as one with a single, fixed raster.
    _svg = std::make_shared<const std::string>(std::move(svg));
}

// This raster has no job and can't be drawn anew; RasterFor returns it for any scale, and
// DropUnused passes it over.
void Artwork::UsePixels(const Pixels& pixels) {
    _size = Vec2(pixels.Width(), pixels.Height());
    Raster& raster = _rasters.emplace_back();
    const Bitmap bitmap = Bitmap::Of(pixels.Padded(RasterJob::kBorder));
    raster.texture = Texture(bitmap, bitmap.FindOpaqueMiddle());
    Frame(raster, _size);
}

void Artwork::UsePlaceholder(std::string_view why) {
    Log::Error(Format("the picture \"{0}\" {1}", _name, why));
    UsePixels(Chequers(128, 128));
}

Raster& Artwork::RasterFor(float scale, float restingScale, bool still) {
    Size();
    if (!_svg) return _rasters.front();
    scale = Possible(scale);
    // At rest there is no other scale to head for.
    restingScale = still ? scale : Possible(restingScale);

    Raster* raster = Closest(scale, true);
    const auto willDo = [&](const Raster* one) {
        if (!one || still) return one && Suits(*one, scale);
        // On the way from scale 1 to 2, anything from 0.8 to 4.4 is accepted, so an animation
        // doesn't draw a new raster for every step.
        return one->scale >= 0.8f * std::min(scale, restingScale) && one->scale <= 2.2f * std::max(scale, restingScale);
    };
    // Unfinished ones count now, so a drawing already under way isn't started a second time.
    if (!willDo(raster)) raster = Closest(scale, false);
    // The larger of both scales, so that a growing picture can keep this raster up to its end.
    if (!willDo(raster)) raster = &Add(std::max(scale, restingScale), true);
    if (!still && TakesLong(*raster)) raster = &StandIn();

    if (raster->job) shelf->needed.emplace_back(this, raster);
    // At rest the chosen raster suits by now, so only a picture in motion leaves wishes.
    if (!Suits(*raster, scale)) WishFor(scale);
    raster->lastUsed = Clock::RealTime();
    return *raster;
}

void Artwork::Prepare(float scale) {
    Size();
    if (!_svg) return;
    const Raster* closest = Closest(Possible(scale), false);
    // Unfinished rasters count as well, so repeated calls for one scale start a single job.
    if (!closest || !Suits(*closest, Possible(scale))) Add(Possible(scale), false);
}

// The nearest scale that gives a whole number of pixels across, and a texture that every device takes.
// What is no number counts as 0.
float Artwork::Possible(float scale) const {
    // A picture of 200 by 100 may be scaled up to 20, or less if the drawing names a finest scale.
    const float most = std::min(4000 / std::max(_size.x, _size.y), _finest > 0 ? _finest : INFINITY);
    // At a width of 100, a scale of 0.333 becomes 33 pixels and thus 0.33. Fewer than 8 pixels are
    // raised to 8.
    return std::max(std::round(std::min(std::fmax(scale, 0.0f), most) * _size.x), 8.0f) / _size.x;
}

// Gives null if there is no raster, or no finished one when only those count. Of equally good ones
// the earliest wins.
Raster* Artwork::Closest(float scale, bool finishedOnly) {
    Raster* closest = nullptr;
    for (Raster& raster : _rasters) {
        if (finishedOnly && raster.job && !raster.job->IsDone()) continue;
        if (!closest || Misfit(raster, scale) < Misfit(*closest, scale)) closest = &raster;
    }
    return closest;
}

Raster& Artwork::Add(float scale, bool urgent) {
    Raster& raster = _rasters.emplace_back();
    raster.scale = scale;
    raster.lastUsed = Clock::RealTime();
    Frame(raster, _size * scale);
    // The job is given the whole pixels within the border, as Frame has rounded them.
    const Vec2 inside = raster.textureSize - Vec2(2 * kBorder, 2 * kBorder);
    raster.job = RasterJob::Start(_svg, static_cast<int>(inside.x), static_cast<int>(inside.y), urgent);
    return raster;
}

// The finest that needs no long wait, or else a new sketch.
Raster& Artwork::StandIn() {
    // The number of pixels grows with the square of the scale, hence the root. A sketch made here
    // is found again by later calls, as its scale meets the lower limit.
    const float sketch = Possible(std::sqrt(kSketchPixels / (_size.x * _size.y)));
    Raster* finest = nullptr;
    for (Raster& raster : _rasters)
        if (!TakesLong(raster) && raster.scale >= sketch && (!finest || raster.scale > finest->scale)) finest = &raster;
    return finest ? *finest : Add(sketch, true);
}

void Artwork::WishFor(float scale) {
    const std::int64_t frame = Clock::FrameCount();
    // A wish lapses unless it was renewed in this frame or the last.
    std::erase_if(_wishes, [&](const Wish& wish) { return wish.lastFrame < frame - 1; });
    const auto same =
        std::ranges::find_if(_wishes, [&](const Wish& w) { return std::abs(w.scale / scale - 1) < 0.02f; });
    if (same == _wishes.end()) return _wishes.push_back({scale, frame, frame});
    same->lastFrame = frame;
    // First wished for in frame 10 and in each one since, a scale is prepared in frame 16. Later
    // calls find that raster and start nothing.
    if (frame - same->sinceFrame >= kFramesToSettle) Prepare(scale);
}

void Artwork::Finish(Raster& raster) {
    if (!raster.job) return;
    // Taken out first, so a raster that is listed as needed twice is finished once.
    const auto job = std::exchange(raster.job, nullptr);
    job->Finish();
    Bitmap bitmap = job->TakeBitmap();
    if (!bitmap) {
        Log::Error(Format("the picture \"{0}\" can't be drawn", _name));
        // As large as the texture with its border, so the coordinates set by Frame still fit.
        bitmap = Bitmap::Of(Chequers(static_cast<int>(raster.textureSize.x), static_cast<int>(raster.textureSize.y)));
    }
    raster.texture = Texture(std::move(bitmap), job->Opaque());
}

// The workers begin with the latest, so this thread helps from the other end.
void Artwork::FinishNeeded() {
    for (const auto& [artwork, raster] : std::exchange(shelf->needed, {})) artwork->Finish(*raster);
}

// Finishes at most one raster per call and gives null when none is ready, so a caller who wants
// them all must repeat it.
Texture* Artwork::TakePrepared() {
    for (const auto& [name, artwork] : shelf->named) {
        for (Raster& raster : artwork->_rasters) {
            if (!raster.job || !raster.job->IsDone()) continue;
            artwork->Finish(raster);
            return &raster.texture;
        }
    }
    return nullptr;
}

void Artwork::DropUnused() {
    // The time counts from the last RasterFor that returned the raster, or from its start. Removal
    // ends references to it; a later request draws it again from the SVG.
    const double stale = Clock::RealTime() - kSecondsKeptUnused;
    for (const auto& [name, artwork] : shelf->named)
        if (artwork->_svg) artwork->_rasters.remove_if([&](const Raster& raster) { return raster.lastUsed < stale; });
}

}  // namespace engine
