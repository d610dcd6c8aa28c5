/*
 * Copies what a decision needs from the running game into plain values and card numbers, and puts
 * questions of legality to the rule book. Points and rank values are looked up once per card of
 * the deck, so the search reads them from arrays. Only for the rule book are numbers turned back
 * into cards, and its answer into numbers again.
 */
#include "ai/classic/ai_table.h"

#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/card.h"
#include "table/cards/level_info.h"

namespace {

CardNumbers NumbersOf(const CardList& cards) {
    CardNumbers numbers;
    for (const Ref<Card>& card : cards) numbers.Add(card->CardData().Number());
    return numbers;
}

}  // namespace

// The other constructor runs first, so `_rules` is set before the body uses it. The seats are
// copies: later moves in the game do not show here.
AITable::AITable(HeartsGame& game) : AITable(game.Rules(), game.Cards()) {
    const std::vector<int> roundPoints = game.GetPlayerRoundPoints(), totalPoints = game.GetPlayerTotalPoints();
    for (int id = 0; id < SeatCount; ++id) {
        const PlayerPawn& pawn = game.Pawn(id);
        seats[id] = {.hand = NumbersOf(pawn.HandContainer().Cards()),
                     .played = NumbersOf(pawn.PlayContainer().Cards()),
                     .wonPointCards = _rules->GetNumberOfPointCards(pawn.TricksContainer().Cards()),
                     .roundPoints = roundPoints.at(id),
                     .totalPoints = totalPoints.at(id),
                     .isShootTheMoonPossible = _rules->IsShootTheMoonPossibleForPlayer(id)};
    }
    cardsPerPlayer = game.Model().CardsPerPlayer();
    currentTrick = game.CurrentTrick();
    passDirection = game.CurrentPassDirection();
    isFirstTrick = game.IsFirstTrick();
    isHeartsBroken = game.IsHeartsBroken();
    isShootTheMoonPossible = _rules->IsShootTheMoonPossible();
}

AITable::AITable(const HeartsRules& rules, const CardList& deck) : _rules(&rules) {
    for (const Ref<Card>& card : deck) {
        const CardData& data = card->CardData();
        _deck[data.Number()] = card;
        _points[data.Number()] = rules.GetPointsForCard(data);
        _rankValues[data.Number()] = rules.GetRankValue(data.Rank());
    }
}

int AITable::RankValueSum(const CardNumbers& cards) const {
    int sum = 0;
    for (const CardNumber card : cards) sum += RankValue(card);
    return sum;
}

// Each number must belong to the deck that the table was built with, since other slots of `_deck`
// were never filled.
CardList AITable::CardsOf(const CardNumbers& numbers) const {
    CardList cards;
    cards.reserve(numbers.size());
    for (const CardNumber card : numbers) cards.push_back(_deck[card]);
    return cards;
}

CardNumbers AITable::ValidLeads(const CardNumbers& cards, int playerID) const {
    return NumbersOf(_rules->GetValidChoices(CardsOf(cards), nullptr, isFirstTrick, isHeartsBroken, playerID));
}

CardNumbers AITable::ValidFollows(const CardNumbers& cards, CardNumber leadCard, int playerID) const {
    // The table is as it was before a simulated lead, so the lead itself has to count: with
    // `isHeartsBroken` false and a lead worth 1 point, the followers are judged as if hearts were
    // broken.
    const bool broken = isHeartsBroken || Points(leadCard) > 0;
    return NumbersOf(_rules->GetValidChoices(CardsOf(cards), _deck[leadCard], isFirstTrick, broken, playerID));
}
