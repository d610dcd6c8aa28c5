/*
 * Links the seats of a running game to the classic AI. Both choices take the same path: a snapshot
 * of the table, a check of the seat's strategy, rewards for the candidate cards, and a pick by the
 * seat's reward system, handed back as strings. What a seat knows lives in its knowledge model,
 * which its controller holds from one decision to the next.
 */
#include "ai/classic/classic_player.h"

#include "ai/classic/ai_data.h"
#include "ai/classic/global_knowledge.h"
#include "ai/classic/knowledge_representation_model.h"
#include "ai/classic/simulation_providers.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "game/engine/hearts_game.h"
#include "game/model/player_controller.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/card.h"

namespace classic {

Mind MakeMind(int playerID, int playerCount, int difficultyLevel) {
    const AIData& aiData = *PlayFabManager::TitleData().aiData;
    return {std::make_shared<KnowledgeRepresentationModel>(playerID, playerCount),
            aiData.GetAIReasoningSystem(difficultyLevel), aiData.GetAIRewardSystem(difficultyLevel)};
}

std::shared_ptr<GlobalKnowledge> WatchTable(HeartsGame& game) { return std::make_shared<GlobalKnowledge>(game); }

// Runs over all players, so each controller must have its knowledge model by then.
void UndoHandKnowledge(HeartsGame& game) {
    for (const PlayerInfo& player : game.PlayerInfos()) player.PlayerController().KRModel()->UndoHandKnowledge();
}

std::vector<std::string> ChoosePass(HeartsGame& game, PlayerController& seat) {
    const AITable table(game);
    AIReasoningSystem& reasoning = *seat.ReasoningSystem();
    reasoning.CheckStrategyForPass(table, *seat.KRModel(), seat.PlayerID());
    // Before the first trick of a game it is nobody's turn.
    const int lead = game.LeadPlayerID(std::max(game.CurrentPlayerIndex(), 0));
    const auto& result = reasoning.GenerateRewardValuesForPass(table, *seat.KRModel(), lead, seat.PlayerID());
    reasoning.Provider().PrintData(" reasoningSystem.GenerateRewardValuesForPass ");
    return seat.RewardSystem()->ChooseCardsToPass(result, game.Rules().PassCardCount());
}

std::string ChoosePlay(HeartsGame& game, PlayerController& seat) {
    const AITable table(game);
    AIReasoningSystem& reasoning = *seat.ReasoningSystem();
    // A hand of full size means that the seat has not played in this deal yet. With 13 cards per
    // player, a seat on AvoidPoints gets the pass check at 13 cards and the play check from 12
    // down; a seat on another strategy gets the play check even at 13.
    if (CurrentStrategy(seat) == AIStrategyType::AvoidPoints && std::ssize(seat.HandCards()) == table.cardsPerPlayer) {
        reasoning.CheckStrategyForPass(table, *seat.KRModel(), seat.PlayerID());
    } else {
        reasoning.CheckStrategyForPlay(table, seat.PlayerID());
    }

    const int lead = game.LeadPlayerID(game.CurrentPlayerIndex());
    const auto& result = reasoning.GenerateRewardValuesForPlay(table, *seat.KRModel(), lead, seat.PlayerID());
    reasoning.Provider().PrintData(Format(" reasoningSystem.GenerateRewardValuesForPlay {0}", result.IsLeading()));
    const AIRewardSystem& rewards = *seat.RewardSystem();
    std::string choice = result.IsLeading() ? rewards.ChooseCardToLead(result) : rewards.ChooseCardToFollow(result);
    // An empty string means that the reward system had no scored card to choose from, not that the
    // seat has no move.
    if (!choice.empty()) return choice;

    // Every trick that the seat could think of was impossible.
    const CardList legal = game.Rules().GetValidChoices(seat.HandCards());
    // Without a legal card the empty string goes back, so callers must expect it.
    return legal.empty() ? choice : legal.front()->CardID();
}

AIStrategyType CurrentStrategy(const PlayerController& seat) {
    return seat.ReasoningSystem()->CurrentStrategy().StrategyType();
}

}  // namespace classic
