#pragma once

#include "foundation/core/sender.h"
#include "tournament/tournament_data.h"
#include "tournament/tournament_log.h"

struct GameEndEventArgs;
class IStatisticsManager;
struct OnClientLoginResult;

using Tournament::EnumInitializationState;
using Tournament::TournamentLog;

// The weekly tournament and the player's part in it. After a login it loads the configuration, waits for the unlock
// level, and then follows the clock through the phases and enters the points of every finished game.
// Every query may be asked at any time: what isn't there is null, false, 0 or empty. Don't keep a pointer.
class TournamentManager : public SceneSingleton<TournamentManager> {
public:
    using ParticipantsHandler = std::function<void(const Tournament::Participants&)>;

    static TournamentManager& CreateSingleton(IStatisticsManager& statisticsManager);

    // --- The tournament

    EnumInitializationState InitializationState() const { return _initializationState; }
    const Tournament::ITournamentData* TournamentData() const;      // only while the state is `runned`
    const Tournament::TournamentData* ForceTournamentData() const;  // also below the unlock level
    bool IsTurnamentRunned() const { return _tournamentData && _tournamentData->runned; }
    bool TournamentIsActivated() const;
    std::string EntryReward() const { return _tournamentData ? _tournamentData->reward.entry : ""; }
    std::string DateInfo() const;

    bool FTUEWasShown() const;
    void PassFTUE();
    bool ShowTournamentIntro() const { return TournamentData() && _tournamentData->introData.CanBeShownIntro(); }
    void PassIntro();

    // --- The player's entry

    const Tournament::TournamentPlayerData* PlayerData() const;
    bool IsPlayerHasData() const { return _tournamentPlayerData.has_value(); }
    bool CanBeJoinedToTournament() const;
    bool IsJoinedToTournament() const { return Entry().IsJoined(); }
    bool IsInFinishedTournament() const { return Entry().place != 0; }
    bool CheckOnReward() const { return !Entry().reward.empty(); }
    std::string PlayerTournmanetReward() const { return Entry().reward; }
    int PlayerTournamentPlace() const { return Entry().place; }
    int PlayerTempPosition() const { return Entry().TempPlace(); }
    int ParticipantsInPlayerTournament() const { return static_cast<int>(Entry().participants.size()); }
    int PlayerScoreInTournmanet() const { return Entry().score; }  // as far as the back end has confirmed it
    int UnconfirmedScore() const;                                  // the rest
    // Both, for as long as the statistics have these points but don't count their tournament.
    int ScoreBeforePrize() const;
    // 0 if the last game didn't count.
    int LastAddedScoreInTournmanet() const { return _addingTournamentScoreData.lastAddingScore; }

    // Fetches and ranks the leaderboard. If that fails, the callback gets the rows as they were; without a login,
    // inside the call.
    void GetTournamentParticipants(ParticipantsHandler callback = {});
    // For a player who has joined. The points are kept on the device until the back end has them, or the finish.
    void ChangeTournamentScore(int points, const std::string& reason);
    void FetchGift();  // the welcome gift, if the balance still lacks it
    // Takes the prize and clears place, score and reward: read them first. CrownPoints has the prize at once, the
    // balance after its next reload. Does nothing without a final place.
    void GetTournamentReward();

    // --- Crowns

    const Tournament::CrownsConfigData* CrownsData() const;
    int CrownPoints() const;
    bool IsFirstCrownExperience() const;
    std::string TournamentJoinedSeason() const { return Entry().crownsSeason; }
    // In all seasons. What the player has won counts for good, also when its season is no longer listed.
    int GetTotalCrownPoints() const;
    int GetTotalEarnedCrownsInSeason() const;
    int GetTotalCrownsInSeason() const;
    void TournamentSeasonUpdate();
    // The crown with which the player has ended their last season; -1 without one, and while that season goes on.
    int FinalCrownLevel() const;
    void LogSeasonCrownResult();

    bool IsUpdateSeasonSend = false;  // a season switch is under way

    // --- For the debug console. Name and league reach the back end only, not the local entry.
    void JoinFromDebug(int score);  // unannounced
    void ChangeScoreFromDebug(int score);
    void ChangeNameFromDebug(const std::string& name);
    void ChangeLeagueFromDebug(int league);
    void ChangeCrownPointsFromDebug(int change);
    static void RunPlayfabHandler();  // has the back end rank the tournament now

private:
    void AfterCreated() override;
    const Tournament::TournamentPlayerData& Entry() const;  // a blank one if there is none
    bool IsInRunningTournament() const;

    // tournament_manager.cpp: from the login on, and through the week
    void OnPlayerLoginListener(const OnClientLoginResult& login);
    void TakeSeasonFrom(const OnClientLoginResult& reload);
    void CheckOnRemoveCurrentTournament();
    void CheckOnInitTournamentData();
    void InitTournamentData();
    void GetTournamentData(std::function<void(const Tournament::TournamentResponseData&)> onAnswer, Callback onFailure);
    void ChcekOnLevelUnlock();
    void CheckOnRunTournament();
    void RunTournament();
    void CheckOnState();
    void AskWhetherStarted();
    void CatchUpWithCalendar();
    void TakeRunningTournament(const Tournament::TournamentResponseData& response);
    void RemindOfNextTournament();
    void StartTimer(double seconds);
    Routine CoolDown(double seconds);
    void UpdatePlayerTournament();
    void RequestEntry(Callback onAnswer, Callback onFailure);
    void AnnounceFinalPlace();
    void TryAgainLater(void (TournamentManager::*step)());
    void ShowIntroPopup();

    // tournament_manager_scores.cpp: points, prizes and what the others see of the player
    void FinalScoreListener(Sender, const GameEndEventArgs& args);
    void SavePoints(int points);
    void SendSavedPoints(const std::string& reason);
    void JoinToTournament(const Tournament::SavedPoints& saved);
    void OnJoined(const Tournament::SavedPoints& saved, const Tournament::TournamentPlayerData& entry);
    void ReportScore(const Tournament::SavedPoints& saved, const std::string& reason);
    void OnJoinRefused(const Tournament::SavedPoints& saved);
    void OnPointsSettled(const Tournament::SavedPoints& saved);
    void OnPointsFailed(const Tournament::SavedPoints& saved);
    void Leave(bool isRepeat);
    void RecordTournamentGameStats(int points);
    void RecordTournamentStats();
    static int GetHighScore(const std::string& name);
    std::optional<std::string> CrownsConfigId() const;
    bool RefreshPlayerInfo();
    void SendPlayerInfo();
    void ObserveGamesAndPlayer();

    Ref<IStatisticsManager> _statisticsManager;
    Tournament::TournamentAbTestVariables _abTestVariables;
    Tournament::AddingTournamentScoreData _addingTournamentScoreData;
    std::optional<Tournament::TournamentData> _tournamentData;
    std::optional<Tournament::TournamentPlayerData> _tournamentPlayerData;
    std::string _lastConnectedID;
    EnumInitializationState _initializationState = EnumInitializationState::awaiting;

    // Owns the answers, retries and observers of one account, so that none of them reaches the next.
    struct Login : Trackable {
        RoutineHandle timer;
        TimerHandle retry;  // for the configuration or the final place
        TimerHandle gift;   // until the balance has it
        bool calendarHasJumped = false, isSendingPoints = false, isRetryPlanned = false, isLeaving = false;
    };
    std::unique_ptr<Login> _login = std::make_unique<Login>();
};
