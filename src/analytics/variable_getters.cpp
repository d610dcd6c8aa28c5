/*
 * Fetches the texts of A/B test variables from VariableManager and, where a set or form of values
 * is known, replaces other texts with the default or an empty one. The getters that go through
 * KeepFirst share one map, so a remote value that arrives or changes later doesn't alter an answer
 * already given. The game mode functions fetch nothing: they work on a text that the caller passes
 * in, and CheckForCorrect turns it into one that GetNameGameModeByABvar knows.
 */
#include "analytics/variable_getters.h"

#include "analytics/variable_manager.h"

namespace {

using enum ABTestPredefinedVariable;

// The variable alone is the key, so the default and the check passed in the first call for a
// variable hold for later calls too.
Global<std::map<ABTestPredefinedVariable, std::string>> firstAnswers;

// Stores the text after validation, defaults included. Whoever asks before the remote value has
// arrived therefore fixes the default for the whole run.
std::string KeepFirst(ABTestPredefinedVariable variable, const char* defaultValue,
                      const std::function<std::string(std::string)>& validate) {
    if (!firstAnswers->contains(variable))
        firstAnswers->emplace(variable, validate(VariableManager::GetVariable(variable, defaultValue)));
    return firstAnswers->at(variable);
}

// The canonical form of a 32-bit number from 0 up; empty for any other text.
std::string CountText(std::string_view text) {
    // Parsed as long long so that a text just past the int range, such as "2147483648", can be
    // compared and refused.
    const std::optional<long long> number = ParseInteger(text);
    return number && *number >= 0 && *number <= std::numeric_limits<int>::max() ? ToText(*number) : "";
}

bool IsListOfCounts(std::string_view text) {
    // Needs at least one character between the brackets, so "[]" is refused. "[3,-1]" passes here
    // but fails below, because one bad piece spoils the whole list.
    if (text.size() < 3 || !text.starts_with('[') || !text.ends_with(']')) return false;
    return std::ranges::none_of(Split(text.substr(1, text.size() - 2), ','),
                                [](std::string_view piece) { return CountText(piece).empty(); });
}

}  // namespace

void AB_gameModeCount::CheckForCorrect(std::string& ABvar) {
    if (ABvar != quick_and_full_hearts) ABvar = full_hearts_only;
}

// Only exact matches count. Other texts are logged and give an empty list, so a caller must cope
// with having no modes.
std::vector<std::string> AB_gameModeCount::GetNameGameModeByABvar(std::string_view ABvar) {
    if (ABvar == full_hearts_only) return {play_hearts};
    if (ABvar == quick_and_full_hearts) return {quick_game, full_game};
    Log::Error(Format("GetNameGameModeByABvar {0}", ABvar));
    return {};
}

// Takes a label from GetNameGameModeByABvar, not the variable's text: "QUICK GAME" gives "QUICK",
// but "full_hearts_only" gives "error".
std::string AB_gameModeCount::GetShortNameGameModeByABvar(std::string_view name) {
    if (name == play_hearts) return short_play_hearts;
    if (name == quick_game) return short_quick_game;
    if (name == full_game) return short_full_game;
    Log::Error(Format("GetShortNameGameModeByABvar {0}", name));
    return "error";
}

std::string AB_typeTutorialSlides::GetTypeTutorialSlides() {
    const std::string type = VariableManager::GetVariable(TypeTutorialSlides, defTypeTutorialSlides);
    // "disable" needs no test of its own, since it is the default.
    return type == AB_typeTutorialSlides_variantA || type == AB_typeTutorialSlides_variantB ? type
                                                                                            : defTypeTutorialSlides;
}

std::string AB_leaguesTypeSkin::GetLeaguesTypeSkin() {
    return KeepFirst(LeaguesTypeSkin, defLeaguesTypeSkin,
                     [](std::string skin) { return skin == AB_leaguesTypeSkin_reskinA ? skin : defLeaguesTypeSkin; });
}

std::string AB_RVOfferAppOpen::GetRVOfferAppOpen() {
    return KeepFirst(RVOfferAppOpen, defRVOfferAppOpen, [](std::string when) {
        return when == AB_RVOfferAppOpen_EveryDay || when == AB_RVOfferAppOpen_EverySession ? when : defRVOfferAppOpen;
    });
}

std::string AB_rvOfferBaseFrequency::GetRVOfferBaseFrequency() {
    // Empty means that there is no usable number, while "0" is a real answer.
    return KeepFirst(RVOfferBaseFrequency, "", CountText);
}

std::string AB_rvOfferDailyCap::GetRvOfferDailyCap() { return KeepFirst(RVOfferDailyCap, "", CountText); }

std::string AB_rvOfferRefusalPenalty::GetRvOfferRefusalPenalty() {
    return KeepFirst(RVOfferRefusalPenalty, "", [](std::string list) { return IsListOfCounts(list) ? list : ""; });
}

std::string ABTestExpandedBundleStore::ExpandedStoreID() {
    // Any text is accepted here, so CheckOnABTest is true for whatever differs from "Default",
    // even an empty text.
    return KeepFirst(StoreIdExpanded, DEFAULT, std::identity());
}
