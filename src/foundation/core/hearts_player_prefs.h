/*
 * Gives typed access to single preference keys and keeps no state of its own: getters read from
 * Preferences, and setters write to it. Flags are stored as the integers 0 and 1, and read as true
 * only at exactly 1. The mute switches and the background also have a check for the key itself,
 * which tells a choice that was made from one that never was.
 */
#pragma once

#include <string>

#include "engine/system/preferences.h"

// The review prompt's, the sound switches' and the table background's own preferences.
class HeartsPlayerPrefs {
    using Preferences = engine::Preferences;

public:
    // The key differs from the method's name here and in some pairs below. Changing a key cuts
    // players off from what they have already stored under it.
    static bool HasRated() { return Preferences::GetInt("reviewed") == 1; }
    static void SetHasRated(bool value) { Preferences::SetInt("reviewed", value); }
    static bool HasDisliked() { return Preferences::GetInt("disliked") == 1; }
    static void SetHasDisliked(bool value) { Preferences::SetInt("disliked", value); }
    static int DeclinedToRateCount() { return Preferences::GetInt("declinedToReviewCount"); }
    // Stores the total as given; adding to the count is up to the caller, as it is for
    // SetAppRunCount.
    static void SetDeclinedToRateCount(int value) { Preferences::SetInt("declinedToReviewCount", value); }
    static int AppRunCount() { return Preferences::GetInt("appRunCount"); }
    static void SetAppRunCount(int value) { Preferences::SetInt("appRunCount", value); }
    static bool HasTakenSurvey() { return Preferences::GetInt("surveyTaken") == 1; }
    static void SetHasTakenSurvey(bool value) { Preferences::SetInt("surveyTaken", value); }
    static bool HasDeclinedSurvey() { return Preferences::GetInt("surveyDeclined") == 1; }
    static void SetHasDeclinedSurvey(bool value) { Preferences::SetInt("surveyDeclined", value); }

    // Becomes true with the first SetIsSFXMuted, even one that passes false, since that writes the
    // key as well.
    static bool HasSFXMutedBeenSet() { return Preferences::HasKey("sfxMuted"); }
    static bool IsSFXMuted() { return Preferences::GetInt("sfxMuted") == 1; }
    static void SetIsSFXMuted(bool value) { Preferences::SetInt("sfxMuted", value); }

    static bool HasMusicMutedBeenSet() { return Preferences::HasKey("musicMuted"); }
    static bool IsMusicMuted() { return Preferences::GetInt("musicMuted") == 1; }
    static void SetIsMusicMuted(bool value) { Preferences::SetInt("musicMuted", value); }

    static bool HasBackgroundID() { return Preferences::HasKey("backgroundID"); }
    static std::string BackgroundID() { return Preferences::GetString("backgroundID"); }
    static void SetBackgroundID(const std::string& value) { Preferences::SetString("backgroundID", value); }
};
