/*
 * Moves every tween and sequence forward once a frame. Each is a node that `running` owns and that
 * handles only refer to weakly, so it lives on when its handle is dropped and is freed once it has
 * ended. AdvanceTweens has each node turn its clock into a time of its own and Seek it; Seek finds
 * the round and the share of it, and Show eases that into a step. A sequence's Show moves a
 * playhead instead, which seeks the parts. Adding a tween to a sequence takes it out of `running`,
 * so that only one clock drives it.
 */
#include "engine/motion/tween.h"

#include <limits>

#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/motion/idle.h"

namespace engine {
namespace {

// Starts and lengths are sums of rounded numbers. Without this margin a part could miss its end by
// a hair and complete a stop late.
constexpr double kRounding = 1e-6;
constexpr double kNever = std::numeric_limits<double>::infinity();
constexpr std::int64_t kEndless = -1;

}  // namespace

// A tween or a sequence. Its own time runs from 0 through the delay and all rounds to Length.
struct TweenNode {
    struct Part {
        double start;
        std::shared_ptr<TweenNode> node;
    };

    LifeToken target, owner;
    double duration = 0, delay = 0;
    std::int64_t rounds = 1;
    Loop loop = Loop::Restart;
    Ease ease = Ease::OutQuad;
    TimeBase base = TimeBase::Game;
    double startedAt = Clock::GameTime();
    std::function<Tween::Step()> begin;
    Tween::Step step;
    Callback onUpdate, onComplete;

    // Makes a part dead as soon as its sequence is.
    const TweenNode* sequence = nullptr;  // the one that it is part of
    std::vector<Part> parts;              // in the order of their starts
    // -1 lies before every start, so that a part starting at 0 still counts as ahead.
    double lastAppended = 0, playhead = -1;

    // Before any time there is, so that the first Seek, even to 0, counts as a change.
    double time = -kNever;
    std::int64_t round = 0;
    bool begun = false, completed = false, killed = false;

    // The delay counts once, not per round: delay 0.5, duration 2 and 3 rounds make 6.5.
    double Length() const { return rounds == kEndless ? kNever : delay + duration * rounds; }
    bool IsDead() const { return killed || target.Outlived() || owner.Outlived() || (sequence && sequence->IsDead()); }
    bool IsRunning() const { return !completed && !IsDead(); }
    bool RunsBackwards() const { return loop == Loop::ThereAndBack && round % 2 == 1; }

    void Advance();
    void Seek(double to);
    void NextRound();
    void Show(double share);
    void MovePlayhead(double to);
    void Rearm();
    void Add(double start, const std::shared_ptr<TweenNode>& part);
    void KillAll(const LifeToken& token);
};

namespace {

// A place is empty once its tween has moved into a sequence.
Global<std::vector<std::shared_ptr<TweenNode>>> running;

void AdvanceTweens() {
    auto& nodes = *running;
    const std::size_t due = nodes.size();  // what a callback starts has its first step in the next frame
    for (std::size_t i = 0; i < due; ++i) {
        // A copy of the pointer, and an index for the loop: a callback may add tweens, which can
        // move the vector's storage, or empty this place by adding the node to a sequence.
        const std::shared_ptr<TweenNode> node = nodes[i];
        if (node) node->Advance();
    }
    // Freed one by one: the end of something that a callback holds may start or kill tweens.
    for (std::size_t i = 0; i < nodes.size(); ++i)
        if (nodes[i] && !nodes[i]->IsRunning()) std::exchange(nodes[i], nullptr);
    // The places are empty by now, so no destructor runs while the vector closes its gaps.
    std::erase(nodes, nullptr);
}

const FrameStep tweenStep(Phase::Tweens, AdvanceTweens);

class TweenWait : public WaitObject {
public:
    explicit TweenWait(Tween tween) : _tween(std::move(tween)) {}
    bool KeepWaiting() const override { return _tween.IsRunning(); }

private:
    Tween _tween;
};

}  // namespace

void TweenNode::Advance() {
    double to = Clock::Time(base) - startedAt;
    // While resting, an endless tween advances only by what Idle allows. `startedAt` shifts along,
    // or the tween would leap once the rest is over. There and back, the motion repeats after two
    // durations. `begun` ensures that `time` is finite.
    if (rounds == kEndless && begun && duration > 0 && Idle::IsResting()) {
        const double cycle = loop == Loop::ThereAndBack ? 2 * duration : duration;
        to = time + Idle::Allowed(to - time, std::fmod(time - delay, cycle), cycle);
        startedAt = Clock::Time(base) - to;
    }
    Seek(to);
}

// With delay 0.5, duration 2 and 3 rounds, 4.7 gives played 2.1: round 2, share 0.1. Before the
// delay is over nothing begins, but a part that has begun and is rewound goes to its first value.
void TweenNode::Seek(double to) {
    const bool atEnd = to >= Length() - kRounding;
    to = atEnd ? Length() : to;
    if (IsDead() || (!begun && to < delay - kRounding)) return;
    to = std::max(to, delay);
    if (std::exchange(time, to) == to) return;
    // `killed` is read after `begin` has run, so that a Kill from inside it isn't overwritten.
    if (!std::exchange(begun, true) && begin) killed = !Guard("a tween", [this] { step = begin(); }) || killed;

    const double played = duration > 0 ? (to - delay) / duration : 0;
    // At the end the division would give one round too many: 6 / 2 is 3, while the last round is
    // 2.
    const std::int64_t now = atEnd ? rounds - 1 : static_cast<std::int64_t>(played);
    // Only a sequence has anything to do in the rounds between, and an endless one needn't make up for a stall.
    if (parts.empty() || now < round) round = now;
    // With round 3 and now 10, it goes on at 8 and plays two rounds.
    if (rounds == kEndless) round = std::max(round, now - 2);
    while (round < now) NextRound();
    Show(atEnd || duration <= 0 ? 1 : played - now);

    if (onUpdate && !IsDead()) Guard("a tween's update", onUpdate);
    // `completed` is set before the callback runs, and stays set when a sequence plays backwards,
    // so that a part completes once until Rearm.
    if (!atEnd || IsDead() || std::exchange(completed, true)) return;
    if (onComplete) Guard("a tween's completion", onComplete);
}

// Plays the round to its end first, so that no part's completion is lost. A backward round then
// starts from there; before a forward one the parts are rewound and may complete again.
void TweenNode::NextRound() {
    Show(1);
    ++round;
    if (RunsBackwards()) return;
    MovePlayhead(-1);
    for (const Part& part : parts) part.node->Rearm();
}

void TweenNode::Show(double share) {
    if (IsDead()) return;
    const float t = static_cast<float>(RunsBackwards() ? 1 - share : share);
    // The ends bypass the ease, so that the last step lands exactly on the target value.
    const float progress = t > 0 && t < 1 ? Eased(ease, t) : t;
    if (step && !Guard("a tween", [&] { step(progress); })) killed = true;
    // An ease that overshoots can't push the playhead beyond the timeline.
    if (!parts.empty()) MovePlayhead(Clamp01(progress) * duration);
}

void TweenNode::MovePlayhead(double to) {
    if (to < playhead) {
        playhead = to;
        // Latest first, so that where two parts set the same value, the earlier one's start value
        // is what remains. What hasn't begun has nothing to undo.
        for (std::size_t i = parts.size(); i-- > 0;)
            if (parts[i].node->begun) parts[i].node->Seek(to - parts[i].start);
        return;
    }
    // It stops at every start and end on the way, so that a long frame keeps their order.
    do {
        // From 0.1 to 1, with parts ending at 0.3 and 0.6, it stops at 0.3, 0.6 and 1.
        double next = to;
        for (const Part& part : parts)
            for (const double edge : {part.start + part.node->delay, part.start + part.node->Length()})
                if (edge > playhead) next = std::min(next, edge);
        playhead = next;
        for (std::size_t i = 0; i < parts.size(); ++i)
            if (next >= parts[i].start + parts[i].node->delay - kRounding) parts[i].node->Seek(next - parts[i].start);
    } while (playhead < to);
}

// `begun` and `step` stay, so later rounds start from the value read in the first. Without the
// reset of `time`, a call of no length would be skipped as unchanged.
void TweenNode::Rearm() {
    completed = false;
    time = -kNever;
    for (const Part& part : parts) part.node->Rearm();
}

void TweenNode::Add(double start, const std::shared_ptr<TweenNode>& part) {
    if (!part || part.get() == this || part->sequence) return;
    const auto place = std::ranges::find(running->rbegin(), running->rend(), part);
    // Emptied, not erased, since AdvanceTweens may be going through the list by index.
    if (place != running->rend()) *place = nullptr;
    part->sequence = this;
    // Parts with the same start keep the order in which they were added.
    parts.insert(std::ranges::upper_bound(parts, start, {}, &Part::start), {start, part});
    // An endless part lasts as long as the rest does, one round at least.
    duration = std::max(duration, start + (part->rounds == kEndless ? part->delay + part->duration : part->Length()));
}

// Goes down into the parts, which are no longer in `running`. It only marks; AdvanceTweens does
// the freeing, so callbacks may call this.
void TweenNode::KillAll(const LifeToken& token) {
    if (target == token || owner == token) killed = true;
    for (const Part& part : parts) part.node->KillAll(token);
}

Tween Tween::Custom(const Trackable* target, float seconds, std::function<Step()> begin) {
    const auto& node = running->emplace_back(std::make_shared<TweenNode>());
    if (target) node->target = target->Token();
    node->duration = std::max(0.0f, seconds);
    node->begin = std::move(begin);
    Tween tween;
    tween._node = node;
    return tween;
}

TweenSequence Tween::Sequence(const Trackable* target) {
    return TweenSequence(Custom(target, 0, nullptr).With(Ease::Linear));
}

void Tween::KillAll(const Trackable* target) {
    if (!target) return;
    for (const auto& node : *running)
        if (node) node->KillAll(target->Token());
}

template <class Edit>
Tween Tween::Change(Edit edit) const {
    if (const auto node = _node.lock(); node && !node->IsDead()) edit(*node);
    return *this;
}

Tween Tween::With(Ease ease) const {
    return Change([&](TweenNode& node) { node.ease = ease; });
}

Tween Tween::Delay(float seconds) const {
    return Change([&](TweenNode& node) { node.delay = std::max(0.0f, seconds); });
}

Tween Tween::Loops(int count, Loop loop) const {
    return Change([&](TweenNode& node) {
        node.rounds = count < 0 ? kEndless : std::max(count, 1);
        node.loop = loop;
        if (node.rounds == kEndless) Idle::Wake();
    });
}

Tween Tween::Forever(Loop loop) const { return Loops(kEndless, loop); }

Tween Tween::InRealTime() const {
    return Change([](TweenNode& node) {
        node.base = TimeBase::Real;
        // Taken anew, since a time of one clock can't be subtracted from that of the other.
        node.startedAt = Clock::RealTime();
    });
}

Tween Tween::OwnedBy(const Trackable* owner) const {
    return Change([&](TweenNode& node) { node.owner = owner ? owner->Token() : LifeToken(); });
}

Tween Tween::OnUpdate(Callback call) const {
    return Change([&](TweenNode& node) { node.onUpdate = std::move(call); });
}

Tween Tween::OnComplete(Callback call) const {
    return Change([&](TweenNode& node) { node.onComplete = std::move(call); });
}

bool Tween::IsRunning() const {
    const auto node = _node.lock();
    return node && node->IsRunning();
}

void Tween::Kill() const {
    Change([](TweenNode& node) { node.killed = true; });
}

std::shared_ptr<WaitObject> Tween::Ended() const { return std::make_shared<TweenWait>(*this); }

// Wait(0) moves `lastAppended` to the present end, and Join adds there.
TweenSequence TweenSequence::Append(const Tween& tween) const { return Wait(0).Join(tween); }

TweenSequence TweenSequence::Join(const Tween& tween) const {
    // Otherwise the tween would stay in `running` and play on its own.
    if (!IsRunning()) tween.Kill();
    return TweenSequence(Change([&](TweenNode& node) { node.Add(node.lastAppended, tween._node.lock()); }));
}

TweenSequence TweenSequence::Insert(float time, const Tween& tween) const {
    if (!IsRunning()) tween.Kill();
    return TweenSequence(Change([&](TweenNode& node) { node.Add(std::max(0.0f, time), tween._node.lock()); }));
}

// A Join right after this starts with the pause, not after it: with 0.3 so far, Wait(1) sets
// `lastAppended` to 0.3 and the duration to 1.3.
TweenSequence TweenSequence::Wait(float seconds) const {
    return TweenSequence(Change([&](TweenNode& node) {
        node.lastAppended = node.duration;
        node.duration += std::max(0.0f, seconds);
    }));
}

TweenSequence TweenSequence::Call(Callback call) const {
    return Append(Custom(nullptr, 0, nullptr).OnComplete(std::move(call)));
}

// A time beyond the end makes the sequence longer.
TweenSequence TweenSequence::CallAt(float time, Callback call) const {
    return Insert(time, Custom(nullptr, 0, nullptr).OnComplete(std::move(call)));
}

}  // namespace engine
