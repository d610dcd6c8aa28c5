/*
 * Sends the tournament's cloud script requests and turns each reply into a callback for the
 * caller. Most commands wrap their handler with Parsing, which runs the reply through
 * ResponseParser and hands on a record or nothing. Joining and scoring read the raw reply as well,
 * because their callers must tell a refusal or a hopeless report from a failure that may pass. No
 * state is kept between calls: callbacks are captured by copy, and whatever they refer to must
 * still exist when the reply comes.
 */
#include "tournament/tournament_commands.h"

#include "backend/play_fab_manager.h"
#include "tournament/tournament_log.h"

namespace Tournament {
namespace {

struct TournamentParicimants : ITournamentResponse {
    Participants data;
    JSON_FIELDS(error, data)
};

struct JoinTournamentResponseData : ITournamentResponse {
    // Optional because an answer can parse without an entry. Both users of this record treat that
    // as having no entry, not as a success.
    std::optional<TournamentPlayerData> data;
    JSON_FIELDS(data, error)
};

struct ScoreResponseData : ITournamentResponse {
    // Without a total the points still count as accepted; ModifyScore then reports Counted with no
    // number.
    std::optional<int> score;
    JSON_FIELDS(error, score)
};

// Hands on the record, or none.
template <class TResponse>
PlayFabManager::ScriptReply Parsing(const char* commandName, std::function<void(std::optional<TResponse>&)> handler) {
    // Only the pointer of commandName is captured, so it must outlive the request. String
    // literals, which the callers here pass, do.
    return [commandName, handler](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
        std::optional<TResponse> response;
        // The returned bool is not needed: a failed request, a missing result, a refusal and an
        // unreadable answer all leave the response empty, and the handler sees them alike.
        TournamentResponseParser::ResponseParser(commandName, result, error, response);
        if (handler) handler(response);
    };
}

}  // namespace

// Checks in order for a failed request, a missing result and an answer that refuses or can't be
// read. readRefusal both fills the caller's record and returns the refusal's text, where an empty
// text means success.
bool TournamentResponseParser::Parse(const std::string& commandName, const ExecuteCloudScriptResult* result,
                                     const PlayFabError* error,
                                     const std::function<std::string(const Json&)>& readRefusal) {
    const TournamentLog& log = TournamentLog::Instance();
    if (error) {
        log.RequestError(commandName, error->GenerateErrorReport());
        return false;
    }
    // The result is dereferenced without a check, so a reply without an error must bring one.
    if (result->FunctionResult.IsNull()) {
        const Json request = Json::Object{{"FunctionName", commandName}, {"Error", Json::From(result->Error)}};
        Log::Error(
            "TournamentResponseParser received an invalid response - likely candidate, requested tournament (ab key in "
            "request) not available, request below:\n" +
            request.Dump(true));
        // The caller's record is still empty here, so code that needs the data must test the
        // record and not this return value.
        return true;
    }
    log.RequestResponse(commandName, result->FunctionResult);
    std::string problem;
    // A JsonError becomes an ordinary failure here instead of leaving the reply handler.
    // ResponseParser sets the record only after reading the whole answer, so no half-read record
    // gets out.
    try {
        problem = readRefusal(result->FunctionResult);
    } catch (const JsonError& exception) {
        problem = exception.what();
        log.RequestError(commandName, Format("Response Parsing error. Exception: {0}\n Result:{1}", problem,
                                             Json::From(*result).Dump()));
    }
    if (!problem.empty()) Log::Error(Format("{0}: {1}", commandName, problem));
    return problem.empty();
}

void TournamentDataCommand::GetTournamentData(const std::string& abTournamentVersion,
                                              const std::string& abExpirianceVersion,
                                              const std::optional<std::string>& abCrownsVersion,
                                              const std::optional<std::string>& rewardsConfigId,
                                              std::function<void(const TournamentResponseData&)> callBack,
                                              Callback ErrorCallBack) {
    constexpr const char* name = "onGetTournamentData";
    const auto onAnswer = [callBack, ErrorCallBack](std::optional<TournamentResponseData>& response) {
        // A finish time of 0, which is also the default for an absent field, means that no
        // tournament runs. Dropping the record makes TournamentData::TournamentID() empty and
        // leaves the schedule to tell the next one.
        if (response && response->runned && response->runned->finishTime == 0) response->runned.reset();
        if (response && callBack) callBack(*response);
        if (!response && ErrorCallBack) ErrorCallBack();
    };
    PlayFabManager::GetActiveTournament(name, abTournamentVersion, abExpirianceVersion, abCrownsVersion,
                                        rewardsConfigId, Parsing<TournamentResponseData>(name, onAnswer));
}

void PlayerTournamentDataCommand::GetPlayerTournamentData(std::function<void(const TournamentPlayerData&)> callBack,
                                                          Callback errorListener) {
    constexpr const char* name = "onGetPlayerTournamentData";
    const auto onAnswer = [callBack, errorListener](std::optional<JoinTournamentResponseData>& response) {
        // The entry lives inside the response, which ends with this reply, so a receiver that
        // wants to keep it must copy it. An answer without an entry goes to errorListener.
        if (response && response->data) return callBack(*response->data);
        if (errorListener) errorListener();
    };
    PlayFabManager::GetTournamentParticipants(name, Parsing<JoinTournamentResponseData>(name, onAnswer));
}

void GetTournamentParticipantsCommand::GetTournamentParticipants(std::function<void(const Participants*)> callBack) {
    constexpr const char* name = "onGetTournament";
    if (!PlayFabManager::IsLoggedIn()) return callBack(nullptr);
    const auto onAnswer = [callBack](std::optional<TournamentParicimants>& response) {
        // A default record gives the caller an empty list to point at, which keeps null for the
        // case without a login.
        if (!response) response.emplace();
        // Points into the response and is good only during the call.
        callBack(&response->data);
    };
    PlayFabManager::GetTournamentParticipants(name, Parsing<TournamentParicimants>(name, onAnswer));
}

void JoinTournamentCommand::Join(const std::string& abVersion, const std::string& rewardsConfigId,
                                 const SavedPoints& score, const TournamentParticipantInfo& info, Handler callBack) {
    constexpr const char* name = "onJoinTournament";
    // The points travel as decimal text, so 120 is sent as "120". The reportId goes with them so
    // that a repeated request can be recognised as the same game.
    const Json::Object parameter{{"ab", abVersion},
                                 {"score", ToText(score.points)},
                                 {"info", Json::From(info)},
                                 {"id", score.tournamentId},
                                 {"rewardsConfigId", rewardsConfigId},
                                 {"reportId", score.reportId},
                                 {"playedAt", IsoText(score.playedAt)}};
    // Reads the reply itself instead of using Parsing, since the handler also needs the answer's
    // error field, which an empty response no longer shows.
    const auto onAnswer = [callBack](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
        std::optional<JoinTournamentResponseData> response;
        TournamentResponseParser::ResponseParser(name, result, error, response);
        // True only when an answer arrived with an error text in it. If the request itself failed
        // and brought no result, this stays false, and the caller gets null with false.
        const bool refused = result && !result->FunctionResult["error"].ToText().empty();
        callBack(response && response->data ? &*response->data : nullptr, refused);
    };
    PlayFabManager::ExecuteCloudScript({name, parameter}, PlayFabManager::ScriptReply(onAnswer));
}

void ModifyTournamentScoreCommand::ModifyScore(const SavedPoints& modifierScore, Handler callBack) {
    constexpr const char* name = "onScoreTournament";
    const Json::Object parameter{{"score", ToText(modifierScore.points)},
                                 {"id", modifierScore.tournamentId},
                                 {"reportId", modifierScore.reportId}};
    const auto onAnswer = [callBack](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
        std::optional<ScoreResponseData> response;
        TournamentResponseParser::ResponseParser(name, result, error, response);
        // Any answer that parses without a refusal counts, even one without a total. A missing
        // result leaves the response empty and falls through to the failures below.
        if (response) return callBack(Outcome::Counted, response->score);
        // Looks at the script's own error, not at the request's. Sending the same report again
        // would carry the same parameters, so this one is final, while a refusal inside the answer
        // or a lost connection gives Failed.
        const bool isImpossible = result && result->Error && result->Error->Error == "InvalidParams";
        callBack(isImpossible ? Outcome::Impossible : Outcome::Failed, std::nullopt);
    };
    PlayFabManager::ExecuteCloudScript({name, parameter}, PlayFabManager::ScriptReply(onAnswer));
}

void OutTournamentCommand::OutTournament(const std::optional<std::string>& abCrownsVersion,
                                         std::function<void(bool)> callBack) {
    constexpr const char* name = "onOutTournament";
    // True needs a parsed answer with an empty error; a script that returned no result gives
    // false.
    const auto onAnswer = [callBack](std::optional<EmptyResponseData>& response) { callBack(response.has_value()); };
    PlayFabManager::GetTournamentReward(name, abCrownsVersion, Parsing<EmptyResponseData>(name, onAnswer));
}

void TournamentSeasonUpdateCommand::UpdateSeason(const std::string& crownsSeason, int crownPoints,
                                                 std::function<void(bool)> callBack) {
    // Goes past ResponseParser, so neither the answer nor a refusal in it is logged here.
    PlayFabManager::UpdateTournamentSeason("onSwitchCrownsSeason", crownsSeason, crownPoints,
                                           [callBack](const ExecuteCloudScriptResult*, const PlayFabError* error) {
                                               if (callBack) callBack(!error);
                                           });
}

void UpdatePlayerInfoInTournamentCommand::UpdateInfo(const TournamentParticipantInfo& playerInfo) {
    constexpr const char* name = "onInfoTournament";
    // The empty handler means that nobody hears the outcome, but the answer is still parsed so
    // that a refusal reaches the log.
    PlayFabManager::UpdatePlayerInfo(name, Json::From(playerInfo), Parsing<EmptyResponseData>(name, {}));
}

}  // namespace Tournament
