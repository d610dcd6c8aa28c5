/*
 * Keeps a badge on a button in step with the number of new and completed challenges, and hides it
 * at zero. While active, the view listens to the controller's count event and reads the count
 * again each time; the builder has to set its two fields before OnCreated uses them.
 */
#include "challenges/screens/challenges_breadcrumb.h"

#include "challenges/breadcrumb_controller.h"
#include "engine/motion/tween.h"
#include "ui/house/pieces.h"

void BaseBreadcrumbView::OnActivated() {
    const auto controller = BreadcrumbController::OfApplication();
    if (!controller || !controller->BreadcrumbAvailable()) return;
    controller->BreadcrumbCountUpdated.Add(this, &BaseBreadcrumbView::OnBreadcrumbCountUpdated);
    // Changes made while the view was inactive went unheard, so the count is read now.
    OnBreadcrumbCountUpdated();
}

void BaseBreadcrumbView::OnDeactivated() {
    if (const auto controller = BreadcrumbController::OfApplication())
        controller->BreadcrumbCountUpdated.RemoveOwner(this);
}

void BaseBreadcrumbView::SetContentActive(bool state) {
    // Only a badge that was hidden pops up; going from 2 to 3 just changes the text.
    if (state && !_contentContainer->ActiveSelf()) {
        _contentContainer->SetScale(0.4f);
        Tween::Scale(_contentContainer, 1, 0.28f).With(Ease::OutBack).InRealTime();
    }
    _contentContainer->SetActive(state);
}

void BaseBreadcrumbView::SetBreadcrumbText(std::string_view text) { _breadcrumbText->SetText(text); }

void ChallengesBreadcrumb::OnBreadcrumbCountUpdated() {
    const int count = BreadcrumbController::OfApplication()->GetCountByTypes(
        {BreadcrumbEventType::ChallengeNew, BreadcrumbEventType::ChallengeComplete});
    SetBreadcrumbText(std::to_string(count));
    SetContentActive(count > 0);
}

ChallengesBreadcrumb& AddChallengesBadge(SceneObject& button) {
    const auto build = [](SceneObject& root) {
        auto& view = root.Stretch().Add<ChallengesBreadcrumb>();
        view._breadcrumbText = house::AddBadge(root, "");
        view._contentContainer = view._breadcrumbText->Object().Parent();
    };
    return *SceneObject::Build("Badge", button, build).Get<ChallengesBreadcrumb>();
}
