#pragma once

#include "round/powerups/power_up_card_animation.h"
#include "round/powerups/powerup_manager.h"
#include "ui/house/buttons.h"

// What the two power-ups' views share: a small card that is picked up, and then used or put back.

namespace engine {
class ParticleSystem;
}

// A number on a golden rosette.
Label& AddCountBadge(SceneObject& parent, const house::Box& box);
// A burst of sparkles over the parent, to be played.
ParticleSystem& AddCardSparkles(SceneObject& card);

// Spends one use behind a spinner, or tells the player that they are offline. Answers once, in either case.
void UsePowerUpIfOnline(std::shared_ptr<IPowerUp> powerUp, Ref<Camera> camera, IPowerupManager::UsageCallback answer);

// Goes on an object that fills the screen.
class PowerUpCardView : public Component {
public:
    void OnCreated() override;
    void OnActivated() override;

    // From its tap until it is back in its place.
    bool IsPickedUp() const { return IsActiveAndEnabled() && !_smallCard->ActiveSelf(); }
    void ShowSample(bool pickedUp);  // with a made-up balance

protected:
    static constexpr float timeToPickUpSec = 0.4f, timeToHideSec = 0.4f, timeToCloseCardAfterHide = 0.4f;
    static constexpr Vec2 showPoint{0, 130};

    PowerUpCardView(PowerupType type, float additionalItemsHideTime)
        : _type(type), _additionalItemsHideTime(additionalItemsHideTime) {}

    // For templates, in this order; the flight's object is to be the last child.
    void SetSmallCard(SceneObject& card, Vec2 badgePlace);
    void BuildPickedUpCard(PowerUpCardAnimation& flight);

    virtual void OnUseClicked() = 0;  // only while it isn't locked
    int Balance() const;
    void ShowBalance(int balance);
    void PickUp();
    void PutBack();
    Vec3 PlaceOf(const SceneObject& object) const { return Object().FromWorld(object.WorldPosition()); }

    Ref<SceneObject> _smallCard;
    Ref<CanvasGroup> _fader;
    Ref<PowerUpCardAnimation> cardAnimation;
    Ref<house::StockButton> _useButton;
    bool _locked = false;  // the card is moving, or being used

private:
    const PowerupType _type;
    const float _additionalItemsHideTime;
    Ref<Label> _nameText;
    std::vector<Ref<Label>> _countTexts;
};
