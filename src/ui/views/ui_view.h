#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/motion/tween.h"
#include "ui/statemachine/state_behaviours.h"
#include "ui/statemachine/state_machine_command_args.h"

namespace engine {
class Button;
class Camera;
class Canvas;
class Image;
}  // namespace engine

// The base of every screen's view. Its state creates it from a template, calls Initialize and SetStateObject, and from
// then on enters and exits it; an override of a routine runs the base's within its own. A template sets it up with
//     view.canvases = {root.Add<Canvas>()};
//     view.AnimateWith(PopIn(panel), PopOut(panel));
// Without an animator it comes and goes at once, and none of the four OnMove calls is made.
class UIView : public Component,
               public IUIViewAnimationHandler,
               public IEnterExitAnimationHandler,
               public ICustomFrameAnimationHandler {
public:
    static constexpr float ParticleCameraDepthOffset = -0.5f;
    static constexpr const char* MoveInAnimatorTrigger = "MoveIn";
    static constexpr const char* MoveOutAnimatorTrigger = "MoveOut";

    // Gives it the stock animator of views, with these two clips.
    Animator& AnimateWith(Clip moveIn, Clip moveOut);
    // Puts its canvases on a UI camera of its own.
    void DrawAtDepth(float depth);

    virtual bool HasMoveInAnimation() const { return true; }
    virtual bool HasMoveOutAnimation() const { return true; }
    virtual bool NeedSortOrder() const { return true; }  // false where the UI camera keeps its own depth

    virtual void Initialize();
    virtual void Uninitialize() {}
    virtual void SetStateObject(Ref<UiViewState> /*stateObject*/) {}
    virtual void SetViewContext(Ref<UiViewState> stateObject, eUIViewGroup viewGroupContext,
                                eUIViewGroup currentViewGroup);
    virtual void SetSortOrder(int sortOrder);

    // These two end when the move has begun and nothing animates any more.
    virtual Routine OnEnter(StateMachineCommandArgs args);
    virtual Routine OnExit(StateMachineCommandArgs args);
    virtual void OnUpdate(float /*deltaTime*/) {}  // only while it is the top screen

    bool GetAnimatorBool(std::string_view name) const { return animator->GetBool(name); }
    void SetAnimatorBool(std::string_view name, bool value) { animator->SetBool(name, value); }
    void SetAnimatorFloat(std::string_view name, float value) { animator->SetFloat(name, value); }
    void ResetAnimatorTrigger(std::string_view name) { animator->ResetTrigger(name); }
    void ResetAndSetAnimatorTrigger(std::string_view name);
    void PlayAnimation(std::string_view stateName) { animator->Play(stateName); }
    float GetCurrentStateLength() const;
    // For a state that carries an EnterExitStateBehaviour. The first callback for a state and type wins.
    void AddCustomAnimationEventCallback(const std::string& stateName, AnimationUpdateType updateType,
                                         Callback callback);
    bool IsAnimating() const;
    Routine WaitOnAnimations(bool waitOn);  // until IsAnimating is `waitOn`, or the view is gone

    void SetCameraDepht(int depth);
    void SetFadeBackImage(bool isFade, bool isFast);

    static void Log(std::string message) { engine::Log::Info(std::move(message)); }
    template <class... Args>
    static void LogFormat(std::string_view format, const Args&... args) {
        Log(Format(format, args...));
    }

    std::map<UIViewAnimationType, AnimationData>& UIViewAnimationData() override { return _moves; }
    std::map<int, AnimationData>& EnterExitAnimationData() override { return _customAnimations; }
    Component& HostComponent() override { return *this; }

    eUIView View = eUIView::Root;
    Ref<UiViewState> CurrentViewContext;                        // the screen that asked for the latest change
    eUIViewGroup CurrentViewGroupContext = eUIViewGroup::None;  // and its group
    eUIViewGroup CurrentViewGroup = eUIViewGroup::None;

    // Set by the template; each may be absent.
    Ref<Animator> animator;
    std::vector<Ref<Canvas>> canvases;
    Ref<Camera> uiCamera, particleCamera;
    Ref<Image> backFadeImg;

protected:
    // These two end as soon as the animation has begun.
    virtual Routine MoveIn() { return Move(true); }
    virtual Routine MoveOut() { return Move(false); }
    virtual void OnMoveInEnter() {}
    virtual void OnMoveInExit() { MarkMoved(true); }
    virtual void OnMoveOutEnter() {}
    virtual void OnMoveOutExit() { MarkMoved(false); }

    bool isMovedIn = false, isMovedOut = false;

private:
    friend class UiViewOwnerState;

    Routine Move(bool in);
    void MarkMoved(bool in);

    std::map<UIViewAnimationType, AnimationData> _moves;
    std::map<int, AnimationData> _customAnimations;
    Tween fadeTween;
    int currentDepth = 0;
};

namespace AnimatorExtensions {
void ResetAndSetTrigger(Animator& animator, std::string_view trigger);
}

// Keeps a button disabled while input is locked. Its owner calls Initialize and Uninitialize.
class UIViewButton : public Component {
public:
    explicit UIViewButton(Ref<engine::Button> button) : button(std::move(button)) {}

    const Ref<engine::Button>& Button() const { return button; }
    void Initialize();
    void Uninitialize();

private:
    void OnLockInput(Sender sender, const LockInputEventArgs& args);

    Ref<engine::Button> button;
};
