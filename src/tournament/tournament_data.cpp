/*
 * Reads and writes the tournament records as JSON, and works out the values that depend on them:
 * default cool-downs, crown levels, portraits and whether the intro is due. The Describe methods
 * name the fields, and some also check or reset what was read. TournamentData is built from a
 * finished response and has its dates determined last, while the intro's date comes from the
 * preferences and outlives the session.
 */
#include "tournament/tournament_data.h"

#include <cstdio>

#include "analytics/variable_manager.h"
#include "engine/system/preferences.h"
#include "foundation/util/date_utils.h"
#include "profile/player_profile.h"
#include "tournament/tournament_rules.h"

namespace Tournament {
namespace {

// Of the form kDateAndTime.
std::optional<UtcTime> ParseDateAndTime(const std::string& text) {
    using namespace std::chrono;
    unsigned m = 0, d = 0, hour = 0, minute = 0, second = 0;
    int y = 0;
    char half = 0;
    // The month comes first. All seven conversions must succeed, so an empty or shortened text
    // gives no date.
    if (std::sscanf(text.c_str(), "%2u/%2u/%4d %2u:%2u:%2u %c", &m, &d, &y, &hour, &minute, &second, &half) != 7)
        return std::nullopt;
    const year_month_day date{year(y), month(m), day(d)};
    // Refuses days that the calendar lacks, such as 02/30.
    if (!date.ok()) return std::nullopt;
    // The remainder turns hour 12 into 0 before the half day is added: 12:30 AM is 0:30, 12:30 PM
    // is 12:30 and 3:00 PM is 15:00.
    return sys_days(date) + hours(hour % 12 + (half == 'P' ? 12 : 0)) + minutes(minute) + seconds(second);
}

}  // namespace

void RunnedTournmanetData::Describe(JsonFields& fields) {
    constexpr double kEndOfYear9999 = 253'402'300'799;
    fields("id", id)("startTime", startTime)("finishTime", finishTime);
    // Zero must pass, because GetTournamentData takes a finish time of 0 as no running tournament.
    for (const double time : {startTime, finishTime})
        if (time < 0 || time > kEndOfYear9999) Json(time).Reject("seconds since 1970");
}

int TournamentScheduleData::AnnounceCoolDown() const {
    // Zero stands for not configured and gives 28800 seconds, which is 8 hours. A cool-down of
    // zero therefore can't be configured.
    return _announceCoolDown != 0 ? _announceCoolDown : TournamentConstants::SECONDS_TO_ANNOUNCE_TOURNAMENT;
}

int TournamentScheduleData::LockCoolDown() const {
    return _lockCoolDown != 0 ? _lockCoolDown : TournamentConstants::SECONDS_TO_LOCK_TOURNAMENT;
}

void TournamentScheduleData::Describe(JsonFields& fields) {
    fields("d", d)("h", h)("zone", zone)("duration", duration);
    // Describes the raw fields and not the getters, so an unset cool-down stays 0 when written.
    fields("announceCoolDown", _announceCoolDown)("lockCoolDown", _lockCoolDown);
}

int CrownsConfigData::CrownPointsReward(int tournamentPlace) const {
    // With rewards 50, 30, 10, place 1 gives 30, while -1 and 3 give 0.
    return tournamentPlace >= 0 && tournamentPlace < std::ssize(rewards) ? rewards[tournamentPlace] : 0;
}

int CrownsConfigData::CrownLevel(int crownPoints) const {
    // Counts the levels reached and stops at the first one missed, so the list must ascend. With
    // levels 10, 25, 60, 30 points reach two and return 1; 9 points return -1.
    int reached = 0;
    while (reached < MaxCrownLevel() && crownPoints >= levels[reached]) ++reached;
    return reached - 1;
}

int CrownsConfigData::GetCrownCountByPoints(int crownPoints) const {
    // CrownLevel gives -1 for an empty list too; this check keeps having no levels apart from not
    // having reached the first.
    if (levels.empty()) return 0;
    const int level = CrownLevel(crownPoints);
    return level < 0 ? -1 : level + 1;
}

void TournamentResponseData::Describe(JsonFields& fields) {
    fields("error", error)("runned", runned)("reward", reward);
    // Needs the error read above first. A refusal may come without a schedule, and requiring one
    // would replace the refusal's text with a parsing error.
    fields("schedule", schedule, error.empty() ? unsigned{JsonFields::Required} : 0);
    fields("experience", experience)("crowns", crowns)("unlockLevel", unlockLevel);
    fields("seasons", seasons);
}

void TournamentAbTestVariables::LoadVariables() {
    using Ab = TournamentAbGlossary;
    using Crowns = TournamentCrownsGlossary;
    // TurnedOn and WithCrowns compare the IDs with these same defaults, so both are false until
    // this has run.
    TournamentConfigID = VariableManager::GetVariable(Ab::TOURNAMENT_CONFIG_VARIABLE, Ab::DEFAULT_TOURNAMENT);
    CrownsConfigID = VariableManager::GetVariable(Crowns::TOURNAMENT_CROWNS_CONFIG_VARIABLE, Crowns::DEFAULT_CROWNS);
    ExperienceConfigID = VariableManager::GetVariable("tournamentExperienceConfigId", Ab::DEFAULT_EXPERIENCE);
    RewardsConfigID = VariableManager::GetVariable("tournamentRewardsConfigId", Ab::DEFAULT_REWARDS);
}

PlayerPortrait TournamentParticipantInfo::GetPortrait() const {
    if (portraitJson.empty()) return {};
    // Parsed once and then kept, and copies of the record share the result. Change the text
    // through SetPortrait or Describe, or the old portrait stays.
    if (!_cachedPortrait) _cachedPortrait = std::make_shared<PlayerPortrait>(PlayerPortrait::Parse(portraitJson));
    return *_cachedPortrait;
}

void TournamentParticipantInfo::SetPortrait(const PlayerPortrait& portrait) {
    // Makes a new object because copies of this record may still hold the old one.
    _cachedPortrait = std::make_shared<PlayerPortrait>(portrait);
    portraitJson = portrait.ToJson().Dump();
}

void TournamentParticipantInfo::Describe(JsonFields& fields) {
    fields("avatar", avatar)("name", name)("league", league)("crownPoints", crownPoints)("portraitJson", portraitJson);
    // The text may have changed, so the next GetPortrait must parse it again.
    if (fields.IsReading()) _cachedPortrait = nullptr;
}

void TournamentPlayerData::Describe(JsonFields& fields) {
    // The participants and the temporary place are not described, so they must be set separately
    // after reading.
    fields("id", id)("groupId", groupId)("score", score)("info", info)("segment", segment)("reward", reward);
    fields("place", place)("ab", ab)("crownsSeason", crownsSeason);
}

TournamnetIntroData::TournamnetIntroData()
    : _lastTournamnetFinishDate(ParseDateAndTime(Preferences::GetString(TournamentPlayerPrefsFlags::TOURNAMENT_INTRO))
                                    .value_or(Clock::UtcNow())) {}

// No tournament lasts longer than a week: a later finish is from a time when the clock was ahead.
bool TournamnetIntroData::CanBeShownIntro() const {
    const UtcTime now = Clock::UtcNow();
    // With a saved finish on the 20th, the intro is due after that moment or before the 13th, but
    // not in between.
    return now > _lastTournamnetFinishDate || now < _lastTournamnetFinishDate - std::chrono::weeks(1);
}

void TournamnetIntroData::UpdateNextIntroShow(UtcTime date) {
    // Sets the member as well, so that this session follows the new date without reading the
    // preferences again.
    _lastTournamnetFinishDate = date;
    Preferences::SetString(TournamentPlayerPrefsFlags::TOURNAMENT_INTRO, FormatDate(date));
}

TournamentData::TournamentData(const TournamentResponseData& response)
    : runned(response.runned),
      schedule(response.schedule),
      reward(response.reward),
      tournamentExperience(response.experience),
      crowns(response.crowns),
      unlockLevel(response.unlockLevel) {
    // Gets the object itself, so it runs in the body, after all the members have been built.
    TournamentDateDetermination::DeterminateTournamentDates(*this);
}

std::string TournamentData::ToString() const {
    const auto local = [](UtcTime time) { return FormatDate(Clock::ToLocal(time)); };
    return Format("{0}\nin local time\n Announce: {1}\n Start: {2}\n Lock: {3}\n Finish: {4}", state,
                  local(dates.announce), local(dates.start), local(dates.lock), local(dates.finish));
}

}  // namespace Tournament
