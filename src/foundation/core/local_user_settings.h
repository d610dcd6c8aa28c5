/*
 * Static access to the stored settings, so no instance is needed. Flags and test buckets are built
 * on the integer functions, and the goal and tab values on the text functions. A change to GetInt
 * or SetInt therefore reaches every setting that is stored through them.
 */
#pragma once

#include <optional>
#include <string>

#include "engine/core.h"
#include "engine/system/system.h"

// Account and screen values among the StorageManager's local settings.
class LocalUserSettings {
public:
    using Text = std::optional<std::string>;

    static Text GetString(const std::string& key);
    static void SetString(const std::string& key, const Text& value);  // none removes the key
    // Only a stored 1 is true; a stored 2 reads as false. The default travels as an integer too:
    // for a missing key, true becomes 1 and passes the comparison.
    static bool GetBool(const std::string& key, bool defaultValue = false) { return GetInt(key, defaultValue) == 1; }
    // true is stored as 1 and false as 0, which is the form that GetBool expects.
    static void SetBool(const std::string& key, bool value) { SetInt(key, value); }
    static int GetInt(const std::string& key, int defaultValue = 0);
    static void SetInt(const std::string& key, int value);

    // Doesn't use GetBool, because the value may be stored as a bool as well as a number.
    static bool LoginScreenDisplayed();
    static void SetLoginScreenDisplayed(bool value);
    static bool HasLoggedInToFacebook();  // stores "no" if nothing is stored
    static void SetHasLoggedInToFacebook(bool value);
    static Text lastPlayFabTitleId();
    static void SetLastPlayFabTitleId(const Text& value);
    static SystemLanguage PreferredLanguage();  // a preference of its own
    static void SetPreferredLanguage(SystemLanguage value);
    // -1 means that no bucket is stored, which keeps it apart from bucket 0. The prefix keeps test
    // names from meeting other keys: a test "x" is stored as "abt:x".
    static int GetTestBucket(const std::string& testName) { return GetInt("abt:" + testName, -1); }
    static void SetTestBucket(const std::string& testName, int bucket) { SetInt("abt:" + testName, bucket); }

    static bool isAnalyticsLoggingEnabled() { return GetBool("isAnalyticsLoggingEnabled"); }
    static void SetIsAnalyticsLoggingEnabled(bool value) { SetBool("isAnalyticsLoggingEnabled", value); }
    static bool hasHintedProfileStats() { return GetBool("hasHintedProfileStats"); }
    static void SetHasHintedProfileStats(bool value) { SetBool("hasHintedProfileStats", value); }
    // The key differs from the method's name. The stored value is found by the key, so changing
    // the text would lose what players already have.
    static bool forceDisplayBanners() { return GetBool("forceDisplayBannerAds"); }
    static void SetForceDisplayBanners(bool value) { SetBool("forceDisplayBannerAds", value); }
    static Text activeDailyGoal() { return GetString("activeDailyGoal"); }
    static void SetActiveDailyGoal(const Text& value) { SetString("activeDailyGoal", value); }
    static Text lastActiveDailyGoal() { return GetString("lastActiveDailyGoal"); }
    static void SetLastActiveDailyGoal(const Text& value) { SetString("lastActiveDailyGoal", value); }
    static Text lastSelectedTabPanel() { return GetString("lastSelectedTabPanel"); }
    static void SetLastSelectedTabPanel(const Text& value) { SetString("lastSelectedTabPanel", value); }

    // Separate from the stored flag above: setting one doesn't change the other.
    static inline Global<bool> IsAnalyticsLoggingEnabledForce;  // never stored
};
