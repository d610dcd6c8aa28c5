#pragma once

#include "tournament/tournament_data.h"

struct GameEndEventArgs;

// How the tournament's records change. The manager owns the records, and says when.
namespace Tournament {

struct TournamentDateDetermination {
    static constexpr std::chrono::minutes StartDelay{1};  // gives the back end time to open the tournament

    // Those of the running tournament, or else by the schedule.
    static void DeterminateTournamentDates(TournamentData& data);
    static UtcTime GetStartDate(int d, int h, int zone);  // today's on that weekday, even if the hour has passed
    // While last week's tournament is still on, its finish, which is before `start`.
    static UtcTime FinishDate(UtcTime start, int duration);
    static UtcTime GetActivateDate(UtcTime start, int seconds) { return start - std::chrono::seconds(seconds); }
    static UtcTime GetLockDate(UtcTime finish, int seconds) { return finish - std::chrono::seconds(seconds); }
    // Seconds until the phase may change; not above 0 once all dates have passed.
    static double CloserCoolDownForChangeState(const TournamentData& data);
};

struct TournamentStateModifier {
    static void ModifyTournamentState(TournamentData& data);
};

// The saved points are on the device as soon as they are in the record.
struct TournamentScoreModifier {
    // Sets lastAddingScore, which may be negative. False if it is 0.
    static bool AddEndGameScoreCalculation(AddingTournamentScoreData& data, const GameEndEventArgs& args);
    static int PointsOfGame(int gameEndScore, const std::vector<int>& gamePoints, int moonShots);

    static void Reset(AddingTournamentScoreData& data);  // to what the device has stored
    static void SavedScore(AddingTournamentScoreData& data, SavedPoints points);
    // The oldest of that tournament, which stay saved. Points whose tournament is over lapse here.
    static std::optional<SavedPoints> SendSavedScore(AddingTournamentScoreData& data, const std::string& tournamentId);
    static void ForgetSavedScore(AddingTournamentScoreData& data, const std::string& reportId);
};

struct TournamentPlayerModifier {
    using Rewards = std::vector<std::string>;

    // Leaves the target its season, its participants and its provisional place.
    static void UpdatePleyerTournamentData(TournamentPlayerData& target, const TournamentPlayerData& source);
    // Ranks anew only if the player has passed the row above.
    static void ChangeScoreInTournament(TournamentPlayerData& player, int points, const Rewards& rewards);
    // Returns the player's place, from 1; 0 if they aren't in the list.
    static int UpdateTournamentParticipantsPlaces(TournamentPlayerData& player, const Rewards& rewards);
    static void ResetTournament(TournamentPlayerData& player);
};

struct TournamentPlayerInfoModifier {
    static bool UpdatePlayerInfo(TournamentPlayerData& player);  // true if anything changed
};

struct TournamentCrownModifier {
    static void ModifiyCrownPoints(const CrownsConfigData& crowns, int place);  // in the mirror only
};

// Tries again after 5, 10, 15, 20 and 25 seconds, and not after the sixth failure in a row.
struct TournamentScoreReupdateDelay {
    static constexpr int REPEAT_TIMES = 6, REPEAT_DELAY = 5;

    static bool RepeatScoreRequest(Delegate<> action);  // false if it gives up
    static void ResetRepeateCounter() { _s_repeated = 0; }

private:
    static inline Global<int> _s_repeated;
};

}  // namespace Tournament
