#pragma once

#include <vector>

#include "ui/statemachine/ui_events.h"

class UiViewState;

// One change of screens, as every hook gets it.
struct StateMachineCommandArgs {
    std::vector<Ref<UiViewState>> States;                // to push or remove, in the order of the request
    Ref<UiViewState> ViewContext;                        // the screen that asked
    eUIViewGroup ViewGroupContext = eUIViewGroup::None;  // and its group
    eUIViewGroup CurrentViewGroup = eUIViewGroup::None;  // the group that this change shows
    std::vector<RoutineFactory> Funcs;                   // run one after another when the change is over
};
