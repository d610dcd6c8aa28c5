#pragma once

#include "round/powerups/power_up_card.h"

// Takes a round's points off the saved game. The score board takes them off the running one.
class PointsBlockerPowerup : public IPowerUp {
public:
    ::PowerupType PowerupType() const override { return PowerupType::PointBlocker; }
    bool IsExecutable() const override { return true; }
    void Execute() override;

    int playerId = 0, points = 0;
};

// The card on the score board. Every activation starts with the small card; with none left, that opens the store.
class PointsBlockerPowerUpView : public PowerUpCardView {
public:
    static constexpr const char* kBlockFormat = "BLOCK <color=yellow>{0}</color> PTS";
    static inline Global<bool> IsActivePointBlockerButton;  // one is on offer

    PointsBlockerPowerUpView() : PowerUpCardView(PowerupType::PointBlocker, 0.4f) {}
    // Makes `root` the view, inactive. The small card goes in the middle of `cardHolder`, somewhere below it.
    static PointsBlockerPowerUpView& Build(SceneObject& root, SceneObject& cardHolder);

    void OnActivated() override;
    void OnDeactivated() override { IsActivePointBlockerButton = false; }

    void SetPointsToBlockText(int roundPoints);
    Button& GetPickUpButton() const { return *_pickUpButton; }
    void SetLocked(bool locked) { _locked = locked; }
    void AccentToButton();
    void HideAsActivated(float duration);

    Event<> OnPointBlockerClicked;

private:
    void OnPickUpClicked();
    void OnUseClicked() override { OnPointBlockerClicked.Invoke(); }

    Ref<Button> _pickUpButton;
    Ref<ParticleSystem> pickUpButtonParticles;
    Ref<CanvasGroup> _canvasGroup;
};

// A shield that flies from the middle of the screen to the player's row.
class PointsBlockerActivateAnimation : public Component {
public:
    // `targets` are where it lands, by place.
    static PointsBlockerActivateAnimation& AddTo(SceneObject& parent, const std::array<Vec2, 4>& targets);

    void PlayAnimation(int place);  // 1 to 4

    Event<> OnPointsAreReadyForUpdating;  // it has landed

private:
    void OnStartedUpdating() { OnPointsAreReadyForUpdating.Invoke(); }
};
