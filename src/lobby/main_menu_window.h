#pragma once

#include "lobby/window_models.h"
#include "ui/widgets/presenters.h"

class MainMenuWindowView : public ComponentView {};

// The menu over the lobby or the table. The window manager opens and closes it.
class MainMenuWindowPresenter : public BasePresenter<MainMenuWindowModel, MainMenuWindowView> {
public:
    MainMenuWindowPresenter(std::string_view /*version*/, std::string_view /*playFabId*/) {}

    bool IsViewExist() const { return static_cast<bool>(_view); }
    void CloseMenu() {
        if (_model->CloseCallback) _model->CloseCallback();
        if (_view) _view->Object().Destroy();
    }
};
