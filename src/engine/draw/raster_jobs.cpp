/*
 * Rasterises drawings on a few worker threads and keeps the results as raw pixel files, so that a
 * later run can map them instead of drawing again. Start queues a job for the shared workers; the
 * first thread to call Finish, worker or caller, looks in the cache, draws and stores on a miss,
 * and publishes the bitmap. The queue holds jobs weakly, so one that nobody wants any more is
 * skipped.
 */
#include "engine/draw/raster_jobs.h"

#include <SDL_image.h>
#include <malloc.h>
#include <unistd.h>

#include <condition_variable>
#include <cstring>
#include <deque>
#include <fstream>
#include <thread>

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/system/files.h"
#include "engine/system/mapped_file.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

fs::path PictureCache() { return Program::Options().cacheFolder / "pictures"; }

// Every window size leaves its own set of pictures behind; the oldest go once there are too many.
void TrimCache(const fs::path& folder) {
    constexpr std::uintmax_t kMostBytes = 400 << 20;
    std::error_code ignored;
    std::vector<std::pair<fs::file_time_type, fs::path>> files;
    for (const auto& file : fs::directory_iterator(folder, ignored))
        files.emplace_back(file.last_write_time(ignored), file);
    // Newest first, so that the running total passes the limit at the oldest files. With files of
    // 300, 90 and 20 MiB it reaches 410 at the third, which goes. The times are those of writing;
    // loading a picture doesn't renew them.
    std::ranges::sort(files, std::greater());
    std::uintmax_t bytes = 0;
    for (const auto& [time, file] : files) {
        const std::uintmax_t size = fs::file_size(file, ignored);
        if (!ignored && (bytes += size) > kMostBytes) fs::remove(file, ignored);
    }
}

class Workers {
public:
    Workers() {
        // Large blocks go back to the system. Left to itself, each worker's heap keeps the room of its largest
        // pictures.
        mallopt(M_MMAP_THRESHOLD, 1 << 20);
        mallopt(M_TRIM_THRESHOLD, 2 << 20);  // or the heap shrinks and grows again for every large letter
        Add([folder = PictureCache()] { TrimCache(folder); }, false);
        // One to six threads: 8 cores give 6, 4 give 3, and an unknown number, reported as 0,
        // gives 1.
        const unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 7u) - 1;
        for (unsigned i = 0; i < count; ++i) _threads.emplace_back([this](std::stop_token stop) { Work(stop); });
    }

    void Add(Callback work, bool urgent) {
        const std::lock_guard lock(_mutex);
        // An urgent job goes to the very front, so the latest of several urgent ones runs first.
        _queue.insert(urgent ? _queue.begin() : _queue.end(), std::move(work));
        ++_unfinished;
        _wake.notify_one();
    }

    bool AreBusy() const { return _unfinished > 0; }

private:
    void Work(const std::stop_token& stop) {
        std::unique_lock lock(_mutex);
        // On a stop the wait still returns true if jobs are queued, hence the second test: they
        // are dropped, not finished.
        while (_wake.wait(lock, stop, [&] { return !_queue.empty(); }) && !stop.stop_requested()) {
            const Callback work = std::move(_queue.front());
            _queue.pop_front();
            lock.unlock();
            try {
                work();
            } catch (const std::exception&) {
                // Whoever needs the result does the work again on the main thread, where a failure can be logged.
            }
            // Counted down only after the work, failed or not, so AreBusy covers running jobs as
            // well as queued ones.
            --_unfinished;
            lock.lock();
        }
    }

    std::mutex _mutex;
    std::condition_variable_any _wake;
    std::deque<Callback> _queue;
    std::atomic<int> _unfinished = 0;
    std::vector<std::jthread> _threads;  // last, so that they end first
};
Global<Workers> workers;

// Made from the drawing, the size without border and the library's version, so a change in any of
// them leads to another file.
fs::path CacheFile(const std::string& svg, int width, int height) {
    const SDL_version& version = *IMG_Linked_Version();
    return PictureCache() / Format("{0:x16}-{1}x{2}-{3}.{4}.{5}", std::hash<std::string>()(svg), width, height,
                                   version.major, version.minor, version.patch);
}

// It follows the pixels in their file.
std::size_t Checksum(const void* pixels, std::size_t bytes) {
    return std::hash<std::string_view>()({static_cast<const char*>(pixels), bytes});
}

Bitmap Load(const fs::path& file, int width, int height) {
    const auto mapped = MappedFile::Open(file);
    const std::size_t bytes = sizeof(Pixel) * width * height;
    std::size_t checksum = 0;
    if (!mapped || mapped->Bytes().size() != bytes + sizeof checksum) return {};
    const char* start = mapped->Bytes().data();
    std::memcpy(&checksum, start + bytes, sizeof checksum);
    if (checksum != Checksum(start, bytes)) return {};
    // The rows point into the mapping, which goes along as their owner; nothing is copied.
    return {width, height, {mapped, reinterpret_cast<const Pixel*>(start)}};
}

// A cache that can't be written only makes the next start slower.
void Store(const fs::path& file, const Pixels& pixels) {
    std::error_code ignored;
    fs::create_directories(file.parent_path(), ignored);
    // A name of this thread's own, renamed once all is written, so that a reader finds a whole
    // file or none.
    const fs::path beside = Format("{0}.{1}", file.string(), gettid());
    const std::size_t checksum = Checksum(pixels.Data(), pixels.ByteCount());
    if (std::ofstream(beside, std::ios::binary)
            .write(reinterpret_cast<const char*>(pixels.Data()), pixels.ByteCount())
            .write(reinterpret_cast<const char*>(&checksum), sizeof checksum)
            .flush())
        fs::rename(beside, file, ignored);
    fs::remove(beside, ignored);
}

}  // namespace

RasterJob::RasterJob(std::shared_ptr<const std::string> svg, int width, int height)
    : _svg(std::move(svg)),
      _width(width),
      _height(height),
      _cacheFile(CacheFile(*_svg, width, height)),
      _isLong(width * height > kQuickPixels && !Files::Exists(_cacheFile)) {}

std::shared_ptr<RasterJob> RasterJob::Start(std::shared_ptr<const std::string> svg, int width, int height,
                                            bool urgent) {
    auto job = std::make_shared<RasterJob>(std::move(svg), width, height);
    workers->Add(
        [wanted = std::weak_ptr(job)] {
            if (const auto job = wanted.lock()) job->Finish();
        },
        urgent);
    return job;
}

bool RasterJob::AreAnyUnderWay() { return workers->AreBusy(); }

void RasterJob::Finish() {
    // If Make throws, the flag stays unset: the exception reaches this caller, and the next one
    // tries again. _done comes last, so whoever sees it set finds the bitmap and the opaque part
    // in place.
    std::call_once(_once, [this] {
        _bitmap = Make();
        _opaque = _bitmap.FindOpaqueMiddle();
        _done = true;
    });
}

Bitmap RasterJob::Make() const {
    if (Bitmap cached = Load(_cacheFile, _width + 2 * kBorder, _height + 2 * kBorder)) return cached;

    std::optional<Pixels> drawn = Pixels::Rasterise(*_svg, _width, 0);
    if (!drawn) return {};
    if (drawn->Width() != _width || drawn->Height() != _height) {  // the rasteriser may round the other way
        // Wanted 100 by 51 and drawn 100 by 50, the last row stays transparent; drawn 100 by 52,
        // the last row is dropped.
        Pixels exact(_width, _height);
        for (int y = 0; y < std::min(_height, drawn->Height()); ++y)
            std::copy_n(&drawn->At(0, y), std::min(_width, drawn->Width()), &exact.At(0, y));
        drawn = std::move(exact);
    }
    Pixels padded = drawn->Padded(kBorder);
    Store(_cacheFile, padded);
    return Bitmap::Of(std::move(padded));
}

}  // namespace engine
