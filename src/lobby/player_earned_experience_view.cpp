/*
 * Destroys the window as soon as Setup is called and then runs the callback, if there is one; the
 * template gives it an empty panel on a canvas sorted one above the win text.
 */
#include "lobby/player_earned_experience_view.h"

#include "round/animations/win_text_animation_on_end_round.h"
#include "ui/house/pieces.h"

void PlayerEarnedExperienceView::Setup(Callback actionAfterEndAddExp, int, int) {
    Object().Destroy();
    if (actionAfterEndAddExp) actionAfterEndAddExp();
}

namespace {

const Template experience(PlayerEarnedExperienceView::TemplateId, [](SceneObject& root) {
    root.Add<PlayerEarnedExperienceView>();
    auto& canvas = root.Add<Canvas>(Canvas::Nested);
    canvas.overrideSorting = true;
    canvas.sortingOrder = WinTextAnimationOnEndRound::SortingOrder + 1;
    house::AddBox(root, "Panel").Add<CanvasGroup>();
});

}  // namespace
