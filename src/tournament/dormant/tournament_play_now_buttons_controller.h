#pragma once

#include "engine/core.h"

// Shows one of two things: buttons that start a game while that would count, else a prompt to go on.
class TournamentPlayNowButtonsController : public Component {
public:
    TournamentPlayNowButtonsController(SceneObject& playNowButtons, SceneObject& prompt);
    void OnCreated() override;
    void OnActivated() override { UpdateState(); }

private:
    void UpdateState();

    Ref<SceneObject> playNowButtonsContainer, tapToContinue;
};
