/*
 * Fills the shared SoundData with its pictures, without which GetSprite throws.
 */
#include "foundation/audio/sound_saver.h"

#include "foundation/logging/log_utils.h"

void SoundSaver::Initialize(std::vector<Sprite> soundList) {
    _soundData->SetSoundSprites(std::move(soundList));
    LogUtils::Log("Initialize SoundData", "red");
}
