#pragma once

#include "round/powerups/power_up_card.h"

class PowerUpOnboardingView;

// Throws all hands back and deals anew, while the game waits for the pass.
class ReDealPowerUp : public IPowerUp {
public:
    ::PowerupType PowerupType() const override { return PowerupType::ReDeal; }
    bool IsExecutable() const override;
    // Drops the saved deal at once, so that a game cut off from here on comes back with new cards.
    void Execute() override;
    void ExecuteStepTwo();  // once, after Execute

    bool IsTwoStepExecutable = false;  // the caller runs step two, when its animation is ready

private:
    bool _needToExecuteStepTwo = false;
};

// The small card at the hand's right end. With none left, it opens the store.
class ReDealCardInHandController : public Component {
public:
    struct Placement {
        Ref<SceneObject> hand;
        Vec3 position;
        float angle = 0, scale = 1;
    };

    void OnCreated() override;
    void OnDeactivated() override { _sequence.Kill(); }

    // Slides in from below, as a child of the hand.
    void SetCardToHand(const Placement& placement, bool showParticles, Callback arrived, float delay = showDelay);
    void TransferToCachedHand(bool showParticles, Callback arrived, float delay = showDelay) {
        SetCardToHand(_cached, showParticles, std::move(arrived), delay);
    }
    // Where the hand has changed its shape.
    void MoveTo(const Placement& placement);
    Button& GetButton() const { return *Object().Get<Button>(); }

    Ref<ParticleSystem> particleSystem;
    Event<> OnReDealCardSelected;

private:
    static constexpr float showDelay = 0.2f, showDuration = 0.4f;

    void OnButtonClick();

    Placement _cached;
    Tween _sequence;
};

// New Hand on the pass screen: the card in the hand, picked up, and sweeping the old deal off the table.
class ReDealPowerUpView : public PowerUpCardView {
public:
    static inline Global<bool> Processing;  // from the tap on USE until the card is back in the new hand

    ReDealPowerUpView() : PowerUpCardView(PowerupType::ReDeal, 0.1f) {}
    static ReDealPowerUpView& AddTo(SceneObject& screen);  // inactive

    void OnDeactivated() override;

    // Where the sweep turns, in the hand's units.
    void SetFirstCardPosition(const SceneObject& hand, Vec2 localPos);
    void SetInPlayerHandTRS(const ReDealCardInHandController::Placement& placement);
    void FollowHand(const ReDealCardInHandController::Placement& placement) { inHandCard->MoveTo(placement); }
    void ShowOnboarding();
    void ResetView() { Object().SetActive(false); }

    Event<> OnReDealStarted, OnReDealEnded;

private:
    static constexpr float afterReDealShowCardDelay = 1.8f;

    void OnUseClicked() override;
    void Activate(const PowerUpUsageInfo& info);
    void OnCardReturned();
    Routine OfferMoreOnceDealt();
    void TakeCardFromHand();

    Ref<ReDealCardInHandController> inHandCard;
    Ref<PowerUpOnboardingView> onboardingView;
    Vec3 throughReDealPoint;
};
