#pragma once

#include "engine/audio/audio_source.h"
#include "engine/core.h"

// Every sound that starts in this program from now on.
class Heard : public Trackable {
public:
    struct Sound {
        std::string path;
        float volume, pitch;
        Ref<const AudioSource> source;
        double time = Clock::RealTime();
    };

    Heard() {
        AudioSource::OnPlayed().Add(this, [this](const AudioSource& source) {
            sounds.push_back({source.clip->Path(), source.volume, source.pitch, source});
        });
    }

    std::vector<std::string> Paths() const {
        std::vector<std::string> paths;
        for (const Sound& sound : sounds) paths.push_back(sound.path);
        return paths;
    }

    std::vector<Sound> sounds;
};
