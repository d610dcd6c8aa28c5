#pragma once

#include "game/engine/command_stack.h"
#include "game/model/hearts_data_model.h"

// The commands that move cards between the table's containers, and the one that blocks points.

class DealCommand : public GameCommand {
public:
    explicit DealCommand(::PlayerHands playerHands, float delay = 0)
        : Command(delay), PlayerHands(std::move(playerHands)) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    ::PlayerHands PlayerHands;
};

// Lays the table out as the saved game has it.
class DealAfterLoad : public GameCommand {
public:
    using Command::Command;
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame&) override {}
};

class PassCardCommand : public GameCommand {
public:
    // A seat names -1 as the receiver; the game fills that in.
    PassCardCommand(int fromPlayerID, int toPlayerID, std::vector<std::string> cardIDs, float delay = 0)
        : Command(delay), FromPlayerID(fromPlayerID), ToPlayerID(toPlayerID), CardIDs(std::move(cardIDs)) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    int FromPlayerID, ToPlayerID;
    std::vector<std::string> CardIDs;
};

// Everybody's pass; none in a round without passing.
class PassCommand : public GameCommand {
public:
    explicit PassCommand(std::vector<PassCardCommand> passCardCommands, float delay = 0)
        : Command(delay), PassCardCommands(std::move(passCardCommands)) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    std::vector<PassCardCommand> PassCardCommands;
};

class PlayCardCommand : public GameCommand {
public:
    PlayCardCommand(int playerID, std::string cardID, float delay = 0)
        : Command(delay), PlayerID(playerID), CardID(std::move(cardID)) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    int PlayerID;
    std::string CardID;
    bool WasHeartsBrokenThisTrick = false;
};

// Takes points off the human's game score.
class BlockPointsCommand : public GameCommand {
public:
    explicit BlockPointsCommand(int pointsToBlock, float delay = 0) : Command(delay), PointsBlocked(pointsToBlock) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    int PointsBlocked;
};

// Deals anew before the pass. The human's cards lie in the golden-hand fan meanwhile.
class GoldenHandCommand : public GameCommand {
public:
    GoldenHandCommand(PlayerHands playerHandsBefore, PlayerHands playerHandsAfter, float delay = 0)
        : Command(delay),
          PlayerHandsBefore(std::move(playerHandsBefore)),
          PlayerHandsAfter(std::move(playerHandsAfter)) {}
    void Do(HeartsGame& game, bool redo) override;
    void Undo(HeartsGame& game) override;

    PlayerHands PlayerHandsBefore, PlayerHandsAfter;
};
