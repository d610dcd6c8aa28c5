#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

struct PlayerPortrait;

// The records of the weekly tournament. Amounts of gems are decimal texts, as the back end sends them.
namespace Tournament {

NAMED_ENUM(EnumTournamentState, isNew, announce, activate, locked, finished);
NAMED_ENUM(EnumInitializationState, awaiting, locked, initialization, runned);
NAMED_ENUM(TournamentTopPlaceEnum, None, Gold, Silver, Bronze);

struct TournamentConstants {
    static constexpr int UNLOCK_LEVEL = 8;
    static constexpr int SECONDS_TO_ANNOUNCE_TOURNAMENT = 28800, SECONDS_TO_LOCK_TOURNAMENT = 28800;
};

struct TournamentAbGlossary {
    static constexpr const char* TOURNAMENT_CONFIG_VARIABLE = "tournamentConfigId";
    static constexpr const char *DEFAULT_TOURNAMENT = "", *DEFAULT_EXPERIENCE = "", *DEFAULT_REWARDS = "";
};

struct TournamentCrownsGlossary {
    static constexpr const char* TOURNAMENT_CROWNS_CONFIG_VARIABLE = "tournamentCrownConfigId";
    static constexpr const char* DEFAULT_CROWNS = "Default";
    static constexpr const char* CROWN_POINTS = "crownPoints";  // a statistic
};

struct TournamentPlayerPrefsFlags {
    static constexpr const char* FTUE = "trnm:ftue";
    static constexpr const char* TOURNAMENT_INTRO = "trnm:intro";
    static constexpr const char* SAVED_POINTS = "trnm:savedPoints";
    static constexpr const char* LAST_COLLECTED = "trnm:collected";  // a tournament's id
};

// "The entry" is a const TournamentPlayerData*, good during the post.
struct TournamentNotifications {
    static constexpr const char* TOURNAMENT_STATE_WAS_CHANGED = "ts:stateWasChanged";  // with the EnumTournamentState
    static constexpr const char* TOURNAMENT_DATA_WAS_UPDATED = "ts:DataWasUpdated";
    static constexpr const char* TOURNAMENT_OUT = "ts:out";  // with the entry
    static constexpr const char* TOURNAMENT_JOIN = "ts:join";
    static constexpr const char* PLAYER_CAN_BE_OUT = "ts:canBeOut";  // with the entry
    static constexpr const char* CHANGE_PLAYER_TOURNAMENT_PLACE = "ts:changeTournamentPlace";
    static constexpr const char* TOURNAMENT_LOCK = "ts:tournamentLock";
    static constexpr const char* TOURNAMENT_SCORE_CHANGED = "ts:tournamentScoreChanged";  // with the added points
    static constexpr const char* CONFIGURATION_LOADED = "onGetTournamentData";
};

// --- The configuration

struct RunnedTournmanetData {
    std::string id;
    double startTime = 0, finishTime = 0;  // seconds since 1970
    void Describe(JsonFields& fields);
};

struct TournamentScheduleData {
    int AnnounceCoolDown() const;  // seconds before the start
    int LockCoolDown() const;      // seconds before the finish
    void Describe(JsonFields& fields);

    int d = 0;            // the weekday of the start; 0 is Sunday
    int h = 0, zone = 0;  // its hour in UTC is h - zone
    int duration = 0;     // seconds

private:
    int _announceCoolDown = 0, _lockCoolDown = 0;
};

struct TournamentRewardData {
    std::string entry;                // the welcome gift
    std::vector<std::string> finish;  // the first place's first
    JSON_FIELDS(entry, finish)
};

struct TournamentExperienceConfigs {
    bool showWelcomeDialogAfterUnlock = false, showWelcomeDialogAfterFirstOpen = false;
    int visibleLevel = 0;  // from which the lobby shows the tournament as locked
    JSON_FIELDS(showWelcomeDialogAfterUnlock, showWelcomeDialogAfterFirstOpen, visibleLevel)
};

struct CrownsConfigData {
    int MaxCrownPoints() const { return levels.empty() ? 0 : levels.back(); }
    int MaxCrownLevel() const { return static_cast<int>(levels.size()); }
    int CrownPointsReward(int tournamentPlace) const;  // the first place is 0
    int CrownLevel(int crownPoints) const;             // the first crown is 0; below it, -1
    int GetCrownCountByPoints(int crownPoints) const;  // below the first crown -1, not 0

    std::vector<int> rewards;  // crown points, the first place's first
    std::vector<int> levels;   // the points that each crown takes, ascending
    JSON_FIELDS(rewards, levels)
};

// An answer of the back end. An empty error means success.
struct ITournamentResponse {
    const std::string& ResponseError() const { return error; }
    std::string error;
};

struct EmptyResponseData : ITournamentResponse {
    JSON_FIELDS(error)
};

struct TournamentResponseData : ITournamentResponse {
    std::optional<RunnedTournmanetData> runned;
    TournamentRewardData reward;
    TournamentScheduleData schedule;
    TournamentExperienceConfigs experience;
    std::optional<CrownsConfigData> crowns;
    int unlockLevel = TournamentConstants::UNLOCK_LEVEL;
    std::string seasons;  // the title data's list of them, as it is by now
    void Describe(JsonFields& fields);
};

struct TournamentAbTestVariables {
    void LoadVariables();
    bool TurnedOn() const { return TournamentConfigID != TournamentAbGlossary::DEFAULT_TOURNAMENT; }
    bool WithCrowns() const { return CrownsConfigID != TournamentCrownsGlossary::DEFAULT_CROWNS; }

    std::string TournamentConfigID = TournamentAbGlossary::DEFAULT_TOURNAMENT;
    std::string CrownsConfigID = TournamentCrownsGlossary::DEFAULT_CROWNS;
    std::string ExperienceConfigID = TournamentAbGlossary::DEFAULT_EXPERIENCE;
    std::string RewardsConfigID = TournamentAbGlossary::DEFAULT_REWARDS;
};

// --- The players

struct TournamentParticipantInfo {
    PlayerPortrait GetPortrait() const;  // the plain one if it is damaged
    void SetPortrait(const PlayerPortrait& portrait);
    void Describe(JsonFields& fields);

    std::string avatar;  // a Facebook id, or empty
    std::string name;    // typed by a player: show it plainly
    int league = 1, crownPoints = 0;
    std::string portraitJson;

private:
    mutable std::shared_ptr<const PlayerPortrait> _cachedPortrait;
};

// A row of the leaderboard. The player's own has PlayFabManager::PlayFabId().
struct TournamentParticipantData {
    std::string id;
    TournamentParticipantInfo info{};
    int score = 0;
    std::string canBeReward{};  // what its present place would win
    JSON_FIELDS(id, info, score)
};

using Participants = std::vector<TournamentParticipantData>;

// The player's entry in the tournament that they joined last.
struct TournamentPlayerData {
    bool IsJoined() const { return score != 0 && place == 0; }
    int TempPlace() const { return place != 0 ? place : _tempPlace; }
    void SetTempPlace(int value) { _tempPlace = value; }
    void Describe(JsonFields& fields);

    std::string id, groupId;
    int score = 0;
    TournamentParticipantInfo info;
    std::string segment;
    std::string reward;  // won and not collected
    int place = 0;       // the final one; 0 until there is one
    std::optional<std::string> ab;
    std::string crownsSeason;
    Participants participants;  // the best first

private:
    int _tempPlace = 0;
};

// One game's points, until the back end has them. It counts them once for each `reportId`.
struct SavedPoints {
    std::string reportId, tournamentId;
    int points = 0;
    UtcTime playedAt{}, lapsesAt{};
    JSON_FIELDS(reportId, tournamentId, points, playedAt, lapsesAt)
};

struct AddingTournamentScoreData {
    int lastAddingScore = 0;
    std::vector<SavedPoints> savedScore;  // the oldest first
};

// --- The current tournament

class TournamnetIntroData {
public:
    TournamnetIntroData();
    bool CanBeShownIntro() const;
    void UpdateNextIntroShow(UtcTime date);

private:
    UtcTime _lastTournamnetFinishDate;
};

class ITournamentData {
public:
    virtual ~ITournamentData() = default;

    virtual std::string TournamentID() const = 0;  // empty while none runs
    virtual UtcTime StartDate() const = 0;
    virtual UtcTime FinishDate() const = 0;
    virtual UtcTime LockDate() const = 0;
    virtual EnumTournamentState State() const = 0;
    virtual int UnlockLevel() const = 0;
    virtual const Tournament::TournamentExperienceConfigs& TournamentExperienceConfigs() const = 0;
};

// The one that runs, or else the next one of the schedule.
class TournamentData : public ITournamentData {
public:
    struct Dates {
        UtcTime announce, start, lock, finish;
    };

    explicit TournamentData(const TournamentResponseData& response);

    std::string TournamentID() const override { return runned ? runned->id : ""; }
    UtcTime AnnounceDate() const { return dates.announce; }
    UtcTime StartDate() const override { return dates.start; }
    UtcTime FinishDate() const override { return dates.finish; }
    UtcTime LockDate() const override { return dates.lock; }
    EnumTournamentState State() const override { return state; }
    int UnlockLevel() const override { return unlockLevel; }
    const Tournament::TournamentExperienceConfigs& TournamentExperienceConfigs() const override {
        return tournamentExperience;
    }

    void IntroWasShown() { introData.UpdateNextIntroShow(FinishDate()); }
    std::string ToString() const;

    Dates dates;
    EnumTournamentState state = EnumTournamentState::activate;
    std::optional<RunnedTournmanetData> runned;
    TournamentScheduleData schedule;
    TournamentRewardData reward;
    TournamnetIntroData introData;
    Tournament::TournamentExperienceConfigs tournamentExperience;
    std::optional<CrownsConfigData> crowns;
    int unlockLevel;
};

}  // namespace Tournament
