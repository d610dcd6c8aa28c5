/*
 * Chooses one card from the human hand and returns the scene object of its view, or null if no
 * move is due or no card fits. Both decisions order the cards by the same burden: passing gives
 * away the greatest, leading plays the least, and following takes the greatest that doesn't
 * outrank the trick.
 */
#include "season/card_sense.h"

#include "game/engine/card_commands.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_2d.h"

namespace season {
namespace {

int Rank(const Ref<Card>& card) { return card->CardData().Rank().Number(); }
bool IsOfSuit(const Ref<Card>& card, char suit) { return card->CardID().back() == suit; }

// How glad one is to be rid of it.
int Burden(const Ref<Card>& card) {
    const std::string& id = card->CardID();
    if (id == "QS") return 100;
    if (id == "KS" || id == "AS") return 50;
    return Rank(card) + (IsOfSuit(card, 'H') ? 4 : 0);
}

Ref<Card> ToPass(CardList hand) {
    std::erase_if(hand, [](const Ref<Card>& card) { return !card->card2D || card->card2D->IsSelectedInPassPhase(); });
    // Selected cards are already gone here, so a hand of 13 gives a card while 13, 12 or 11
    // remain, and null once three are selected.
    return hand.size() > 10 ? std::ranges::max(hand, {}, Burden) : nullptr;
}

// Leads low, stays under the trick where it can, and throws off what is most dangerous.
Ref<Card> ToPlay(const HeartsGame& game, CardList legal) {
    if (legal.empty()) return nullptr;
    const Ref<Card> lead = game.LeadCard(HeartsGame::HumanPlayerIndex);
    if (!lead) return std::ranges::min(legal, {}, Burden);
    const char suit = lead->CardID().back();
    // Testing one card is enough, since the rules of Hearts leave either only cards of the led
    // suit or none of it.
    if (!IsOfSuit(legal.front(), suit)) return std::ranges::max(legal, {}, Burden);

    int highest = 0;
    for (int seat = 1; seat < 4; ++seat)
        for (const Ref<Card>& card : game.Pawn(seat).PlayContainer().Cards())
            if (IsOfSuit(card, suit)) highest = std::max(highest, Rank(card));
    // Taken before the erase, which may empty the list. With 9 as the highest, clubs 5, 8 and 11
    // give 8; clubs 10 and 12 are both erased, and 10 is played.
    const Ref<Card> safest = std::ranges::min(legal, {}, Burden);
    std::erase_if(legal, [&](const Ref<Card>& card) { return Rank(card) > highest; });
    return legal.empty() ? safest : std::ranges::max(legal, {}, Burden);
}

}  // namespace

Ref<SceneObject> CardToTap() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game || !(game->IsPassActiveState() || game->IsPlayersTurn())) return nullptr;
    const CardList& hand = game->Pawn(HeartsGame::HumanPlayerIndex).HandContainer().Cards();
    const Ref<Card> card =
        game->IsPassActiveState() ? ToPass(hand) : ToPlay(*game, game->Rules().GetValidChoices(hand));
    return card && card->card2D ? &card->card2D->Object() : nullptr;
}

}  // namespace season
