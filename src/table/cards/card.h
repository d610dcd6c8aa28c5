#pragma once

#include "engine/core.h"
#include "game/rules/card_data.h"
#include "table/cards/card_list.h"
#include "table/material.h"

struct BoxCollider;
class Card2D;
class CardAnimation;
class CardContainer;
class MeshRendererAtlasSetter;
class SkinnedMeshRendererAtlasSetter;
class TouchInputObject;

// Where a card is to come to rest, in its parent's space.
using GetCardTargetPosition = std::function<Vec3(const Card&)>;
using GetCardTargetRotation = std::function<Quat(const Card&)>;
using GetCardTargetColliderCenter = std::function<Vec3(const Card&)>;
using GetCardTargetColliderSize = std::function<Vec3(const Card&)>;

// The halo behind a card's 3D body.
struct GlowSprite : Component {
    Color color;
};

// One playing card: what it is, who holds it, and its body in the table's space. What the player sees and touches is
// its twin, `card2D`, which a table without a screen doesn't have.
class Card : public Component {
public:
    struct GlowStyle {
        ::Color Color;
        float PulseSpeed = 0, MinSize = 0, MaxSize = 0;
    };
    using TouchEvent = Event<Ref<Card>, Vec3>;

    static constexpr float Width() { return 1.42875f; }
    static constexpr float Height() { return 1.798812f; }

    // Once. `data` must outlive the card.
    void Initialize(const ::CardData& data);
    void Initialize2D();
    void OnFrame() override;

    const ::CardData& CardData() const { return *cardData; }
    const std::string& CardID() const { return cardData->ID(); }
    const SuitData& Suit() const { return cardData->Suit(); }
    const RankData& Rank() const { return cardData->Rank(); }
    bool CompareCard(const Card& other) const { return cardData->CompareCard(other.CardData()); }
    bool CompareSuit(const Card& other) const { return cardData->CompareSuit(other.Suit()); }
    bool CompareRank(const Card& other) const { return cardData->CompareRank(other.Rank()); }

    void SetToStatic() { ShowAnimatedModel(false); }
    void SetToAnimated() { ShowAnimatedModel(true); }
    void SetColourSuit();
    void SetColourGold();
    void SetDarkened(bool darkened);
    void EnableGlow(const GlowStyle& style);
    void DisableGlow() { isGlowing = false; }  // the halo shrinks away
    bool IsGlowing() const { return isGlowing; }

    void OnUp(Vec3 location) { onTouchObjectUp.Invoke(this, location); }
    void OnDown(Vec3 location) { onTouchObjectDown.Invoke(this, location); }
    void OnStay(Vec3 location) { onTouchObjectStay.Invoke(this, location); }
    void ClearTouchEvents();

    // An empty callback leaves its value where it is.
    void PositionCard(GetCardTargetPosition position, GetCardTargetRotation rotation,
                      GetCardTargetColliderCenter colliderCenter, GetCardTargetColliderSize colliderSize);
    bool IsCardInPosition() const;
    Vec3 PositionVelocity() const { return positionVelocity; }
    Vec3 DefaultColliderSize() const { return defaultColliderSize; }
    float SmoothTime() const { return smoothTime; }
    float MaxSpeed() const { return maxSpeed; }
    float MoveMultiplier() const { return moveMultiplier; }

    Ref<CardContainer> CurrentContainer() const { return currentContainer; }
    ::CardAnimation& CardAnimation() const { return *cardAnimation; }
    TouchInputObject& InputObject() const { return *inputObject; }
    ::BoxCollider& BoxCollider() const { return *boxCollider; }

    Ref<Card2D> card2D;
    bool isTransitioning = false;  // a transition places it, and its own movement rests
    // Emptied whenever the card changes its container.
    TouchEvent onTouchObjectUp, onTouchObjectDown, onTouchObjectStay;

private:
    friend class CardContainer;
    friend void BuildCard(SceneObject& root);

    bool IsRed() const;
    void ShowAnimatedModel(bool animated);
    void ApplyMaterials(const Material& base, const Material& suit);
    void FollowTargets();
    void UpdateGlow();

    static constexpr float smoothTime = 0.1f, maxSpeed = 15, moveMultiplier = 1;

    const ::CardData* cardData = nullptr;
    Ref<CardContainer> currentContainer;

    Ref<::CardAnimation> cardAnimation;
    Ref<TouchInputObject> inputObject;
    Ref<::BoxCollider> boxCollider;
    Ref<MeshRendererAtlasSetter> meshRendererAtlasSetter;
    Ref<SkinnedMeshRendererAtlasSetter> skinnedMeshRendererAtlasSetter;
    Ref<GlowSprite> glowSprite;
    Ref<SceneObject> darkenedCard;

    const Material* currentMaterial = nullptr;  // of the suit, never a darkened one
    bool isGlowing = false;
    GlowStyle glowStyle;

    GetCardTargetPosition currentCardTargetPosition;
    GetCardTargetRotation currentCardTargetRotation;
    GetCardTargetColliderCenter currentCardTargetColliderCenter;
    GetCardTargetColliderSize currentCardTargetColliderSize;
    Vec3 defaultColliderSize, positionVelocity, colliderCenterVelocity, colliderSizeVelocity;
};

// The ids of the cards, in their order.
std::vector<std::string> CardIDs(const CardList& cards);
