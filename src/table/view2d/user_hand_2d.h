#pragma once

#include "table/view2d/card_container_2d.h"

namespace engine {
class Canvas;
}

// The human's fan. Cards that aren't darkened are "active": they may stand further apart, and rise during play.
class UserHand2D : public CardContainer2D {
public:
    static float CardScale();  // smaller on a squarish screen

    void OnCreated() override;

    // Each takes effect at the next layout.
    void PrepareHandForPassing(bool hasReDealCard = false);
    void PrepareHandForReceiveCards() { Prepare(0, false, false); }
    void PrepareHandForPlay();
    void SetCanvasOrderInLayer(int order, bool overrideSorting);

    CardPosAndAngleInfo GetLocalPositionInContainer(const CardData& data, const CardList& cards,
                                                    bool singlePoint = false) const override;
    float GetScaleCard2D() const override { return scaleCard2D * CardScale(); }
    float GetDistanceBetweenCard2D() const override;
    bool IsUserHand() const override { return true; }

    float GetDistanceBetweenCard2D(bool darkened) const;
    float GetMinDistanceBetweenCard2D() const;
    float GetCurrentCardsInHandWidth(const CardList& cards) const;

private:
    // The gap on a card's right-hand side.
    struct Spacing {
        bool IsEven() const { return std::abs(active - darkened) < 1; }
        float Of(const Card& card) const;

        float darkened, active;
    };

    void Prepare(float offsetX, bool spaceForActive, bool raiseForActive);
    Spacing CalculateCardsOffsets(const CardList& cards, float limit, float naturalWidth) const;
    float GetMostRightPoint(const CardList& cards, Spacing spacing) const;
    float GetCardPositionOffsetX(const CardList& cards, int place, Spacing spacing) const;

    static constexpr int cardOffsetXStartIndex = 1;

    Ref<Canvas> canvasOverride;
    bool useSpaceForActive = true, useRaiseForActive = false;
    bool isTight = false;  // a squarish screen also has the New Hand card to show
    float containerOffsetX = 0;
};
