#include "tournament/tournament_manager.h"

#include "analytics/ombrix_analytics.h"
#include "backend/account_keys.h"
#include "backend/catalog_records.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "backend/script_records.h"
#include "challenges/statistics/statistics_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/play_fab_event_log.h"
#include "lobby/levels/level_manager.h"
#include "profile/player_profile_manager.h"
#include "tournament/screens/leaderboard_info_dialog.h"
#include "tournament/tournament_analytics.h"
#include "tournament/tournament_commands.h"
#include "tournament/tournament_popup_manager.h"
#include "tournament/tournament_push_notifications.h"
#include "tournament/tournament_rules.h"
#include "tournament/tournament_season.h"
#include "ui/dialogs/popup_manager.h"

using namespace Tournament;
using News = TournamentNotifications;

namespace {

constexpr float kRetrySeconds = 30, kLongestSleep = 10;
constexpr std::chrono::minutes kCalendarJump{1};
constexpr int kCrownsInSeason = 15;

using Span = std::chrono::duration<double>;  // seconds

const UserDataRecord* RecordIn(const OnClientLoginResult& login, std::string_view key) {
    return login.UserData ? login.UserData->Find(key) : nullptr;
}

std::optional<TournamentPlayerData> EntryIn(const OnClientLoginResult& login) {
    const UserDataRecord* record = RecordIn(login, "tournamentData");
    if (!record) {
        TournamentTrace().AddLog("Init player tournament localy");
        return std::nullopt;
    }
    TournamentTrace().AddLog("Player TournamentData from server " + record->Value);
    TournamentPlayerData entry;
    if (!Guard("tournamentData", [&] { Json::Parse(record->Value).ReadInto(entry); })) {
        TournamentTrace().AddLog("Player Tournament data Pars error");
        return std::nullopt;
    }
    TournamentTrace().AddLog("Player Tournament data ", entry);
    return entry.ab ? std::optional(entry) : std::nullopt;
}

}  // namespace

TournamentManager& TournamentManager::CreateSingleton(IStatisticsManager& statisticsManager) {
    TournamentManager& manager = Instance();
    manager._statisticsManager = statisticsManager;
    LogUtils::Log("Initialize Tournament", "red");
    return manager;
}

void TournamentManager::AfterCreated() {
    NotificationManager::AddObserver(PlayFabManager::OnClientLoginNotification, this, [this](const Notification& news) {
        OnPlayerLoginListener(news.Data<OnClientLoginResult>());
    });
    AccountKeys::OnSwitched->Add(this, [this] {
        _lastConnectedID.clear();
        CheckOnRemoveCurrentTournament();
    });
    const auto sendInfoAfter = [this](const char* occasion) {
        if (!RefreshPlayerInfo() || !IsJoinedToTournament()) return;
        TournamentTrace().AddLog(Format("Updating tournament info after {0}", occasion));
        SendPlayerInfo();
    };
    FacebookManager::OnLoginCompleted->Add(this, [sendInfoAfter](const auto&) { sendInfoAfter("FB login"); });
    PlayerProfileManager::ProfileUpdated->Add(this, [sendInfoAfter] { sendInfoAfter("Player Profile Updated"); });
}

// --- Queries

const ITournamentData* TournamentManager::TournamentData() const {
    return _initializationState == EnumInitializationState::runned ? ForceTournamentData() : nullptr;
}

const Tournament::TournamentData* TournamentManager::ForceTournamentData() const {
    return _tournamentData ? &*_tournamentData : nullptr;
}

bool TournamentManager::TournamentIsActivated() const {
    return TournamentData() && _tournamentData->State() == EnumTournamentState::activate;
}

std::string TournamentManager::DateInfo() const { return TournamentData() ? _tournamentData->ToString() : "no data"; }

bool TournamentManager::FTUEWasShown() const { return Preferences::HasKey(TournamentPlayerPrefsFlags::FTUE); }
void TournamentManager::PassFTUE() { Preferences::SetInt(TournamentPlayerPrefsFlags::FTUE, 1); }

void TournamentManager::PassIntro() {
    if (TournamentData()) _tournamentData->IntroWasShown();
}

const TournamentPlayerData* TournamentManager::PlayerData() const {
    return _tournamentPlayerData ? &*_tournamentPlayerData : nullptr;
}

const TournamentPlayerData& TournamentManager::Entry() const {
    static const TournamentPlayerData blank;
    return _tournamentPlayerData ? *_tournamentPlayerData : blank;
}

bool TournamentManager::IsInRunningTournament() const {
    return IsJoinedToTournament() && IsTurnamentRunned() && Entry().id == _tournamentData->TournamentID();
}

bool TournamentManager::CanBeJoinedToTournament() const {
    if (!_abTestVariables.TurnedOn() || !TournamentIsActivated() || IsJoinedToTournament() || CheckOnReward())
        return false;
    // Only with the clock set back is a tournament on again that has paid its prize.
    return !IsTurnamentRunned() ||
           _tournamentData->TournamentID() != Preferences::GetString(TournamentPlayerPrefsFlags::LAST_COLLECTED);
}

const CrownsConfigData* TournamentManager::CrownsData() const {
    return _tournamentData && _tournamentData->crowns ? &*_tournamentData->crowns : nullptr;
}

int TournamentManager::CrownPoints() const {
    return PlayFabManager::GetStatistic(TournamentCrownsGlossary::CROWN_POINTS);
}

bool TournamentManager::IsFirstCrownExperience() const {
    return !PlayFabDataStore::statistics().contains(TournamentCrownsGlossary::CROWN_POINTS);
}

int TournamentManager::GetTotalCrownPoints() const {
    int total = CrownPoints();
    for (const auto& [season, filed] : TournamentSeason::GetFiledSeasons()) total += filed.crownPoints;
    return total;
}

int TournamentManager::GetTotalEarnedCrownsInSeason() const {
    if (!CrownsData()) return 0;
    const auto crownsOf = [this](int points) { return std::max(0, CrownsData()->GetCrownCountByPoints(points)); };
    int total = crownsOf(CrownPoints());
    for (const auto& [season, filed] : TournamentSeason::GetFiledSeasons()) total += crownsOf(filed.crownPoints);
    return total;
}

int TournamentManager::GetTotalCrownsInSeason() const {
    std::set<std::string> seasons;
    for (const SeasonConfig& season : TournamentSeason::GetSeasonsConfig()) seasons.insert(season.Id);
    for (const auto& [season, filed] : TournamentSeason::GetFiledSeasons())
        if (filed.crownPoints > 0) seasons.insert(season);
    return static_cast<int>(seasons.size()) * kCrownsInSeason;
}

std::optional<std::string> TournamentManager::CrownsConfigId() const {
    return _abTestVariables.WithCrowns() ? std::optional(_abTestVariables.CrownsConfigID) : std::nullopt;
}

// --- From the login to the running tournament

void TournamentManager::OnPlayerLoginListener(const OnClientLoginResult& login) {
    if (_lastConnectedID == PlayFabManager::PlayFabId()) return TakeSeasonFrom(login);
    _lastConnectedID = PlayFabManager::PlayFabId();
    CheckOnRemoveCurrentTournament();
    _tournamentPlayerData = EntryIn(login);
    RefreshPlayerInfo();
    TournamentTrace().AddLog("Current player tournament data " + Json::From(_tournamentPlayerData).ToText());
    CheckOnInitTournamentData();
    TournamentSeason::CheckActiveSeason();
}

void TournamentManager::CheckOnRemoveCurrentTournament() {
    _initializationState = EnumInitializationState::awaiting;
    _login->timer.Stop();
    _login = std::make_unique<Login>();
    IsUpdateSeasonSend = false;
    TournamentScoreModifier::Reset(_addingTournamentScoreData);
    _tournamentPlayerData.reset();
    if (!_tournamentData) return;
    _tournamentData.reset();
    NotificationManager::PostNotification(News::TOURNAMENT_DATA_WAS_UPDATED);
}

void TournamentManager::CheckOnInitTournamentData() {
    _abTestVariables.LoadVariables();
    if (Entry().ab) _abTestVariables.TournamentConfigID = *Entry().ab;
    if (_abTestVariables.TurnedOn()) return InitTournamentData();
    _initializationState = EnumInitializationState::locked;
    TournamentTrace().AddLog("No tournament by AB test " + _abTestVariables.TournamentConfigID);
    // On a first start the variables may come after the login.
    if (Ombrix::Analytics::IsReady()) return;
    Ombrix::Analytics::onInitializationComplete->Add(_login.get(), [this] {
        if (!_abTestVariables.TurnedOn()) CheckOnInitTournamentData();
    });
}

void TournamentManager::InitTournamentData() {
    _initializationState = EnumInitializationState::initialization;
    const auto onAnswer = [this](const TournamentResponseData& response) {
        _tournamentData.emplace(response);
        ChcekOnLevelUnlock();
        NotificationManager::PostNotification(News::CONFIGURATION_LOADED);
    };
    GetTournamentData(onAnswer, [this] {
        _initializationState = EnumInitializationState::locked;
        TryAgainLater(&TournamentManager::InitTournamentData);
    });
}

void TournamentManager::GetTournamentData(std::function<void(const TournamentResponseData&)> onAnswer,
                                          Callback onFailure) {
    TournamentDataCommand::GetTournamentData(_abTestVariables.TournamentConfigID, _abTestVariables.ExperienceConfigID,
                                             CrownsConfigId(), _abTestVariables.RewardsConfigID,
                                             Bind(_login.get(), std::move(onAnswer)),
                                             Bind(_login.get(), std::move(onFailure)));
}

void TournamentManager::ChcekOnLevelUnlock() {
    NotificationManager::RemoveObserver(_login.get(), LevelManager::LevelUpdatedNotificaton);
    if (LevelManager::level() >= _tournamentData->UnlockLevel() || Entry().place != 0 || Entry().score != 0)
        return CheckOnRunTournament();
    NotificationManager::AddObserver(LevelManager::LevelUpdatedNotificaton, _login.get(), [this](const Notification&) {
        _login->calendarHasJumped = true;  // no timer has followed it meanwhile
        ChcekOnLevelUnlock();
    });
    _initializationState = EnumInitializationState::locked;
    NotificationManager::PostNotification(News::TOURNAMENT_LOCK);
}

void TournamentManager::CheckOnRunTournament() {
    if (_statisticsManager) TournamentAnalytics::RunAnalytics(*_statisticsManager);
    if (!IsJoinedToTournament() || IsInRunningTournament()) return RunTournament();
    const auto onAnswer = [this] {
        RunTournament();
        // Without a place, the clock has been set back to before the entry's tournament.
        IsInFinishedTournament() ? AnnounceFinalPlace() : TryAgainLater(&TournamentManager::UpdatePlayerTournament);
    };
    RequestEntry(onAnswer, [this] {
        _initializationState = EnumInitializationState::locked;  // or the lobby would wait for it at every visit
        TryAgainLater(&TournamentManager::InitTournamentData);
    });
}

void TournamentManager::RunTournament() {
    ObserveGamesAndPlayer();
    NotificationManager::AddObserver(News::TOURNAMENT_STATE_WAS_CHANGED, _login.get(),
                                     [this](const Notification&) { ShowIntroPopup(); });
    NotificationManager::PostNotification(News::TOURNAMENT_DATA_WAS_UPDATED);
    if (Entry().score != 0 || Entry().place != 0) GetTournamentParticipants();
    _initializationState = EnumInitializationState::runned;
    TournamentPushNotificationManager::Instance().UpdatePushNotifications();
    CheckOnState();
    SendSavedPoints("Fixing Problem");
}

// --- Through the week

void TournamentManager::CheckOnState() {
    if (!_tournamentData) return;
    Tournament::TournamentData& data = *_tournamentData;
    const auto isOver = [&data] { return Clock::UtcNow() > data.FinishDate(); };
    // For a minute after a finish the schedule still gives that one, and with it no phase would ever come again.
    if (!data.runned && isOver()) {
        TournamentDateDetermination::DeterminateTournamentDates(data);
        RemindOfNextTournament();
    }

    const EnumTournamentState old = data.State();
    TournamentStateModifier::ModifyTournamentState(data);
    const EnumTournamentState state = data.State();
    TournamentTrace().AddLog(state == old ? Format("State is equal{0}", state)
                                          : Format("Change state {0} -> {1}", old, state));
    if (state != old && state == EnumTournamentState::activate && !data.runned) return AskWhetherStarted();
    if (data.runned && isOver()) {
        data.runned.reset();
        TournamentDateDetermination::DeterminateTournamentDates(data);
        UpdatePlayerTournament();
    }
    if (state != old) {
        TournamentTrace().AddLog(Format("Notification TOURNAMENT_STATE_WAS_CHANGED {0}", state));
        NotificationManager::PostNotification(this, News::TOURNAMENT_STATE_WAS_CHANGED, state);
    }
    double wait = TournamentDateDetermination::CloserCoolDownForChangeState(data);
    // The schedule may still have last week's finish to come.
    if (const double toFinish = Span(data.FinishDate() - Clock::UtcNow()).count(); toFinish > 0)
        wait = std::min(wait, toFinish);
    StartTimer(_login->calendarHasJumped ? std::min(wait, 1.0) : wait);
}

// The schedule says so, but only the back end opens a tournament.
void TournamentManager::AskWhetherStarted() {
    _tournamentData->state = EnumTournamentState::announce;
    const auto onAnswer = [this](const TournamentResponseData& response) {
        if (!response.runned) return StartTimer(kRetrySeconds);
        TakeRunningTournament(response);
        CheckOnState();
    };
    GetTournamentData(onAnswer, [this] { StartTimer(kRetrySeconds); });
}

// After a long sleep, or with the clock set, any tournament may be on.
void TournamentManager::CatchUpWithCalendar() {
    const auto onAnswer = [this](const TournamentResponseData& response) {
        const std::string former = _tournamentData->TournamentID();
        _login->calendarHasJumped = false;
        TakeRunningTournament(response);
        CheckOnState();
        if (former == _tournamentData->TournamentID()) return;
        UpdatePlayerTournament();
        NotificationManager::PostNotification(News::TOURNAMENT_DATA_WAS_UPDATED);
    };
    GetTournamentData(onAnswer, [this] {
        CheckOnState();
        StartTimer(kRetrySeconds);
    });
}

void TournamentManager::TakeRunningTournament(const TournamentResponseData& response) {
    _tournamentData->runned = response.runned;
    TournamentDateDetermination::DeterminateTournamentDates(*_tournamentData);
    TournamentSeason::SetSeasonsConfig(response.seasons);
    TournamentSeason::CheckActiveSeason();  // it may be the first of a season
    RemindOfNextTournament();
}

// Until the prize is collected, the reminders are about that.
void TournamentManager::RemindOfNextTournament() {
    if (!IsJoinedToTournament() && !IsInFinishedTournament())
        TournamentPushNotificationManager::Instance().UpdatePushNotifications();
}

void TournamentManager::StartTimer(double seconds) {
    _login->timer.Stop();
    _login->timer = StartRoutine(CoolDown(seconds));
}

Routine TournamentManager::CoolDown(double seconds) {
    if (seconds > 0) {
        TournamentTrace().AddLog("TIMER", Format("Next state will be in {0} seconds", seconds));
    } else {
        TournamentTrace().ErrorInLogic("Smt wrong in cooldown timer " + _tournamentData->ToString());
        seconds = kLongestSleep;
    }
    // A phase begins after its instant, not at it.
    const UtcTime target = Clock::UtcNow() + std::chrono::round<Duration>(Span(seconds));
    for (UtcTime now = Clock::UtcNow(); now <= target;) {
        const float sleep = std::min(static_cast<float>(Span(target - now).count()), kLongestSleep);
        co_await RealSeconds{sleep};
        const UtcTime before = std::exchange(now, Clock::UtcNow());
        if (now > before - kCalendarJump && now < target + kCalendarJump) continue;
        _login->calendarHasJumped = true;
        break;
    }
    _login->timer = {};
    _login->calendarHasJumped ? CatchUpWithCalendar() : CheckOnState();
}

// Asks for the final place until there is one.
void TournamentManager::UpdatePlayerTournament() {
    if (!IsJoinedToTournament() || IsInRunningTournament()) return;
    const auto tryAgain = [this] { TryAgainLater(&TournamentManager::UpdatePlayerTournament); };
    if (!NetCheckerManager::InternetConnectonIsAvalible() || !PlayFabManager::IsLoggedIn()) return tryAgain();
    const auto onAnswer = [this, tryAgain] {
        if (IsInFinishedTournament()) {
            TournamentTrace().AddLog("Player is ready to be out");
            return AnnounceFinalPlace();
        }
        TournamentTrace().AddLog("Update player Tournament data after finish");
        tryAgain();
    };
    RequestEntry(onAnswer, [this, tryAgain] {
        PlayFabEventLog::AddTournamentRequestErrorLog("Update Player Tournament ", {"ID", Entry().id});
        tryAgain();
    });
}

void TournamentManager::RequestEntry(Callback onAnswer, Callback onFailure) {
    const auto take = [this, onAnswer](const TournamentPlayerData& entry) {
        if (!_tournamentPlayerData) _tournamentPlayerData = entry;
        TournamentPlayerModifier::UpdatePleyerTournamentData(*_tournamentPlayerData, entry);
        onAnswer();
    };
    PlayerTournamentDataCommand::GetPlayerTournamentData(Bind(_login.get(), take),
                                                         Bind(_login.get(), std::move(onFailure)));
}

void TournamentManager::AnnounceFinalPlace() {
    NotificationManager::PostNotification(this, News::PLAYER_CAN_BE_OUT, PlayerData());
}

void TournamentManager::TryAgainLater(void (TournamentManager::*step)()) {
    _login->retry.Cancel();
    _login->retry = Timers::After(_login.get(), kRetrySeconds, [this, step] { (this->*step)(); });
}

void TournamentManager::GetTournamentParticipants(ParticipantsHandler callback) {
    const auto rank = Bind(_login.get(), [this](const Participants* rows) {
        if (!_tournamentPlayerData || !_tournamentData) return;
        TournamentPlayerData& entry = *_tournamentPlayerData;
        if (rows && !rows->empty()) entry.participants = *rows;
        const int place =
            TournamentPlayerModifier::UpdateTournamentParticipantsPlaces(entry, _tournamentData->reward.finish);
        if (place == entry.TempPlace()) return;
        entry.SetTempPlace(place);
        NotificationManager::PostNotification(News::CHANGE_PLAYER_TOURNAMENT_PLACE);
    });
    GetTournamentParticipantsCommand::GetTournamentParticipants(
        Bind(this, [this, rank = rank, callback](const Participants* rows) mutable {
            rank(rows);
            if (callback) callback(Participants(Entry().participants));
        }));
}

void TournamentManager::ShowIntroPopup() {
    if (*LeaderboardInfoDialog::isPopupActive) return;
    // Nor under the splash screen, where a prize would be taken unseen. The lobby asks when it opens.
    if (AppController::State() != AppController::ApplicationState::MainMenu) return;
    if (const auto popups = PopupManager::Instance()) popups->ShowPopup(std::make_shared<TournamentPopupManager>());
}

// --- Seasons

void TournamentManager::TournamentSeasonUpdate() {
    IsUpdateSeasonSend = true;
    const auto onAnswer = [this](bool gotThrough) {
        if (!gotThrough) {
            Timers::After(_login.get(), kRetrySeconds, [this] { TournamentSeasonUpdate(); });
            return;
        }
        PlayFabManager::UpdateUserData(Bind(_login.get(), [this] {
            IsUpdateSeasonSend = false;
            NotificationManager::PostNotification(News::TOURNAMENT_DATA_WAS_UPDATED);
        }));
    };
    TournamentSeasonUpdateCommand::UpdateSeason(Entry().crownsSeason, Entry().info.crownPoints,
                                                Bind(_login.get(), onAnswer));
}

void TournamentManager::TakeSeasonFrom(const OnClientLoginResult& reload) {
    const auto entry = EntryIn(reload);
    if (!entry || !_tournamentPlayerData || entry->crownsSeason == _tournamentPlayerData->crownsSeason) return;
    _tournamentPlayerData->crownsSeason = entry->crownsSeason;
    if (const UserDataRecord* filed = RecordIn(reload, TournamentSeason::PLAYFAB_USERDATA_CROWN_KEY))
        PlayFabManager::UpdateCachedUserDataEntry(TournamentSeason::PLAYFAB_USERDATA_CROWN_KEY, filed->Value);
    RefreshPlayerInfo();
    // A load that makes up for the failed one after the switch.
    if (!IsUpdateSeasonSend) NotificationManager::PostNotification(News::TOURNAMENT_DATA_WAS_UPDATED);
}

int TournamentManager::FinalCrownLevel() const {
    if (!CrownsData() || !TournamentSeason::IsEndSeason()) return -1;
    return CrownsData()->CrownLevel(TournamentSeason::FinalCrownPoints());
}

void TournamentManager::LogSeasonCrownResult() { TournamentAnalytics::LogSeasonCrownResult(); }
