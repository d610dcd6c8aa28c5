#include "round/animations/animation_manager.h"

#include "engine/motion/tween.h"
#include "engine/ui/canvas.h"

void AnimationManager::OpenModalInCenter(CanvasGroup& group) {
    SceneObject& panel = group.Object();
    panel.SetActive(false);
    group.interactable = group.takesTouches = false;
    group.alpha = 0;
    panel.SetLocalPosition({});
    panel.SetScale(0.85f, 0.85f);

    Timers::After(&group, 0.01f, [&group, &panel] {
        panel.SetActive(true);
        Tween::Sequence(&panel).Append(Tween::Scale(panel, 1.07f, 0.25f)).Append(Tween::Scale(panel, 1.0f, 0.15f));
        Tween::Fade(Ref(group), 1, 0.2f).OnComplete([&group] { group.interactable = group.takesTouches = true; });
    });
}
