#pragma once

#include "engine/core.h"

// At which times of the UTC day the player starts the game, so that a reminder can come when they usually play.
// All windows include both of their ends.
namespace DailyLaunchStatistics {

// Half an hour of the day, by its beginning.
struct ChunkData {
    int Hours = 0, Minutes = 0;
    auto operator<=>(const ChunkData&) const = default;
};

struct DailyLaunchStatisticsData : ChunkData {
    DailyLaunchStatisticsData(int launched, int hours, int minutes) : ChunkData{hours, minutes}, Launched(launched) {}
    void IncreaseLaunchStatistics() { ++Launched; }
    std::string ToString() const;  // "21:30 = 4", by the local hour

    int Launched;
};

using Records = std::vector<DailyLaunchStatisticsData>;  // sorted by chunk
using Times = std::vector<UtcTime>;

struct DayChunkUtil {
    static constexpr int DAILY_CHUNK_PERIOD = 30;  // minutes

    static const std::vector<ChunkData>& DailyChunks();
    static ChunkData GetChunkByDate(UtcTime dateTime);
    static UtcTime ConvertChunkToDate(ChunkData chunk, UtcTime date);  // on that day
    static Times DateTimesBetween(ChunkData chunk, UtcTime startDate, UtcTime endDate);
    static int NumberOfChunksBetween(UtcTime start, UtcTime end);  // at most a day's
};

// A percent outside 0 to 1 throws std::logic_error. Without records there is no answer.
struct LaunchPercentileSearch {
    static std::optional<ChunkData> GetDailyLaunchPercentileChunk(const Records& records, float percent);
    static std::optional<UtcTime> GetDailyLaunchPercentileTime(const Records& records, UtcTime date, float percent);
};

// The chunks with the most starts; all of them in a tie.
struct ModeLaunchSearch {
    static Records GetDailyLaunchModeChunks(const Records& records);
    static Times GetDailyLaunchModeTimes(const Records& records, UtcTime date);
    static Times GetDailyLaunchModeTimesBetween(const Records& records, UtcTime startDate, UtcTime endDate);
};

// "3:7:30" is three starts from 7:30.
struct DailyLaunchStatisticConverter {
    static std::string ConvertToSaveData(const DailyLaunchStatisticsData& record);
    static std::optional<DailyLaunchStatisticsData> ParseSavedData(std::string_view text);
};

class DailyLaunchStatisticsManager : public Component {
public:
    static constexpr const char* SAVE_NAME = "dailyLanchStatistics";

    static void CreateSingleton();  // counts this start

    // With `useFullDayStats`, the favourites of the whole day where they fall into the window, day by day. Without, the
    // favourites among the chunks that the window's first and last day hold, chunk by chunk.
    static Times ModeChunksBetween(UtcTime startDate, UtcTime endDate, bool useFullDayStats);
    static Times ModeChunksForDate(UtcTime date);
    static Times MedianChunksBetween(UtcTime dateStart, UtcTime dateEnd);
    static Times PercentileChunksBetween(UtcTime dateStart, UtcTime dateEnd, float percent);
    static std::optional<UtcTime> MedianChunk(UtcTime date) { return PercentileChunk(date, 0.5f); }
    static std::optional<UtcTime> PercentileChunk(UtcTime date, float percent);

    // For the debug console.
    static void AddLaunchStatistics(UtcTime dateTime);  // doesn't save
    static void SaveCurrentStatistics();
    static void CleanStatistics();
    static std::string StatisticsDescription();

    void OnCreated() override;

private:
    static DailyLaunchStatisticsManager& Needed();
    void LoadStatistics();
    void AddStatistics(UtcTime dateTime);
    void SaveStatistics() const;

    static inline Global<Ref<DailyLaunchStatisticsManager>> _sharedManager;

    Records _launchStatistics;
};

}  // namespace DailyLaunchStatistics

using DailyLaunchStatistics::DailyLaunchStatisticsManager;
