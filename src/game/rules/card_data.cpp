/*
 * Builds the suits, ranks and cards from the "cards" asset and answers lookups on them. The first
 * call to a CardCatalog accessor loads the asset into CardsFile, from which Catalog makes the
 * objects; later calls return references into that same Catalog. Cards and sorting lists hold
 * addresses inside it, so its vectors must not change once it is built. Lookups by id go through
 * WithID, which throws for an unknown id, except Find, which answers with null.
 */
#include "game/rules/card_data.h"

#include "engine/core.h"
#include "engine/system/assets.h"

namespace {

using Region = std::array<float, 4>;  // scale x, scale y, offset x, offset y

UVData ToUVData(const Region& region) { return {region[0], region[1], region[2], region[3]}; }

struct CardsFile {
    struct Suit {
        std::string id, name;
        Region uvDataSmall{}, uvDataLarge{};
        JSON_FIELDS(id, name, uvDataSmall, uvDataLarge)
    };
    struct Rank {
        std::string id, name;
        Region uvData{};
        JSON_FIELDS(id, name, uvData)
    };

    std::array<Suit, kSuitCount> suits;
    std::array<Rank, kRankCount> ranks;
    std::vector<std::string> suitSorting, rankSorting;
    JSON_FIELDS(suits, ranks, suitSorting, rankSorting)
};

template <class T>
const T& WithID(const std::vector<T>& all, std::string_view id) {
    const auto found = std::ranges::find(all, id, &T::ID);
    if (found == all.end()) throw JsonError(Format("no {0} has the id \"{1}\"", TypeName<T>(), id));
    return *found;
}

// The order of the steps matters: a card stores the addresses of its rank and suit, so both lists
// have to be full before the first card is made, as a growing vector may move its elements.
// Numbers come from the position in the file, which makes a card's place in the list equal to its
// Number(): suit 2 and rank 10 give 2 * 13 + 10 = 36.
struct Catalog {
    explicit Catalog(const CardsFile& file) {
        for (const auto& suit : file.suits)
            suits.emplace_back(suits.size(), suit.id, suit.name, ToUVData(suit.uvDataSmall),
                               ToUVData(suit.uvDataLarge));
        for (const auto& rank : file.ranks) ranks.emplace_back(ranks.size(), rank.id, rank.name, ToUVData(rank.uvData));
        for (const SuitData& suit : suits)
            for (const RankData& rank : ranks) cards.emplace_back(rank, suit);
        for (const std::string& id : file.suitSorting) sorting.suitData.push_back(&WithID(suits, id));
        for (const std::string& id : file.rankSorting) sorting.rankData.push_back(&WithID(ranks, id));
    }

    std::vector<SuitData> suits;
    std::vector<RankData> ranks;
    std::vector<CardData> cards;
    CardSortingValue sorting;
};

const Catalog& TheCatalog() {
    static const Catalog catalog(Assets::Load<CardsFile>("cards"));
    return catalog;
}

// Compares addresses, so a copy of a listed item isn't found. An unlisted item ties with the first
// listed one.
template <class T>
int IndexOrZero(const std::vector<const T*>& list, const T& wanted) {
    const auto found = std::ranges::find(list, &wanted);
    return found == list.end() ? 0 : static_cast<int>(found - list.begin());
}

}  // namespace

int CardSortingValue::SuitIndex(const SuitData& data) const { return IndexOrZero(suitData, data); }
int CardSortingValue::RankIndex(const RankData& data) const { return IndexOrZero(rankData, data); }

bool CardSortingValue::IsBefore(const CardData& a, const CardData& b) const {
    const int suitA = SuitIndex(a.Suit()), suitB = SuitIndex(b.Suit());
    return suitA != suitB ? suitA < suitB : RankIndex(a.Rank()) < RankIndex(b.Rank());
}

const std::vector<SuitData>& CardCatalog::Suits() { return TheCatalog().suits; }
const std::vector<RankData>& CardCatalog::Ranks() { return TheCatalog().ranks; }
const std::vector<CardData>& CardCatalog::Cards() { return TheCatalog().cards; }
const CardSortingValue& CardCatalog::HandSorting() { return TheCatalog().sorting; }

const CardData* CardCatalog::Find(std::string_view cardID) {
    const auto found = std::ranges::find(Cards(), cardID, &CardData::ID);
    return found == Cards().end() ? nullptr : &*found;
}

const CardData& CardCatalog::Card(std::string_view cardID) { return WithID(Cards(), cardID); }
const SuitData& CardCatalog::Suit(std::string_view suitID) { return WithID(Suits(), suitID); }
const RankData& CardCatalog::Rank(std::string_view rankID) { return WithID(Ranks(), rankID); }
