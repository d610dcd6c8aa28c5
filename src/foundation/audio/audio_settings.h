#pragma once

#include <string>
#include <vector>

#include "engine/audio/audio_mixer.h"
#include "engine/system/json.h"

// A mix: snapshots, one weight for each, and the seconds that the change to it takes.
struct AudioSnapshotData {
    std::vector<engine::MixerSnapshot> snapshots;
    std::vector<float> weights;
    float transitionTime = 0;

    void Describe(engine::JsonFields& fields);
};

// All times are seconds.
struct AudioSettingsAsset {
    float ambienceFadeInDuration = 0, ambienceFadeOutDuration = 0;
    float musicFadeInDuration = 0, musicFadeOutDuration = 0, prevMusicFadeOutDuration = 0;
    float initialMusicStartDelayMin = 0, initialMusicStartDelayMax = 0;
    float repeatMusicStartDelayMin = 0, repeatMusicStartDelayMax = 0;
    AudioSnapshotData defaultSnapshot, mutedSnapshot;
    AudioSnapshotData lobbyMusicFullSnapshot, lobbyMusicMutedSnapshot, lobbyLevelUpSnapshot;
    AudioSnapshotData gamePlayingSnapshot, gameScoreboardSnapshot, gameSouvenirUnlockSnapshot;

    JSON_FIELDS(ambienceFadeInDuration, ambienceFadeOutDuration, musicFadeInDuration, musicFadeOutDuration,
                prevMusicFadeOutDuration, initialMusicStartDelayMin, initialMusicStartDelayMax,
                repeatMusicStartDelayMin, repeatMusicStartDelayMax, defaultSnapshot, mutedSnapshot,
                lobbyMusicFullSnapshot, lobbyMusicMutedSnapshot, lobbyLevelUpSnapshot, gamePlayingSnapshot,
                gameScoreboardSnapshot, gameSouvenirUnlockSnapshot)
};

struct AudioDatabase {
    std::vector<std::string> audioAssets;  // resource paths, by the number of the eAudioTypes

    // The file gives each path under its clip's name.
    void Describe(engine::JsonFields& fields);
};
