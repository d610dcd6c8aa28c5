#pragma once

#include "foundation/core/notification_event.h"
#include "game/engine/hearts_game.h"

// A state never changes the game itself. When it comes to the top it decides what is next, and adds the commands.
class HeartsState : public State {
public:
    explicit HeartsState(HeartsGame& game) : game(game) {}
    HeartsGame& Game() const { return game; }

protected:
    HeartsGame& game;
};

// Begins round after round until the game is over.
class GameHeartsState : public HeartsState {
public:
    using HeartsState::HeartsState;

private:
    void OnEnter() override;
    void OnEnabled() override;
    void OnExit() override;
    void OnStartNewRound(Sender, const EventArgs&) { StartNewRound(); }
    void StartNewRound();
};

// Deals, begins trick after trick, scores, and then waits for OnRoundEndContinue.
class RoundHeartsState : public HeartsState {
public:
    using HeartsState::HeartsState;

private:
    void OnEnter() override;
    void OnEnabled() override;
    void OnExit() override;
    void OnRoundEndContinue(Sender, const EventArgs&);

    bool _continued = false;
};

class DealHeartsState : public HeartsState {
public:
    using HeartsState::HeartsState;

private:
    void OnEnabled() override;
    PlayerHands ChooseHands() const;
    PlayerHands GetPlayerHands() const;
    static PlayerHands GetBestCard();
};

// Waits for every seat's pass. In a round without passing, a player who could ask for a new hand is waited for too,
// until OnContinueNonPassingRound.
class PassHeartsState : public HeartsState {
public:
    using HeartsState::HeartsState;
    void Initialize() override;
    void Uninitialize() override;

private:
    void OnEnabled() override;
    void OnUpdate(float deltaTime) override;
    void OnDisabled() override;
    void OnContinueNonPassingRound(Sender, const EventArgs&) { _continuedRound = game.CurrentRound(); }
    bool IsReady() const;
    void SendPassCommand();

    bool sentPassCommand = false;
    int _continuedRound = 0;  // the screen may say so while the cards are still being dealt
};

// Asks seat after seat for a card, then ends the trick.
class TrickHeartsState : public HeartsState {
public:
    using HeartsState::HeartsState;

    bool IsTrickOver() const;
    int TrickWinner() const { return trickWinner; }  // of the last trick
    // In debug mode, that seat takes the next trick.
    void SetTrickWinnerDebug(int value) { trickWinnerDebug = value; }

private:
    void OnEnabled() override;
    int GetTrickWinner(int trickWinnerValue);

    int trickWinner = -1, trickWinnerDebug = -1;
};

// Waits for the card of the seat whose turn it is.
class PlayHeartsState : public HeartsState {
public:
    using HeartsState::HeartsState;

private:
    void OnEnabled() override;
    void OnUpdate(float deltaTime) override;

    bool played = false;
};
