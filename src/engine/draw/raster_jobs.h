#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>

#include "engine/draw/pixels.h"

namespace engine {

// Turns a drawing into pixels on a worker thread, or finds them in the cache folder from an earlier run.
class RasterJob {
public:
    static constexpr int kBorder = 2;  // transparent pixels all round: smooth edges when turned

    RasterJob(std::shared_ptr<const std::string> svg, int width, int height);
    // Urgent jobs go before those that only prepare.
    static std::shared_ptr<RasterJob> Start(std::shared_ptr<const std::string> svg, int width, int height, bool urgent);

    bool IsDone() const { return _done; }
    // Does the work on this thread unless another has begun it, and waits for that one then.
    void Finish();
    // Once done. Empty if the drawing can't be read.
    Pixels TakePixels() { return std::move(_pixels); }

private:
    Pixels Make() const;
    std::filesystem::path CacheFile() const;

    const std::shared_ptr<const std::string> _svg;
    const int _width, _height;
    const std::filesystem::path _cacheFolder;
    std::once_flag _once;
    std::atomic<bool> _done = false;
    Pixels _pixels;
};

}  // namespace engine
