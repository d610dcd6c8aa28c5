#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>

#include "engine/draw/bitmap.h"

namespace engine {

// Turns a drawing into pixels on a worker thread, or finds them in the cache folder from an earlier run.
class RasterJob {
public:
    static constexpr int kBorder = 2;             // transparent pixels all round: smooth edges when turned
    static constexpr int kQuickPixels = 300'000;  // so many are rasterised in a few hundredths of a second

    RasterJob(std::shared_ptr<const std::string> svg, int width, int height);
    // Urgent jobs go before those that only prepare.
    static std::shared_ptr<RasterJob> Start(std::shared_ptr<const std::string> svg, int width, int height, bool urgent);
    static bool AreAnyUnderWay();

    bool IsDone() const { return _done; }
    // It wasn't in the cache, is still under way, and is too large for a frame to wait for.
    bool TakesLong() const { return _isLong && !_done; }
    // Does the work on this thread unless another has begun it, and waits for that one then.
    void Finish();
    // Once done. Empty if the drawing can't be read.
    Bitmap TakeBitmap() { return std::move(_bitmap); }
    Rect Opaque() const { return _opaque; }

private:
    Bitmap Make() const;

    const std::shared_ptr<const std::string> _svg;
    const int _width, _height;
    const std::filesystem::path _cacheFile;
    const bool _isLong;
    std::once_flag _once;
    std::atomic<bool> _done = false;
    Bitmap _bitmap;
    Rect _opaque;
};

}  // namespace engine
