#pragma once

#include "engine/core.h"

// The lobby, as dialogs and windows reach it through WindowManager::LobbyPresenter. It has no view.
class LobbyPresenter : public Trackable {
public:
    void HidePlayButton() { _playButtonShown = false; }
    void ShowPlayButton() { _playButtonShown = true; }
    bool IsPlayButtonShown() const { return _playButtonShown; }

private:
    bool _playButtonShown = true;
};
