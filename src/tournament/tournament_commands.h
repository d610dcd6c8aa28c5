#pragma once

#include "backend/play_fab_records.h"
#include "tournament/tournament_data.h"

// The tournament's cloud scripts. None is tried again here, and an answer without a result is no success.
namespace Tournament {

struct TournamentResponseParser {
    // Sets `responseData` only on a full success. True without it if the script gave no result.
    template <class TResponse>
    static bool ResponseParser(const std::string& commandName, const ExecuteCloudScriptResult* result,
                               const PlayFabError* error, std::optional<TResponse>& responseData) {
        return Parse(commandName, result, error, [&](const Json& answer) {
            auto response = answer.As<TResponse>();
            const std::string refusal = response.ResponseError();
            if (refusal.empty()) responseData = std::move(response);
            return refusal;
        });
    }

private:
    static bool Parse(const std::string& commandName, const ExecuteCloudScriptResult* result, const PlayFabError* error,
                      const std::function<std::string(const Json&)>& readRefusal);
};

struct TournamentDataCommand {
    static void GetTournamentData(const std::string& abTournamentVersion, const std::string& abExpirianceVersion,
                                  const std::optional<std::string>& abCrownsVersion,
                                  const std::optional<std::string>& rewardsConfigId,
                                  std::function<void(const TournamentResponseData&)> callBack, Callback ErrorCallBack);
};

struct PlayerTournamentDataCommand {
    static void GetPlayerTournamentData(std::function<void(const TournamentPlayerData&)> callBack,
                                        Callback errorListener);
};

struct GetTournamentParticipantsCommand {
    // An empty list after a failure; null, inside the call, without a login.
    static void GetTournamentParticipants(std::function<void(const Participants*)> callBack);
};

struct JoinTournamentCommand {
    // The entry, or null and whether the back end has said no.
    using Handler = std::function<void(const TournamentPlayerData*, bool refused)>;
    static void Join(const std::string& abVersion, const std::string& rewardsConfigId, const SavedPoints& score,
                     const TournamentParticipantInfo& info, Handler callBack);
};

struct ModifyTournamentScoreCommand {
    enum class Outcome { Counted, Failed, Impossible };  // the last one also for every further try
    // The total, where the back end tells it, is right even if it has had these points before.
    using Handler = std::function<void(Outcome outcome, std::optional<int> total)>;
    static void ModifyScore(const SavedPoints& modifierScore, Handler callBack);
};

struct OutTournamentCommand {
    static void OutTournament(const std::optional<std::string>& abCrownsVersion, std::function<void(bool)> callBack);
};

struct TournamentSeasonUpdateCommand {
    // Hears whether the request got through, whatever the answer.
    static void UpdateSeason(const std::string& crownsSeason, int crownPoints, std::function<void(bool)> callBack);
};

struct UpdatePlayerInfoInTournamentCommand {
    static void UpdateInfo(const TournamentParticipantInfo& playerInfo);
};

}  // namespace Tournament
