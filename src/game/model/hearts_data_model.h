#pragma once

#include "engine/core.h"
#include "game/engine/command_stack.h"

namespace engine {
class JsonFields;
}

NAMED_ENUM(GameType, Local, Auto);
NAMED_ENUM(PassDirection, Left, Right, Across, None);

inline constexpr std::string_view kQueenOfSpades = "QS";

// Card ids ("2C" ... "AS") by seat.
using PlayerHands = OrderedMap<int, std::vector<std::string>>;

struct HeartsPlayerDataModel {
    bool IsHuman() const { return isHuman; }
    int DifficultyLevel() const { return difficultyLevel; }
    // The human goes by the name in their profile, if there is one.
    std::string DisplayName() const;
    void Describe(JsonFields& fields);

    bool isHuman = false;
    int difficultyLevel = 1;
    std::string displayName = {};
    // The template of the seat's controller, where it isn't the usual one for a human or a computer.
    std::string controller = {};
};

// What kind of game is played, and by whom. Every game works on a copy of its own.
struct HeartsDataModel {
    ::GameType GameType() const { return gameType; }
    const std::vector<HeartsPlayerDataModel>& Players() const { return players; }
    PassDirection StartingPassDirection() const { return startingPassDirection; }
    int GameStartScore() const { return gameStartScore; }
    int GameEndScore() const { return gameEndScore; }
    int CardsPerPlayer() const { return cardsPerPlayer; }
    const OrderedMap<int, std::string>& GoldenHandsUsed() const { return goldenHandsUsed; }
    const OrderedMap<int, int>& UndosUsed() const { return undosUsed; }
    const OrderedMap<int, int>& PointBlockersUsed() const { return pointBlockersUsed; }

    void SetGameStartScore(int score) { gameStartScore = score; }
    void SetGameEndScore(int score) { gameEndScore = score; }
    void SetPlayerDifficultyLevel(int playerID, int level) { players.at(playerID).difficultyLevel = level; }
    void SetPlayerDisplayName(int playerID, std::string name) { players.at(playerID).displayName = std::move(name); }

    // Whether one of the others is the same definition.
    template <std::same_as<HeartsDataModel>... Models>
    bool CompareID(const Models&... models) const {
        return ((id == models.id) || ...);
    }

    // Keeps the groups as `commands` and writes the whole model into the player's folder, unless the global switch
    // fakeOptimization is on.
    void Save(CommandGroups groups, std::string_view fileName);
    void Describe(JsonFields& fields);  // the definition, without what is filled in while playing

    std::string id;
    ::GameType gameType = ::GameType::Local;
    std::vector<HeartsPlayerDataModel> players;  // by seat
    PassDirection startingPassDirection = PassDirection::Left;
    int gameStartScore = 0, gameEndScore = 50, cardsPerPlayer = 13;

    // By round number.
    OrderedMap<int, std::string> goldenHandsUsed;
    OrderedMap<int, int> undosUsed, pointBlockersUsed;

    CommandGroups commands;  // the command log, latest first; a game that starts with one replays it
};

class HeartsDataModelAsset {
public:
    // "HeartsLocalGame", "HeartsLocalGameOne" or "HeartsLocalGameTwo"; the same object every time.
    static const HeartsDataModelAsset& Load(std::string_view name);

    const HeartsDataModel& Model() const { return model; }
    void Describe(JsonFields& fields) { model.Describe(fields); }

    HeartsDataModel model;
};
