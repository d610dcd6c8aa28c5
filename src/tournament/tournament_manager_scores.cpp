// The manager's second half: points, prizes, and what the others see of the player.

#include "backend/authorization_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/statistics/statistics_keys_holder.h"
#include "engine/system/preferences.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/guid.h"
#include "foundation/util/play_fab_event_log.h"
#include "lobby/leagues/league_manager.h"
#include "table/hearts_game_events.h"
#include "tournament/tournament_analytics.h"
#include "tournament/tournament_commands.h"
#include "tournament/tournament_manager.h"
#include "tournament/tournament_rules.h"
#include "tournament/tournament_season.h"

using namespace Tournament;
using Keys = StatisticsKeysHolder;
using News = TournamentNotifications;

namespace {

constexpr const char *kGameEnded = "Game Ended", *kFixingProblem = "Fixing Problem";
constexpr float kSecondsBetweenLeaves = 30, kSecondsForGiftDialog = 90;

}  // namespace

void TournamentManager::ObserveGamesAndPlayer() {
    Login* const login = _login.get();
    Hearts::NotificationManager::AddObserverToEvent(
        HeartsGameEvents::GameEndEvent, login,
        [this](Sender sender, const GameEndEventArgs& args) { FinalScoreListener(sender, args); });
    for (const auto change : {std::string_view(LeagueManager::LeagueUP), AuthorizationManager::UPDATE_ACCOUNT_INFO}) {
        NotificationManager::AddObserver(change, login, [this](const Notification&) {
            if (!IsJoinedToTournament() || !RefreshPlayerInfo()) return;
            TournamentTrace().ErrorInLogic("Change league info");
            SendPlayerInfo();
        });
    }
    // For points that the retries have given up on.
    NotificationManager::AddObserver(PlayFabManager::SyncCompletedNotification, login,
                                     [this](const Notification&) { SendSavedPoints(kFixingProblem); });
    NotificationManager::AddObserver(NetCheckerManager::NET_STATE, login, [this](const Notification&) {
        if (NetCheckerManager::InternetConnectonIsAvalible()) SendSavedPoints(kFixingProblem);
    });
}

// --- Points

int TournamentManager::UnconfirmedScore() const {
    int sum = 0;
    for (const SavedPoints& saved : _addingTournamentScoreData.savedScore)
        if (IsTurnamentRunned() && saved.tournamentId == _tournamentData->TournamentID()) sum += saved.points;
    return sum;
}

int TournamentManager::ScoreBeforePrize() const {
    const bool isCounted = Preferences::GetString(TournamentPlayerPrefsFlags::LAST_COLLECTED) == Entry().id;
    return UnconfirmedScore() + (isCounted ? 0 : Entry().score);
}

void TournamentManager::FinalScoreListener(Sender, const GameEndEventArgs& args) {
    if (!TournamentScoreModifier::AddEndGameScoreCalculation(_addingTournamentScoreData, args)) return;
    const bool takesPart = IsInRunningTournament() || UnconfirmedScore() != 0;
    // The phase may be some seconds behind the clock.
    const bool isOn = IsTurnamentRunned() && Clock::UtcNow() < _tournamentData->FinishDate();
    const bool mayJoin = CanBeJoinedToTournament() && Clock::UtcNow() <= _tournamentData->LockDate();
    if (!isOn || !(takesPart || mayJoin)) {
        _addingTournamentScoreData.lastAddingScore = 0;
        return;
    }
    RecordTournamentGameStats(LastAddedScoreInTournmanet());
    SavePoints(LastAddedScoreInTournmanet());
    SendSavedPoints(kGameEnded);
}

void TournamentManager::ChangeTournamentScore(int points, const std::string& reason) {
    if (!IsInRunningTournament() || points == 0) return;
    SavePoints(points);
    SendSavedPoints(reason);
}

void TournamentManager::SavePoints(int points) {
    TournamentScoreModifier::SavedScore(_addingTournamentScoreData, {NewGuid(), _tournamentData->TournamentID(), points,
                                                                     Clock::UtcNow(), _tournamentData->FinishDate()});
}

// One game's at a time, in their order; the first ones join.
void TournamentManager::SendSavedPoints(const std::string& reason) {
    if (_login->isSendingPoints || _login->isLeaving || !PlayFabManager::IsLoggedIn()) return;
    const auto saved =
        TournamentScoreModifier::SendSavedScore(_addingTournamentScoreData, _tournamentData->TournamentID());
    if (!saved) return;
    IsInRunningTournament() ? ReportScore(*saved, reason) : JoinToTournament(*saved);
}

void TournamentManager::JoinToTournament(const SavedPoints& saved) {
    TournamentTrace().AddLog("Try to join to tournament");
    // The phase doesn't matter: it did when the game was played.
    if (IsJoinedToTournament() || CheckOnReward()) {
        return TournamentTrace().ErrorInLogic(Format("Will not join to tournament : 11{0}{1}{2}",
                                                     int{TournamentIsActivated()}, int{!IsJoinedToTournament()},
                                                     int{!CheckOnReward()}));
    }
    if (IsInFinishedTournament()) return;  // a place without a prize has to be collected too; the points wait
    if (!_tournamentPlayerData) _tournamentPlayerData.emplace();
    RefreshPlayerInfo();
    const auto onAnswer = [this, saved](const TournamentPlayerData* entry, bool refused) {
        _login->isSendingPoints = false;
        if (entry) return OnJoined(saved, *entry);
        PlayFabEventLog::AddTournamentRequestErrorLog("Join", {"ID", saved.tournamentId});
        refused ? OnJoinRefused(saved) : OnPointsFailed(saved);
    };
    _login->isSendingPoints = true;
    JoinTournamentCommand::Join(_abTestVariables.TournamentConfigID, _abTestVariables.RewardsConfigID, saved,
                                Entry().info, Bind(_login.get(), onAnswer));
}

void TournamentManager::OnJoined(const SavedPoints& saved, const TournamentPlayerData& entry) {
    _tournamentPlayerData = entry;
    // The lobby tells by this that the welcome gift is due, also where the game was played in an earlier run.
    if (LastAddedScoreInTournmanet() == 0) _addingTournamentScoreData.lastAddingScore = saved.points;
    GetTournamentParticipants();
    // The cloud has paid the gift. Its dialog fetches it, but comes only on the way back from that very game.
    const bool isAtTable = AppController::State() == AppController::ApplicationState::GameInProgress;
    _login->gift =
        Timers::After(_login.get(), isAtTable ? kSecondsForGiftDialog : 0, [] { PlayFabManager::SyncCurrency(); });
    OnPointsSettled(saved);
    TournamentSeason::UserJoinedToSeason();
    NotificationManager::PostNotification(News::TOURNAMENT_JOIN);
    TournamentTrace().AddLog("Joined to tournament");
    if (IsFirstCrownExperience()) TournamentSeason::SaveActiveSeason();
}

void TournamentManager::FetchGift() {
    if (!_login->gift.IsPending()) return;
    _login->gift.Cancel();
    PlayFabManager::SyncCurrency();
}

// The back end may hold a prize that this run knows nothing of. Then the points wait until it has been collected.
void TournamentManager::OnJoinRefused(const SavedPoints& saved) {
    const auto onAnswer = [this, saved] {
        if (IsInFinishedTournament()) return AnnounceFinalPlace();
        // Ids sort by date: with the clock set back, the refusal is for good. Any other may pass.
        const bool isClosed = !IsInRunningTournament() && Entry().id >= saved.tournamentId;
        isClosed ? TournamentScoreModifier::ForgetSavedScore(_addingTournamentScoreData, saved.reportId)
                 : OnPointsFailed(saved);
    };
    RequestEntry(onAnswer, [this, saved] { OnPointsFailed(saved); });
}

void TournamentManager::ReportScore(const SavedPoints& saved, const std::string& reason) {
    TournamentTrace().AddLog("Change player score to ", Format("{0} + {1}", Entry().score, saved.points));
    using Outcome = ModifyTournamentScoreCommand::Outcome;
    const auto onAnswer = [this, saved, reason](Outcome outcome, std::optional<int> total) {
        _login->isSendingPoints = false;
        if (outcome != Outcome::Counted) {
            PlayFabEventLog::AddTournamentRequestErrorLog("Score Update", {"Score", saved.points, "Reason", reason});
            return outcome == Outcome::Impossible ? OnPointsSettled(saved) : OnPointsFailed(saved);
        }
        if (total) _tournamentPlayerData->score = *total;
        TournamentPlayerModifier::ChangeScoreInTournament(*_tournamentPlayerData, total ? 0 : saved.points,
                                                          _tournamentData->reward.finish);
        OnPointsSettled(saved);
        NotificationManager::PostNotification(News::CHANGE_PLAYER_TOURNAMENT_PLACE);
        NotificationManager::PostNotification(this, News::TOURNAMENT_SCORE_CHANGED, saved.points);
    };
    _login->isSendingPoints = true;
    ModifyTournamentScoreCommand::ModifyScore(saved, Bind(_login.get(), onAnswer));
}

void TournamentManager::OnPointsSettled(const SavedPoints& saved) {
    TournamentScoreModifier::ForgetSavedScore(_addingTournamentScoreData, saved.reportId);
    TournamentScoreReupdateDelay::ResetRepeateCounter();
    SendSavedPoints(kFixingProblem);
    UpdatePlayerTournament();  // if the finish has come between question and answer
}

void TournamentManager::OnPointsFailed(const SavedPoints& saved) {
    TournamentTrace().AddLog("Offline Save score", saved.points);
    if (std::exchange(_login->isRetryPlanned, true)) return;
    _login->isRetryPlanned = TournamentScoreReupdateDelay::RepeatScoreRequest({_login.get(), [this] {
                                                                                   _login->isRetryPlanned = false;
                                                                                   SendSavedPoints(kFixingProblem);
                                                                               }});
}

// --- The prize

void TournamentManager::GetTournamentReward() {
    if (!IsInFinishedTournament()) return;
    if (CrownsData() && _abTestVariables.WithCrowns())
        TournamentCrownModifier::ModifiyCrownPoints(*CrownsData(), Entry().place);
    Leave(false);
    NotificationManager::PostNotification(this, News::TOURNAMENT_OUT, PlayerData());
    // A run that ended before the back end had paid brings the prize up again.
    if (Preferences::GetString(TournamentPlayerPrefsFlags::LAST_COLLECTED) != Entry().id) {
        Preferences::SetString(TournamentPlayerPrefsFlags::LAST_COLLECTED, Entry().id);
        RecordTournamentStats();
        TournamentAnalytics::LogTournamentResult(Entry());
        TournamentAnalytics::LogTournamentRank(Entry());
        if (FinalCrownLevel() != -1) LogSeasonCrownResult();
    }
    TournamentPlayerModifier::ResetTournament(*_tournamentPlayerData);
    _addingTournamentScoreData.lastAddingScore = 0;
}

void TournamentManager::Leave(bool isRepeat) {
    const auto onAnswer = [this, isRepeat](bool success) {
        if (!success) {
            Timers::After(_login.get(), kSecondsBetweenLeaves, [this] { Leave(true); });
            return;
        }
        _login->isLeaving = false;
        if (isRepeat) PlayFabManager::ReloadInventory();
        PlayFabManager::Sync();  // one that came in between has taken the crown points out of the mirror again
        TournamentSeason::UpdateNewSeasonData();  // a first prize may have waited beyond its season
        SendSavedPoints(kFixingProblem);
    };
    _login->isLeaving = true;
    OutTournamentCommand::OutTournament(CrownsData() ? CrownsConfigId() : std::nullopt, Bind(_login.get(), onAnswer));
}

// --- Statistics

int TournamentManager::GetHighScore(const std::string& name) { return PlayFabManager::GetHighScoreStatistic(name); }

void TournamentManager::RecordTournamentGameStats(int points) {
    PlayFabManager::IncrementStatistic(Keys::TOURNAMENT_POINTS_TOTAL, points);
    PlayFabManager::IncrementStatistic(Keys::TOURNAMENT_GAMES_COUNT, 1);
    if (GetHighScore(Keys::TOURNAMENT_POINTS_BEST_GAME) < points)
        PlayFabManager::SetHighScoreStatistic(Keys::TOURNAMENT_POINTS_BEST_GAME, points);
}

void TournamentManager::RecordTournamentStats() {
    PlayFabManager::IncrementStatistic(Keys::TOURNAMENT_COUNT, 1);
    if (GetHighScore(Keys::TOURNAMENT_POINTS_BEST_LEADERBOARD) < Entry().score)
        PlayFabManager::SetHighScoreStatistic(Keys::TOURNAMENT_POINTS_BEST_LEADERBOARD, Entry().score);
    const TournamentTopPlaceEnum medal{Entry().place};
    if (medal >= TournamentTopPlaceEnum::Gold && medal <= TournamentTopPlaceEnum::Bronze)
        PlayFabManager::IncrementStatistic(Format(Keys::TOURNAMENT_LEADERBOARD_PLACE_FORMAT, medal), 1);
}

// --- What the others see

bool TournamentManager::RefreshPlayerInfo() {
    return _tournamentPlayerData && TournamentPlayerInfoModifier::UpdatePlayerInfo(*_tournamentPlayerData);
}

void TournamentManager::SendPlayerInfo() {
    if (PlayFabManager::IsLoggedIn()) UpdatePlayerInfoInTournamentCommand::UpdateInfo(Entry().info);
}
