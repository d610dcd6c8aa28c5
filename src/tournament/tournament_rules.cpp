#include "tournament/tournament_rules.h"

#include "analytics/variable_manager.h"
#include "backend/account_keys.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "foundation/util/game_play_tick_timer.h"
#include "game/engine/hearts_game.h"
#include "game/model/game_event_args.h"
#include "game/model/save_manager.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_info.h"
#include "profile/player_profile_manager.h"
#include "tournament/tournament_log.h"

namespace Tournament {
namespace {

using namespace std::chrono;
using Flags = TournamentPlayerPrefsFlags;

const AccountKeys scoreKeys({Flags::SAVED_POINTS, Flags::LAST_COLLECTED});

UtcTime FromUnixTime(double time) { return UtcTime(round<Duration>(duration<double>(time))); }

template <class Time>
int WeekdayOf(Time time) {
    return static_cast<int>(weekday(floor<days>(time)).c_encoding());
}

// On its weekday, a tournament of less than a day starts at the next third of an hour.
UtcTime ScheduledStart(const TournamentScheduleData& schedule) {
    if (seconds(schedule.duration) >= days(1) || WeekdayOf(Clock::LocalNow()) != schedule.d)
        return TournamentDateDetermination::GetStartDate(schedule.d, schedule.h, schedule.zone);
    const UtcTime now = Clock::UtcNow();
    return now + 20min - floor<minutes>(now).time_since_epoch() % 20min;
}

int Within32Bits(double value) {
    return static_cast<int>(
        std::clamp<double>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

void Store(const AddingTournamentScoreData& data) {
    PlayFabDataStore::Set(Flags::SAVED_POINTS, data.savedScore.empty() ? Json() : Json::From(data.savedScore));
}

}  // namespace

void TournamentDateDetermination::DeterminateTournamentDates(TournamentData& data) {
    TournamentData::Dates& dates = data.dates;
    dates.start = (data.runned ? FromUnixTime(data.runned->startTime) : ScheduledStart(data.schedule)) + StartDelay;
    dates.finish =
        data.runned ? FromUnixTime(data.runned->finishTime) : FinishDate(dates.start, data.schedule.duration);
    dates.announce = GetActivateDate(dates.start, data.schedule.AnnounceCoolDown());
    dates.lock = GetLockDate(dates.finish, data.schedule.LockCoolDown());
    TournamentLog::Instance().AddLog("Update Dates\n" + data.ToString());
}

UtcTime TournamentDateDetermination::GetStartDate(int d, int h, int zone) {
    const sys_days today = floor<days>(Clock::UtcNow());
    const days ahead = days(d) - days(WeekdayOf(today));
    return today + (ahead < days(0) ? ahead + weeks(1) : ahead) + hours(h) - hours(zone);
}

UtcTime TournamentDateDetermination::FinishDate(UtcTime start, int duration) {
    const UtcTime finish = start + seconds(duration), lastWeeks = finish - weeks(1);
    return lastWeeks < Clock::UtcNow() ? finish : lastWeeks;
}

double TournamentDateDetermination::CloserCoolDownForChangeState(const TournamentData& data) {
    const UtcTime now = Clock::UtcNow();
    for (const UtcTime date : {data.AnnounceDate(), data.StartDate(), data.LockDate()})
        if (date > now) return duration<double>(date - now).count();
    return duration<double>(data.FinishDate() - now).count();
}

void TournamentStateModifier::ModifyTournamentState(TournamentData& data) {
    const UtcTime now = Clock::UtcNow();
    if (now > data.AnnounceDate()) data.state = EnumTournamentState::announce;
    if (now > data.StartDate()) data.state = EnumTournamentState::activate;
    if (now > data.LockDate()) data.state = EnumTournamentState::locked;
    if (now > data.FinishDate() || now < data.AnnounceDate()) data.state = EnumTournamentState::finished;
}

bool TournamentScoreModifier::AddEndGameScoreCalculation(AddingTournamentScoreData& data,
                                                         const GameEndEventArgs& args) {
    data.lastAddingScore = PointsOfGame(args.HeartsGame->Model().GameEndScore(), args.GamePoints,
                                        SaveManager::Current().GetShootTheMoonCount());
    Log::Info(Format("[Tournament] Calculated final score to add: {0}", data.lastAddingScore));
    return data.lastAddingScore != 0;
}

int TournamentScoreModifier::PointsOfGame(int gameEndScore, const std::vector<int>& gamePoints, int moonShots) {
    const auto weighted = [](int points, const char* variable, float standard) -> double {
        return std::trunc(VariableManager::GetVariable(variable, standard) * static_cast<float>(points));
    };
    const int own = gamePoints.at(0);
    int others = -own;
    for (const int points : gamePoints) others += points;

    double points = gameEndScore - weighted(own, "tournamentScorePlayerMultiplier", 1.0f);
    points += weighted(others, "tournamentScoreOpponentMultiplier", 0.33f);
    if (own == 0) points += VariableManager::GetVariable("tournamentScoreZeroPointsBonus", 300);
    points += static_cast<double>(moonShots) * VariableManager::GetVariable("tournamentScoreShootMoonBonus", 200);
    return Within32Bits(points);
}

void TournamentScoreModifier::Reset(AddingTournamentScoreData& data) {
    auto stored = PlayFabDataStore::Get<std::vector<SavedPoints>>(Flags::SAVED_POINTS);
    data = {0, stored.value_or(std::vector<SavedPoints>())};
    if (!stored) Store(data);  // what is damaged is complained of once
}

void TournamentScoreModifier::SavedScore(AddingTournamentScoreData& data, SavedPoints points) {
    data.savedScore.push_back(std::move(points));
    Store(data);
}

std::optional<SavedPoints> TournamentScoreModifier::SendSavedScore(AddingTournamentScoreData& data,
                                                                   const std::string& tournamentId) {
    if (std::erase_if(data.savedScore, [](const SavedPoints& saved) { return Clock::UtcNow() >= saved.lapsesAt; }))
        Store(data);
    for (const SavedPoints& saved : data.savedScore)
        if (saved.tournamentId == tournamentId) return saved;
    return std::nullopt;
}

void TournamentScoreModifier::ForgetSavedScore(AddingTournamentScoreData& data, const std::string& reportId) {
    std::erase_if(data.savedScore, [&](const SavedPoints& saved) { return saved.reportId == reportId; });
    Store(data);
}

void TournamentPlayerModifier::UpdatePleyerTournamentData(TournamentPlayerData& target,
                                                          const TournamentPlayerData& source) {
    target.id = source.id;
    target.groupId = source.groupId;
    target.score = source.score;
    target.info = source.info;
    target.segment = source.segment;
    target.reward = source.reward;
    target.place = source.place;
    target.ab = source.ab;
}

void TournamentPlayerModifier::ChangeScoreInTournament(TournamentPlayerData& player, int points,
                                                       const Rewards& rewards) {
    player.score = Within32Bits(static_cast<double>(player.score) + points);
    Participants& rows = player.participants;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (rows[i].id != PlayFabManager::PlayFabId()) continue;
        rows[i].score = player.score;
        const bool hasPassed = i > 0 && rows[i - 1].score < player.score;
        return player.SetTempPlace(hasPassed ? UpdateTournamentParticipantsPlaces(player, rewards)
                                             : static_cast<int>(i) + 1);
    }
    TournamentLog::Instance().ErrorInLogic("Player is not in tournament");
    player.SetTempPlace(0);
}

int TournamentPlayerModifier::UpdateTournamentParticipantsPlaces(TournamentPlayerData& player, const Rewards& rewards) {
    Participants& rows = player.participants;
    // The back end ranks in the same way, byte by byte.
    std::sort(rows.begin(), rows.end(), [](const TournamentParticipantData& a, const TournamentParticipantData& b) {
        return a.score != b.score ? a.score > b.score : a.id < b.id;
    });
    int place = 0;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i].canBeReward = i < rewards.size() ? rewards[i] : "";
        if (rows[i].id == PlayFabManager::PlayFabId()) place = static_cast<int>(i) + 1;
    }
    return place;
}

void TournamentPlayerModifier::ResetTournament(TournamentPlayerData& player) {
    player.score = player.place = 0;
    player.reward.clear();
    player.SetTempPlace(0);
}

bool TournamentPlayerInfoModifier::UpdatePlayerInfo(TournamentPlayerData& player) {
    TournamentParticipantInfo& info = player.info;
    const Json before = Json::From(info);
    if (const League* league = PlayFabDataStore::leagueInfo().current()) info.league = static_cast<int>(league->type);
    info.avatar = FacebookManager::SignedInUserId();
    info.name = PlayerProfileManager::CurrentPlayerProfile().Name();
    info.SetPortrait(PlayerProfileManager::CurrentPlayerProfile().Portrait());
    info.crownPoints = PlayFabManager::GetStatistic(TournamentCrownsGlossary::CROWN_POINTS);
    return Json::From(info) != before;
}

void TournamentCrownModifier::ModifiyCrownPoints(const CrownsConfigData& crowns, int place) {
    int& points = PlayFabDataStore::statistics()[TournamentCrownsGlossary::CROWN_POINTS];
    points = Within32Bits(static_cast<double>(points) + (place > 0 ? crowns.CrownPointsReward(place - 1) : 0));
    PlayFabDataStore::MarkDirty(PlayFabDataStore::statistics());
}

bool TournamentScoreReupdateDelay::RepeatScoreRequest(Delegate<> action) {
    if (++*_s_repeated == REPEAT_TIMES) {
        ResetRepeateCounter();
        return false;
    }
    GamePlayTickTimer::Instance().AddTickListener(std::move(action), *_s_repeated * REPEAT_DELAY, false);
    return true;
}

}  // namespace Tournament
