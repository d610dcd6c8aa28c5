/*
 * Lays the cards out as a fan, with place, height and tilt all derived from each card's index.
 */
#include "table/cards/golden_hand_container.h"

Vec3 GoldenHandContainer::GetTargetCardPosition(const Card& card) const {
    const int index = GetIndexOfCard(card);
    const float side = GetDistanceFromCenterByIndex(index);
    // Five cards get x = -1.5, -0.75, 0, 0.75 and 1.5.
    return {side * WidthSpacing() * Cards().size() / 2, DepthSpacing() * index,
            heightCurve.Evaluate(std::abs(side)) * HeightSpacing()};
}

Quat GoldenHandContainer::GetTargetCardRotation(const Card& card) const {
    return Quat::Euler({0, GetDistanceFromCenterByIndex(GetIndexOfCard(card)) * MaxRotation(), 0});
}

CardList GoldenHandContainer::SortCards(CardList cards) const {
    const auto ascending = std::bind_front(&CardSortingValue::IsBefore, sortingValues);
    std::ranges::sort(cards, ascending, &Card::CardData);
    // Unflipped, the hand runs from the highest sorting value down.
    if (!flipSorting) std::ranges::reverse(cards);
    return cards;
}

float GoldenHandContainer::GetDistanceFromCenterByIndex(int index) const {
    // A lone card sits in the middle; this also avoids dividing by zero.
    return Cards().size() < 2 ? 0 : 2.0f * index / (Cards().size() - 1) - 1;
}
