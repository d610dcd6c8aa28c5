#pragma once

#include "engine/core.h"

constexpr std::string_view kShortDate = "M/d/yyyy", kShortTime = "h:mm tt", kDateAndTime = "M/d/yyyy h:mm:ss tt";
// Stands for "never".
constexpr UtcTime kZeroDate = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);

// Fills in yyyy, MMM ("Jan"), MM, M, dd, d, HH, H, hh, h, mm, ss, fff (milliseconds) and tt ("PM"). Text in single
// quotes stays without them, and all else as it is.
std::string FormatDate(LocalTime time, std::string_view pattern = kDateAndTime);
std::string FormatDate(UtcTime time, std::string_view pattern = kDateAndTime);  // as a clock in UTC shows it

// Unix seconds, cut toward zero.
namespace DateTimeHelper {

std::int64_t ToUnixTimestamp(UtcTime value);
std::int64_t ToUnixTimestamp(LocalTime value);
std::int64_t UnixTimestamp();  // of now
LocalTime ParseUnixTimestamp(std::int64_t timestamp);

}  // namespace DateTimeHelper

// A time of day is a text like "9:05:00"; one that isn't throws std::invalid_argument.
namespace DateUtils {

// Rounded up; 0 for the present and the past.
int SecondsToDate(LocalTime date);
bool IsDateInPast(LocalTime date);

LocalTime TodayAtTime(std::string_view time);
LocalTime TomorrowAtTime(std::string_view time);
// 0 is Sunday. Counted from today's date in UTC, and today is the answer on that weekday even if the time has passed.
LocalTime NextWeekDayAtTime(std::string_view time, int day);

template <class Time>
Time DayAfterDate(Time date) {
    return date + std::chrono::days(1);
}

template <class Time>
Time DateOfTimeIntervalBeforeDate(float timeInterval, Time date) {
    return date - std::chrono::round<Duration>(std::chrono::duration<double>(timeInterval));
}

float TimeIntervalFromString(std::string_view value);
std::string TimeIntervalToHourString(float time);  // "01:02:05"; the hours wrap at 60

// Throws std::out_of_range outside the years 1 to 9999.
UtcTime ConvertUnixTimeStampToDateTime(std::int64_t unixTimeStamp);
// Rounded down.
std::int64_t ConvertDateTimeToUnixTimeStamp(UtcTime dateTime);
std::int64_t ConvertDateTimeToUnixTimeStamp(LocalTime dateTime);

}  // namespace DateUtils
