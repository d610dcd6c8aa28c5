#pragma once

#include "game/engine/card_commands.h"
#include "game/engine/hearts_game.h"

// The commands that move the game from state to state, score it, and tell the screens.

class PushStateCommand : public GameCommand {
public:
    explicit PushStateCommand(eHeartsGameStates pushState, float delay = 0) : Command(delay), PushState(pushState) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    eHeartsGameStates PushState;
};

class PopStateCommand : public GameCommand {
public:
    explicit PopStateCommand(eHeartsGameStates popState, float delay = 0) : Command(delay), PopState(popState) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    eHeartsGameStates PopState;
};

class AdvanceStateCommand : public GameCommand {
public:
    AdvanceStateCommand(eHeartsGameStates previousState, eHeartsGameStates nextState, float delay = 0)
        : Command(delay), PreviousState(previousState), NextState(nextState) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    eHeartsGameStates PreviousState, NextState;
};

class TutorialStartCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override { Do(game, false); }
};

// A resumed game keeps its round and trick number.
class AdvanceToRoundCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    bool WasMoonShot = false;
};

class RoundStartCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override { Do(game, false); }
};

class DealStartCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool) override { game.SetHasDealt(true); }
    void Undo(HeartsGame& game) override { game.SetHasDealt(false); }
};

class AdvanceToPassCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    ::AdvanceStateCommand AdvanceStateCommand{eHeartsGameStates::Deal, eHeartsGameStates::Pass};
};

// Passes the cards and gives the turn to whoever leads.
class PassToTrickCommand : public GameCommand {
public:
    explicit PassToTrickCommand(::PassCommand passCommand, float delay = 0)
        : Command(delay), PassCommand(std::move(passCommand)) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    ::PassCommand PassCommand;
    int PreviousCurrentPlayerIndex = -1, NewCurrentPlayerIndex = -1;
};

class AdvanceToTrickCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    ::AdvanceStateCommand AdvanceStateCommand{eHeartsGameStates::Pass, eHeartsGameStates::Trick};
};

// Asks the seat whose turn it is for a card.
class PushPlayCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    ::PushStateCommand PushStateCommand{eHeartsGameStates::Play};
};

// Moves the turn on, then plays the card.
class PlayEndCommand : public GameCommand {
public:
    explicit PlayEndCommand(::PlayCardCommand playCardCommand, float delay = 0)
        : Command(delay), PlayCardCommand(std::move(playCardCommand)) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    ::PlayCardCommand PlayCardCommand;
    int PreviousCurrentPlayerIndex = -1, CurrentPlayerIndex = -1;
};

// Scores the trick, gathers it in front of its winner, gives them the turn and saves the game.
class TrickEndCommand : public GameCommand {
public:
    explicit TrickEndCommand(int trickWinner, float delay = 0) : Command(delay), TrickWinner(trickWinner) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    int TrickWinner;
    std::vector<std::string> Plays;  // by seat
    std::vector<int> Points;         // by seat
    int PreviousCurrentPlayerIndex = -1;

private:
    CardList Score(HeartsGame& game);
    CardList ScoreAgain(HeartsGame& game) const;

    std::string _savedGameBefore;
};

// Adds the gathered trick to its winner's pile, and sees whether the moon has been shot.
class TrickCollectCommand : public GameCommand {
public:
    explicit TrickCollectCommand(int trickWinner, float delay = 0) : Command(delay), TrickWinner(trickWinner) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    std::vector<std::string> Cards;
    int TrickWinner;
    int ShootTheMoonWinnerPrevScore = -1;
    bool WasMoonShotThisTrick = false;

private:
    void ShootTheMoon(HeartsGame& game);
    void SetRoundScores(HeartsGame& game, int ofShooter, int ofOthers) const;

    int _shooter = -1;
};

// Adds the round's points to the game scores, and ends the game if one of them has reached the end score.
class RoundEndCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    // Called, if set, before anybody else hears that a game has ended.
    static inline Global<Callback> eventEndGame;

    std::vector<int> PointsForRound;  // by seat
};

// Takes every card back into the deck.
class ResetDeckCommand : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    PlayerHands PlayedCards;  // what each seat had won
};
