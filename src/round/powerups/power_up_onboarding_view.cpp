#include "round/powerups/power_up_onboarding_view.h"

#include "foundation/core/constants.h"
#include "ui/house/house.h"

PowerUpOnboardingView& PowerUpOnboardingView::AddTo(SceneObject& screen, std::string text, Side side) {
    using namespace house;
    SceneObject& root = AddBox(screen, "Onboarding");
    root.SetActive(false);
    auto& view = root.Add<PowerUpOnboardingView>();
    view._group = root.Add<CanvasGroup>();
    view.tutorialContainer = AddBox(root, "Hint", {});

    const bool above = side == Side::Above;
    view.arrowPosOffset = above ? Vec2(10, 250) : Vec2(-160, 6);
    view.arrowMoveOffset = above ? Vec2(0, -22) : Vec2(16, 0);
    view.arrow = AddPicture(*view.tutorialContainer, "help_arrow", {{98, 112}}).Object();
    view.arrow->SetAngle(above ? 0 : 90);

    view._tipPlace = above ? Vec2(-60, 140) : Vec2(-330, 0);
    view._tip = AddNightPanel(*view.tutorialContainer, {{540, 144}, view._tipPlace}).Object();
    if (above) AddPicture(*view._tip, "host", {{130, 130}, {84, 56}, anchor::TopLeft});
    AddText(*view._tip, std::move(text), type::Body().Colored(color::OnNight), Box::Fill({24, 14}));
    return view;
}

void PowerUpOnboardingView::Show(Button& button) {
    _button = button;
    button.onClick.Add(this, &PowerUpOnboardingView::Close);
    button.SetEnabled(false);
    _group->alpha = 0;
    Object().SetActive(true);
    _fade = Tween::Fade(_group, 1, showDuration).OnComplete([this] { _button->SetEnabled(true); });
    arrow->SetAnchoredPosition({});
    _arrowTween = Tween::Move(arrow, arrowMoveOffset, arrowMoveTime).With(Ease::InOutQuad).Forever(Loop::ThereAndBack);
    for (const auto& listener : listeners) listener->OnShow();
}

// The card is still on its way in when the hint opens, and the window may change.
void PowerUpOnboardingView::OnLateFrame() {
    if (!_button) return;
    tutorialContainer->SetLocalPosition(Object().FromWorld(_button->Object().WorldPosition()) + Vec3(arrowPosOffset));
    if (arrowMoveOffset.y != 0) _tip->SetScale(Constants::isLowAspectRatio() ? 0.7f : 1);  // clear of the pass button
    const float room = Object().LocalRect().max.x - tutorialContainer->LocalPosition().x - kEdgeMargin;
    const float halfWidth = _tip->Size().x * _tip->LocalScale().x / 2;
    _tip->SetAnchoredPosition({std::min(_tipPlace.x, room - halfWidth), _tipPlace.y});
}

void PowerUpOnboardingView::Close() {
    _button->onClick.RemoveOwner(this);
    _fade = Tween::Fade(_group, 0, hideDuration).OnComplete([this] { Object().SetActive(false); });
    for (const auto& listener : listeners) listener->OnHide();
}

// Also when its screen goes before the card was tapped.
void PowerUpOnboardingView::OnDeactivated() {
    _fade.Kill();
    _arrowTween.Kill();
    if (const Ref<Button> button = std::exchange(_button, nullptr)) {
        button->onClick.RemoveOwner(this);
        button->SetEnabled(true);
    }
}

void PointsBlockerPowerUpOnboardingView::OnShow() {
    background->alpha = 0;
    background->Object().SetActive(true);
    _fade = Tween::Fade(background, 1, showTime);
    playerPlate->overrideSorting = true;
}

void PointsBlockerPowerUpOnboardingView::OnHide() {
    _fade.Kill();
    _fade = Tween::Fade(background, 0, hideTime).OnComplete([this] { End(); });
}

void PointsBlockerPowerUpOnboardingView::End() {
    _fade.Kill();
    background->Object().SetActive(false);
    playerPlate->overrideSorting = false;
}
