#include "analytics/variable_manager.h"

#include "analytics/ombrix_analytics.h"

std::string_view ABTestPredefinedVariableExtensions::Name(ABTestPredefinedVariable variable) {
    // In the order of the enumeration. The two keys of the challenges do begin with a Cyrillic letter.
    static constexpr std::string_view kKeys[] = {
        "Ads_FirstShowRound",
        "Ads_BannerFirstShowRound",
        "Ads_NewSessionInactivityDelayInSeconds",
        "Ads_FirstShowDelayListInSeconds",
        "Ads_NextShowDelayListInSeconds",
        "Ads_ShowPreRollAds",
        "Ads_ShowRoundOverAds",
        "Ads_BannerAdsEnabled",
        "gameEndScore",
        "gameModeCount",
        "gameEndScore_Quick",
        "gameEndScore_Full",
        "lobbyBackgroundId",
        "gameEndScore_Ftue",
        "levelsTableId",
        "gameplayExpReward",
        "leaguesConfigId",
        "leaguesTypeSkin",
        "bonusRewardDropTableId",
        "rvOfferAppOpen",
        "rvOfferBaseFrequency",
        "rvOfferRefusalPenalty",
        "rvOfferDailyCap",
        "freeStoreVariant",
        "store.main",
        "store.main.expanded",
        "powerupQuickStoreId",
        "powerupLowBalanceStoreId",
        "pushRequestLocation",
        "IDFA_PromptLocation",
        "IDFA_PrePrompt_DialogID",
        "typeRailsTutorial",
        "addTutExpEnable",
        "addTutExpRepeats",
        "typeTutorialSlides",
        "\u0441hallengeConfigId",
        "\u0441hallengeEconomicConfigId",
        "tournamentScorePlayerMultiplier",
        "tournamentScoreOpponentMultiplier",
        "tournamentScoreZeroPointsBonus",
        "tournamentScoreShootMoonBonus",
        "tournamentConfigId",
        "tournamentCrownConfigId",
        "tournamentExperienceConfigId",
        "tournamentRewardsConfigId",
        "heartsClubSubscriptionID",
        "subscriptionPromoDurationMinutes",
        "dovraneClubBannerDisplayCount",
        "heartsClubPromoDialogType",
        "club_IntPromoFreq",
        "heartsClubExpBonus",
        "heartsClubChallengeTimerReduction",
        "promotionalAreaConfigId",
        "unlockItemsByLevel",
        "versionMinimal",
        "versionRecommended",
        "legalCardSpaceMultiplicator",
        "legalCardRaisedMultiplicator",
        "useUpdatedAI",
        "useUpdatedAIProfile",
        "forceShowScoreBoard",
    };
    static_assert(std::size(kKeys) == static_cast<int>(ABTestPredefinedVariable::ForceShowScoreBoard) + 1);
    return kKeys[static_cast<int>(variable)];
}

std::optional<VariableManager::Value> VariableManager::Find(std::string_view key) {
    if (const Value* overridden = dataContainer->Find(key)) return *overridden;
    const Json& remote = Ombrix::Analytics::GetVariable(key);
    if (remote.IsBool()) return remote.As<bool>();
    if (remote.IsInteger()) return remote.As<int>();
    if (remote.IsNumber()) return remote.As<float>();
    if (remote.IsText()) return remote.ToText();
    return std::nullopt;
}

void AB_gameModeCount::CheckForCorrect(std::string& ABvar) {
    if (ABvar != quick_and_full_hearts) ABvar = full_hearts_only;
}

std::vector<std::string> AB_gameModeCount::GetNameGameModeByABvar(std::string_view ABvar) {
    if (ABvar == full_hearts_only) return {play_hearts};
    if (ABvar == quick_and_full_hearts) return {quick_game, full_game};
    Log::Error(Format("GetNameGameModeByABvar {0}", ABvar));
    return {};
}

std::string AB_gameModeCount::GetShortNameGameModeByABvar(std::string_view name) {
    if (name == play_hearts) return "HEARTS";
    if (name == quick_game) return "QUICK";
    if (name == full_game) return "FULL";
    Log::Error(Format("GetShortNameGameModeByABvar {0}", name));
    return "error";
}
