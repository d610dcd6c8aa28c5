#pragma once

#include "engine/draw/sprite.h"
#include "lobby/sound_saver.h"

// The sound level as a menu shows it. There is only the stored one, so all of these agree.
class SoundData {
public:
    int GetCurrentValueSound() const { return SoundSaver::GetCurrentValueSound(); }
    Sprite GetSprite() const { return Format("sound_{0}", GetCurrentValueSound()); }
    void SetNextSoundValue() const { SoundManager::ToggleSound(); }
};
