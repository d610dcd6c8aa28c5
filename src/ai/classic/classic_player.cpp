#include "ai/classic/classic_player.h"

#include "game/engine/hearts_game.h"
#include "game/model/player_controller.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/card.h"

// It remembers nothing, and takes the first cards that the rules allow.
namespace classic {

Mind MakeMind(int, int, int) { return {}; }

std::shared_ptr<GlobalKnowledge> WatchTable(HeartsGame&) { return nullptr; }

void UndoHandKnowledge(HeartsGame&) {}

std::vector<std::string> ChoosePass(HeartsGame& game, PlayerController& seat) {
    std::vector<std::string> cardIDs = CardIDs(seat.HandCards());
    cardIDs.resize(game.Rules().PassCardCount());
    return cardIDs;
}

std::string ChoosePlay(HeartsGame& game, PlayerController& seat) {
    return game.Rules().GetValidChoices(seat.HandCards()).at(0)->CardID();
}

AIStrategyType CurrentStrategy(const PlayerController&) { return AIStrategyType::AvoidPoints; }

}  // namespace classic
