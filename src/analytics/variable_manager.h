#pragma once

#include "engine/core.h"

enum class ABTestPredefinedVariable {
    Ads_FirstShowRound,
    Ads_BannerFirstShowRound,
    Ads_NewSessionInactivityDelayInSeconds,
    Ads_FirstShowDelayListInSeconds,
    Ads_NextShowDelayListInSeconds,
    Ads_ShowPreRollAds,
    Ads_ShowRoundOverAds,
    Ads_BannerAdsEnabled,
    Game_EndScore,
    GameModeCount,
    GameEndScore_Quick,
    GameEndScore_Full,
    LobbyBackgroundId,
    GameEndScore_Ftue,
    LevelsTableId,
    GameplayExpReward,
    LeaguesConfigId,
    LeaguesTypeSkin,
    BonusRewardDropTableId,
    RVOfferAppOpen,
    RVOfferBaseFrequency,
    RVOfferRefusalPenalty,
    RVOfferDailyCap,
    FreeStoreVariant,
    MainStoreId,
    StoreIdExpanded,
    PowerupQuickStoreId,
    PowerupLowBalanceStoreId,
    PushRequestLocation,
    IDFA_PromptLocation,
    IDFA_PrePrompt_DialogID,
    TypeRailsTutorial,
    AddTutExpEnable,
    AddTutExpRepeats,
    TypeTutorialSlides,
    ChallengeConfigId,
    ChallengeEconomicConfigId,
    TournamentScorePlayerMultiplier,
    TournamentScoreOpponentMultiplier,
    TournamentScoreZeroPointsBonus,
    TournamentScoreShootMoonBonus,
    TournamentConfigId,
    TournamentCrownConfigId,
    TournamentExperienceConfigId,
    TournamentRewardsConfigId,
    HeartsClubSubscriptionID,
    SubscriptionPromoDurationMinutes,
    DovraneClubBannerDisplayCount,
    HeartsClubPromoDialogType,
    Club_IntPromoFreq,
    HeartsClubExpBonus,
    HeartsClubChallengeTimerReduction,
    PromotionalAreaConfig,
    UnlockItemsByLevel,
    VersionMinimal,
    VersionRecommended,
    LegalCardSpaceMultiplicator,
    LegalCardRaisedMultiplicator,
    useUpdatedAI,
    useUpdatedAIProfile,
    ForceShowScoreBoard,
};

struct ABTestPredefinedVariableExtensions {
    static std::string_view Name(ABTestPredefinedVariable variable);  // its remote key
};

// Remote configuration: an override, else what the analytics service last sent. A value that is missing, or of another
// type than the default, gives the default.
class VariableManager {
public:
    using Value = std::variant<int, float, std::string, bool>;

    // T is int, float, bool or a text.
    template <class T>
    static auto GetVariable(std::string_view key, const T& defaultValue) {
        using Result = std::conditional_t<std::is_arithmetic_v<T>, T, std::string>;
        const std::optional<Value> value = Find(key);
        return value && std::holds_alternative<Result>(*value) ? std::get<Result>(*value) : Result(defaultValue);
    }
    template <class T>
    static auto GetVariable(ABTestPredefinedVariable variable, const T& defaultValue) {
        return GetVariable(ABTestPredefinedVariableExtensions::Name(variable), defaultValue);
    }

    static std::string GetAIDifficultyPlacementTable(std::string defaultValue) { return defaultValue; }

    static void Override(const std::string& key, Value value) { (*dataContainer)[key] = std::move(value); }

private:
    static std::optional<Value> Find(std::string_view key);

    static inline Global<OrderedMap<std::string, Value>> dataContainer;
};

// The sets of game modes that the lobby can offer, and the modes' labels.
struct AB_gameModeCount {
    static constexpr const char* full_hearts_only = "full_hearts_only";
    static constexpr const char* quick_and_full_hearts = "quick_and_full_hearts";
    static constexpr const char* play_hearts = "PLAY HEARTS";
    static constexpr const char* quick_game = "QUICK GAME";
    static constexpr const char* full_game = "FULL GAME";

    static void CheckForCorrect(std::string& ABvar);  // an unknown set becomes full_hearts_only
    static std::vector<std::string> GetNameGameModeByABvar(std::string_view ABvar);
    static std::string GetShortNameGameModeByABvar(std::string_view name);
};
