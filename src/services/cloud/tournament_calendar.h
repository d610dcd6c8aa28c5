#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// Tournaments, their computer players and the seasons of crowns, from assets/data/tournaments.json. All of them are
// functions of the time: nothing has to run while the game is closed.
namespace services::cloud {

struct TournamentSchedule {
    int d = 0, h = 0, zone = 0;                                // weekday from Sunday; the hour in UTC is h - zone
    int duration = 0, announceCoolDown = 0, lockCoolDown = 0;  // seconds
    JSON_FIELDS(d, h, zone, duration, announceCoolDown, lockCoolDown)
};

struct TournamentConfig {
    int unlockLevel = 1;
    TournamentSchedule schedule;
    JSON_FIELDS(unlockLevel, schedule)
};

// Gems, as decimal texts.
struct TournamentPrizes {
    std::string entry;
    std::vector<std::string> finish;
    JSON_FIELDS(entry, finish)
};

struct CrownRules {
    int PointsFor(int place) const { return place >= 1 && place <= std::ssize(rewards) ? rewards[place - 1] : 0; }

    std::vector<int> rewards, levels;
    JSON_FIELDS(rewards, levels)
};

struct RivalRules {
    using Range = std::array<double, 2>;

    std::vector<int> finalScores;  // one for each rival
    Range fieldFactor{}, ownFactor{}, attendance{};
    int pointsPerGame = 0, leagueSpread = 0;
    double activeShare = 0;
    std::vector<std::string> names, avatars, frames;
    JSON_FIELDS(finalScores, fieldFactor, ownFactor, attendance, pointsPerGame, leagueSpread, activeShare, names,
                avatars, frames)
};

struct SeasonRules {
    struct Kind {
        std::string key, name, theme;
        unsigned month = 0;
        JSON_FIELDS(key, name, theme, month)
    };

    int before = 0, after = 0;  // how many are listed beside the current one
    std::vector<Kind> cycle;
    JSON_FIELDS(before, after, cycle)
};

struct TournamentSetup {
    static const TournamentSetup& Get();
    void OnLoaded() const;

    OrderedMap<std::string, TournamentConfig> configs;  // the seasons follow the first one's schedule
    OrderedMap<std::string, TournamentPrizes> rewards;
    Json::Object experience;
    OrderedMap<std::string, CrownRules> crowns;
    RivalRules rivals;
    SeasonRules seasons;
    JSON_FIELDS(configs, rewards, experience, crowns, rivals, seasons)
};

struct Weekend {
    // The last to have started by then, which may be over.
    static Weekend Latest(const TournamentSchedule& schedule, UtcTime time);

    std::string id;
    UtcTime start, finish;
};

// A row of the leaderboard.
struct Standing {
    std::string id;
    Json info;
    int score = 0;
    JSON_FIELDS(id, info, score)
};

// The same rivals whenever they are asked for, with the scores that they have by then. None bears `takenName`.
std::vector<Standing> RivalsAt(const Weekend& weekend, UtcTime time, std::string_view takenName);

struct Season {
    static Season At(UtcTime time);
    static std::optional<Season> Named(std::string_view id);
    static Json ListedAt(UtcTime time);  // as the title data has them

    std::string Id() const;
    UtcTime Start() const;

    int number = 0;  // counted from the year 0
};

}  // namespace services::cloud
