#pragma once

#include "engine/draw/sprite.h"
#include "foundation/audio/sound_manager.h"

// The sound level, from 0 (off) to 3, as a menu shows it. There is only the stored level, so all copies agree.
class SoundData {
public:
    void SetSoundSprites(std::vector<Sprite> list) { _soundSprites = std::move(list); }  // one for each level
    Sprite GetSprite() const { return _soundSprites.at(GetCurrentValueSound()); }

    int GetCurrentValueSound() const { return static_cast<int>(SoundManager::StoredVolumeLevel()); }
    void SetNextSoundValue() const { SaveSoundData(); }
    void SaveSoundData() const { SoundManager::ToggleSound(); }  // steps to the next level, and stores that

private:
    std::vector<Sprite> _soundSprites;
};
