#pragma once

#include "engine/core.h"

class IStatisticsManager;
class IUserInfo;
class IWindowManager;
class TutorialManager;

class ISceneManager {
public:
    virtual ~ISceneManager() = default;
    // Returns at once. The callback, if any, comes in the new scene's first frame, after its OnFirstFrame calls.
    // Of loads that overlap, only the one that was asked for last takes place; the others never call back.
    virtual void LoadScene(const std::string& nameScene, Callback onCompletedLoad) = 0;
};

// Changes between the lobby and the table. Both wait for the splash screen's bar to fill, if that is still under way.
class HeartsSceneManager : public ISceneManager, public Trackable {
public:
    void Initialize(ISceneManager& sceneManager, IWindowManager& windowManager, IUserInfo& userInfo,
                    TutorialManager& tutorialManager, IStatisticsManager& statisticsManager);

    void LoadScene(const std::string& nameScene, Callback onCompletedLoad) override;
    // Gives the login and the tournaments a moment to settle, then loads and shows the lobby either way.
    void LoadLobby(Callback callback = {});
    // For the game that GameData describes.
    void LoadGameScene(Callback callback = {});
    void LoadTutorialGameScene(Callback callback = {});

    float tournamentWaitTime = 5;

private:
    unsigned BeginLoad();
    Routine IEnumLoadScene(unsigned load, std::string nameScene, Callback onCompletedLoad);
    Routine IEnumLoadLobby(Callback callback);

    Ref<ISceneManager> _sceneManager;
    Ref<IWindowManager> _windowManager;
    Ref<IUserInfo> _userInfo;
    Ref<TutorialManager> _tutorialManager;
    Ref<IStatisticsManager> _statisticsManager;
    unsigned _lastLoad = 0;
    bool _loading = false, _overtaking = false;
};
