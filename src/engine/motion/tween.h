#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/scene_object.h"
#include "engine/motion/curve.h"
#include "engine/motion/path.h"

namespace engine {

class CanvasGroup;
class Graphic;
class TweenSequence;
struct TweenNode;

enum class Loop { Restart, ThereAndBack };

// A handle to a value on its way. Making a tween starts it; what follows in the same statement sets it up:
//     _pop = Tween::Scale(badge, 1.18f, 0.15f).With(Ease::OutBack).OnComplete(Bind(this, &Score::Settle));
//     co_await Tween::Fade(group, 0, 0.2f).Ended();
// It runs on game time, eases out quadratically, and reads its start value when its turn comes. It goes on while its
// target is inactive and ends with it, without completing. Nothing is set or called inside the making call: a tween of
// no length completes at the frame's next tween step. What a callback throws is logged.
// The handle may be dropped; on an empty or ended one every call does nothing.
class Tween {
public:
    using Step = std::function<void(float progress)>;  // eased: 0 to 1, and beyond where the ease overshoots

    Tween() = default;

    static Tween Move(Ref<SceneObject> object, Vec2 anchoredPosition, float seconds);
    static Tween MoveX(Ref<SceneObject> object, float anchoredX, float seconds);
    static Tween MoveY(Ref<SceneObject> object, float anchoredY, float seconds);
    static Tween MoveLocal(Ref<SceneObject> object, Vec3 localPosition, float seconds);
    static Tween MoveWorld(Ref<SceneObject> object, Vec3 worldPosition, float seconds);
    // From where it is, through anchored positions with their z.
    static Tween Follow(Ref<SceneObject> object, std::vector<Vec3> points, float seconds, PathType type,
                        int resolution = 10);

    static Tween Scale(Ref<SceneObject> object, float scale, float seconds);
    static Tween Scale(Ref<SceneObject> object, Vec3 scale, float seconds);
    static Tween ScaleAxis(Ref<SceneObject> object, Axis axis, float scale, float seconds);
    static Tween Resize(Ref<SceneObject> object, Vec2 sizeDelta, float seconds);
    static Tween ResizeAxis(Ref<SceneObject> object, Axis axis, float size, float seconds);

    static Tween Turn(Ref<SceneObject> object, float angle, float seconds);      // the shortest way
    static Tween Spin(Ref<SceneObject> object, float angle, float seconds);      // full turns count: 720 is two
    static Tween TurnBy(Ref<SceneObject> object, float degrees, float seconds);  // likewise, from where it is

    static Tween Tint(Ref<Graphic> graphic, Color color, float seconds);
    static Tween Fade(Ref<Graphic> graphic, float alpha, float seconds);
    static Tween Fade(Ref<CanvasGroup> group, float alpha, float seconds);

    // Anything else. Without a target it belongs to the program.
    template <class T, class Set>
    static Tween Value(const Trackable* target, T from, std::type_identity_t<T> to, float seconds, Set set) {
        return Custom(target, seconds, [=] { return [=](float t) { set(Lerp(from, to, t)); }; });
    }
    // `begin` is called once, when the tween's turn comes, and gives what every step does.
    static Tween Custom(const Trackable* target, float seconds, std::function<Step()> begin);
    static TweenSequence Sequence(const Trackable* target);

    // Every tween and sequence with this very target or owner; an object's components are targets of their own.
    static void KillAll(const Trackable* target);

    Tween With(Ease ease) const;
    Tween Delay(float seconds) const;
    Tween Loops(int count, Loop loop = Loop::Restart) const;  // there and back counts as two
    Tween Forever(Loop loop = Loop::Restart) const;
    Tween InRealTime() const;
    // Ends with this one too: for callbacks that use somebody other than the target.
    Tween OwnedBy(const Trackable* owner) const;
    // Each takes the place of an earlier one.
    Tween OnUpdate(Callback call) const;
    Tween OnComplete(Callback call) const;

    bool IsRunning() const;  // no longer inside its OnComplete
    explicit operator bool() const { return IsRunning(); }
    // Stops where it is, without completing.
    void Kill() const;
    // For a routine: over when the tween has completed or been killed.
    std::shared_ptr<WaitObject> Ended() const;

private:
    friend class TweenSequence;
    template <class Edit>
    Tween Change(Edit edit) const;

    std::weak_ptr<TweenNode> _node;
};

// Tweens and calls on one timeline, which is linear unless told otherwise:
//     Tween::Sequence(this).Append(Tween::Move(card, top, 0.3f)).Join(Tween::Fade(glow, 1, 0.3f)).Wait(1).Call(done);
// A tween is set up before it is added, and from then on follows the sequence's clock. One whose target ends drops out;
// the rest go on. However long a frame is, everything happens, and in order.
class TweenSequence : public Tween {
public:
    TweenSequence() = default;

    TweenSequence Append(const Tween& tween) const;  // after everything so far
    TweenSequence Join(const Tween& tween) const;    // together with what was last appended
    TweenSequence Insert(float time, const Tween& tween) const;
    TweenSequence Wait(float seconds) const;
    TweenSequence Call(Callback call) const;
    TweenSequence CallAt(float time, Callback call) const;

private:
    friend class Tween;
    explicit TweenSequence(Tween tween) : Tween(std::move(tween)) {}
};

}  // namespace engine
