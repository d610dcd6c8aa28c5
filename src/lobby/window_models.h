#pragma once

#include "engine/core.h"
#include "foundation/audio/sound_data.h"

class IWindowManager;
class NetCheckerManager;

struct BaseWindowModel {
    std::string typeView;  // the window's template
    Ref<SceneObject> parent;
    std::string typeWindowInfoModel;  // the template of the information window that it may open
    Ref<NetCheckerManager> netCheckerManager;
    Ref<IWindowManager> windowManager;
    SoundData soundData;
};

struct MainMenuWindowModel : BaseWindowModel {
    Callback actionForfeit, actionGoLobby, CloseCallback;
};

struct InfoWindowModel : BaseWindowModel {
    std::string bodyStr;
    Callback action;  // after OK
};
