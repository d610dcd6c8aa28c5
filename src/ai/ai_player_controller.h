#pragma once

#include "game/model/player_controller.h"
#include "ui/statemachine/state_machine.h"

class AIPlayerController;
class DataDrivenPlayer;

// Hands in what the classic computation has chosen, and is left again at once.
class AIPlayerState : public State {
public:
    explicit AIPlayerState(AIPlayerController& player) : player(player) {}
    AIPlayerController& Player() const { return player; }

private:
    AIPlayerController& player;
};

class AIPlayerPassState : public AIPlayerState {
    using AIPlayerState::AIPlayerState;
    void OnEnter() override;
};

class AIPlayerPlayState : public AIPlayerState {
    using AIPlayerState::AIPlayerState;
    void OnEnter() override;
};

// A computer's seat: "Controllers/AIPlayerController". It answers every request inside the call, by a profile or in
// the classic way. Where its profile fails, that is logged and the first legal cards go.
class AIPlayerController : public PlayerController {
public:
    // Unless it is given here, the remote variable "useUpdatedAI" chooses the way when the seat is bound.
    explicit AIPlayerController(std::optional<bool> useUpdatedAI = std::nullopt);
    ~AIPlayerController() override;

    void Initialize(int playerID, PlayerPawn& pawn, std::shared_ptr<KnowledgeRepresentationModel> krModel,
                    std::shared_ptr<AIReasoningSystem> reasoningSystem,
                    std::shared_ptr<AIRewardSystem> rewardSystem) override;
    void Uninitialize() override;
    void UpdatePlayerController(float deltaTime) override { stateMachine.Update(deltaTime); }
    void SwitchToIdle() override { stateMachine.PopState(); }
    void SwitchToPass() override;
    void SwitchToPlay() override;

private:
    friend AIPlayerPassState;
    friend AIPlayerPlayState;

    std::vector<std::string> PassByProfile();
    std::string PlayByProfile();

    std::optional<bool> useUpdatedAI;
    std::unique_ptr<DataDrivenPlayer> _profilePlayer;  // null in a classic seat
    StateMachine stateMachine;
    AIPlayerPassState passState{*this};
    AIPlayerPlayState playState{*this};
};
