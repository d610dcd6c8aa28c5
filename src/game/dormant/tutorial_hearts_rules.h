#pragma once

#include <map>

#include "game/rules/hearts_rules.h"

// The rule book of the two scripted tutorial games: the ordinary one, plus cards that the seats must play and pass.
class TutorialHeartsRules : public HeartsRules {
public:
    static constexpr bool DefaultForcePlayerChoices = true;

    // By trick, or by round, and then by seat; what is empty is the seat's own choice.
    using Plays = std::map<int, std::array<std::string_view, 4>>;
    using Passes = std::map<int, std::array<std::vector<std::string_view>, 4>>;

    void Initialize(HeartsGame& runningGame, const HeartsDataModel& model, const CardList& cards) override;
    // Nothing is forced on a seat that doesn't hold all that the script asks of it.
    Ref<Card> GetForcedCardToPlay(const CardList& choices, int playerID) const override;
    CardList GetForcedCardsToPass(const CardList& choices, int playerID) const override;

private:
    Plays tutorialPlays;
    Passes tutorialPasses;
};

class TutorialHeartsRulesAsset {
public:
    ::TutorialHeartsRules& TutorialHeartsRules() { return tutorialHeartsRules; }

private:
    ::TutorialHeartsRules tutorialHeartsRules;
};
