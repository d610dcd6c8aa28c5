#pragma once

#include <optional>

#include "engine/core.h"
#include "engine/motion/ease.h"
#include "table/cards/card_list.h"

class Card2D;
class CardContainer;
class CardData;
struct StyleCards2D;

// A card's slot in its holder.
struct CardPosAndAngleInfo {
    bool operator==(const CardPosAndAngleInfo&) const = default;

    Vec2 localPos;
    Vec3 localAngle;
};

// The shape of a fan, for place k of n. Place 0 is the right end.
struct Card2DMathUtils {
    static constexpr int MaxCard = 8;  // from the middle to where the arc comes down to the holder

    static Vec3 GetCircleOffSetForCard(int k, int n, const StyleCards2D& style);
    static Vec3 GetAngleArcCard(int k, int n, const StyleCards2D& style);
    static Vec3 GetCardUpAxis(int k, int n, const StyleCards2D& style);
};

// A container's mirror on the canvas: the twins of its cards lie below it. The plain one stacks them, face up.
class CardContainer2D : public Component {
public:
    void OnCreated() override;
    void Setup(Ref<CardContainer> container);
    Ref<CardContainer> Container() const { return cardContainer; }
    // Lays the container's cards out again.
    void OnCardsChanged();
    void OnCardRemoved(Ref<Card>) {}
    float GetTimeMoveCardToContainer() const;

    // The slot of that card among `cards`, or the origin if it is none of them. At the single point it stands upright,
    // shifted by the position of `onePos`.
    virtual CardPosAndAngleInfo GetLocalPositionInContainer(const CardData& data, const CardList& cards,
                                                            bool singlePoint = false) const;
    virtual float GetScaleCard2D() const { return scaleCard2D; }
    virtual float GetDistanceBetweenCard2D() const { return 0; }
    virtual bool IsUserHand() const { return false; }
    virtual bool IsOpenCardContainer() const { return true; }
    virtual bool IsFastCardContainer() const { return false; }  // cards arrive at once
    // Gives a card its turn in the drawing order. It is called for all of them, in the order of the list.
    virtual void Stack(SceneObject& card) { card.SetAsFirstSibling(); }

    bool disableOnStart = false;      // goes inactive after a second
    bool hardTimeTransition = false;  // a move into it holds the game for `timeTransition` at most
    float timeTransition = 0;
    bool hardTimeMove = false;  // moves into it take `timeMove`, without the deal's stagger
    float timeMove = 0;
    float timeRest = 0;                       // a card lies still this long before it moves
    std::optional<Ease> easeMove, easeScale;  // else the style's
    Ref<SceneObject> onePos;
    bool haveTwoPointForCard = false;  // a card that is handed over shows itself at the single point first
    float scaleCard2D = 1;
    float shadowDistance = 1;
    bool hidesCards = false;  // they fade away as they arrive
    bool muteSound = false;
    bool haveDragCard = false;  // one of its cards is held above the release line, and the others close up

protected:
    struct Place {
        int index, count;
    };
    std::optional<Place> FindPlace(const CardData& data, const CardList& cards) const;
    // On the fan's arc, `offset` from the holder's left edge.
    CardPosAndAngleInfo SlotAt(Place place, Vec2 offset, bool singlePoint) const;

private:
    Ref<CardContainer> cardContainer;
    Vec2 delta;
};

// A computer player's fan of backs.
class OtherPlayerHand2D : public CardContainer2D {
public:
    float GetDistanceBetweenCard2D() const override;
    bool IsOpenCardContainer() const override { return false; }
};

// The deck.
class StartDeskHand : public CardContainer2D {
public:
    bool IsOpenCardContainer() const override { return false; }
    bool IsFastCardContainer() const override { return true; }
};
