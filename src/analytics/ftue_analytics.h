#pragma once

#include "engine/core.h"

// The four scores, lowest first, under "rank1" to "rank4".
struct RankedScores : OrderedMap<std::string, int> {
    explicit RankedScores(const std::vector<int>& sortedScores) {
        for (int rank = 0; const int score : sortedScores) (*this)[Format("rank{0}", ++rank)] = score;
    }
};

// The numbered steps of a new player's funnel. There is no provider to send them to.
class FtueAnalytics {
public:
    static void Send_app_launch() {}
    static void Send_launch_scene() {}
    static void Send_game_1_start() {}
    static void Send_game2_start(std::int64_t /*sessionCount*/) {}
    static void Send_round_1_pass_start() {}
    static void Send_round_1_pass_complete() {}
    static void Send_round_1_dialog_dismiss() {}
    static void Send_round_2_pass_complete() {}
    static void Send_round_2_dialog_dismiss() {}
    static void Send_game_over(int /*rank*/, int /*score*/, const RankedScores&, int /*rounds*/, bool /*won*/) {}
    static void Send_game2_over_dialog(int /*rank*/, int /*score*/, const RankedScores&, int /*rounds*/, bool /*won*/) {
    }
    static void Send_game_over_dismissed(const std::string& /*result*/) {}
    static void Send_game2_over_dialog_dismissed(const std::string& /*result*/) {}
};
