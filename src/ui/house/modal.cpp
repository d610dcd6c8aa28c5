/*
 * Decides when something modal is up and when it may be answered. Being up depends on the active
 * state of the root and backdrop; being answerable also on the content's touch flag, alpha and
 * interactability.
 */
#include "ui/house/modal.h"

#include "engine/motion/animator.h"
#include "engine/ui/graphic.h"
#include "ui/widgets/android_back_button.h"

namespace {

bool IsFadedAway(const SceneObject& object) {
    const auto group = object.Get<CanvasGroup>();
    return (group && group->alpha <= 0) || (object.Parent() && IsFadedAway(*object.Parent()));
}

}  // namespace

bool Modal::IsUp() const { return IsActiveAndEnabled() && (!backdrop || backdrop->IsActiveAndEnabled()); }

bool Modal::AcceptsInput() const {
    if (!IsUp()) return false;
    if (!content) return true;
    const SceneObject& object = content->Object();
    return object.ActiveInHierarchy() && content->takesTouches && !IsFadedAway(object) &&
           CanvasGroup::AllowsInteraction(object);
}

void Modal::DeafDuring(AnimatorState& state) {
    state.OnEnter([group = content] { group->takesTouches = false; });
    state.OnExit([group = content] { group->takesTouches = true; });
}

void Modal::OnActivated() {
    const auto answer = [this] {
        // The copy keeps the action alive while it runs, even if it replaces `_back` or destroys
        // this component.
        if (const Callback action = _back; action && AcceptsInput()) action();
    };
    // The claim also holds while AcceptsInput is false, so a key pressed during an animation does
    // nothing.
    AndroidBackButton::Instance().Claim(*this, answer, [this] { return IsUp() && !IsFadedAway(Object()); });
}
