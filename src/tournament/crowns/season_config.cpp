#include "tournament/crowns/season_config.h"

#include "foundation/util/date_utils.h"

namespace {

std::string MonthOf(std::int64_t time) { return FormatDate(DateUtils::ConvertUnixTimeStampToDateTime(time), "MMM"); }

}  // namespace

bool SeasonConfig::IsActiveSeason() const {
    const std::int64_t now = DateTimeHelper::UnixTimestamp();
    return Start <= now && now <= End;
}

bool SeasonConfig::IsLastSeason() const { return DateTimeHelper::UnixTimestamp() >= End; }
bool SeasonConfig::IsUpcomingSeason() const { return Start >= DateTimeHelper::UnixTimestamp(); }
std::string SeasonConfig::GetStartMonth() const { return MonthOf(Start); }
std::string SeasonConfig::GetEndMonth() const { return MonthOf(End); }
std::string SeasonConfig::GetSeasonPeriod() const { return Format("{0}-{1}", GetStartMonth(), GetEndMonth()); }
