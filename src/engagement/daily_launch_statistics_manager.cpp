/*
 * Counts the game's starts by half hour of the UTC day and turns the counts into points in time
 * within a window. OnCreated loads the saved records, adds the present start and saves them again.
 * The static queries go through Needed, choose chunks from the shared _launchStatistics, and let
 * DayChunkUtil place them on calendar days. The records must stay sorted by chunk, because
 * AddStatistics finds its place by binary search and the percentile is a running sum over the day.
 */
#include "engagement/daily_launch_statistics_manager.h"

#include "engagement/persistent_manager.h"
#include "engine/system/preferences.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/extensions.h"

namespace DailyLaunchStatistics {
namespace {

using std::chrono::days, std::chrono::hours, std::chrono::minutes;

// With chunks of 30 minutes this is 1440 / 30 = 48.
constexpr int kChunksInADay = 24 * 60 / DayChunkUtil::DAILY_CHUNK_PERIOD;

UtcTime DayOf(UtcTime time) { return std::chrono::floor<days>(time); }
ChunkData ChunkOf(const DailyLaunchStatisticsData& record) { return record; }

// Halves go to the even number.
template <class Unit>
int Rounded(Duration span) {
    return static_cast<int>(std::chrono::round<Unit>(span).count());
}

// Within a single day the chunk must lie between both times. Over several days it is enough that
// it comes late enough on the first day or early enough on the last: from 20:00 to 8:00 the next
// day, 21:00 and 7:00 both count, 12:00 doesn't.
bool OccursIn(ChunkData chunk, UtcTime startDate, UtcTime endDate) {
    const bool afterStart = DayChunkUtil::ConvertChunkToDate(chunk, startDate) >= startDate;
    const bool beforeEnd = DayChunkUtil::ConvertChunkToDate(chunk, endDate) <= endDate;
    return DayOf(startDate) == DayOf(endDate) ? afterStart && beforeEnd : afterStart || beforeEnd;
}

// The times come chunk by chunk, so over several days they aren't in order of time. A caller that
// needs that must sort them.
Times TimesOfEach(const Records& records, UtcTime startDate, UtcTime endDate) {
    Times times;
    for (const ChunkData& chunk : records)
        for (const UtcTime time : DayChunkUtil::DateTimesBetween(chunk, startDate, endDate)) times.push_back(time);
    return times;
}

}  // namespace

std::string DailyLaunchStatisticsData::ToString() const {
    const int offset = Rounded<hours>(Clock::LocalNow().time_since_epoch() - Clock::UtcNow().time_since_epoch());
    return Format("{0}:{1} = {2}", Hours + offset, Minutes, Launched);
}

// Built at the first call and kept. The chunk at index i begins i * 30 minutes after midnight,
// which GetChunkByDate relies on.
const std::vector<ChunkData>& DayChunkUtil::DailyChunks() {
    static const std::vector<ChunkData> _chunks = [] {
        std::vector<ChunkData> chunks;
        for (int minute = 0; minute < 24 * 60; minute += DAILY_CHUNK_PERIOD)
            chunks.push_back({minute / 60, minute % 60});
        return chunks;
    }();
    return _chunks;
}

// The time since midnight, divided by the period, is the index. 21:47 is minute 1307, and 1307 /
// 30 gives 43, the chunk from 21:30.
ChunkData DayChunkUtil::GetChunkByDate(UtcTime dateTime) {
    return DailyChunks()[(dateTime - DayOf(dateTime)) / minutes(DAILY_CHUNK_PERIOD)];
}

UtcTime DayChunkUtil::ConvertChunkToDate(ChunkData chunk, UtcTime date) {
    return DayOf(date) + hours(chunk.Hours) + minutes(chunk.Minutes);
}

// Goes day by day from the chunk's time on the first day, which may still lie before the start and
// is then left out. For 8:00, from Monday 10:00 to Wednesday 9:00, the result is Tuesday and
// Wednesday at 8:00.
Times DayChunkUtil::DateTimesBetween(ChunkData chunk, UtcTime startDate, UtcTime endDate) {
    Times times;
    for (UtcTime time = ConvertChunkToDate(chunk, startDate); time <= endDate; time += days(1))
        if (time >= startDate) times.push_back(time);
    return times;
}

// Rounds to the nearest chunk, so 75 minutes, or 2.5 chunks, give 2, and 105 minutes, or 3.5, give
// 4. Only the upper side is capped, at 48.
int DayChunkUtil::NumberOfChunksBetween(UtcTime start, UtcTime end) {
    using Chunks = std::chrono::duration<std::int64_t, std::ratio<DAILY_CHUNK_PERIOD * 60>>;
    return std::min(Rounded<Chunks>(end - start), kChunksInADay);
}

// Walks through the day until the running sum of starts exceeds the wanted share of the total.
// With 1, 2 and 1 starts and 0.5, the share is 2; the sums are 1, then 3, so the second record is
// the answer.
std::optional<ChunkData> LaunchPercentileSearch::GetDailyLaunchPercentileChunk(const Records& records, float percent) {
    if (percent < 0 || percent > 1)
        throw std::logic_error("Percent should be between 0 and 1. E.g. 0.75 is 75'th percentile");
    if (records.empty()) return std::nullopt;
    std::int64_t total = 0, sum = 0;
    for (const auto& record : records) total += record.Launched;
    for (const auto& record : records) {
        sum += record.Launched;
        // The comparison is strict: with 2 and 2 starts and 0.5, the sum of 2 doesn't exceed 2,
        // and the second record wins.
        if (static_cast<float>(total) * percent < static_cast<float>(sum)) return record;
    }
    // Reached at 1.0, as the sum can't exceed the whole total.
    return records.back();
}

std::optional<UtcTime> LaunchPercentileSearch::GetDailyLaunchPercentileTime(const Records& records, UtcTime date,
                                                                            float percent) {
    const std::optional<ChunkData> chunk = GetDailyLaunchPercentileChunk(records, percent);
    if (!chunk) return std::nullopt;
    return DayChunkUtil::ConvertChunkToDate(*chunk, date);
}

// Finds all maxima in one pass: a higher count throws away what was gathered, an equal one joins
// it. Counts of 2, 5, 5, 1 leave the two fives, still sorted by chunk.
Records ModeLaunchSearch::GetDailyLaunchModeChunks(const Records& records) {
    Records modes;
    for (const auto& record : records) {
        if (!modes.empty() && record.Launched > modes.front().Launched) modes.clear();
        if (modes.empty() || record.Launched == modes.front().Launched) modes.push_back(record);
    }
    return modes;
}

Times ModeLaunchSearch::GetDailyLaunchModeTimes(const Records& records, UtcTime date) {
    // The window includes its end, so it stops one tick before midnight. Otherwise the chunk at
    // 0:00 would come twice, on this day and the next.
    return TimesOfEach(GetDailyLaunchModeChunks(records), DayOf(date), DayOf(date) + days(1) - Duration(1));
}

Times ModeLaunchSearch::GetDailyLaunchModeTimesBetween(const Records& records, UtcTime startDate, UtcTime endDate) {
    Records kept = records;
    // Filtered before the maximum is sought, so that a busier chunk outside the window can't push
    // out those inside.
    std::erase_if(kept, [&](const ChunkData& chunk) { return !OccursIn(chunk, startDate, endDate); });
    return TimesOfEach(GetDailyLaunchModeChunks(kept), startDate, endDate);
}

std::string DailyLaunchStatisticConverter::ConvertToSaveData(const DailyLaunchStatisticsData& record) {
    return Format("{0}:{1}:{2}", record.Launched, record.Hours, record.Minutes);
}

// The count comes first, then hour and minute. Too few fields or one that isn't a number give no
// record, and LoadStatistics then drops the whole list.
std::optional<DailyLaunchStatisticsData> DailyLaunchStatisticConverter::ParseSavedData(std::string_view text) {
    const std::vector<std::string_view> fields = Split(text, ':');
    if (fields.size() < 3) return std::nullopt;
    const std::optional<int> launched = ParseInt(fields[0]), hour = ParseInt(fields[1]), minute = ParseInt(fields[2]);
    if (!launched || !hour || !minute) return std::nullopt;
    return DailyLaunchStatisticsData(*launched, *hour, *minute);
}

void DailyLaunchStatisticsManager::CreateSingleton() {
    CreateManagerOnce(*_sharedManager);
    LogUtils::Log("Initialize DailyLaunch", "red");
}

// Makes the manager at the first use. The last line relies on OnCreated having set _sharedManager
// by the time that CreateManagerOnce returns.
DailyLaunchStatisticsManager& DailyLaunchStatisticsManager::Needed() {
    if (!*_sharedManager) CreateManagerOnce(*_sharedManager);
    return **_sharedManager;
}

void DailyLaunchStatisticsManager::OnCreated() {
    // A second instance stops here, so it neither counts the start again nor writes over the saved
    // list.
    if (*_sharedManager) return;
    _sharedManager = this;
    Object().KeepAcrossLoads();
    // Loading must come before adding, so that this start joins the earlier counts, and saving
    // comes at once so that it is kept however the run ends.
    LoadStatistics();
    AddStatistics(Clock::UtcNow());
    SaveStatistics();
}

// Take five starts at 8:00 and three at 21:00, and a window from 18:00 to 23:00 on one day. With
// full-day statistics the favourite is 8:00, which the window doesn't hold, so the result is
// empty. Without them it is 21:00.
Times DailyLaunchStatisticsManager::ModeChunksBetween(UtcTime startDate, UtcTime endDate, bool useFullDayStats) {
    const Records& records = Needed()._launchStatistics;
    if (!useFullDayStats) return ModeLaunchSearch::GetDailyLaunchModeTimesBetween(records, startDate, endDate);
    Times times = TimesOfEach(ModeLaunchSearch::GetDailyLaunchModeChunks(records), startDate, endDate);
    std::sort(times.begin(), times.end());
    return times;
}

Times DailyLaunchStatisticsManager::ModeChunksForDate(UtcTime date) {
    return ModeLaunchSearch::GetDailyLaunchModeTimes(Needed()._launchStatistics, date);
}

Times DailyLaunchStatisticsManager::MedianChunksBetween(UtcTime dateStart, UtcTime dateEnd) {
    return PercentileChunksBetween(dateStart, dateEnd, 0.5f);
}

// The chunk comes from all records; the window only decides on which days it is returned.
Times DailyLaunchStatisticsManager::PercentileChunksBetween(UtcTime dateStart, UtcTime dateEnd, float percent) {
    const auto chunk = LaunchPercentileSearch::GetDailyLaunchPercentileChunk(Needed()._launchStatistics, percent);
    return chunk ? DayChunkUtil::DateTimesBetween(*chunk, dateStart, dateEnd) : Times();
}

std::optional<UtcTime> DailyLaunchStatisticsManager::PercentileChunk(UtcTime date, float percent) {
    return LaunchPercentileSearch::GetDailyLaunchPercentileTime(Needed()._launchStatistics, date, percent);
}

void DailyLaunchStatisticsManager::AddLaunchStatistics(UtcTime dateTime) { Needed().AddStatistics(dateTime); }
void DailyLaunchStatisticsManager::SaveCurrentStatistics() { Needed().SaveStatistics(); }

// Clears both the memory and the stored text, since the next save would otherwise bring the old
// counts back.
void DailyLaunchStatisticsManager::CleanStatistics() {
    Needed()._launchStatistics.clear();
    Preferences::DeleteKey(SAVE_NAME);
}

std::string DailyLaunchStatisticsManager::StatisticsDescription() {
    std::vector<std::string> lines;
    for (const auto& record : Needed()._launchStatistics) lines.push_back(record.ToString());
    return Join(lines, "\n");
}

void DailyLaunchStatisticsManager::LoadStatistics() {
    const std::string stored = Preferences::GetString(SAVE_NAME);
    for (const std::string_view text : Split(stored, '|')) {
        const auto record = DailyLaunchStatisticConverter::ParseSavedData(text);
        // One unreadable record discards those already read too. OnCreated then starts over with
        // the present launch and saves that.
        if (!record) return _launchStatistics.clear();
        // Sorts while inserting, so the order in the stored text doesn't matter.
        _launchStatistics.insert(std::ranges::upper_bound(_launchStatistics, ChunkOf(*record), {}, ChunkOf), *record);
    }
}

// The lower bound is either the chunk's own record or the place where a new one keeps the list
// sorted. A new record begins at 0 and is raised to 1 below.
void DailyLaunchStatisticsManager::AddStatistics(UtcTime dateTime) {
    const ChunkData chunk = DayChunkUtil::GetChunkByDate(dateTime);
    auto record = std::ranges::lower_bound(_launchStatistics, chunk, {}, ChunkOf);
    if (record == _launchStatistics.end() || ChunkOf(*record) != chunk)
        record = _launchStatistics.emplace(record, 0, chunk.Hours, chunk.Minutes);
    record->IncreaseLaunchStatistics();
}

void DailyLaunchStatisticsManager::SaveStatistics() const {
    std::vector<std::string> texts;
    for (const auto& record : _launchStatistics)
        texts.push_back(DailyLaunchStatisticConverter::ConvertToSaveData(record));
    Preferences::SetString(SAVE_NAME, Join(texts, "|"));
}

}  // namespace DailyLaunchStatistics
