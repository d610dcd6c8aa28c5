#pragma once

#include "engine/core.h"

// The sets of game modes that the lobby can offer, and the modes' labels.
struct AB_gameModeCount {
    static constexpr const char* full_hearts_only = "full_hearts_only";
    static constexpr const char* quick_and_full_hearts = "quick_and_full_hearts";
    static constexpr const char* play_hearts = "PLAY HEARTS";
    static constexpr const char* quick_game = "QUICK GAME";
    static constexpr const char* full_game = "FULL GAME";
    static constexpr const char* short_play_hearts = "HEARTS";
    static constexpr const char* short_quick_game = "QUICK";
    static constexpr const char* short_full_game = "FULL";

    static void CheckForCorrect(std::string& ABvar);  // an unknown set becomes full_hearts_only
    static std::vector<std::string> GetNameGameModeByABvar(std::string_view ABvar);
    static std::string GetShortNameGameModeByABvar(std::string_view name);
};

// One of the three constants, read anew each time.
struct AB_typeTutorialSlides {
    static constexpr const char* AB_typeTutorialSlides_disable = "disable";
    static constexpr const char* AB_typeTutorialSlides_variantA = "variantA";
    static constexpr const char* AB_typeTutorialSlides_variantB = "variantB";
    static constexpr const char* defTypeTutorialSlides = AB_typeTutorialSlides_disable;
    static std::string GetTypeTutorialSlides();
};

// From here on, each keeps its first answer until the program ends. An invalid value gives the default.

struct AB_leaguesTypeSkin {
    static constexpr const char* AB_leaguesTypeSkin_default = "default";
    static constexpr const char* AB_leaguesTypeSkin_reskinA = "reskinA";
    static constexpr const char* defLeaguesTypeSkin = AB_leaguesTypeSkin_default;
    static std::string GetLeaguesTypeSkin();
};

struct AB_RVOfferAppOpen {
    static constexpr const char* AB_RVOfferAppOpen_default = "";
    static constexpr const char* AB_RVOfferAppOpen_EveryDay = "EveryDay";
    static constexpr const char* AB_RVOfferAppOpen_EverySession = "EverySession";
    static constexpr const char* defRVOfferAppOpen = AB_RVOfferAppOpen_default;
    static std::string GetRVOfferAppOpen();
};

struct AB_rvOfferBaseFrequency {
    static std::string GetRVOfferBaseFrequency();  // a number from 0 up, or empty
};

struct AB_rvOfferDailyCap {
    static std::string GetRvOfferDailyCap();  // a number from 0 up, or empty
};

struct AB_rvOfferRefusalPenalty {
    static std::string GetRvOfferRefusalPenalty();  // like "[3,5,8]", or empty
};

struct ABTestExpandedBundleStore {
    static constexpr const char* DEFAULT = "Default";
    static std::string ExpandedStoreID();
    static bool CheckOnABTest() { return ExpandedStoreID() != DEFAULT; }
};
