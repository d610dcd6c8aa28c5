#include "services/cloud/tournament_calendar.h"

#include "engine/system/assets.h"
#include "services/cloud/content.h"

namespace services::cloud {
namespace {

using namespace std::chrono;

void Require(bool holds, const std::string& key, const char* form) {
    if (!holds) throw JsonError(Format("{0}: expected {1}", key, form));
}

bool IsAmount(const std::string& text) {
    const long long amount = ParseInteger(text).value_or(-1);
    return amount >= 0 && amount <= 1'000'000;
}

const TournamentSchedule& SeasonSchedule() { return TournamentSetup::Get().configs.begin()->second.schedule; }
const std::vector<SeasonRules::Kind>& Cycle() { return TournamentSetup::Get().seasons.cycle; }
int SeasonsInYear() { return static_cast<int>(Cycle().size()); }
const SeasonRules::Kind& KindOf(Season season) { return Cycle().at(season.number % SeasonsInYear()); }
int YearOf(Season season) { return season.number / SeasonsInYear(); }
int YearOf(UtcTime time) { return static_cast<int>(year_month_day(floor<days>(time)).year()); }

std::uint64_t SeedOf(std::string_view text) {
    std::uint64_t seed = 0;
    for (const unsigned char byte : text) seed = RandomSource(seed + byte).Bits();
    return seed;
}

double Draw(RandomSource& random, const RivalRules::Range& range) {
    return range[0] + random.Fraction() * (range[1] - range[0]);
}

const std::string& Draw(RandomSource& random, const std::vector<std::string>& choices) {
    return choices[random.Range(0, static_cast<int>(choices.size()))];
}

// The first game is played at the start. `progress` runs from 0 there to 1 at the finish.
int ScoreAt(RandomSource& random, const RivalRules& rules, int finalScore, double progress) {
    const int games = std::max(1, static_cast<int>(std::lround(1.0 * finalScore / rules.pointsPerGame)));
    int played = 1;
    for (int game = 1; game < games; ++game) played += random.Fraction() * rules.activeShare <= progress;
    return finalScore * played / games;
}

}  // namespace

const TournamentSetup& TournamentSetup::Get() { return Assets::Load<TournamentSetup>("tournaments"); }

void TournamentSetup::OnLoaded() const {
    Require(!configs.empty(), "configs", "at least one");
    for (const auto& [name, config] : configs) {
        const TournamentSchedule& schedule = config.schedule;
        Require(schedule.d >= 0 && schedule.d <= 6, name + ".schedule.d", "a weekday from 0 to 6");
        Require(schedule.duration > 0 && seconds(schedule.duration) <= weeks(1), name + ".schedule.duration",
                "a week's seconds at most");
    }
    for (const auto& [name, prizes] : rewards) {
        Require(IsAmount(prizes.entry), name + ".entry", "an amount of gems");
        for (const std::string& prize : prizes.finish) Require(IsAmount(prize), name + ".finish", "amounts of gems");
    }
    Require(rivals.names.size() > rivals.finalScores.size(), "rivals.names", "more names than rivals");
    Require(!rivals.avatars.empty() && !rivals.frames.empty(), "rivals", "avatars and frames");
    Require(rivals.pointsPerGame > 0, "rivals.pointsPerGame", "a number above 0");
    Require(rivals.activeShare > 0 && rivals.activeShare <= 1, "rivals.activeShare", "a share up to 1");
    Require(!seasons.cycle.empty(), "seasons.cycle", "at least one");
    unsigned month = 0;
    for (const SeasonRules::Kind& kind : seasons.cycle)
        Require(std::exchange(month, kind.month) < kind.month && month <= 12, "seasons.cycle", "ascending months");
}

Weekend Weekend::Latest(const TournamentSchedule& schedule, UtcTime time) {
    const UtcTime any =
        sys_days(year(1970) / January / Sunday[1]) + days(schedule.d) + hours(schedule.h - schedule.zone);
    const UtcTime start = any + floor<weeks>(time - any);
    return {"weekend-" + IsoText(start).substr(0, 10), start, start + seconds(schedule.duration)};
}

std::vector<Standing> RivalsAt(const Weekend& weekend, UtcTime time, std::string_view takenName) {
    const TournamentSetup& setup = TournamentSetup::Get();
    const RivalRules& rules = setup.rivals;
    const CrownRules crowns = setup.crowns.empty() ? CrownRules() : setup.crowns.begin()->second;
    const double progress = duration<double>(time - weekend.start) / (weekend.finish - weekend.start);
    const double weekendsBefore = static_cast<double>((weekend.start - Season::At(weekend.start).Start()) / weeks(1));

    RandomSource random(SeedOf(weekend.id));
    std::vector<std::string> names = rules.names;
    random.Shuffle(names);
    const double field = Draw(random, rules.fieldFactor);

    const int count = static_cast<int>(rules.finalScores.size());
    std::vector<Standing> rivals;
    for (int i = 0; i < count; ++i) {
        const int finalScore =
            static_cast<int>(std::lround(rules.finalScores[i] * field * Draw(random, rules.ownFactor)));
        const int league = kLeagues - kLeagues * i / count + random.Range(-rules.leagueSpread, rules.leagueSpread + 1);
        const double crownPoints = crowns.PointsFor(i + 1) * weekendsBefore * Draw(random, rules.attendance);
        const Json portrait =
            Json::Object{{"AvatarId", Draw(random, rules.avatars)}, {"FrameId", Draw(random, rules.frames)}};
        const Json info = Json::Object{{"avatar", ""},
                                       {"name", EqualsIgnoringCase(names[i], takenName) ? names.back() : names[i]},
                                       {"league", std::clamp(league, 1, kLeagues)},
                                       {"crownPoints", static_cast<int>(crownPoints) / 10 * 10},
                                       {"portraitJson", portrait.Dump()}};
        rivals.push_back({Format("rival{0:D2}", i + 1), info, ScoreAt(random, rules, finalScore, progress)});
    }
    return rivals;
}

Season Season::At(UtcTime time) {
    Season season{(YearOf(time) + 1) * SeasonsInYear()};
    while (season.Start() > time) --season.number;
    return season;
}

std::optional<Season> Season::Named(std::string_view id) {
    const long long year = ParseInteger(id.substr(id.rfind('_') + 1)).value_or(0);
    if (year < 1 || year > 9999) return std::nullopt;
    for (int i = 0; i < SeasonsInYear(); ++i)
        if (const Season season{static_cast<int>(year) * SeasonsInYear() + i}; season.Id() == id) return season;
    return std::nullopt;
}

std::string Season::Id() const { return Format("{0}_{1}", KindOf(*this).key, YearOf(*this)); }

// With the first tournament of its month.
UtcTime Season::Start() const {
    const UtcTime first = sys_days(year(YearOf(*this)) / month(KindOf(*this).month) / 1);
    return Weekend::Latest(SeasonSchedule(), first + weeks(1) - 1ms).start;
}

Json Season::ListedAt(UtcTime time) {
    const auto unixTime = [](UtcTime start) { return floor<seconds>(start).time_since_epoch().count(); };
    const SeasonRules& rules = TournamentSetup::Get().seasons;
    const int current = At(time).number;
    Json list = Json::List();
    for (Season season{current - rules.before}; season.number <= current + rules.after; ++season.number) {
        list.Add(Json::Object{{"Id", season.Id()},
                              {"Name", Format("{0} {1}", KindOf(season).name, YearOf(season))},
                              {"Theme", KindOf(season).theme},
                              {"Start", unixTime(season.Start())},
                              {"End", unixTime(Season{season.number + 1}.Start()) - 1}});
    }
    return list;
}

}  // namespace services::cloud
