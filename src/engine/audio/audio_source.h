#pragma once

#include <memory>
#include <optional>

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_mixer.h"
#include "engine/core/component.h"

namespace engine {

// Plays one clip at a time, in real time, whether or not the machine has sound. Deactivation stops it.
class AudioSource : public Component {
public:
    std::shared_ptr<const AudioClip> clip;  // counts from the next Play; the others may change while it plays
    float volume = 1;
    float pitch = 1;  // a speed: 2 is an octave up
    bool loop = false;
    std::optional<MixerGroup> group;  // without one, only the listener's volume applies

    // From the beginning. Does nothing without a clip, or while inactive.
    void Play(float delaySeconds = 0);
    void Stop();
    bool IsPlaying() const;  // also during the delay

    // Tells of every Play that starts something.
    static Event<const AudioSource&>& OnPlayed();

    void OnDeactivated() override { Stop(); }

private:
    unsigned _voice = 0;
};

}  // namespace engine
