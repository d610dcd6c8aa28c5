/*
 * Answers requests for remote variables, from a table of overrides in debug mode and otherwise
 * from the analytics service. The typed GetVariable overloads lead to Read, which picks the
 * source; the overload that fills a Json looks at the overrides alone. The table's constructor
 * loads it from the preferences, and later changes are made in memory. An addition through
 * SetABTestDataContainer or an edit through GetABTestVariable lasts beyond the run only if
 * SaveAbTestData is called afterwards.
 */
#include "analytics/variable_manager.h"

#include "analytics/ombrix_analytics.h"
#include "engine/system/preferences.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"

using Ombrix::Analytics;
using Ombrix::Internal::TestVariable;

namespace {

// The constructor of Overrides and SaveAbTestData share this key. Under another one, overrides
// that are already saved would no longer be found.
constexpr std::string_view keyAbTestDebugSave = "DebugABTestSave";

struct Overrides : OrderedMap<std::string, ABTestVariable> {
    Overrides() {
        if (const std::string saved = Preferences::GetString(keyAbTestDebugSave); !saved.empty()) {
            LogUtils::Log(saved, "blue");
            Guard(keyAbTestDebugSave, [&] {
                // The whole text is converted before the first entry is stored, so a text that
                // fails to convert adds nothing. If two entries have the same name, the later one
                // wins.
                for (const ABTestVariable& variable : Json::Parse(saved).As<std::vector<ABTestVariable>>())
                    (*this)[variable.VariableName] = variable;
            });
        }
        // Logs what the service knows, not the overrides, and does so even if none were saved.
        ServiceLogCommand::Instance().AddLog("Analytics AB Tests: ", Analytics::GetVariableList());
    }
};
Global<Overrides> dataContainer;

// An override counts only in debug mode, so those left in the preferences have no effect outside
// it.
template <class T>
T Read(std::string_view key, AbTestVariableType type, T defaultValue) {
    if (!VariableManager::HasDataKey(key) || !AppController::IsDebug())
        return Analytics::GetVariable(key, defaultValue);
    // Once a name is overridden, the service is no longer asked, even if the override is of no
    // use. If "gameEndScore" is overridden as a String and read as an int, the result is the
    // default, not the service's number.
    Json value;
    return VariableManager::GetVariable(key, type, value) ? value.As<T>() : defaultValue;
}

}  // namespace

// An enumerator's number is its position in the table, so an entry must be added, removed or moved
// in both places together. The key can't be derived from the enumerator: MainStoreId stands for
// "store.main".
std::string ABTestPredefinedVariableExtensions::Name(ABTestPredefinedVariable variable) {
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
    // Catches a differing count, but not two entries in the wrong order, which would make each
    // variable read the other's value. ForceShowScoreBoard must stay the last enumerator, or be
    // replaced here by the new last one.
    static_assert(std::size(kKeys) == static_cast<int>(ABTestPredefinedVariable::ForceShowScoreBoard) + 1);
    const int index = static_cast<int>(variable);
    // A number outside the enumeration, as a cast can produce, gives its own digits as the key
    // instead of reading past the table.
    return index >= 0 && index < std::ssize(kKeys) ? std::string(kKeys[index]) : ToText(index);
}

// These four hand only Value to the service's type, so that an override converts by the service's
// rules. VariableType has no say in the result.
int ABTestVariable::IntValue() const { return TestVariable{.value = Value}.IntValue(); }
float ABTestVariable::FloatValue() const { return TestVariable{.value = Value}.FloatValue(); }
bool ABTestVariable::BoolValue() const { return TestVariable{.value = Value}.BoolValue(); }
std::string ABTestVariable::StringValue() const { return TestVariable{.value = Value}.StringValue(); }

void ABTestVariable::Describe(JsonFields& fields) {
    // These names are the saved form in the preferences, so they must stay as they are for earlier
    // overrides to be read.
    fields("variableName", VariableName)("variableType", VariableType)("value", Value);
}

int VariableManager::GetVariable(std::string_view key, int defaultValue) {
    return Read(key, AbTestVariableType::Int, defaultValue);
}

float VariableManager::GetVariable(std::string_view key, float defaultValue) {
    return Read(key, AbTestVariableType::Float, defaultValue);
}

bool VariableManager::GetVariable(std::string_view key, bool defaultValue) {
    return Read(key, AbTestVariableType::Bool, defaultValue);
}

std::string VariableManager::GetVariable(std::string_view key, std::string_view defaultValue) {
    return Read(key, AbTestVariableType::String, std::string(defaultValue));
}

// Without this overload a string literal would go to the bool one, because the built-in conversion
// of a pointer to bool ranks ahead of the conversion to string_view.
std::string VariableManager::GetVariable(std::string_view key, const char* defaultValue) {
    return GetVariable(key, std::string_view(defaultValue));
}

std::string VariableManager::GetAIDifficultyPlacementTable(std::string_view defaultValue) {
    return Analytics::GetVariable(AIDifficultyPlacementTableKey, defaultValue);
}

// The value is pinned in the service, so in debug mode an override of the same key still comes
// first.
void VariableManager::Pin(const std::string& key, Json value) { Analytics::Pin(key, std::move(value)); }

bool VariableManager::GetVariable(std::string_view key, AbTestVariableType type, Json& value) {
    // Cleared before the checks, so that a caller doesn't find an old value when the lookup ends
    // early.
    value = nullptr;
    const ABTestVariable* variable = dataContainer->Find(key);
    if (!variable) {
        Log::Warning(Format("Test variable '{0}' is not defined", key));
        return false;
    }
    // The types must be the same, with no widening: an Int override that is asked for as Float is
    // refused.
    if (variable->VariableType != type) {
        Log::Error(Format(
            "Test variable type mismatch. Requested type '{0}' does not match actual type '{1}', variable name = {2}",
            type, variable->VariableType, key));
        return false;
    }
    // The cast carries over the bare number, so both enumerations must give the same number to the
    // same type.
    const TestVariable typed{.type = static_cast<Ombrix::Internal::VariableType>(type), .value = variable->Value};
    return Guard(key, [&] { value = typed.TypedValue(); });
}

bool VariableManager::HasDataKey(std::string_view key) { return dataContainer->contains(key); }

// The reference leads into the table, so an edit counts from the next read on. It must not be used
// after the entry is removed. The table is keyed by name, so a changed VariableName leaves the
// entry under its old key until the saved list is loaded again.
ABTestVariable& VariableManager::GetABTestVariable(const std::string& key) {
    if (ABTestVariable* variable = dataContainer->Find(key)) return *variable;
    throw std::out_of_range(Format("\"{0}\" is not overridden", key));
}

std::vector<ABTestVariable> VariableManager::GetABTestVariableList() {
    std::vector<ABTestVariable> variables;
    // Copies the entries, so changes to the list don't reach the table.
    for (const auto& [key, variable] : *dataContainer) variables.push_back(variable);
    return variables;
}

bool VariableManager::SetABTestDataContainer(const ABTestVariable& variable) {
    // An existing override is left as it is. To change one, edit it through GetABTestVariable or
    // remove it first.
    if (HasDataKey(variable.VariableName)) return false;
    (*dataContainer)[variable.VariableName] = variable;
    return true;
}

void VariableManager::RemoveItem(const std::string& key) {
    dataContainer->erase(key);
    // Without this, the removed override would be back at the next start.
    SaveAbTestData();
}

// Writes the whole table over the former text. When no overrides are left, the empty list is
// stored too, which is what makes the removal of the last one lasting.
void VariableManager::SaveAbTestData() {
    const std::string text = Json::From(GetABTestVariableList()).Dump(true);
    Preferences::SetString(keyAbTestDebugSave, text);
    LogUtils::Log(text, "blue");
}
