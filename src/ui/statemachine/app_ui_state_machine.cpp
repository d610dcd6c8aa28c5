#include "ui/statemachine/app_ui_state_machine.h"

#include "table/game_instance_manager.h"
#include "ui/statemachine/screen_states.h"
#include "ui/statemachine/ui_view_groups.h"

namespace {

// In the order of eUIView.
template <class... Screens>
std::vector<Ref<UiViewState>> AddScreens(SceneObject& root) {
    static_assert(sizeof...(Screens) == static_cast<int>(eUIView::UndoState));
    int view = 0;
    return {root.AddChild(EnumName(static_cast<eUIView>(++view))).Add<Screens>()...};
}

}  // namespace

AppUIStateMachine& AppUIStateMachine::Create(Ref<SceneObject> parent) {
    SceneObject& root = SceneObject::Create("AppUIStateMachine", std::move(parent));
    auto& machine = root.Add<AppUIStateMachine>();
    machine.uiGroups = &UIViewGroupDatabaseAsset::Standard();
    machine.States =
        AddScreens<AreaTitleState, BackgroundState, CollectionState, ContinueWindowState, GameEndRewardState,
                   GameEndScreenState, GameScoreState, GameTutorialIntroState, GameTutorialMessageState,
                   GoldenHandState, NavbarState, PassState, PauseButtonState, PauseMenuState, PlayState, RoundEndState,
                   RoundStartState, SettingsMenuState, TitleState, TutorialFingerState, UndoState>(root);
    return machine;
}

void AppUIStateMachine::Initialize() {
    UiViewStateMachine::Initialize();
    for (const eUIView view : EnumValues<eUIView>()) GetState(view)->View = view;

    using Bus = Hearts::NotificationManager;
    Bus::AddObserverToEvent(UIEvents::OnUIViewGroupPushRequest, this, &AppUIStateMachine::OnPushRequest);
    Bus::AddObserverToEvent(UIEvents::OnUIViewGroupAdvanceRequest, this, &AppUIStateMachine::OnAdvanceRequest);
    Bus::AddObserverToEvent(UIEvents::OnUIViewGroupRemoveRequest, this, &AppUIStateMachine::OnRemoveRequest);
    Bus::AddObserverToEvent(UIEvents::OnRateUsSeenThisLaunch, this,
                            [](Sender, const EventArgs&) { rateUsSeenThisLaunch = true; });

    const Ref<GameInstanceManager> games = GameInstanceManager::Instance();
    games->OnSceneLoaded.Add(this, [] { OnUIChangePostSceneLoad->Invoke(); });
    games->OnLoadTemplates.Add(this, [this] { LoadCanvasView(true); });
    games->OnUnloadTemplates.Add(this, &AppUIStateMachine::Unload);
}

Ref<UiViewState> AppUIStateMachine::GetState(eUIView view) {
    return view == eUIView::Root ? Ref<UiViewState>(this) : States.at(static_cast<int>(view) - 1);
}

std::vector<Ref<UiViewState>> AppUIStateMachine::GetStatesFromGroup(eUIViewGroup viewGroup, bool isRemoving) {
    std::vector<Ref<UiViewState>> states;
    if (viewGroup == eUIViewGroup::None) return states;
    const auto& group = uiGroups->groupData.at(static_cast<int>(viewGroup) - 1);
    for (const eUIView view : group->GetViews(isRemoving)) states.push_back(GetState(view));
    return states;
}

StateMachineCommandArgs AppUIStateMachine::Command(const UITransitionEventArgs& request, eUIViewGroup group,
                                                   bool isRemoving) {
    return {GetStatesFromGroup(group, isRemoving), GetState(request.ViewContext), request.ViewGroupContext,
            isRemoving ? request.ViewGroupContext : group, request.Funcs};
}

void AppUIStateMachine::OnPushRequest(Sender, const UITransitionEventArgs& request) {
    PushState(Command(request, request.UIViewGroupTarget, false));
}

void AppUIStateMachine::OnAdvanceRequest(Sender, const UITransitionEventArgs& request) {
    AdvanceState(Command(request, request.ViewGroupContext, true), Command(request, request.UIViewGroupTarget, false));
}

void AppUIStateMachine::OnRemoveRequest(Sender, const UITransitionEventArgs& request) {
    RemoveState(Command(request, request.UIViewGroupTarget, true));
}
