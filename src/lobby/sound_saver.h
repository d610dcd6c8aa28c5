#pragma once

#include "foundation/audio/sound_manager.h"
#include "foundation/logging/log_utils.h"

// The player's sound level, from 0 (off) to 3, as it is stored.
class SoundSaver {
public:
    static void Initialize() { LogUtils::Log("Initialize SoundData", "red"); }
    static int GetCurrentValueSound() { return static_cast<int>(SoundManager::StoredVolumeLevel()); }
    static bool IsSoundOff() { return GetCurrentValueSound() == 0; }
};
