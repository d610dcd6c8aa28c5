#include "round/animations/animation_manager.h"

#include "engine/motion/tween.h"
#include "round/animations/perfect_round_animation.h"
#include "ui/house/pieces.h"

namespace {

constexpr float kClosedScale = 0.85f;
constexpr int kEffectsOrder = 9;  // over the seats and the raised hand, under every dialog

// Sits on a modal panel, and is the target of its pops.
struct ModalPops : Component {
    Tween opening;
};

void SetTouchable(CanvasGroup& group, bool touchable) { group.interactable = group.takesTouches = touchable; }

void PopIn(Ref<CanvasGroup> group, ModalPops& pops) {
    SceneObject& box = group->Object();
    pops.opening = Tween::Sequence(&pops)
                       .Append(Tween::Scale(box, 1.07f, 0.25f))
                       .Join(Tween::Fade(group, 1, 0.2f))
                       .Append(Tween::Scale(box, 1, 0.15f))
                       .CallAt(0.2f, [group] { SetTouchable(*group, true); });
    box.SetActive(true);
}

}  // namespace

AnimationManager& AnimationManager::Create(SceneObject& parent) {
    const auto build = [](SceneObject& root) {
        auto& hub = root.Add<AnimationManager>();
        SceneObject& effects = root.AddChild("TableEffects");
        house::MakeScreen(effects, kEffectsOrder);
        hub.perfectRoundAnimation = PerfectRoundAnimation::Create(effects);
    };
    return *SceneObject::Build("AnimationManager", parent, build).Get<AnimationManager>();
}

void AnimationManager::OpenModalInCenter(Ref<CanvasGroup> group) {
    SceneObject& box = group->Object();
    box.SetActive(false);
    SetTouchable(*group, false);
    group->alpha = 0;
    box.SetLocalPosition({});
    box.SetScale(kClosedScale, kClosedScale);

    auto& pops = box.GetOrAdd<ModalPops>();
    Tween::KillAll(&pops);
    pops.opening = Tween::Sequence(&pops).Wait(0.01f).InRealTime().OnComplete([group, &pops] { PopIn(group, pops); });
}

void AnimationManager::OpenModalsInCenter(const Groups& groups) {
    for (const auto& group : groups) OpenModalInCenter(group);
}

void AnimationManager::CloseModalInCenter(Ref<CanvasGroup> group, Callback closed) {
    const auto hide = [group] {
        SetTouchable(*group, false);
        group->Object().SetActive(false);
    };
    auto& pops = group->Object().GetOrAdd<ModalPops>();
    pops.opening.Kill();
    Tween::Sequence(&pops)
        .Append(Tween::Scale(group->Object(), kClosedScale, 0.25f))
        .Join(Tween::Fade(group, 0, 0.25f))
        .OnComplete(closed ? std::move(closed) : hide);
}

void AnimationManager::CloseModalsInCenter(Callback closed, const Groups& groups) {
    for (const auto& group : groups) CloseModalInCenter(group, std::exchange(closed, {}));
}

void AnimationManager::OnActivated() {
    if (perfectRoundAnimation) perfectRoundAnimation->Initialize();
}

void AnimationManager::OnDeactivated() {}

bool AnimationManager::HaveRunAnimation() const { return testStop; }
