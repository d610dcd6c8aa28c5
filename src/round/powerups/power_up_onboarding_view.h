#pragma once

#include "engine/core.h"
#include "engine/motion/tween.h"

namespace engine {
class Button;
class Canvas;
}  // namespace engine

class PowerUpOnboardingViewListener : public Component {
public:
    virtual void OnShow() = 0;
    virtual void OnHide() = 0;
};

// Points at a power-up's card the first time that it is offered, until the card is tapped.
class PowerUpOnboardingView : public Component {
public:
    enum class Side { Above, Left };  // of the card

    static PowerUpOnboardingView& AddTo(SceneObject& screen, std::string text, Side side);

    // The button is dead while the hint fades in.
    void Show(Button& button);

    void OnLateFrame() override;
    void OnDeactivated() override;

    std::vector<Ref<PowerUpOnboardingViewListener>> listeners;

private:
    static constexpr float showDuration = 1.2f, hideDuration = 0.2f, arrowMoveTime = 0.6f, kEdgeMargin = 20;

    void Close();

    Ref<CanvasGroup> _group;
    Ref<SceneObject> tutorialContainer, arrow, _tip;
    Vec2 arrowPosOffset, arrowMoveOffset, _tipPlace;
    Ref<Button> _button;
    Tween _fade, _arrowTween;
};

// Dims the score board, all but the player's row.
class PointsBlockerPowerUpOnboardingView : public PowerUpOnboardingViewListener {
public:
    void OnShow() override;
    void OnHide() override;
    void OnDeactivated() override { End(); }

    Ref<CanvasGroup> background;
    Ref<Canvas> playerPlate;  // its order lies above the background's

private:
    static constexpr float showTime = 1.2f, hideTime = 0.2f;

    void End();

    Tween _fade;
};
