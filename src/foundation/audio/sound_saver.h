#pragma once

#include "foundation/audio/sound_data.h"

// Holds the sound setting that the menus are given.
class SoundSaver {
public:
    static void Initialize(std::vector<Sprite> soundList);  // its pictures, by level
    static const SoundData& GetSoundData() { return *_soundData; }
    static int GetCurrentValueSound() { return _soundData->GetCurrentValueSound(); }
    static bool IsSoundOff() { return GetCurrentValueSound() == 0; }

private:
    static inline Global<SoundData> _soundData;
};
