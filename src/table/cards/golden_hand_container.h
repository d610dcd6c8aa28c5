#pragma once

#include "engine/motion/curve.h"
#include "table/cards/card_container.h"

// The fan in which the human's hand is shown while it turns into a golden one.
class GoldenHandContainer : public CardContainer {
public:
    static constexpr float WidthSpacing() { return 0.6f; }
    static constexpr float DepthSpacing() { return 0.01f; }
    static constexpr float HeightSpacing() { return 0.8f; }
    static constexpr float MaxRotation() { return 16; }
    const Curve& HeightCurve() const { return heightCurve; }

    void PrepareToReceiveNormalHand() { flipSorting = false; }
    void PrepareToChangeHandToGold() { flipSorting = true; }

    Vec3 GetTargetCardPosition(const Card& card) const override;
    Quat GetTargetCardRotation(const Card& card) const override;
    CardList SortCards(CardList cards) const override;

private:
    // From -1 at the first card to 1 at the last.
    float GetDistanceFromCenterByIndex(int index) const;

    Curve heightCurve{{0, 0}, {1, -1, Ease::InQuad}};
    const CardSortingValue* sortingValues = &CardCatalog::HandSorting();
    bool flipSorting = false;
};
