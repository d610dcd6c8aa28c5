#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <initializer_list>

#include "game/rules/card_data.h"

// The search goes through tens of thousands of tricks for one decision, so it knows a card by CardData::Number() only.
using CardNumber = std::uint8_t;
// Bit n stands for card n.
using CardBits = std::uint64_t;

// As in SuitData::Number().
constexpr int kClubs = 0, kDiamonds = 1, kHearts = 2, kSpades = 3;
constexpr CardNumber kAH = kHearts * kRankCount + 12, kAS = kSpades * kRankCount + 12;
constexpr CardNumber kKS = kAS - 1, kQS = kAS - 2;

constexpr int SuitOf(CardNumber card) { return card / kRankCount; }
constexpr CardBits BitOf(CardNumber card) { return CardBits{1} << card; }
constexpr CardBits BitsOfSuit(int suit) { return (BitOf(kRankCount) - 1) << suit * kRankCount; }

inline const CardData& DataOf(CardNumber card) { return CardCatalog::Cards()[card]; }
inline CardNumber NumberOf(std::string_view cardID) { return CardCatalog::Card(cardID).Number(); }

// Different cards, in the order in which they were added. Never allocates.
class CardNumbers {
public:
    CardNumbers() = default;
    CardNumbers(std::initializer_list<CardNumber> cards) {
        for (const CardNumber card : cards) Add(card);
    }

    // False if it is there already.
    bool Add(CardNumber card) {
        if (Contains(card)) return false;
        _cards[_size++] = card;
        _bits |= BitOf(card);
        return true;
    }
    CardNumbers Only(CardBits wanted) const {
        CardNumbers kept;
        for (const CardNumber card : *this)
            if (wanted & BitOf(card)) kept.Add(card);
        return kept;
    }
    void RemoveAll(CardBits unwanted) {
        if (_bits & unwanted) *this = Only(~unwanted);
    }

    CardBits Bits() const { return _bits; }
    bool Contains(CardNumber card) const { return _bits & BitOf(card); }
    int CountOf(CardBits cards) const { return std::popcount(_bits & cards); }
    int CountOfSuit(int suit) const { return CountOf(BitsOfSuit(suit)); }

    int size() const { return _size; }
    bool empty() const { return _size == 0; }
    CardNumber operator[](int index) const { return _cards[index]; }
    const CardNumber* begin() const { return _cards.data(); }
    const CardNumber* end() const { return _cards.data() + _size; }
    bool operator==(const CardNumbers& other) const { return std::ranges::equal(*this, other); }

private:
    CardBits _bits = 0;
    std::array<CardNumber, kCardCount> _cards{};
    int _size = 0;
};
