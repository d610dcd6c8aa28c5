#pragma once

#include <vector>

#include "ui/statemachine/ui_view_state_machine.h"

struct UIViewGroupDatabaseAsset;

// The table's screen machine. It carries out the push, advance and remove requests of UIEvents, and loads and unloads
// the views when the GameInstanceManager says so. All its subscriptions end with its scene.
class AppUIStateMachine : public UiViewStateMachine {
public:
    // A new object with the machine, and all screens below it. Initialize is still to be called.
    static AppUIStateMachine& Create(Ref<SceneObject> parent = nullptr);

    // The views of a requested game have been loaded.
    static inline Global<Event<>> OnUIChangePostSceneLoad;
    static inline Global<bool> rateUsSeenThisLaunch;

    bool IsInitiallyDisabled() const override { return false; }
    void Initialize() override;
    void Unload() { UnloadCanvasView(true); }
    void OnFrame() override { UpdateStateMachine(Clock::DeltaTime()); }

    Ref<UiViewState> GetState(eUIView view);
    std::vector<Ref<UiViewState>> GetStatesFromGroup(eUIViewGroup viewGroup, bool isRemoving);

private:
    StateMachineCommandArgs Command(const UITransitionEventArgs& request, eUIViewGroup group, bool isRemoving);
    void OnPushRequest(Sender sender, const UITransitionEventArgs& request);
    void OnAdvanceRequest(Sender sender, const UITransitionEventArgs& request);
    void OnRemoveRequest(Sender sender, const UITransitionEventArgs& request);

    const UIViewGroupDatabaseAsset* uiGroups = nullptr;
};
