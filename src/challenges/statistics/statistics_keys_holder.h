/*
 * Collects the texts under which the counters are stored, so that the code that writes a counter
 * and the code that reads it use the same one. The text is the identity of a counter: if it is
 * changed, the old value stays under the old text and the new one starts from 0. Renaming a
 * constant does no such harm to the stored value. Some entries are complete keys, while others are
 * prefixes or a pattern that must be completed first.
 */
#pragma once

#include <span>

// The keys of the player's statistics. The back end itself writes the first two.
struct StatisticsKeysHolder {
    static constexpr const char* TOTAL_DOLLAR_SPENT_KEY = "TotalDollarsSpentCount";
    static constexpr const char* FIRST_SESSION_KEY = "FirstSessionDay";  // Unix seconds
    static constexpr const char* TOTAL_GAME_STARTED_COUNT_STATISTIC_KEY = "TotalGameStartedCount";
    static constexpr const char* TOTAL_WIN_COUNT_STATISTIC_KEY = "TotalWinCount";
    // The overall key says "Lose" but the league prefix further down says "Loss", so neither can
    // be derived from the other.
    static constexpr const char* TOTAL_LOSE_COUNT_STATISTIC_KEY = "TotalLoseCount";
    static constexpr const char* GAME_COMPLETION_COUNTER_KEY = "GameCompletionCounter";
    // The text differs from the constant's name here, as it does for several others. Search for
    // the text when looking for a stored counter.
    static constexpr const char* PLAY_ROUNDS_KEY = "TotalPlayRoundCount";
    static constexpr const char* AVOID_HEARTS_KEY = "AvoidHeartsCount";
    static constexpr const char* AVOID_QUEEN_OF_SPADES_KEY = "AvoidQueenOfSpadesCount";
    static constexpr const char* AVOID_TRICKS_KEY = "AvoidTricksCount";
    static constexpr const char* WIN_TRICKS_KEY = "WinTricksCount";
    static constexpr const char* BREAK_HEARTS_KEY = "BreakHeartsCount";
    static constexpr const char* COLLECT_SPADES_KEY = "CollectSpadesCount";
    static constexpr const char* COLLECT_CLUBS_KEY = "CollectClubsCount";
    static constexpr const char* COLLECT_DIAMONDS_KEY = "CollectDiamondsCount";
    static constexpr const char* COLLECT_HEARTS_KEY = "CollectHeartsCount";
    static constexpr const char* COLLECT_FACES_KEY = "CollectFaceCardsCount";
    static constexpr const char* COLLECT_ZERO_POINT_ROUNDS_KEY = "CollectZeroPointRoundsCount";
    static constexpr const char* COLLECT_ZERO_POINT_ROUNDS_IN_ROW_KEY = "CollectZeroPointRoundsInRowCount";
    static constexpr const char* COLLECT_ZERO_POINT_ROUNDS_IN_ROW_MAX_KEY = "CollectZeroPointRoundsInRowMaxCount";
    static constexpr const char* SHOOT_THE_MOON_KEY = "ShootTheMoonCount";
    static constexpr const char* PLAY_QUEEN_OF_SPADES_LOSE_KEY = "PlayQueenOfSpadesLoseCount";
    static constexpr const char* WIN_GAME_IN_ROW_KEY = "WinGamesInRowCount";
    static constexpr const char* WIN_GAME_IN_ROW_MAX_KEY = "WinGamesInRowMaxCount";
    static constexpr const char* START_ROUNDS_WITH_2CLUBS_KEY = "StartRoundWith2ClubsCount";
    static constexpr const char* PLACE_AT_LEAST_2_KEY = "PlaceAtLeast2ndGamesCount";
    static constexpr const char* PLACE_AT_LEAST_2_IN_ROW_KEY = "PlaceAtLeast2ndGamesInRowCount";
    static constexpr const char* PLACE_AT_LEAST_2_IN_ROW_MAX_KEY = "PlaceAtLeast2ndGamesInRowMaxCount";
    static constexpr const char* WATCH_RV_KEY = "WatchRVCount";
    // The tournament keys begin with a small letter, and the first three contain a hyphen. Keep
    // that spelling, since a key in another style would be a different counter.
    static constexpr const char* TOURNAMENT_POINTS_TOTAL = "tournamentPoints-Total";
    static constexpr const char* TOURNAMENT_POINTS_BEST_GAME = "tournamentPoints-BestGame";
    static constexpr const char* TOURNAMENT_POINTS_BEST_LEADERBOARD = "tournamentPoints-BestLeaderboard";
    static constexpr const char* TOURNAMENT_GAMES_COUNT = "tournamentGamesCount";
    static constexpr const char* TOURNAMENT_COUNT = "tournamentCount";
    // A pattern, not a key: {0} has to be replaced first. With 1 it becomes
    // "tournamentLeaderboard1Count".
    static constexpr const char* TOURNAMENT_LEADERBOARD_PLACE_FORMAT = "tournamentLeaderboard{0}Count";
    static constexpr const char* WIN_GAME_IN_ROUNDS_MIN_KEY = "WinGameInRoundsMinCount";
    static constexpr const char* WIN_GAME_IN_ROUNDS_MAX_KEY = "WinGameInRoundsMaxCount";
    static constexpr const char* LAST_WIN_GAME_IN_ROUNDS_KEY = "LastWinGameInRoundsNumber";
    // A prefix whose underscore is already included, so the rest is appended without a separator.
    // Each different ending makes a separate counter, and no total is kept under the prefix by
    // that alone.
    static constexpr const char* POWER_UP_USED = "PowerUpUsed_";                                   // and the type
    static constexpr const char* TOTAL_LOSS_COUNT_LEAGUE_STATISTIC_KEY = "TotalLossCountLeague_";  // and its id
    static constexpr const char* TOTAL_WIN_COUNT_LEAGUE_STATISTIC_KEY = "TotalWinCountLeague_";    // and its id
    static constexpr const char* ENG_MEDAL_COLLECTED = "eng_MedalCollected";                       // an analytics event
    static constexpr const char* ENG_DIFFICULTY_UNLOCKED = "eng_DifficultyUnlocked";               // an analytics event
    static constexpr const char* RMPURCHASE_COUNT = "RMPurchaseCount";
    static constexpr const char* SHOW_SUBSCRIPTION_OFFER_COUNT = "ShowSubscriptionOfferCount";
    static constexpr const char* TOTAL_SPENT_GEMS_KEY = "TotalSpentGems";

    // Pairs a constant's name with its text, for code that needs to go through the keys as data.
    // It holds plain pointers and owns neither string, so both must outlive it; string literals
    // do.
    struct Constant {
        const char* name;
        const char* value;
    };
    // The span only refers to the entries, so the array behind it must outlive every use of the
    // result.
    static std::span<const Constant> All();  // in the order above
};
