/*
 * Joins a screen's state to a view that arrives later or not at all. LoadCanvasView asks for it,
 * Attach takes it in and UnloadCanvasView destroys it. Before Attach and after the unload
 * viewObject is empty, so the methods that forward to it check it first.
 */
#include "ui/statemachine/ui_view_state.h"

#include "table/template_manager.h"
#include "ui/views/ui_view.h"

Routine UiViewOwnerState::OnEnter(StateMachineCommandArgs args) {
    CurrentViewContext = args.ViewContext;
    // The state's own entry comes before the view's. OnExit turns this round, so the view's
    // routines run between the two.
    co_await UiViewState::OnEnter(args);
    if (viewObject) {
        co_await viewObject->OnEnter(args);
    } else {
        co_await NextFrame{};
    }
}

void UiViewOwnerState::OnUpdate(float deltaTime) {
    if (viewObject) viewObject->OnUpdate(deltaTime);
}

Routine UiViewOwnerState::OnExit(StateMachineCommandArgs args) {
    // A view that fails on its way out must still leave the screen.
    try {
        if (viewObject) {
            co_await viewObject->OnExit(args);
        } else {
            co_await NextFrame{};
        }
    } catch (...) {
        Log::Exception("the exit of " + Object().Path());
        if (viewObject) viewObject->MarkMoved(false);
    }
    co_await UiViewState::OnExit(args);
}

void UiViewOwnerState::LoadCanvasView(bool) {
    if (TemplateType() == NoTemplate) return;
    const Ref<TemplateManager> templates = TemplateManager::Instance();
    if (templates->HasTemplate(TemplateType()))
        templates->RequestTemplate(TemplateType(), Vec3(), Quat(), Bind(this, &UiViewOwnerState::Attach));
}

void UiViewOwnerState::Attach(SceneObject& object) {
    // The view gets its parent before Initialize, but its state and View only afterwards, so
    // Initialize can't count on those two. OnViewObjectLoaded comes last and finds them set.
    viewObject = object.Get<UIView>();
    object.SetParent(Object());
    viewObject->Initialize();
    viewObject->SetStateObject(this);
    viewObject->View = View;
    OnViewObjectLoaded();
}

void UiViewOwnerState::UnloadCanvasView(bool) {
    if (!viewObject) return;
    Guard("the end of a view", [this] { viewObject->Uninitialize(); });
    // The member is empty before Destroy is called, so a further unload returns at the check
    // above.
    std::exchange(viewObject, nullptr)->Object().Destroy();
}

void UiViewOwnerState::SetViewContext(Ref<UiViewState> stateObject, eUIViewGroup viewGroupContext,
                                      eUIViewGroup currentViewGroup) {
    CurrentViewContext = stateObject;
    CurrentViewGroupContext = viewGroupContext;
    if (viewObject) viewObject->SetViewContext(stateObject, viewGroupContext, currentViewGroup);
}

void UiViewOwnerState::SetSortOrder(int sortOrder) {
    // Relies on callers going from the lowest order to the highest, since each call puts its
    // object last among its siblings.
    Object().SetAsLastSibling();
    if (viewObject) viewObject->SetSortOrder(sortOrder);
}
