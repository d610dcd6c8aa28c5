#include "engine/motion/animator.h"

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/motion/idle.h"

namespace engine {
namespace {

constexpr double kClipRounding = 1e-5;

Global<std::vector<Ref<Animator>>> animators;

class CallbackBehaviour : public StateBehaviour {
public:
    CallbackBehaviour(Callback enter, Callback exit) : _enter(std::move(enter)), _exit(std::move(exit)) {}

    void OnStateEnter(Animator&, const AnimatorState&) override {
        if (_enter) _enter();
    }
    void OnStateExit(Animator&, const AnimatorState&) override {
        if (_exit) _exit();
    }

private:
    Callback _enter, _exit;
};

}  // namespace

AnimatorState& AnimatorState::Then(std::string state) {
    _next = std::move(state);
    return *this;
}

AnimatorState& AnimatorState::SpeedFrom(std::string parameter) {
    _speedParameter = std::move(parameter);
    return *this;
}

AnimatorState& AnimatorState::OnEnter(Callback call) { return Add<CallbackBehaviour>(std::move(call), nullptr); }
AnimatorState& AnimatorState::OnExit(Callback call) { return Add<CallbackBehaviour>(nullptr, std::move(call)); }
int AnimatorState::NameHash() const { return Animator::StringToHash(_name); }

AnimatorTransition& AnimatorTransition::On(std::string trigger) {
    _trigger = std::move(trigger);
    return *this;
}

AnimatorTransition& AnimatorTransition::If(std::string parameter, float value) {
    _conditions.emplace_back(std::move(parameter), value);
    return *this;
}

AnimatorTransition& AnimatorTransition::AfterClip() {
    _afterClip = true;
    return *this;
}

const FrameStep Animator::frameStep(Phase::Animators, AdvanceAll);

void Animator::AdvanceAll() {
    auto& all = *animators;
    std::erase(all, nullptr);
    for (std::size_t i = 0; i < all.size(); ++i)
        if (Animator* animator = all[i].Get()) Guard("an animator", [animator] { animator->Advance(); });
}

int Animator::StringToHash(std::string_view name) { return static_cast<int>(std::hash<std::string_view>()(name)); }

AnimatorState& Animator::AddState(std::string name, std::optional<Clip> clip) {
    return _states.emplace_back(std::move(name), std::move(clip));
}

AnimatorState* Animator::Find(std::string_view name) {
    const auto found = std::ranges::find(_states, name, &AnimatorState::Name);
    return found == _states.end() ? nullptr : &*found;
}

AnimatorState& Animator::State(std::string_view name) {
    if (AnimatorState* state = Find(name)) return *state;
    throw std::invalid_argument(Format("The animator of {0} has no state \"{1}\"", Object().Path(), name));
}

AnimatorTransition& Animator::Go(std::string from, std::string to) {
    return _transitions.emplace_back(std::move(from), std::move(to));
}

void Animator::SetFloat(std::string_view name, float value) {
    if (const auto found = _parameters.find(name); found != _parameters.end()) {
        found->second = value;
    } else {
        _parameters.emplace(name, value);
    }
}

float Animator::Parameter(std::string_view name, float unset) const {
    const auto found = _parameters.find(name);
    return found == _parameters.end() ? unset : found->second;
}

void Animator::Play(std::string_view name) {
    Guard("Animator::Play", [&] {
        AnimatorState& state = State(name);
        if (_hidden) {
            _opening = &state;
        } else {
            Enter(state);
        }
    });
}

void Animator::JumpTo(float normalizedTime) {
    if (!_state || !_state->clip) return;
    ++_course;
    _clipOver = false;
    Pose(Clamp01(normalizedTime) * _state->Length());
    const auto& events = _state->clip->Events();
    _nextEvent = std::ranges::lower_bound(events, _time - kClipRounding, {}, &ClipEvent::time) - events.begin();
}

void Animator::OnCreated() { animators->emplace_back(this); }

// The pose is taken now, so that nothing flashes. The behaviours hear of it at the next step: by then whoever made the
// object has filled it in.
void Animator::OnActivated() {
    if (!std::exchange(_hidden, false)) return;
    if (!_opening && !_states.empty() && !IsPlayingOut()) _opening = &_states.front();
    if (_opening && _opening->clip) _opening->clip->Pose(0);
}

void Animator::OnDeactivated() { _hidden = !Object().ActiveInHierarchy(); }

bool Animator::IsPlayingOut() const {
    if (!_state || (_state->clip && _state->clip->IsLooping())) return false;
    return !_clipOver && (_state->Length() > 0 || !_state->_next.empty());
}

void Animator::Advance() {
    if (!Enabled() || _states.empty() || (_hidden && !IsPlayingOut())) return;
    if (!_hidden && (_opening || !_state)) Enter(_opening ? *_opening : _states.front());
    if (!IsAlive() || !Enabled()) return;

    const bool fresh = _enteredInFrame == Clock::FrameCount();
    const float rate = std::max(0.0f, speed * Parameter(_state->_speedParameter, 1));
    if (!PlayFor(fresh ? 0 : Clock::DeltaTime(timeBase) * rate) || fresh) return;
    TakeTransition();
}

void Animator::Enter(AnimatorState& state) {
    const unsigned course = ++_course;
    _opening = nullptr;
    if (AnimatorState* left = std::exchange(_state, nullptr)) Report(*left, &StateBehaviour::OnStateExit);
    if (course != _course) return;

    _state = &state;
    _enteredInFrame = Clock::FrameCount();
    _nextEvent = 0;
    _clipOver = false;
    if (state.clip && state.clip->IsLooping()) Idle::Wake();
    if (IsAlive()) Pose(0);
    Report(state, &StateBehaviour::OnStateEnter);
}

void Animator::Report(AnimatorState& state, void (StateBehaviour::*call)(Animator&, const AnimatorState&)) {
    for (std::size_t i = 0; i < state._behaviours.size() && IsAlive(); ++i)
        Guard(state.Name(), [&] { (*state._behaviours[i].*call)(*this, state); });
}

// False if an event has frozen, redirected or destroyed the animator.
bool Animator::PlayFor(double seconds) {
    const bool looping = _state->clip && _state->clip->IsLooping() && _state->Length() > 0;
    if (!_state->clip || (_clipOver && !looping)) {
        _clipOver = _enteredInFrame != Clock::FrameCount();
        return true;
    }
    const unsigned course = _course;
    const auto& events = _state->clip->Events();
    const double length = _state->Length();
    double until = _time + (looping ? Idle::Allowed(seconds, _time, length) : seconds);
    while (true) {
        while (_nextEvent < events.size() && events[_nextEvent].time <= until + kClipRounding) {
            const ClipEvent event = events[_nextEvent++];
            Pose(event.time);
            if (!Object().Send(event.name))
                Log::Error(Format("Nothing on {0} hears the clip event \"{1}\"", Object().Path(), event.name));
            if (course != _course || !IsAlive() || !Enabled()) return false;
        }
        if (until < length - kClipRounding) break;
        // The frame of the enter never ends a clip, however short: its state must still be left.
        _clipOver = _clipOver || _enteredInFrame != Clock::FrameCount();
        if (!looping) break;
        until = events.empty() ? std::fmod(std::max(until, length), length) : std::max(until - length, 0.0);
        _nextEvent = 0;
    }
    Pose(std::min(until, length));
    return course == _course && IsAlive();
}

void Animator::Pose(double time) {
    _time = time;
    if (_state->clip) _state->clip->Pose(static_cast<float>(time));
}

bool Animator::Applies(const AnimatorTransition& transition) const {
    if (!transition._from.empty() && transition._from != _state->Name()) return false;
    if (transition._afterClip ? !_clipOver : _hidden) return false;
    if (!transition._trigger.empty() && (_hidden || !GetBool(transition._trigger))) return false;
    return std::ranges::all_of(transition._conditions,
                               [this](const auto& asked) { return GetFloat(asked.first) == asked.second; });
}

void Animator::TakeTransition() {
    const std::string* next = _clipOver && !_state->_next.empty() ? &_state->_next : nullptr;
    for (const AnimatorTransition& transition : _transitions) {
        if (!Applies(transition)) continue;
        if (!transition._trigger.empty()) ResetTrigger(transition._trigger);
        if (transition._from.empty() && transition._to == _state->Name()) continue;
        next = &transition._to;
        break;
    }
    if (!next) return;
    AnimatorState* const opening = _hidden ? _opening : nullptr;  // a Play that waits for the activation
    Enter(State(*next));
    if (opening) _opening = opening;
    if (IsAlive() && Enabled()) PlayFor(0);
}

}  // namespace engine
