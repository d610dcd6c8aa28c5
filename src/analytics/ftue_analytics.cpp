/*
 * Sends the steps of the new player's funnel as one event, ftueFunnel, told apart by step name and
 * number. The Send_ methods hold just the name, the number and any extra fields, and they all end
 * in LogEvent, directly or through the round and game helpers. LogEvent asks NeedSendEvent first,
 * which keeps a mark in Preferences under the step name. A step is thus dropped from its second
 * call on, and nothing here enforces an order between steps.
 */
#include "analytics/ftue_analytics.h"

#include "analytics/analytics_manager.h"
#include "engine/system/preferences.h"

// Numbers the scores in the order given, without sorting: 4, 7, 15 and 20 become rank1 = 4 up to
// rank4 = 20. There are as many keys as scores.
RankedScores::RankedScores(const std::vector<int>& sortedScores) {
    for (int rank = 0; const int score : sortedScores) (*this)[Format("rank{0}", ++rank)] = score;
}

// Asking uses up the name: the first call stores the mark and returns true, and later calls return
// false even if the caller sent nothing. Call it only when the event will really follow. Any
// preference already stored under the same name also counts as sent.
bool FtueAnalytics::NeedSendEvent(std::string_view eventName) {
    if (Preferences::HasKey(eventName)) return false;
    Preferences::SetInt(eventName, 1);
    return true;
}

void FtueAnalytics::LogEvent(std::string_view stepName, int stepNumber) { LogEvent(stepName, stepNumber, {}); }

// The args alternate between key and value, and the four common pairs are added behind the step's
// own. A step must not use their names itself.
void FtueAnalytics::LogEvent(std::string_view stepName, int stepNumber, Json::List args) {
    // The mark is set before the event goes out, so a failure while sending isn't made up for by a
    // later call. Only the first call's arguments are reported: a second login result, for
    // example, is lost.
    if (!NeedSendEvent(stepName)) return;
    // The step number travels as text, so step 14 is "14", while funnelVersion is a number.
    args.insert(args.end(), {"stepNumber", ToText(stepNumber), "stepName", stepName, "realtimeSinceStartup",
                             static_cast<float>(Clock::RealTime()), "funnelVersion", 2});
    AnalyticsManager::LogEvent(ftueFunnelEvent, AnalyticsManager::Parameters(args));
}

// The rank goes out as it comes. Unlike RoundAndGameOverAnalytics, nothing adds 1 here, so the
// caller passes 1 for the first place. The scores are nested as one JSON object under roundScores.
void FtueAnalytics::LogRoundOverEvent(std::string_view stepName, int stepNumber, int playerRank, int playerScore,
                                      const RankedScores& roundScores) {
    LogEvent(stepName, stepNumber,
             {"playerRank", playerRank, "playerScore", playerScore, "roundScores", Json::From(roundScores)});
}

// Shares the field names of the round steps, so the game's scores are under roundScores too.
void FtueAnalytics::LogGameOverEvent(std::string_view stepName, int stepNumber, int playerRank, int playerScore,
                                     const RankedScores& roundScores, int roundCount, bool playerWon) {
    LogEvent(stepName, stepNumber,
             {"playerRank", playerRank, "playerScore", playerScore, "roundScores", Json::From(roundScores),
              "roundCount", roundCount, "playerWon", playerWon});
}

// The step name is also the key of the stored mark. Renaming a step makes installations that have
// reported it send it once more, and giving two steps the same name would silence whichever comes
// second.
void FtueAnalytics::Send_app_launch() { LogEvent("app_launch", 1); }
void FtueAnalytics::Send_launch_scene() { LogEvent("launch_scene", 2); }
void FtueAnalytics::Send_login_popup() { LogEvent("login_popup", 3); }
void FtueAnalytics::Send_login_popup_complete(std::string_view loginResult) {
    LogEvent("login_popup_complete", 4, {"loginResult", loginResult});
}

void FtueAnalytics::Send_game_1_start() { LogEvent("game_1_start", 5); }
void FtueAnalytics::Send_popup_intro() { LogEvent("popup_intro", 6); }
void FtueAnalytics::Send_popup_intro_card1(std::string_view buttonText) {
    LogEvent("popup_intro_card1", 7, {commentsKey, Format("firstTap {0}", buttonText)});
}
void FtueAnalytics::Send_popup_intro_card2(std::string_view buttonText) {
    LogEvent("popup_intro_card2", 8, {commentsKey, Format("firstTap {0}", buttonText)});
}
void FtueAnalytics::Send_popup_intro_card3(std::string_view buttonText) {
    LogEvent("popup_intro_card3", 9, {commentsKey, Format("firstTap {0}", buttonText)});
}
void FtueAnalytics::Send_popup_complete(std::string_view result) { LogEvent("popup_complete", 10, {"result", result}); }

void FtueAnalytics::Send_round_1_start() { LogEvent("round_1_start", 11); }
void FtueAnalytics::Send_round_1_pass_start() { LogEvent("round_1_pass_start", 12); }
void FtueAnalytics::Send_round_1_pass_complete() { LogEvent("round_1_pass_complete", 13); }
// Reported as round_1_over, not under the method's name; the dismissal follows the same pattern
// with round_1_over_complete. Round 2 does likewise.
void FtueAnalytics::Send_round_1_dialog(int rank, int score, const RankedScores& scores) {
    LogRoundOverEvent("round_1_over", 14, rank, score, scores);
}
void FtueAnalytics::Send_round_1_dialog_dismiss() { LogEvent("round_1_over_complete", 15); }
void FtueAnalytics::Send_round_2_start() { LogEvent("round_2_start", 16); }
void FtueAnalytics::Send_round_2_pass_complete() { LogEvent("round_2_pass_complete", 17); }
void FtueAnalytics::Send_round_2_dialog(int rank, int score, const RankedScores& scores) {
    LogRoundOverEvent("round_2_over", 18, rank, score, scores);
}
void FtueAnalytics::Send_round_2_dialog_dismiss() { LogEvent("round_2_over_complete", 19); }
// From round 3 on there are just a start and an end, with no steps for passing or for the dialog.
// Rounds after the fifth have none.
void FtueAnalytics::Send_round_3_start() { LogEvent("round_3_start", 20); }
void FtueAnalytics::Send_round_3_over(int rank, int score, const RankedScores& scores) {
    LogRoundOverEvent("round_3_over", 21, rank, score, scores);
}
void FtueAnalytics::Send_round_4_start() { LogEvent("round_4_start", 22); }
void FtueAnalytics::Send_round_4_over(int rank, int score, const RankedScores& scores) {
    LogRoundOverEvent("round_4_over", 23, rank, score, scores);
}
void FtueAnalytics::Send_round_5_start() { LogEvent("round_5_start", 24); }
void FtueAnalytics::Send_round_5_over(int rank, int score, const RankedScores& scores) {
    LogRoundOverEvent("round_5_over", 25, rank, score, scores);
}

void FtueAnalytics::Send_game_over(int rank, int score, const RankedScores& scores, int roundCount, bool won) {
    LogGameOverEvent("game_over", 26, rank, score, scores, roundCount, won);
}
void FtueAnalytics::Send_game_over_level_up() { LogEvent("game_over_level_up", 27); }
void FtueAnalytics::Send_game_over_xp(int xpEarned, int xpBonus) {
    LogEvent("game_over_xp", 28, {"xpEarned", xpEarned, "xpBonus", xpBonus});
}
void FtueAnalytics::Send_game_over_dismissed(std::string_view result) {
    LogEvent("game_over_dismissed", 29, {"result", result});
}

void FtueAnalytics::Send_lobby_opened() { LogEvent("lobby_opened", 30); }
void FtueAnalytics::Send_login_popup_2() { LogEvent("login_popup_2", 31); }
void FtueAnalytics::Send_login_popup_2_complete(std::string_view loginResult) {
    LogEvent("login_popup_2_complete", 32, {"loginResult", loginResult});
}
void FtueAnalytics::Send_lobby_medal_collect() { LogEvent("lobby_medal_collect", 33); }
void FtueAnalytics::Send_lobby_progression_unlock() { LogEvent("lobby_progression_unlock", 34); }
void FtueAnalytics::Send_lobby_instant_complete_1() {
    // The fixed comments of the lobby steps have a colon after firstTap, the intro cards above
    // have none. Whatever evaluates the comments has to accept both forms.
    LogEvent("lobby_instant_complete_1", 35, {commentsKey, "firstTap: finishNowButton"});
}
void FtueAnalytics::Send_lobby_instant_complete_2() {
    LogEvent("lobby_instant_complete_2", 36, {commentsKey, "firstTap: closeButton"});
}
void FtueAnalytics::Send_lobby_name_selection(int randomTaps, std::string_view nameSelection) {
    // The event name continues the instant_complete series and differs from the method's name.
    LogEvent("lobby_instant_complete_3", 37, {"randomTaps", randomTaps, "nameSelection", nameSelection});
}
void FtueAnalytics::Send_lobby_reached() { LogEvent("lobby_reached", 38, {commentsKey, "firstTap: targetCard"}); }
void FtueAnalytics::Send_lobby_difficulty_selected(std::string_view leagueType) {
    LogEvent("lobby_difficulty_selected", 39, {"leagueType", leagueType});
}

void FtueAnalytics::Send_game2_start(std::int64_t sessionCount) {
    LogEvent("game2_start", 40, {"sessionCount", sessionCount});
}
void FtueAnalytics::Send_game2_pass_complete(std::string_view comments) {
    LogEvent("game2_pass_complete", 41, {commentsKey, comments});
}
void FtueAnalytics::Send_game2_over_dialog(int rank, int score, const RankedScores& scores, int roundCount, bool won) {
    // Uses the same fields as step 26, so the first two games can be compared directly.
    LogGameOverEvent("game2_over_dialog", 42, rank, score, scores, roundCount, won);
}
void FtueAnalytics::Send_game2_over_dialog_dismissed(std::string_view result) {
    LogEvent("game2_over_dialog_dismissed", 43, {"result", result});
}
