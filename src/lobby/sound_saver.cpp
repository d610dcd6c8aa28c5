/*
 * Hands the sound pictures from ResourcesHelper to _soundData, then logs a line.
 */
#include "lobby/sound_saver.h"

#include "foundation/logging/log_utils.h"
#include "lobby/resources_helper.h"

void SoundSaver::Initialize() {
    _soundData->SetSoundSprites(ResourcesHelper::soundList());
    LogUtils::Log("Initialize SoundData", "red");
}
