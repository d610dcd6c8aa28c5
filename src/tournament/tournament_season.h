#pragma once

#include "engine/core.h"
#include "tournament/crowns/season_config.h"

namespace Tournament {

struct SeasonCrownData {
    int crownPoints = 0;
    JSON_FIELDS(crownPoints)
};

// The season of crowns that is on. It is looked for at each login and at each tournament's start.
struct TournamentSeason {
    using Text = std::optional<std::string>;
    using FiledSeasons = OrderedMap<std::string, SeasonCrownData>;  // by their ids

    static constexpr const char* CURRENT_SEASON_KEY = "";
    static constexpr const char* PLAYFAB_USERDATA_CROWN_KEY = "tournamentSeasonsStats";

    static inline Global<std::optional<SeasonConfig>> currentActiveSeason;

    static std::vector<SeasonConfig> GetSeasonsConfig();  // the oldest first
    static void SetSeasonsConfig(const std::string& json);  // in the title data's form
    static void CheckActiveSeason();
    static void UpdateNewSeasonData();  // files the crowns of another season, if the player has any

    // The last one that the player was shown.
    static std::string CurrentSeasonID();
    static void SetCurrentSeasonID(const std::string& id);
    static void SaveActiveSeason();

    // Without an active season these are none or false.
    static std::optional<bool> IsNewSeason();
    static Text GetSeasonId();
    static Text GetSeasonName();
    static Text GetSeasonTheme();  // in capitals
    static Text GetSeasonPeriod();
    static bool IsJoinedOnCurrentSeason();
    // Keeps in mind, also for other devices, that the player has taken part.
    static void UserJoinedToSeason();

    // Of the season in which the player last took part, which may be a former one.
    static bool IsEndSeason();  // its last tournament is over
    static int FinalCrownPoints();

    static FiledSeasons GetFiledSeasons();
    // None until the crowns of any season have been filed.
    static std::optional<int> GetLastSeasonCrownPoint(const std::string& seasonId);

private:
    static std::optional<SeasonConfig> LastPlayed();
};

}  // namespace Tournament
