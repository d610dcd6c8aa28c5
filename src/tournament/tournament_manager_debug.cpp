// What the debug console does to the tournament.

#include "backend/play_fab_manager.h"
#include "foundation/util/guid.h"
#include "tournament/tournament_commands.h"
#include "tournament/tournament_manager.h"

using namespace Tournament;

namespace {

void SendInfo(const TournamentParticipantInfo& entry, std::string name, int league, int crownPoints) {
    TournamentParticipantInfo info;
    info.avatar = entry.avatar;
    info.name = std::move(name);
    info.league = league;
    info.crownPoints = crownPoints;
    UpdatePlayerInfoInTournamentCommand::UpdateInfo(info);
}

}  // namespace

void TournamentManager::JoinFromDebug(int score) {
    if (!CanBeJoinedToTournament()) return;
    if (!_tournamentPlayerData) _tournamentPlayerData.emplace();
    RefreshPlayerInfo();
    const auto onAnswer = [this](const TournamentPlayerData* entry, bool) {
        if (!entry) return;
        TournamentLog::Instance().AddLog("Joined to tournament");
        _tournamentPlayerData = *entry;
        GetTournamentParticipants();
    };
    JoinTournamentCommand::Join(_abTestVariables.TournamentConfigID, _abTestVariables.RewardsConfigID,
                                {NewGuid(), _tournamentData->TournamentID(), score, Clock::UtcNow(), {}}, Entry().info,
                                Bind(_login.get(), onAnswer));
}

void TournamentManager::ChangeScoreFromDebug(int score) { ChangeTournamentScore(score, "Debug"); }

void TournamentManager::ChangeNameFromDebug(const std::string& name) {
    if (IsPlayerHasData()) SendInfo(Entry().info, name, Entry().info.league, CrownPoints());
}

void TournamentManager::ChangeLeagueFromDebug(int league) {
    if (IsPlayerHasData()) SendInfo(Entry().info, Entry().info.name, league, CrownPoints());
}

void TournamentManager::ChangeCrownPointsFromDebug(int change) {
    PlayFabManager::IncrementStatistic("crownPoints", change);
    if (IsJoinedToTournament()) SendInfo(Entry().info, Entry().info.name, Entry().info.league, CrownPoints());
}

void TournamentManager::RunPlayfabHandler() {
    const auto onAnswer = [](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
        if (error) return Log::Error("Playfab Handler Error! " + error->ErrorMessage);
        if (result->Error) return Log::Error("Playfab Handler Error! " + result->Error->Message);
        Log::Info("Playfab Handler Success?! " + result->FunctionResult.ToText());
    };
    PlayFabManager::TestTournamentRequest("handlerTournaments", {}, onAnswer);
}
