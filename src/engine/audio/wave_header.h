#pragma once

#include <array>
#include <bit>
#include <cstdint>

#include "engine/audio/audio_clip.h"

namespace engine {

// The start of a clip's file: the one kind of WAV that the build writes and the game reads. The frames follow.
struct WaveHeader {
    using Tag = std::array<char, 4>;

    explicit WaveHeader(std::uint32_t frameCount) : dataBytes(frameCount * sizeof(AudioClip::Frame)) {
        fileBytes += dataBytes;
    }
    bool operator==(const WaveHeader&) const = default;

    Tag riff{'R', 'I', 'F', 'F'};
    std::uint32_t fileBytes = 36;  // after this field
    Tag wave{'W', 'A', 'V', 'E'}, format{'f', 'm', 't', ' '};
    std::uint32_t formatBytes = 16;
    std::uint16_t encoding = 1, channels = 2;
    std::uint32_t rate = AudioClip::kRate, bytesPerSecond = AudioClip::kRate * sizeof(AudioClip::Frame);
    std::uint16_t bytesPerFrame = sizeof(AudioClip::Frame), bitsPerSample = 16;
    Tag data{'d', 'a', 't', 'a'};
    std::uint32_t dataBytes;
};
static_assert(sizeof(WaveHeader) == 44 && std::endian::native == std::endian::little);

}  // namespace engine
