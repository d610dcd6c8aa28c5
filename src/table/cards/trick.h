/*
 * Spreads one seat's cards in a row centred on the container, by their index.
 */
#pragma once

#include "table/cards/card_container.h"

// What one seat has played to the trick.
class Trick : public CardContainer {
public:
    static constexpr float WidthSpacing() { return 0.35f; }
    static constexpr float DepthSpacing() { return 0.01f; }
    static constexpr float HeightSpacing() { return 0.65f; }

    Vec3 GetTargetCardPosition(const Card& card) const override { return GetCardDefaultPosition(card); }

private:
    Vec3 GetCardDefaultPosition(const Card& card) const {
        // 1.0f makes this a float subtraction, so an empty container gives -0.5 and no unsigned
        // wrap. Two cards lie at -0.175 and 0.175 card widths.
        const float index = GetIndexOfCard(card), middle = (Cards().size() - 1.0f) / 2;
        return {(index - middle) * WidthSpacing() * Card::Width(), index * DepthSpacing(), index * HeightSpacing()};
    }
};
