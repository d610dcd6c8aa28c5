/*
 * Declares the interface through which the rest of the game reports a new player's progress, from
 * launch to the end of the second game. It is all static: callers hold no object, and what has
 * been sent is remembered between runs of the game. Each public Send_ method stands for one step,
 * and the private helpers add the fields that steps have in common.
 */
#pragma once

#include "engine/core.h"

namespace engine {
// A declaration is enough, because Json appears here only as the element type of a vector
// parameter. That spares the users of this header the JSON header.
class Json;
}

// The four scores, lowest first, under "rank1" to "rank4".
struct RankedScores : OrderedMap<std::string, int> {
    // Explicit, so that a plain vector isn't taken for ranked scores by accident; the caller has
    // to sort it first.
    explicit RankedScores(const std::vector<int>& sortedScores);
};

// The numbered steps of a new player's funnel. Each is reported once per installation, in whatever order they come,
// so a caller needn't ask whether this is the first time. A rank of 1 is the first place.
class FtueAnalytics {
public:
    // The one event name shared by all steps; the step itself is in the parameters.
    static constexpr const char* ftueFunnelEvent = "ftueFunnel";
    static constexpr const char* commentsKey = "comments";

    static void Send_app_launch();
    static void Send_launch_scene();
    static void Send_login_popup();
    // Only the first result is kept. The login popup of the lobby has steps of its own, so its
    // result is reported separately.
    static void Send_login_popup_complete(std::string_view loginResult);

    static void Send_game_1_start();
    static void Send_popup_intro();
    static void Send_popup_intro_card1(std::string_view buttonText);
    static void Send_popup_intro_card2(std::string_view buttonText);
    static void Send_popup_intro_card3(std::string_view buttonText);
    static void Send_popup_complete(std::string_view result);

    static void Send_round_1_start();
    static void Send_round_1_pass_start();
    static void Send_round_1_pass_complete();
    // The scores are those of the four players, while rank and score are the human player's own.
    static void Send_round_1_dialog(int rank, int score, const RankedScores& scores);
    static void Send_round_1_dialog_dismiss();
    static void Send_round_2_start();
    static void Send_round_2_pass_complete();
    static void Send_round_2_dialog(int rank, int score, const RankedScores& scores);
    static void Send_round_2_dialog_dismiss();
    static void Send_round_3_start();
    static void Send_round_3_over(int rank, int score, const RankedScores& scores);
    static void Send_round_4_start();
    static void Send_round_4_over(int rank, int score, const RankedScores& scores);
    static void Send_round_5_start();
    static void Send_round_5_over(int rank, int score, const RankedScores& scores);

    // won is sent as given and isn't derived from rank, so the caller must keep the two in
    // agreement.
    static void Send_game_over(int rank, int score, const RankedScores& scores, int roundCount, bool won);
    static void Send_game_over_level_up();
    static void Send_game_over_xp(int xpEarned, int xpBonus);
    static void Send_game_over_dismissed(std::string_view result);

    static void Send_lobby_opened();
    static void Send_login_popup_2();
    static void Send_login_popup_2_complete(std::string_view loginResult);
    static void Send_lobby_medal_collect();
    static void Send_lobby_progression_unlock();
    static void Send_lobby_instant_complete_1();
    static void Send_lobby_instant_complete_2();
    static void Send_lobby_name_selection(int randomTaps, std::string_view nameSelection);
    static void Send_lobby_reached();
    static void Send_lobby_difficulty_selected(std::string_view leagueType);

    static void Send_game2_start(std::int64_t sessionCount);
    static void Send_game2_pass_complete(std::string_view comments);
    static void Send_game2_over_dialog(int rank, int score, const RankedScores& scores, int roundCount, bool won);
    static void Send_game2_over_dialog_dismissed(std::string_view result);

    // True once per installation for each name.
    static bool NeedSendEvent(std::string_view eventName);

private:
    static void LogEvent(std::string_view stepName, int stepNumber);
    // The args are key and value in turn, so their number must be even and each key must be a text
    // that occurs once.
    static void LogEvent(std::string_view stepName, int stepNumber, std::vector<Json> args);
    static void LogRoundOverEvent(std::string_view stepName, int stepNumber, int playerRank, int playerScore,
                                  const RankedScores& roundScores);
    static void LogGameOverEvent(std::string_view stepName, int stepNumber, int playerRank, int playerScore,
                                 const RankedScores& roundScores, int roundCount, bool playerWon);
};
