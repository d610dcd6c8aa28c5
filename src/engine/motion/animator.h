#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/program.h"
#include "engine/motion/clip.h"

namespace engine {

class Animator;
class AnimatorState;

// Code that belongs to a state. Every enter is followed by its exit, unless the animator is destroyed first.
class StateBehaviour {
public:
    virtual ~StateBehaviour() = default;
    virtual void OnStateEnter(Animator& /*animator*/, const AnimatorState& /*state*/) {}
    virtual void OnStateExit(Animator& /*animator*/, const AnimatorState& /*state*/) {}
};

class AnimatorState {
public:
    AnimatorState(std::string name, std::optional<Clip> clip) : clip(std::move(clip)), _name(std::move(name)) {}

    // Goes on to that state when the clip is over and no transition applies. Without one, the last pose is held.
    AnimatorState& Then(std::string state);
    // Plays at the speed that this float parameter has, 1 until it is set.
    AnimatorState& SpeedFrom(std::string parameter);
    AnimatorState& OnEnter(Callback call);
    AnimatorState& OnExit(Callback call);
    template <std::derived_from<StateBehaviour> T, class... Args>
    AnimatorState& Add(Args&&... args) {
        _behaviours.push_back(std::make_unique<T>(std::forward<Args>(args)...));
        return *this;
    }

    const std::string& Name() const { return _name; }
    int NameHash() const;
    float Length() const { return clip ? clip->Length() : 0; }

    std::optional<Clip> clip;

private:
    friend class Animator;
    std::string _name, _next, _speedParameter;
    std::vector<std::unique_ptr<StateBehaviour>> _behaviours;
};

// Taken as soon as all that it asks for holds.
class AnimatorTransition {
public:
    AnimatorTransition(std::string from, std::string to) : _from(std::move(from)), _to(std::move(to)) {}

    AnimatorTransition& On(std::string trigger);  // uses the trigger up
    AnimatorTransition& If(std::string parameter, float value = true);
    AnimatorTransition& AfterClip();

private:
    friend class Animator;
    std::string _from, _to, _trigger;
    std::vector<std::pair<std::string, float>> _conditions;
    bool _afterClip = false;
};

// Plays one of its states at a time, beginning with the first that was added:
//     animator.AddState("Idle");
//     animator.AddState("Bob", Clip().Y(card, {{0, 0}, {0.1f, 30}, {0.3f, 0}}).Event(0.3f, "Landed")).Then("Idle");
//     animator.Go("Idle", "Bob").On("Bob");
// A state is entered at its time 0 and left in the next frame at the earliest. However long a frame is, every clip
// event fires, in order. Disabling the animator freezes it, also from within an event.
// On an inactive object it only plays out what it has begun, so that no report is lost; triggers wait. Once that is
// done, the next activation starts it over.
class Animator : public Component {
public:
    // As the origin of a transition. One that would lead to the state at hand only uses its trigger up.
    static constexpr const char* AnyState = "";

    static int StringToHash(std::string_view name);

    AnimatorState& AddState(std::string name, std::optional<Clip> clip = std::nullopt);
    AnimatorState& State(std::string_view name);  // throws if there is none
    // Of those that apply, the one added first is taken.
    AnimatorTransition& Go(std::string from, std::string to);

    // A trigger stays set until a transition uses it up. What was never set is false or 0.
    void SetTrigger(std::string_view name) { SetBool(name, true); }
    void ResetTrigger(std::string_view name) { SetBool(name, false); }
    void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
    void SetInteger(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetFloat(std::string_view name, float value);
    bool GetBool(std::string_view name) const { return Parameter(name, 0) != 0; }
    float GetFloat(std::string_view name) const { return Parameter(name, 0); }

    // Leaves the state at hand and enters this one inside the call; while inactive, at the next activation.
    // An unknown name is logged.
    void Play(std::string_view state);
    // To that share of the clip at hand. Events before it are passed over; those from there on are still to come.
    void JumpTo(float normalizedTime);

    const AnimatorState* CurrentState() const { return _state; }  // none before the first activation
    bool IsIn(std::string_view state) const { return _state && _state->Name() == state; }

    void OnCreated() override;
    void OnActivated() override;
    void OnDeactivated() override;

    TimeBase timeBase = TimeBase::Game;
    float speed = 1;

private:
    static void AdvanceAll();
    static const FrameStep frameStep;

    float Parameter(std::string_view name, float unset) const;
    AnimatorState* Find(std::string_view name);
    void Advance();
    void Enter(AnimatorState& state);
    void Report(AnimatorState& state, void (StateBehaviour::*call)(Animator&, const AnimatorState&));
    bool PlayFor(double seconds);
    void Pose(double time);
    bool Applies(const AnimatorTransition& transition) const;
    void TakeTransition();
    bool IsPlayingOut() const;

    std::deque<AnimatorState> _states;
    std::deque<AnimatorTransition> _transitions;
    std::map<std::string, float, std::less<>> _parameters;

    AnimatorState* _state = nullptr;
    AnimatorState* _opening = nullptr;  // to be entered at the next step
    double _time = 0;
    std::size_t _nextEvent = 0;
    std::int64_t _enteredInFrame = 0;
    unsigned _course = 0;  // changes with every enter and jump, which is how a callback's interference is noticed
    bool _clipOver = false, _hidden = true;
};

}  // namespace engine
