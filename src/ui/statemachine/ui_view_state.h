#pragma once

#include "table/template_types.h"
#include "ui/statemachine/scene_object_state.h"

class UIView;

// One screen in a screen state machine.
class UiViewState : public SceneObjectStateYieldable {
public:
    virtual void LoadCanvasView(bool /*loadChildren*/) {}
    virtual void OnViewObjectLoaded() {}
    virtual void UnloadCanvasView(bool /*unloadChildren*/) {}
    virtual void SetViewContext(Ref<UiViewState> /*stateObject*/, eUIViewGroup /*viewGroupContext*/,
                                eUIViewGroup /*currentViewGroup*/) {}
    virtual void SetSortOrder(int /*sortOrder*/) {}

    eUIView View = eUIView::Root;
    Ref<UiViewState> CurrentViewContext;
    eUIViewGroup CurrentViewGroupContext = eUIViewGroup::None;
};

// A screen that loads its view from a template and passes everything on to it. Where there is no such template, it
// only switches its own object.
class UiViewOwnerState : public UiViewState {
public:
    static constexpr eTemplateTypes NoTemplate{};

    virtual eTemplateTypes TemplateType() const { return NoTemplate; }
    Ref<UIView> ViewObject() const { return viewObject; }

    Routine OnEnter(StateMachineCommandArgs args) override;
    void OnUpdate(float deltaTime) override;
    Routine OnExit(StateMachineCommandArgs args) override;
    // Only asks for the view, which arrives when the template manager's queue is served.
    void LoadCanvasView(bool loadChildren) override;
    void UnloadCanvasView(bool unloadChildren) override;
    void SetViewContext(Ref<UiViewState> stateObject, eUIViewGroup viewGroupContext,
                        eUIViewGroup currentViewGroup) override;
    void SetSortOrder(int sortOrder) override;

private:
    void Attach(SceneObject& object);

    Ref<UIView> viewObject;
};

// The screen of the view class T, which needs to be complete only where ViewObject is called.
template <class T, eTemplateTypes Type>
class UiViewStateOf : public UiViewOwnerState {
public:
    eTemplateTypes TemplateType() const override { return Type; }
    Ref<T> ViewObject() const { return UiViewOwnerState::ViewObject().template As<T>(); }
};
