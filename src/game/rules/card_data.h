#pragma once

#include <string>
#include <string_view>
#include <vector>

// Suits, ranks and cards are made once, by the CardCatalog, and compared by address.

// A region of the 3D cards' texture atlas.
class UVData {
public:
    constexpr UVData(float scaleX = 1, float scaleY = 1, float x = 0, float y = 0)
        : offsetScaleX(scaleX), offsetScaleY(scaleY), offsetX(x), offsetY(y) {}

    float OffsetScaleX() const { return offsetScaleX; }
    float OffsetScaleY() const { return offsetScaleY; }
    float OffsetX() const { return offsetX; }
    float OffsetY() const { return offsetY; }
    bool operator==(const UVData&) const = default;

private:
    float offsetScaleX, offsetScaleY, offsetX, offsetY;
};

class RankData {
public:
    RankData(int number, std::string id, std::string name, ::UVData uvData = {})
        : number(number), id(std::move(id)), name(std::move(name)), uvData(uvData) {}

    int Number() const { return number; }             // 0 for the two, up to 12 for the ace
    const std::string& ID() const { return id; }      // "2" to "10", "J", "Q", "K", "A"
    const std::string& Name() const { return name; }  // "Two" to "Ace"
    const ::UVData& UVData() const { return uvData; }

private:
    int number;
    std::string id, name;
    ::UVData uvData;
};

class SuitData {
public:
    SuitData(int number, std::string id, std::string name, UVData small = {}, UVData large = {})
        : number(number), id(std::move(id)), name(std::move(name)), uvDataSmall(small), uvDataLarge(large) {}

    int Number() const { return number; }             // clubs 0, diamonds 1, hearts 2, spades 3
    const std::string& ID() const { return id; }      // "C", "D", "H", "S"
    const std::string& Name() const { return name; }  // "Clubs" to "Spades"
    const UVData& UVDataSmall() const { return uvDataSmall; }
    const UVData& UVDataLarge() const { return uvDataLarge; }

private:
    int number;
    std::string id, name;
    UVData uvDataSmall, uvDataLarge;
};

constexpr int kSuitCount = 4, kRankCount = 13, kCardCount = kSuitCount * kRankCount;

class CardData {
public:
    static constexpr float CardFrontOffsetScaleX = 0.266f, CardFrontOffsetScaleY = 0.524f;
    static constexpr float CardFrontOffsetX = 1.276f, CardFrontOffsetY = 1.06f;
    static constexpr float CardBackOffsetScaleX = 0.266f, CardBackOffsetScaleY = 0.524f;
    static constexpr float CardBackOffsetX = 1.5f, CardBackOffsetY = 1.075f;
    static constexpr float CardBackGoldOffsetScaleX = 0.266f, CardBackGoldOffsetScaleY = 0.524f;
    static constexpr float CardBackGoldOffsetX = 1.736f, CardBackGoldOffsetY = 1.075f;

    CardData(const RankData& rank, const SuitData& suit)
        : rank(&rank), suit(&suit), id(rank.ID() + suit.ID()), name(rank.Name() + " of " + suit.Name()) {}

    // 0 to 51, suit by suit: an index for arrays and bit sets.
    int Number() const { return suit->Number() * kRankCount + rank->Number(); }
    const std::string& ID() const { return id; }      // "2C", "10H", "QS"
    const std::string& Name() const { return name; }  // "Queen of Spades"
    const RankData& Rank() const { return *rank; }
    const SuitData& Suit() const { return *suit; }

    bool CompareCard(const CardData& other) const { return CompareCard(*other.rank, *other.suit); }
    bool CompareCard(const RankData& otherRank, const SuitData& otherSuit) const {
        return CompareRank(otherRank) && CompareSuit(otherSuit);
    }
    bool CompareRank(const RankData& other) const { return rank == &other; }
    bool CompareSuit(const SuitData& other) const { return suit == &other; }

private:
    const RankData* rank;
    const SuitData* suit;
    std::string id, name;
};

class DeckData {
public:
    explicit DeckData(std::vector<const CardData*> cards = {}) : cards(std::move(cards)) {}

    const std::vector<const CardData*>& Cards() const { return cards; }

private:
    std::vector<const CardData*> cards;
};

// The order of a hand on screen, from left to right.
struct CardSortingValue {
    // 0 for one that isn't listed.
    int SuitIndex(const SuitData& data) const;
    int RankIndex(const RankData& data) const;
    // By suit, then by rank.
    bool IsBefore(const CardData& a, const CardData& b) const;

    std::vector<const SuitData*> suitData;
    std::vector<const RankData*> rankData;
};

// The 52 cards, read from data/cards.json on first use and kept for the life of the process.
class CardCatalog {
public:
    // Each in the order of its Number().
    static const std::vector<SuitData>& Suits();
    static const std::vector<RankData>& Ranks();
    static const std::vector<CardData>& Cards();

    static const CardData* Find(std::string_view cardID);  // null if there is no such card
    // These throw for an id that names nothing.
    static const CardData& Card(std::string_view cardID);
    static const SuitData& Suit(std::string_view suitID);
    static const RankData& Rank(std::string_view rankID);

    static const CardSortingValue& HandSorting();
};
