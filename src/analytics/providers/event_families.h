#pragma once

#include <string_view>

// Names of events that more than one provider knows.

constexpr std::string_view kFirstGameFunnelEvents[] = {
    "firstOpen",        "viewFTUE",         "closeFTUE",      "roundOneStart",     "roundOnePass",
    "roundOneResults",  "roundOneEnd",      "roundTwoStart",  "roundTwoPass",      "roundTwoResults",
    "roundTwoEnd",      "roundThreeStart",  "roundThreePass", "roundThreeResults", "roundThreeEnd",
    "matchOverResults", "matchOverNewGame", "gameTwoStart",   "gameTwoEnd",        "gameThreeStart",
    "gameThreeEnd",     "gameFourStart",    "gameFourEnd",    "gameFiveStart",     "gameFiveEnd",
};

constexpr std::string_view kTournamentEvents[] = {
    "tournament_Result",     "season_Crown_Result",   "tournament_rank_01",     "tournament_rank_02",
    "tournament_rank_03",    "tournament_rank_04_05", "tournament_rank_06_10",  "tournament_rank_11_20",
    "tournament_rank_21_30", "tournament_rank_31_40", "tournament_rank_41plus",
};
