#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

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
    static std::string Name(ABTestPredefinedVariable variable);  // its remote key
};

NAMED_ENUM(AbTestVariableType, Int, Float, String, Bool);

// A value that a developer has set in the debug console. A reader throws if the value doesn't convert.
struct ABTestVariable {
    std::string VariableName;
    AbTestVariableType VariableType = AbTestVariableType::Int;
    Json Value;

    int IntValue() const;
    float FloatValue() const;
    bool BoolValue() const;
    std::string StringValue() const;
    void Describe(JsonFields& fields);
};

// Remote configuration: in debug mode the console's override, else what the analytics service last sent, in this run
// or an earlier one. A value that is missing gives the default; so does one of another type, which is logged.
class VariableManager {
public:
    static constexpr const char* AIDifficultyPlacementTableKey = "AI_DifficultyPlacementTable";

    static int GetVariable(std::string_view key, int defaultValue);
    static float GetVariable(std::string_view key, float defaultValue);
    static bool GetVariable(std::string_view key, bool defaultValue);
    static std::string GetVariable(std::string_view key, std::string_view defaultValue);
    static std::string GetVariable(std::string_view key, const char* defaultValue);
    template <class T>
    static auto GetVariable(ABTestPredefinedVariable variable, const T& defaultValue) {
        return GetVariable(ABTestPredefinedVariableExtensions::Name(variable), defaultValue);
    }
    static std::string GetAIDifficultyPlacementTable(std::string_view defaultValue);  // never the console's

    // For tests and the gallery: as if the service had sent this, whatever it does send, until the program ends.
    static void Pin(const std::string& key, Json value);

    // The debug console's overrides.
    static bool GetVariable(std::string_view key, AbTestVariableType type, Json& value);
    static bool HasDataKey(std::string_view key);
    static ABTestVariable& GetABTestVariable(const std::string& key);  // throws if there is none
    static std::vector<ABTestVariable> GetABTestVariableList();
    static bool SetABTestDataContainer(const ABTestVariable& variable);  // false if the name is taken; doesn't save
    static void RemoveItem(const std::string& key);                      // saves
    static void SaveAbTestData();
};
