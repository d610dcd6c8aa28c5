#include "tournament/screens/leaderboard_text_handler.h"

#include "tournament/tournament_manager.h"

namespace {

// These are for a player whom the level keeps out, so that no tournament runs.
std::string WithUnlockLevel(const char* pattern) {
    const auto tournament = TournamentManager::Instance().ForceTournamentData();
    return Format(pattern, tournament ? tournament->UnlockLevel() : Tournament::TournamentConstants::UNLOCK_LEVEL);
}

}  // namespace

std::string LeaderboardTextHandler::GetPlaceEnd() { return ToText(TournamentManager::Instance().PlayerTempPosition()); }

// The list may not have come.
std::string LeaderboardTextHandler::GetTotalPlayerCount() {
    return ToText(std::max(TournamentManager::Instance().ParticipantsInPlayerTournament(),
                           TournamentManager::Instance().PlayerTempPosition()));
}

std::string LeaderboardTextHandler::GetUserPlace() { return Format(USER_PLACE_TEXT, GetPlaceEnd()); }

std::string LeaderboardTextHandler::GetRewardDescription() {
    return Format(TournamentManager::Instance().CrownsData() ? CROWN_REWARD_DESCRIPTION_TEXT : REWARD_DESCRIPTION_TEXT,
                  GetPlaceEnd(), GetTotalPlayerCount());
}

std::string LeaderboardTextHandler::GetNoRewardDescription() {
    return Format(NO_REWARD_TEXT, GetPlaceEnd(), GetTotalPlayerCount());
}

std::string LeaderboardTextHandler::GetLockText() { return WithUnlockLevel(LOCK_STATE); }
std::string LeaderboardTextHandler::GetLockHintText() { return WithUnlockLevel(LOCK_HINT_TEXT); }
