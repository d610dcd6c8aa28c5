#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

NAMED_ENUM(ProfileWindowTab, Info, Customization, Achievements, DovraneClub);
NAMED_ENUM(ProfileWindowTabState, Hidden, Enabled, Disabled);
NAMED_ENUM(InGameProfileScreenVariant, Disable, GameHUD);
NAMED_ENUM(InGameChallengeScreenVariant, GameHUD, Disable, SideMenu);

// What the table shows of the profile. A variant of an unknown name is the first of its kind.
struct HudConfig {
    void Describe(JsonFields& fields);

    ::InGameProfileScreenVariant InGameProfileScreenVariant{};
    ::InGameChallengeScreenVariant InGameChallengeScreenVariant{};
    bool ToastMessagesEnabled = false, BreadcrumbsEnabled = false;
};

// One of the title data's "playerProfileConfigs". A new one has the profile switched off.
struct PlayerProfileConfig {
    void Describe(JsonFields& fields);

    bool PlayerProfileEnabled = false;
    OrderedMap<ProfileWindowTab, ProfileWindowTabState> TabsConfig;  // a tab that is absent is hidden
    OrderedMap<std::string, int> StatisticsUnlockLevel;              // one that is absent shows from level 1
    ::HudConfig HudConfig;
};
