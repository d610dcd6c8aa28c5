/*
 * Lays a script over the ordinary Hearts rules. Initialize chooses the script by comparing the
 * model's ID with the two tutorial games; the two lookups then use the game's current trick or
 * round as the row and the seat as the column. They return only cards found among the offered
 * choices.
 */
#include "game/dormant/tutorial_hearts_rules.h"

#include "game/engine/hearts_game.h"
#include "game/model/hearts_data_model.h"
#include "table/cards/card.h"
#include "table/game_instance_manager.h"

namespace {

// In trick 2, for example, seat 0 has an empty entry and chooses freely, while seat 1 is to play
// 8S.
TutorialHeartsRules::Plays GameOnePlays() {
    return {
        {0, {"KC", "2C", "AC", "8C"}},   //
        {1, {"JD", "AD", "KD", "9D"}},   //
        {2, {"", "8S", "JS", "9S"}},     //
        {3, {"", "QC", "6C", "3C"}},     //
        {4, {"AH", "JC", "5C", "10C"}},  //
        {5, {"QH", "7C", "KH", "9C"}},   //
        {6, {"", "QD", "10D", "6D"}},    //
        {7, {"", "7S", "QS", "6S"}},     //
        {8, {"", "10H", "5H", "JH"}},    //
        {9, {"", "9H", "AS", "KS"}},     //
        {10, {"", "8D", "5D", "4D"}},    //
        {11, {"", "8H", "7H", "6H"}},    //
        {12, {"", "2D", "4S", "3D"}},
    };
}

// The keys go on from the 0 to 12 of the first script, so these rows match only if CurrentTrick
// keeps counting past thirteen tricks.
TutorialHeartsRules::Plays GameTwoPlays() { return {{13, {"", "6C", "2C", "AC"}}, {14, {"", "5S", "QS", "3S"}}}; }

TutorialHeartsRules::Passes GameTwoPasses() {
    return {
        {1, {{{"AS", "KD", "KH"}, {"QS", "JD", "9D"}, {"KS", "9H", "6H"}, {"JS", "10D", "AC"}}}},
        {2, {{{}, {"KD", "KC", "QC"}, {"JD", "10D", "KH"}, {"QS", "AD", "2C"}}}},
    };
}

}  // namespace

void TutorialHeartsRules::Initialize(HeartsGame& runningGame, const HeartsDataModel& model, const CardList& cards) {
    HeartsRules::Initialize(runningGame, model, cards);
    if (model.CompareID(GameInstanceManager::HeartsLocalGameOneData().Model())) {
        tutorialPlays = GameOnePlays();
        // Cleared so that no passes remain from an earlier Initialize with the second game.
        tutorialPasses = {};
    } else if (model.CompareID(GameInstanceManager::HeartsLocalGameTwoData().Model())) {
        tutorialPlays = GameTwoPlays();
        tutorialPasses = GameTwoPasses();
    }
}

Ref<Card> TutorialHeartsRules::GetForcedCardToPlay(const CardList& choices, int playerID) const {
    const auto trick = tutorialPlays.find(Game().CurrentTrick());
    if (trick == tutorialPlays.end()) return nullptr;
    // An empty entry matches no card and so ends in null, just like a scripted card that isn't
    // among the choices.
    const auto forced = std::ranges::find(choices, trick->second.at(playerID), &Card::CardID);
    return forced == choices.end() ? nullptr : *forced;
}

CardList TutorialHeartsRules::GetForcedCardsToPass(const CardList& choices, int playerID) const {
    const auto round = tutorialPasses.find(Game().CurrentRound());
    if (round == tutorialPasses.end()) return {};
    CardList forced;
    for (const Ref<Card>& card : choices)
        if (std::ranges::count(round->second.at(playerID), card->CardID()) > 0) forced.push_back(card);
    // It is all or nothing: if three cards are to be passed and the choices hold AS and KD but not
    // KH, two are found and the list comes back empty.
    return std::ssize(forced) == PassCardCount() ? forced : CardList();
}
