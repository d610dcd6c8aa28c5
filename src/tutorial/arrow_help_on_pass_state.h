#pragma once

#include "engine/core.h"

enum class StateHelperInGame { none, show, wait };

// Points at the next card to pass when a new player hesitates. Any touch hides it and starts the wait anew.
class ArrowHelpOnPassState : public Trackable {
public:
    // For the next game scene, and no other.
    void Enable();
    void SetState(StateHelperInGame newState);

    bool isEnable = false;
    StateHelperInGame state = StateHelperInGame::none;

    static inline Global<float> timeWaitShowArrowOnCards{3};  // seconds; the debug console changes it

private:
    Routine WaitForTable();
    void Update();
    static void Show();
    static void Hide();
    static void FindNeedCardForArrow(int currentRound);

    float currentTime = 0;
    int countCardSelectedOnPassState = 0;
};
