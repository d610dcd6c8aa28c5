/*
 * Gives typed, read-only access to the player's counters, so that callers need not handle key
 * texts. Most entries are small constant objects which hold a key and can be called like
 * functions. Calling one passes its key to the given manager's GetStatisticByKey and returns the
 * result. Nothing is cached, so two calls around an increment can give different numbers. The date
 * and league entries first convert the value or complete the key.
 */
#pragma once

#include "challenges/statistics/statistics_keys_holder.h"
#include "challenges/statistics/statistics_manager.h"

// The statistics by name: `StatisticExtension::TotalWinCount(statistics)`.
class StatisticExtension {
    using Keys = StatisticsKeysHolder;

    // A callable constant: the object carries the key and the caller supplies the manager. It
    // works with any IStatisticsManager, not just the global instance.
    struct Counter {
        int operator()(const IStatisticsManager& statistics) const { return statistics.GetStatisticByKey(key); }
        const char* key;
    };
    // Serves a family of counters that share the start of their key. The prefix already ends in an
    // underscore, so the id is appended as it is: "TotalWinCountLeague_" and "gold" read
    // "TotalWinCountLeague_gold". An empty id reads the bare prefix, which is a key of its own.
    struct LeagueCounter {
        int operator()(const IStatisticsManager& statistics, const std::string& leagueId) const {
            return statistics.GetStatisticByKey(prefix + leagueId);
        }
        const char* prefix;
    };

public:
    // The counter holds whole seconds since 1970, so 86400 becomes 2 January 1970. If the key was
    // never written it reads 0 and the result is the start of 1970, not an empty date.
    static UtcTime FirstSessionDate(const IStatisticsManager& statistics) {
        return UtcTime(std::chrono::seconds(statistics.GetStatisticByKey(Keys::FIRST_SESSION_KEY)));
    }

    // Being constexpr, these objects are ready before any code runs and can be used while other
    // globals are built.
    static constexpr Counter TotalSpentGems{Keys::TOTAL_SPENT_GEMS_KEY};
    static constexpr Counter TotalDollarsSpent{Keys::TOTAL_DOLLAR_SPENT_KEY};
    static constexpr Counter TotalStartedGameCount{Keys::TOTAL_GAME_STARTED_COUNT_STATISTIC_KEY};
    static constexpr Counter TotalCompletedGameCounter{Keys::GAME_COMPLETION_COUNTER_KEY};
    static constexpr Counter TotalWinCount{Keys::TOTAL_WIN_COUNT_STATISTIC_KEY};
    static constexpr Counter TotalLoseCount{Keys::TOTAL_LOSE_COUNT_STATISTIC_KEY};
    static constexpr Counter PlayRounds{Keys::PLAY_ROUNDS_KEY};
    static constexpr Counter AvoidHeartsCount{Keys::AVOID_HEARTS_KEY};
    static constexpr Counter AvoidQueenOfSpadesCount{Keys::AVOID_QUEEN_OF_SPADES_KEY};
    static constexpr Counter AvoidTricksCount{Keys::AVOID_TRICKS_KEY};
    static constexpr Counter WinTricksCount{Keys::WIN_TRICKS_KEY};
    static constexpr Counter BreakHeartsCount{Keys::BREAK_HEARTS_KEY};
    static constexpr Counter CollectSpadesCount{Keys::COLLECT_SPADES_KEY};
    static constexpr Counter CollectClubsCount{Keys::COLLECT_CLUBS_KEY};
    static constexpr Counter CollectDiamondsCount{Keys::COLLECT_DIAMONDS_KEY};
    static constexpr Counter CollectHeartsCount{Keys::COLLECT_HEARTS_KEY};
    static constexpr Counter CollectFacesCount{Keys::COLLECT_FACES_KEY};
    static constexpr Counter CollectZeroPointInRound{Keys::COLLECT_ZERO_POINT_ROUNDS_KEY};
    static constexpr Counter CollectZeroPointInRoundInRow{Keys::COLLECT_ZERO_POINT_ROUNDS_IN_ROW_KEY};
    static constexpr Counter CollectZeroPointInRoundInRowMaxCount{Keys::COLLECT_ZERO_POINT_ROUNDS_IN_ROW_MAX_KEY};
    static constexpr Counter ShootTheMoonCount{Keys::SHOOT_THE_MOON_KEY};
    static constexpr Counter PlayQueenOfSpadesCount{Keys::PLAY_QUEEN_OF_SPADES_LOSE_KEY};
    static constexpr Counter WinGameInRowCount{Keys::WIN_GAME_IN_ROW_KEY};
    static constexpr Counter WinGameInRowMaxCount{Keys::WIN_GAME_IN_ROW_MAX_KEY};
    static constexpr Counter StartRoundsWith2ClubsCount{Keys::START_ROUNDS_WITH_2CLUBS_KEY};
    static constexpr Counter PlaceAtLeast2Count{Keys::PLACE_AT_LEAST_2_KEY};
    static constexpr Counter PlaceAtLeast2InRowCount{Keys::PLACE_AT_LEAST_2_IN_ROW_KEY};
    static constexpr Counter WatchRVCount{Keys::WATCH_RV_KEY};
    // An unwritten key reads 0, so a 0 here means that there is no value yet and must not be taken
    // for a very low minimum.
    static constexpr Counter WinGameInRoundMinCount{Keys::WIN_GAME_IN_ROUNDS_MIN_KEY};
    static constexpr Counter WinGameInRoundMaxCount{Keys::WIN_GAME_IN_ROUNDS_MAX_KEY};
    static constexpr Counter LastWinGameInRoundNumber{Keys::LAST_WIN_GAME_IN_ROUNDS_KEY};
    static constexpr Counter ShowSubscriptionOfferCount{Keys::SHOW_SUBSCRIPTION_OFFER_COUNT};
    static constexpr LeagueCounter TotalWinCountInLeague{Keys::TOTAL_WIN_COUNT_LEAGUE_STATISTIC_KEY};
    static constexpr LeagueCounter TotalLossCountInLeague{Keys::TOTAL_LOSS_COUNT_LEAGUE_STATISTIC_KEY};
};
