#pragma once

#include "engine/core.h"

class HeartsSceneManager;
class IStatisticsManager;
class NetCheckerManager;
class TutorialManager;
class WindowManager;

// Decides what the player sees first. Nobody signs in, so that is the lobby, without a wait for a login.
class AuthorizationService : public Trackable {
public:
    void Initialization(TutorialManager&, WindowManager& windowManager, HeartsSceneManager& heartsSceneManager,
                        NetCheckerManager&, IStatisticsManager&);
    Routine Start();

private:
    Ref<HeartsSceneManager> _heartsSceneManager;
    Ref<WindowManager> _windowManager;
};
