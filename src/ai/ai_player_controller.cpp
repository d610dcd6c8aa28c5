#include "ai/ai_player_controller.h"

#include "ai/datadriven/ai_profile_data_container.h"
#include "ai/datadriven/data_driven_player.h"
#include "analytics/variable_manager.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"

using DataModelExtensions::ConvertDataModel;

namespace {

const Template aiPlayerController("Controllers/AIPlayerController",
                                  [](SceneObject& root) { root.Add<AIPlayerController>(); });

std::shared_ptr<const DataAIProfile> ChosenProfile() {
    const std::string standard = "competent";
    const std::string name = VariableManager::GetVariable(ABTestPredefinedVariable::useUpdatedAIProfile, standard);
    if (auto profile = AIProfileDataContainer::GetData(name)) return profile;
    Log::Error("AI Profile [" + name + "] not found: setting to default");
    return AIProfileDataContainer::GetData(standard);
}

int Difficulty() {
    const Ref<GameHeartsManager> scene = GameHeartsManager::Instance();
    return scene ? scene->AIDifficultyInfo : 1;
}

void GetCurrentTrickCards(const HeartsGame& game, DataDrivenPlayer::Turn& turn) {
    const int lead = game.LeadPlayerID(turn.playerID);
    for (int position = 0; position < game.PlayerCount(); ++position) {
        const int seat = (lead + position) % game.PlayerCount();
        const PlayingCards played = ConvertDataModel(game.Pawn(seat).PlayContainer().Cards());
        if (played.empty()) continue;
        turn.trick.insert(turn.trick.end(), played.begin(), played.end());
        turn.isHuman.at(position) = game.PlayerInfos()[seat].IsHuman();
        if (played.size() > 1) {
            Log::Error(Format("Somehow a player played multiple cards? PlayerIndex {0}, cards: {1}", seat,
                              LoggingExtensions::ToSmallString(played)));
        }
    }
}

}  // namespace

void AIPlayerPassState::OnEnter() {
    Player().SubmitPass(Player().LastCardPassChoices());
    Player().SwitchToIdle();
}

void AIPlayerPlayState::OnEnter() {
    Player().SubmitPlay(Player().LastCardPlayChoice());
    Player().SwitchToIdle();
}

AIPlayerController::AIPlayerController(std::optional<bool> useUpdatedAI) : useUpdatedAI(useUpdatedAI) {}

AIPlayerController::~AIPlayerController() = default;

void AIPlayerController::Initialize(int seat, PlayerPawn& place,
                                    std::shared_ptr<KnowledgeRepresentationModel> knowledge,
                                    std::shared_ptr<AIReasoningSystem> reasoning,
                                    std::shared_ptr<AIRewardSystem> rewards) {
    PlayerController::Initialize(seat, place, std::move(knowledge), std::move(reasoning), std::move(rewards));
    if (useUpdatedAI.value_or(VariableManager::GetVariable(ABTestPredefinedVariable::useUpdatedAI, true)))
        _profilePlayer = std::make_unique<DataDrivenPlayer>(ChosenProfile());
}

void AIPlayerController::Uninitialize() {
    PlayerController::Uninitialize();
    stateMachine.Reset();
}

void AIPlayerController::SwitchToPass() {
    if (_profilePlayer) {
        const std::vector<std::string> forced = ForcedPass();
        SubmitPass(forced.empty() ? PassByProfile() : forced);
    } else {
        PlayerController::SwitchToPass();
        stateMachine.PushState(passState);
    }
}

void AIPlayerController::SwitchToPlay() {
    if (_profilePlayer) {
        const std::string forced = ForcedPlay();
        SubmitPlay(forced.empty() ? PlayByProfile() : forced);
    } else {
        PlayerController::SwitchToPlay();
        stateMachine.PushState(playState);
    }
}

std::vector<std::string> AIPlayerController::PassByProfile() {
    try {
        return _profilePlayer->ChoosePass(ConvertDataModel(HandCards()), Difficulty());
    } catch (const std::exception& error) {
        Log::Error(error.what());
    }
    std::vector<std::string> cardIDs = CardIDs(HandCards());
    cardIDs.resize(Game().Rules().PassCardCount());
    return cardIDs;
}

std::string AIPlayerController::PlayByProfile() {
    const HeartsGame& game = Game();
    DataDrivenPlayer::Turn turn{.hand = ConvertDataModel(HandCards()),
                                .heartsBroken = game.IsHeartsBroken(),
                                .roundScores = game.GetPlayerRoundPoints(),
                                .playerID = playerID};
    GetCurrentTrickCards(game, turn);
    try {
        return _profilePlayer->ChoosePlay(turn, Difficulty());
    } catch (const std::exception& error) {
        Log::Error(error.what());
    }
    return game.Rules().GetValidChoices(HandCards()).at(0)->CardID();
}
