#pragma once

#include "engine/core.h"

class IWindowManager;
class NetCheckerManager;

struct BaseWindowModel {
    std::string typeView;  // the window's template
    Ref<SceneObject> parent;
    std::string typeWindowInfoModel;  // the template of the information window that it may open
    Ref<NetCheckerManager> netCheckerManager;
    Ref<IWindowManager> windowManager;
};

struct MainMenuWindowModel : BaseWindowModel {
    Callback actionForfeit, actionGoLobby, CloseCallback;
};
