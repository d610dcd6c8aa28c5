#pragma once

#include "foundation/core/singletons.h"
#include "game/model/hearts_data_model.h"
#include "game/rules/powerup_data.h"
#include "table/cards/card_list.h"

class GoldenHandData;
class HeartsGame;
class LevelInfo;
struct Notification;
struct LeagueProgressNotification;
struct UserAIData;

class GameRequest {
public:
    explicit GameRequest(::HeartsDataModel model) : heartsDataModel(std::move(model)) {}
    const ::HeartsDataModel& HeartsDataModel() const { return heartsDataModel; }

private:
    ::HeartsDataModel heartsDataModel;
};

// Builds, drives and ends the scene's one game.
class GameInstanceManager : public Singleton<GameInstanceManager> {
public:
    static constexpr const char* HumanPlayerDisplayName = "Player";
    static constexpr const char* UPDATE_HAND_VISUAL_KEY = "UpdateHandVisualKey";  // on the string bus

    GameInstanceManager();
    ~GameInstanceManager() override;

    static HeartsGame* RunningGame();  // null without a game, or without a manager
    static bool IsActiveGameFirstGame();
    static bool IsActiveGameSecondGame();
    static bool IsActiveGameTutorial() { return IsActiveGameFirstGame() || IsActiveGameSecondGame(); }
    static const HeartsDataModelAsset& HeartsLocalGameData();
    static const HeartsDataModelAsset& HeartsLocalGameOneData();
    static const HeartsDataModelAsset& HeartsLocalGameTwoData();
    static void DeleteSaveGame();  // the command log, not the game that can be resumed
    // Seats without a name get one.
    static std::vector<std::string> GetPlayerNames(std::vector<std::string> currentNames);

    // Before the table announces itself.
    void Initialize();
    void InitDebug();  // logs the game's main events as they come
    void OnFrame() override;
    void OnPauseChanged(bool paused) override;

    // Starts a game of that definition, played to the end score that the lobby asked for.
    void RequestGame(const GameRequest& request);
    // Starts the definition just as it is.
    void StartGame(GameRequest request);
    // These may be called from a handler of the game's own events.
    void EndGame(bool deleteSaveFile);
    void ExitGame() { EndGame(true); }
    void Unload() { EndGame(true); }
    void ReplayGame();

    HeartsGame* CurrentGame() const;
    const std::optional<GameRequest>& LastRequestedGame() const { return lastRequestedGame; }

    const PowerupData& UndoPowerUpData() const { return undoPowerUpData; }
    const PowerupData& GoldenHandPowerUpData() const { return goldenHandPowerUpData; }
    const PowerupData& PointsBlockerPowerUpData() const { return pointsBlockerPowerUpData; }
    // By either of its names. An unknown one is an error, and gives null.
    const PowerupData* GetPowerupData(std::string_view powerupOrItemID) const;

    std::shared_ptr<::GoldenHandData> GoldenHandData;  // unless set, loaded on first use
    std::shared_ptr<UserAIData> HeartsUserAIData;      // held for the computer players; none unless set
    // Every game request raises these in turn, before the game is built; the views are made before the last.
    Event<> OnUnloadTemplates, OnLoadTemplates, OnSceneLoaded;

private:
    struct Match;  // a game, with the rule book and the card moves that it uses

    void OnLevelInfoLoaded(LevelInfo& levelInfo);
    void WhenSceneLoaded();
    void LeagueProgressUpdated(const Notification& notification);
    void AddMedalNotificationFinished();
    Routine DelayedEventAfterReturnToApp();

    const PowerupData undoPowerUpData = PowerupData::Load("undo");
    const PowerupData goldenHandPowerUpData = PowerupData::Load("goldenHand");
    const PowerupData pointsBlockerPowerUpData = PowerupData::Load("pointsBlocker");
    std::unique_ptr<Match> currentGame;
    std::unique_ptr<Match> _endedGame;  // until the next frame: its code may still be on the stack
    std::optional<GameRequest> lastRequestedGame;
    Ref<LevelInfo> loadedLevelInfo;
    std::unique_ptr<LeagueProgressNotification> _lastLeagueProgressNotification;
    CardList _persistentCards;  // made for the first game, used by all
};
