/*
 * Pops a panel open and shut by tweening its scale and alpha, with touches off until it is nearly
 * open. All tweens have the panel's Pops as target, so a new opening can stop whatever is still
 * running.
 */
#include "ui/house/pop.h"

#include "engine/motion/tween.h"
#include "engine/ui/canvas.h"

namespace house {
namespace {

constexpr float kClosedScale = 0.85f;

// Sits on the panel, and is the target of its pops.
struct Pops : Component {
    Tween opening;
};

void SetTouchable(CanvasGroup& panel, bool touchable) { panel.interactable = panel.takesTouches = touchable; }

void Grow(Ref<CanvasGroup> panel, Pops& pops) {
    SceneObject& box = panel->Object();
    // Takes the place of the wait in `opening`, so PopShut can stop either phase. The box
    // overshoots to 1.07 and settles after 0.4 seconds, but takes touches from 0.2, when the fade
    // is done.
    pops.opening = Tween::Sequence(&pops)
                       .Append(Tween::Scale(box, 1.07f, 0.25f))
                       .Join(Tween::Fade(panel, 1, 0.2f))
                       .Append(Tween::Scale(box, 1, 0.15f))
                       .CallAt(0.2f, [panel] { SetTouchable(*panel, true); });
    box.SetActive(true);
}

}  // namespace

void PopOpen(Ref<CanvasGroup> panel) {
    SceneObject& box = panel->Object();
    box.SetActive(false);
    SetTouchable(*panel, false);
    panel->alpha = 0;
    box.SetLocalPosition({});
    box.SetScale(kClosedScale, kClosedScale);

    auto& pops = box.GetOrAdd<Pops>();
    // Also stops a closing pop, which would otherwise hide the reopened panel when it completes.
    Tween::KillAll(&pops);
    pops.opening = Tween::Sequence(&pops).Wait(0.01f).InRealTime().OnComplete([panel, &pops] { Grow(panel, pops); });
}

void PopShut(Ref<CanvasGroup> panel, Callback closed) {
    const auto hide = [panel] {
        SetTouchable(*panel, false);
        panel->Object().SetActive(false);
    };
    auto& pops = panel->Object().GetOrAdd<Pops>();
    pops.opening.Kill();
    // A given `closed` runs instead of `hide`, so hiding or destroying the panel is then up to the
    // caller.
    Tween::Sequence(&pops)
        .Append(Tween::Scale(panel->Object(), kClosedScale, 0.25f))
        .Join(Tween::Fade(panel, 0, 0.25f))
        .OnComplete(closed ? std::move(closed) : hide);
}

}  // namespace house
