#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

// A sound in memory. It never changes, so any thread may read it.
class AudioClip {
public:
    static constexpr int kRate = 44100;
    struct Frame {
        std::int16_t left, right;
    };

    // By resource path, such as "sounds/ui_click"; read once in a program. Never null: what is missing or damaged is
    // logged, and a moment of silence takes its place.
    static std::shared_ptr<const AudioClip> Load(const std::string& path);

    AudioClip(std::string path, std::vector<Frame> frames);  // without frames it is a placeholder

    const std::string& Path() const { return _path; }
    std::span<const Frame> Frames() const { return _frames; }
    float Length() const { return static_cast<float>(_frames.size()) / kRate; }
    bool IsPlaceholder() const { return _isPlaceholder; }

private:
    std::string _path;
    std::vector<Frame> _frames;
    bool _isPlaceholder;
};

}  // namespace engine
