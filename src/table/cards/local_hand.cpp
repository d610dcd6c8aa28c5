#include "table/cards/local_hand.h"

CardList LocalHand::SortCards(CardList cards) const {
    const auto descending = [this](const CardData& a, const CardData& b) { return sortingValues->IsBefore(b, a); };
    std::ranges::sort(cards, descending, &Card::CardData);
    return cards;
}
