#pragma once

#include "foundation/core/notification_event.h"
#include "game/model/player_controller.h"
#include "ui/statemachine/state_machine.h"

class Hand;
class LocalPlayerController;

// Listens to the human's hand for as long as it is stacked.
class LocalPlayerState : public State {
public:
    explicit LocalPlayerState(LocalPlayerController& player) : player(player) {}
    LocalPlayerController& Player() const { return player; }

protected:
    void OnEnter() override;
    void OnExit() override;
    virtual void OnCardsSelected(const CardList& cards) = 0;

    LocalPlayerController& player;
    Ref<Hand> hand;  // from the first entry on
};

// Passes the selected cards when the player confirms them. After a pass that the game refuses, they may try again.
class LocalPlayerPassState : public LocalPlayerState {
public:
    using LocalPlayerState::LocalPlayerState;

private:
    void OnEnter() override;
    void OnExit() override;
    void OnCardsSelected(const CardList& cards) override;
    void OnPlayerPassConfirmed(Sender, const EventArgs&);

    CardList passChoice;
};

// Plays the first legal card that the player picks.
class LocalPlayerPlayState : public LocalPlayerState {
public:
    using LocalPlayerState::LocalPlayerState;

private:
    void OnEnter() override;
    void OnCardsSelected(const CardList& cards) override;
};

// The human's seat: "Controllers/LocalPlayerController".
class LocalPlayerController : public PlayerController {
public:
    void Uninitialize() override;
    void UpdatePlayerController(float deltaTime) override { stateMachine.Update(deltaTime); }
    void SwitchToIdle() override;
    void SwitchToPass() override;
    void SwitchToPlay() override;

    void UpdateLastPlayedCard(std::string cardPlayedID);
    const ::StateMachine& StateMachine() const { return stateMachine; }  // empty while idle

private:
    ::StateMachine stateMachine;
    LocalPlayerPassState passState{*this};
    LocalPlayerPlayState playState{*this};
};
