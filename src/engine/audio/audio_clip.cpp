#include "engine/audio/audio_clip.h"

#include <fstream>
#include <map>

#include "engine/audio/wave_header.h"
#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/program.h"

namespace engine {
namespace {

Global<std::map<std::string, std::shared_ptr<const AudioClip>>> loaded;

std::vector<AudioClip::Frame> ReadFrames(const std::filesystem::path& file) {
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    if (error || size < sizeof(WaveHeader)) return {};

    std::vector<AudioClip::Frame> frames((size - sizeof(WaveHeader)) / sizeof(AudioClip::Frame));
    WaveHeader header(0);
    std::ifstream in(file, std::ios::binary);
    in.read(reinterpret_cast<char*>(&header), sizeof header);
    in.read(reinterpret_cast<char*>(frames.data()), std::span(frames).size_bytes());
    if (!in || header != WaveHeader(frames.size())) return {};
    return frames;
}

}  // namespace

std::shared_ptr<const AudioClip> AudioClip::Load(const std::string& path) {
    auto& clip = (*loaded)[path];
    if (!clip) {
        const auto file = Program::Options().generatedFolder / (path + ".wav");
        clip = std::make_shared<AudioClip>(path, ReadFrames(file));
        if (clip->IsPlaceholder())
            Log::Error(Format("The sound \"{0}\" stays silent: {1} is missing or damaged", path, file.string()));
    }
    return clip;
}

AudioClip::AudioClip(std::string path, std::vector<Frame> frames)
    : _path(std::move(path)), _frames(std::move(frames)), _isPlaceholder(_frames.empty()) {
    if (_isPlaceholder) _frames.resize(kRate / 10);
}

}  // namespace engine
