#pragma once

#include "table/cards/hand.h"

// The human's hand. Its first card lies furthest to the right.
class LocalHand : public Hand {
public:
    static constexpr int MaxHandSize = 13;

    CardList SortCards(CardList cards) const override;

private:
    const CardSortingValue* sortingValues = &CardCatalog::HandSorting();
};
