#include "engine/motion/stock_motion.h"

#include "engine/ui/graphic.h"

namespace engine {
namespace {

constexpr float kPopInTime = 0.28f, kPopOutTime = 0.16f, kPopScale = 0.86f;
constexpr float kFadeTime = 0.2f;
constexpr float kStampInTime = 0.32f, kStampOutTime = 0.22f;

constexpr const char* kShowTrigger = "trig-show";
constexpr const char* kDismissTriggers[] = {"trig-dissmis", "Trig-Dismiss"};

Curve Rising(float seconds) { return {{0, 0}, {seconds, 1, Ease::OutQuad}}; }
Curve Falling(float seconds) { return {{0, 1}, {seconds, 0, Ease::InQuad}}; }

}  // namespace

Clip PopIn(Ref<SceneObject> panel) {
    return Clip().Scale(panel, {{0, kPopScale}, {kPopInTime, 1, Ease::OutBack}}).Alpha(panel, Rising(kPopInTime / 2));
}

Clip PopOut(Ref<SceneObject> panel) {
    return Clip().Scale(panel, {{0, 1}, {kPopOutTime, kPopScale, Ease::InQuad}}).Alpha(panel, Falling(kPopOutTime));
}

Clip FadeIn(Ref<SceneObject> object) { return Clip().Alpha(object, Rising(kFadeTime)); }
Clip FadeOut(Ref<SceneObject> object) { return Clip().Alpha(object, Falling(kFadeTime)); }

Clip StampIn(Ref<SceneObject> banner) {
    return Clip().Scale(banner, {{0, 1.6f}, {kStampInTime, 1, Ease::OutBack}}).Alpha(banner, Rising(kStampInTime / 3));
}

Clip StampOut(Ref<SceneObject> banner) {
    return Clip()
        .Scale(banner, {{0, 1}, {kStampOutTime, kPopScale, Ease::InQuad}})
        .Alpha(banner, Falling(kStampOutTime));
}

Clip Heartbeat(Ref<SceneObject> object) {
    return Clip().Scale(object, {{0, 1}, {0.55f, 1.06f, Ease::InOutSine}, {1.1f, 1, Ease::InOutSine}}).Looping();
}

Animator& AddViewAnimator(SceneObject& root, Clip moveIn, Clip moveOut) {
    auto& animator = root.Add<Animator>();
    animator.AddState("Hidden", moveIn.Still(0));
    animator.AddState("MoveIn", std::move(moveIn)).Then("Shown");
    animator.AddState("Shown");
    animator.AddState("MoveOut", std::move(moveOut)).Then("Gone");
    animator.AddState("Gone");
    for (const char* move : {"MoveIn", "MoveOut"}) animator.Go(Animator::AnyState, move).On(move);
    return animator;
}

Animator& AddDialogAnimator(SceneObject& root, SceneObject& panel, Ref<Graphic> backdrop, std::string endEvent,
                            bool pops) {
    Clip show = pops ? PopIn(panel) : FadeIn(panel), dismiss = pops ? PopOut(panel) : FadeOut(panel), dismissed;
    if (backdrop) {
        const Color shade = backdrop->color;
        show.Tint(backdrop, shade.WithAlpha(0), shade, Rising(kFadeTime));
        dismiss.Tint(backdrop, shade.WithAlpha(0), shade, Falling(kPopOutTime));
    }
    if (!endEvent.empty()) dismissed.Event(0, std::move(endEvent));

    auto& animator = root.Add<Animator>();
    animator.timeBase = TimeBase::Real;
    animator.AddState("Show", std::move(show)).Then("Shown");
    animator.AddState("Shown");
    animator.AddState("Dismiss", std::move(dismiss))
        .Then("Dismissed")
        .OnEnter([group = panel.Get<CanvasGroup>()] { group->takesTouches = false; })
        .OnExit([group = panel.Get<CanvasGroup>()] { group->takesTouches = true; });
    // A dialog that outlives its closing must not stand in the way unseen, nor remember a second tap on its cross.
    animator.AddState("Dismissed", std::move(dismissed))
        .OnEnter([&animator, backdrop] {
            if (backdrop) backdrop->SetEnabled(false);
            for (const char* trigger : kDismissTriggers) animator.ResetTrigger(trigger);
        })
        .OnExit([backdrop] {
            if (backdrop) backdrop->SetEnabled(true);
        });

    animator.Go("Shown", "Shown").On(kShowTrigger);
    animator.Go("Dismissed", "Show").On(kShowTrigger);
    for (const char* trigger : kDismissTriggers) animator.Go("Shown", "Dismiss").On(trigger);
    return animator;
}

}  // namespace engine
