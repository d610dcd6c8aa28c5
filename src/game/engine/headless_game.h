#pragma once

#include "engine/core.h"
#include "game/model/hearts_data_model.h"

class GameInstanceManager;

// A table that nobody sees, with just what a game needs of its scene. Its cards move at once. There is one at a time.
class HeadlessTable {
public:
    // Starts the game. A SaveManager, if one is wanted, must have been initialised before.
    explicit HeadlessTable(const HeartsDataModel& model);
    HeadlessTable(const HeadlessTable&) = delete;
    ~HeadlessTable();

private:
    Ref<SceneObject> _root;
    Ref<GameInstanceManager> _manager;
};

// A kind of player is a template of this name with a PlayerController on its root:
//     const Template simple(SeatKindTemplate("simple"), [](SceneObject& root) { root.Add<SimplePlayer>(); });
// "random" passes and plays whatever the rules allow.
std::string SeatKindTemplate(std::string_view kind);

struct GameSetup {
    std::uint64_t seed = 1;
    int difficulty = 1;
    std::array<std::string, 4> kinds{"random", "random", "random", "random"};
};

struct GameReport {
    bool operator==(const GameReport&) const = default;

    int rounds = 0;
    std::array<int, 4> scores{}, places{}, moonShots{};  // by seat; place 0 is first
    // Empty after a sound game: every deal had 52 different cards, every round's points were those of the cards won,
    // no error was logged (as a refused move is), and the game came to its end.
    std::vector<std::string> faults;
};

// Plays one whole game between computers, stepping the program. The same set-up gives the same game.
GameReport PlayHeadlessGame(Program& program, const GameSetup& setup);
