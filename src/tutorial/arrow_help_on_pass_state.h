#pragma once

enum class StateHelperInGame { none, wait, show };

// Points at the next card to pass when a new player hesitates. Nothing enables it for a player past the first games.
class ArrowHelpOnPassState {
public:
    void SetState(StateHelperInGame newState) { state = newState; }

    bool isEnable = false;
    StateHelperInGame state = StateHelperInGame::none;
};
