/*
 * Formats dates by a pattern, reads times of day, and converts between clock times and Unix
 * seconds. Texts such as "9:05:00" are split into three numbers first, and only the functions that
 * need a real time of day check their ranges. Local and UTC times are separate types: the
 * overloads for local time go through Clock::ToUtc, and the current time comes from Clock as well.
 */
#include "foundation/util/date_utils.h"

using namespace std::chrono;

namespace {

// The numbers may lie outside a clock's range: AtTime refuses those, TimeIntervalFromString
// accepts them.
struct TimeOfDay {
    int hour, minute, second;
};

TimeOfDay ParseTimeOfDay(std::string_view text) {
    const std::vector<std::string_view> pieces = Split(text, ':');
    const auto piece = [&](std::size_t index) {
        // A missing piece is treated like one that is no number, so "9:05" throws.
        const auto number = index < pieces.size() ? ParseInteger(pieces[index]) : std::nullopt;
        if (!number || !std::in_range<int>(*number)) throw std::invalid_argument(Format("\"{0}\" is no time", text));
        return static_cast<int>(*number);
    };
    return {piece(0), piece(1), piece(2)};
}

LocalTime AtTime(local_days date, std::string_view text) {
    const auto [hour, minute, second] = ParseTimeOfDay(text);
    if (std::min({hour, minute, second}) < 0 || hour > 23 || minute > 59 || second > 59)
        throw std::invalid_argument(Format("\"{0}\" is no time of day", text));
    return date + hours(hour) + minutes(minute) + seconds(second);
}

// `field` is a run of one character.
std::string DateField(LocalTime time, std::string_view field) {
    // Rounds down, not toward zero, so the time since midnight isn't negative for dates before
    // 1970 either.
    const local_days midnight = floor<days>(time);
    const year_month_day date(midnight);
    const hh_mm_ss clock(time - midnight);
    // The inner Format writes the pattern for the outer one: a field of two characters gives
    // "{0:D2}", and 5 becomes "05".
    const auto padded = [&](long long number) { return Format(Format("{{0:D{0}}}", field.size()), number); };
    constexpr std::string_view monthNames = "JanFebMarAprMayJunJulAugSepOctNovDec";
    // Has to come before the switch, which would print a number for it. March takes three letters
    // from position 6.
    if (field == "MMM") return std::string(monthNames.substr(3 * (unsigned{date.month()} - 1), 3));
    if (field == "tt") return is_pm(clock.hours()) ? "PM" : "AM";
    if (field == "fff") return padded(clock.subseconds().count());
    switch (field[0]) {
        case 'y': return padded(int{date.year()});
        case 'M': return padded(unsigned{date.month()});
        case 'd': return padded(unsigned{date.day()});
        case 'H': return padded(clock.hours().count());
        // make12 shows both midnight and noon as 12.
        case 'h': return padded(make12(clock.hours()).count());
        case 'm': return padded(clock.minutes().count());
        case 's': return padded(clock.seconds().count());
        // Separators such as ":" and "/" end up here and are copied.
        default: return std::string(field);
    }
}

}  // namespace

std::string FormatDate(LocalTime time, std::string_view pattern) {
    std::string text;
    bool quoted = false;
    // Splitting at the quotes makes the pieces alternate between pattern and plain text: "H'h'" at
    // nine o'clock gives "9h".
    for (std::string_view piece : Split(pattern, '\'')) {
        while (!piece.empty()) {
            // Takes the run of equal characters at the front; if the whole piece is one run, the
            // search gives npos and substr takes it all.
            const std::string_view field = piece.substr(0, piece.find_first_not_of(piece[0]));
            text += quoted ? std::string(field) : DateField(time, field);
            piece.remove_prefix(field.size());
        }
        quoted = !quoted;
    }
    return text;
}

std::string FormatDate(UtcTime time, std::string_view pattern) {
    // Relabels the UTC count as local without shifting it, so the fields show UTC.
    return FormatDate(LocalTime(time.time_since_epoch()), pattern);
}

namespace DateTimeHelper {

// A time 1.5 seconds before 1970 gives -1 here, but -2 from ConvertDateTimeToUnixTimeStamp.
std::int64_t ToUnixTimestamp(UtcTime value) { return duration_cast<seconds>(value.time_since_epoch()).count(); }
std::int64_t ToUnixTimestamp(LocalTime value) { return ToUnixTimestamp(Clock::ToUtc(value)); }
std::int64_t UnixTimestamp() { return ToUnixTimestamp(Clock::UtcNow()); }

LocalTime ParseUnixTimestamp(std::int64_t timestamp) {
    return Clock::ToLocal(DateUtils::ConvertUnixTimeStampToDateTime(timestamp));
}

}  // namespace DateTimeHelper

namespace DateUtils {

int SecondsToDate(LocalTime date) {
    // Rounding up keeps the result at 1 until the moment is reached, and IsDateInPast relies on
    // that.
    const std::int64_t left = ceil<seconds>(date - Clock::LocalNow()).count();
    return static_cast<int>(std::clamp<std::int64_t>(left, 0, std::numeric_limits<int>::max()));
}

bool IsDateInPast(LocalTime date) { return SecondsToDate(date) == 0; }

LocalTime TodayAtTime(std::string_view time) { return AtTime(floor<days>(Clock::LocalNow()), time); }
LocalTime TomorrowAtTime(std::string_view time) { return DayAfterDate(TodayAtTime(time)); }

LocalTime NextWeekDayAtTime(std::string_view time, int day) {
    const local_days today(floor<days>(Clock::UtcNow().time_since_epoch()));
    // The difference of two weekdays is 0 to 6 days, even across the end of the week: Friday to
    // Monday is 3.
    return AtTime(today + (weekday(day) - weekday(today)), time);
}

float TimeIntervalFromString(std::string_view value) {
    const auto [hour, minute, second] = ParseTimeOfDay(value);
    // "1:02:05" gives 3725, and "0:90:00" is accepted as 5400.
    return (hour * 60.0f + minute) * 60 + second;
}

std::string TimeIntervalToHourString(float time) {
    const auto whole = static_cast<long long>(time);
    return Format("{0:D2}:{1:D2}:{2:D2}", whole / 3600 % 60, whole / 60 % 60, whole % 60);
}

UtcTime ConvertUnixTimeStampToDateTime(std::int64_t unixTimeStamp) {
    const sys_seconds time{seconds(unixTimeStamp)};
    // The upper bound is excluded: the first second of the year 10000 already throws.
    if (time < sys_days(1y / 1 / 1) || time >= sys_days(10000y / 1 / 1))
        throw std::out_of_range(Format("{0} seconds lie outside the calendar", unixTimeStamp));
    return time;
}

std::int64_t ConvertDateTimeToUnixTimeStamp(UtcTime dateTime) {
    return floor<seconds>(dateTime.time_since_epoch()).count();
}

std::int64_t ConvertDateTimeToUnixTimeStamp(LocalTime dateTime) {
    return ConvertDateTimeToUnixTimeStamp(Clock::ToUtc(dateTime));
}

}  // namespace DateUtils
