#pragma once

#include <deque>
#include <map>
#include <set>

#include "engine/core.h"
#include "engine/system/json.h"

namespace season {

// What is counted besides the statistics, which go by their own keys. Power-ups go by their ids in the catalog.
namespace counted {
constexpr const char *kGems = "gems", *kNewHands = "powerup.Redeal", *kPointBlockers = "powerup.PointBlocker";
constexpr const char* kExperience = "experience of all levels";
constexpr const char* kMedals = "medals of all leagues";
constexpr const char* kChallenges = "challenges collected";
constexpr const char* kCrownPoints = "crown points of all seasons";
}  // namespace counted

// What the game has of it.
int CountOfGame(const std::string& name);

// The shipped data, read as plain files.
namespace shipped {
const Json& File(std::string_view name);
const Json& Variable(std::string_view name);
const Json& CatalogItem(std::string_view member, std::string_view value);  // null if there is none
int ExperienceToReach(int level);
int LevelAt(int experience);
int MedalsToReach(int league);  // the first league is 0
int LeagueAt(int medals);
int TopLeague();
int LeagueNumber(std::string_view id);
}  // namespace shipped

// Something in a dialog that waits for COLLECT.
struct Gift {
    std::string name;  // of a count, or none for an hour of double experience
    int amount = 0;
    bool operator==(const Gift&) const = default;
};

struct Play {
    int seat;
    std::string card;
};
using Trick = std::vector<Play>;
using Scores = std::array<int, 4>;

// The game on the table, or the one that waits to be resumed.
struct ScoreSheet {
    std::string league;
    int endScore = 0;
    int rounds = 0, moons = 0;  // before this round
    Scores before{};
    std::vector<Trick> tricks;      // of this round
    std::set<std::string> counted;  // of what happens once in a round
    int blocked = 0;
};

struct TournamentEntry {
    UtcTime finish;
    int points = 0;
    bool hasJoined = false;
    int place = 0;  // once it has been shown
};

struct Account {
    // Wider than one number only after a loss that the game allows itself, and until the next audit.
    struct Count {
        int least = 0, most = 0;
    };

    Account();  // a new one
    int operator[](const std::string& name) { return counts[name].most; }
    void Add(const std::string& name, int amount = 1);
    void Set(const std::string& name, int value) { counts[name] = {value, value}; }
    void Raise(const std::string& name, int value) { Set(name, std::max(value, (*this)[name])); }
    void AddContentsOf(const Json& catalogItem);

    std::map<std::string, Count> counts;
    ScoreSheet sheet;
    std::vector<std::string> undelivered;  // ids of what money has paid for
    UtcTime doubleExperienceUntil{}, memberUntil{};
    std::deque<TournamentEntry> tournaments;  // whose prizes are not in the counts yet
};

// The books of every account that the device has been on.
class Books {
public:
    Account& Current() { return _accounts[_owner]; }
    void SwitchTo(const std::string& owner);
    void Complain(std::string difference) { _differences.push_back(std::move(difference)); }
    // Compares the current account with the game, and goes on from the game's numbers.
    std::vector<std::string> Compare();

    // What one clerk tells the others.
    struct GameResult {
        const ScoreSheet& sheet;
        Scores scores;
        int place, moons;  // the first place is 0
    };
    Event<const GameResult&> onGameOver;
    Event<const Gift&> onPromised;

private:
    std::map<std::string, Account> _accounts;
    std::string _owner;  // empty until the first login
    std::vector<std::string> _differences;
};

// Counts one kind of thing. A clerk serves for one run of the game; what must outlast that is in the books.
class Clerk : public Trackable {
public:
    explicit Clerk(Books& books) : books(books) {}

    virtual void AfterFrame() {}
    virtual void OnOpened(SceneObject& /*window*/) {}
    virtual void OnUsed(SceneObject& /*control*/, const std::string& /*words*/) {}
    virtual void OnEnd(bool /*isKilled*/) {}
    virtual void BeforeAudit() {}

protected:
    Account& Own() const { return books.Current(); }

    Books& books;
};

std::unique_ptr<Clerk> MakeTableClerk(Books& books);
std::unique_ptr<Clerk> MakeExperienceClerk(Books& books);
std::unique_ptr<Clerk> MakeMedalClerk(Books& books);
std::unique_ptr<Clerk> MakeShopClerk(Books& books);
std::unique_ptr<Clerk> MakeGiftClerk(Books& books);
std::unique_ptr<Clerk> MakeTournamentClerk(Books& books);

// Reading the screen.
std::vector<std::string> TextsOn(const SceneObject& object);
bool Says(const SceneObject& object, std::string_view text);
std::optional<int> FirstNumberIn(std::string_view text);
const SceneObject* WindowAround(const SceneObject& control, std::string_view templateId);

}  // namespace season
