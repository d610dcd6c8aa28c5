#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core.h"
#include "engine/motion/animator.h"

// How an animator tells a component of its own object that a state has begun or ended.

enum class AnimationUpdateType { Enter, Update, Exit };
enum class UIViewAnimationType { MoveIn, MoveOut };

// One animation, as its owner follows it.
class AnimationData {
public:
    using CallbackMap = std::map<AnimationUpdateType, Callback>;

    explicit AnimationData(std::string name, CallbackMap callbacks = {})
        : name(std::move(name)), callbacks(std::move(callbacks)) {}

    const std::string& Name() const { return name; }
    bool IsAnimating() const { return isAnimating; }
    const CallbackMap& Callbacks() const { return callbacks; }

    void SetIsAnimating(bool animating) { isAnimating = animating; }
    void AddCallback(AnimationUpdateType updateType, Callback callback);  // throws if that type has one

private:
    std::string name;
    bool isAnimating = false;
    CallbackMap callbacks;
};

class IUIViewAnimationHandler {
public:
    virtual ~IUIViewAnimationHandler() = default;
    virtual std::map<UIViewAnimationType, AnimationData>& UIViewAnimationData() = 0;
};

class IEnterExitAnimationHandler {
public:
    virtual ~IEnterExitAnimationHandler() = default;
    virtual std::map<int, AnimationData>& EnterExitAnimationData() = 0;  // by Animator::StringToHash of the state
};

class ICustomFrameAnimationHandler {
public:
    virtual ~ICustomFrameAnimationHandler() = default;
    virtual Component& HostComponent() = 0;
};

// Marks the handler's record as running or not, then calls back. The record and both its entries must be there.
class UIViewStateBehaviour : public StateBehaviour {
public:
    explicit UIViewStateBehaviour(UIViewAnimationType type) : uiViewAnimationType(type) {}
    // Puts one each on the animator's states "MoveIn" and "MoveOut".
    static void AddToMoves(Animator& animator);

    void OnStateEnter(Animator& animator, const AnimatorState&) override;
    void OnStateExit(Animator& animator, const AnimatorState&) override;

private:
    void Report(Animator& animator, AnimationUpdateType update);

    UIViewAnimationType uiViewAnimationType;
    Ref<IUIViewAnimationHandler> uiViewAnimationHandler;
};

// The same for any state, where the handler has a record of it. Only a blocking one marks the record.
class EnterExitStateBehaviour : public StateBehaviour {
public:
    explicit EnterExitStateBehaviour(bool isBlockingAnimation = true) : isBlockingAnimation(isBlockingAnimation) {}

    void OnStateEnter(Animator& animator, const AnimatorState& state) override;
    void OnStateExit(Animator& animator, const AnimatorState& state) override;

private:
    void Report(Animator& animator, const AnimatorState& state, AnimationUpdateType update);

    bool isBlockingAnimation;
    Ref<IEnterExitAnimationHandler> enterExitAnimationHandler;
};

struct CustomFrameEvent {
    std::string methodName;
    int invokeFrame = 0;
};

// On entering, schedules calls of the host's exposed methods. Without a clip, a frame counts as a second.
class CustomFrameStateBehaviour : public StateBehaviour {
public:
    explicit CustomFrameStateBehaviour(std::vector<CustomFrameEvent> events) : events(std::move(events)) {}

    void OnStateEnter(Animator& animator, const AnimatorState& state) override;

private:
    std::vector<CustomFrameEvent> events;
    Ref<ICustomFrameAnimationHandler> customFrameAnimationHandler;
};
