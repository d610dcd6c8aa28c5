#pragma once

#include "lobby/lobby_model.h"
#include "ui/widgets/presenters.h"

class LobbyView : public ComponentView {
public:
    Ref<Canvas> canvas;
    Ref<SceneObject> parentForLobby;
};

// The lobby offers no choice, and sends the player straight on to the table: at the start to the saved game, if there
// is one; after leaving a game, to a new one.
class LobbyPresenter : public BasePresenter<LobbyModel, LobbyView> {
public:
    void HidePlayButton() { _playButtonShown = false; }
    void ShowPlayButton() { _playButtonShown = true; }
    bool IsPlayButtonShown() const { return _playButtonShown; }

private:
    void OnSetup() override;

    bool _playButtonShown = true;
};
