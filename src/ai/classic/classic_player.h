#pragma once

#include <memory>
#include <string>
#include <vector>

class AIReasoningSystem;
class AIRewardSystem;
class GlobalKnowledge;
class HeartsGame;
class KnowledgeRepresentationModel;
class PlayerController;

enum class AIStrategyType { AvoidPoints, PreventShootTheMoon, ShootTheMoon };

// All that the running game and its seats ask of the classic computer player.
namespace classic {

struct Mind {
    std::shared_ptr<KnowledgeRepresentationModel> krModel;
    std::shared_ptr<AIReasoningSystem> reasoningSystem;
    std::shared_ptr<AIRewardSystem> rewardSystem;
};

// Every seat has one, the human's too.
Mind MakeMind(int playerID, int playerCount, int difficultyLevel);
// Keeps the seats' knowledge up with deals, passes and plays for as long as it is held. Made before the seats are.
std::shared_ptr<GlobalKnowledge> WatchTable(HeartsGame& game);
// Every seat forgets the last deal, pass or play.
void UndoHandKnowledge(HeartsGame& game);

// Card ids, for a seat that is free to choose.
std::vector<std::string> ChoosePass(HeartsGame& game, PlayerController& seat);
std::string ChoosePlay(HeartsGame& game, PlayerController& seat);
AIStrategyType CurrentStrategy(const PlayerController& seat);

}  // namespace classic
