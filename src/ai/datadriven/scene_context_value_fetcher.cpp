/*
 * Reads one number from the move context for a condition or a weight. FetchValue finds what stands
 * under the key, and GetMeasuredValue reduces a card, a list or a number to the reading that the
 * measure names. Some keys have a fixed meaning and are handled first; the rest go by the type
 * that is stored. Measures that hold a list against the candidate take "Card" from the same
 * context, so it must be set beforehand. What is missing counts as 0 instead of raising an error,
 * so a profile can ask for entries that a decision doesn't have.
 */
#include "ai/datadriven/scene_context_value_fetcher.h"

#include <numeric>

#include "foundation/util/extensions.h"

namespace {

using Cards = std::span<const PlayingCard>;

constexpr Color kRed{1, 0, 0, 1};

// An empty result means that the key is absent. A value of exactly this type is copied out; one
// stored as another type goes through TryGetAs.
template <class T>
std::optional<T> Read(const MoveContext& context, std::string_view key) {
    const auto found = context.find(key);
    if (found == context.end()) return std::nullopt;
    if (const T* exact = std::any_cast<T>(&found->second)) return *exact;
    T converted;
    DataExtensions::TryGetAs(context, found->first, converted);
    return converted;
}

// 11 to 14 all count 10, and lower ranks count as they are.
int CappedRank(PlayingCard card) { return std::min(card.rank, 10); }

int Count(Cards cards, auto matches) { return static_cast<int>(std::ranges::count_if(cards, matches)); }

// Two points for each pair: three equal cards form three pairs and give 3 * 2 = 6. None or one
// gives 0.
int PairScore(int equalCards) { return equalCards * (equalCards - 1); }

// Scores the group of equal ranks at the front, then the rest by recursion. Equal ranks must stand
// side by side: 5, 5, 8, 8, 8 gives 2 + 6 = 8, but 5, 8, 5 gives 0.
int SameRankScore(Cards cards) {
    if (cards.empty()) return 0;
    const auto end = std::ranges::find_if(cards, [&](PlayingCard card) { return card.rank != cards[0].rank; });
    return PairScore(static_cast<int>(end - cards.begin())) + SameRankScore({end, cards.end()});
}

int RunScore(int length) { return length >= 3 ? length : 0; }

// The cards are in the order of their ranks, and the first ends a run of that length.
int CalculateRun(Cards cards, int length) {
    int total = 0;
    for (std::size_t i = 1; i < cards.size(); ++i) {
        const int step = cards[i].rank - cards[i - 1].rank;
        if (step == 1) {
            ++length;
        } else if (step == 0) {
            // A repeated rank forks the run: the recursion follows it from the duplicate, with the
            // length reached so far, and the loop goes on for the other. In 3, 4, 4, 5 each finds
            // a run of three, so the total is 6.
            total += RunScore(CalculateRun(cards.subspan(i), length));
        } else {
            // A gap banks the run so far, and the card after it starts a new one of length 1.
            total += RunScore(std::exchange(length, 1));
        }
    }
    return total + RunScore(length);
}

// Counts the sets of cards whose capped ranks add up to 15. Only later cards are passed down, so
// no set is counted twice, and a sum of 15 or more isn't extended. 5, 10 and 12 give 2: the 5 with
// either of the others.
int CalculateFifteens(Cards cards, int running) {
    int count = 0;
    for (std::size_t i = 0; i < cards.size(); ++i) {
        const int value = running + CappedRank(cards[i]);
        count += value < 15 ? CalculateFifteens(cards.subspan(i + 1), value) : value == 15;
    }
    return count;
}

// One more than the neighbours of that rank at the end of the pile. A lower one ends the rising.
int CountNeighbours(Cards pile, int rank, bool& rising, bool mayFallAgain) {
    int count = 1;
    // Goes back from the last card. For rank 7 and a pile of 6, 8, the 8 counts while rising, the
    // 6 counts and ends the rising, and the result is 3. From then on only further cards one rank
    // lower can count, and only if mayFallAgain is set.
    for (auto card = pile.rbegin(); card != pile.rend(); ++card, ++count) {
        if (card->rank == rank - 1 && (rising || mayFallAgain)) {
            rising = false;
        } else if (card->rank != rank + 1 || !rising) {
            break;
        }
    }
    return count;
}

int PegRankScore(Cards cards, PlayingCard card, const MoveContext&) {
    // Finds where the equal ranks at the end of the list stop. A 9 on 4, 9, 9 makes three of a
    // kind, so 6.
    const auto other = std::find_if(cards.rbegin(), cards.rend(), [&](PlayingCard c) { return c.rank != card.rank; });
    return PairScore(1 + static_cast<int>(other - cards.rbegin()));
}

int PegSpecialScore(Cards cards, PlayingCard card, const MoveContext& context) {
    const auto pegTotal = Read<int>(context, "PegTotal");
    if (!pegTotal) return 0;
    // Counts the cards that would bring the total to 15 or 31 after this one, with uncapped ranks.
    // At a total of 5 with a 4 as the candidate, a 6 counts.
    return Count(cards, [&](PlayingCard c) {
        const int sum = c.rank + card.rank + *pegTotal;
        return sum == 15 || sum == 31;
    });
}

int PegRun(Cards cards, PlayingCard card, const MoveContext&) {
    bool rising = true;
    return RunScore(CountNeighbours(cards, card.rank, rising, true));
}

int PegSpecialRunCount(Cards cards, PlayingCard card, const MoveContext& context) {
    // Read hands out a copy, so adding the card below leaves the pile in the context as it was.
    auto pile = Read<PlayingCards>(context, "PegPile");
    if (!pile) return 0;
    pile->push_back(card);
    bool rising = true;
    int count = 0;
    for (const PlayingCard c : cards) count += CountNeighbours(*pile, c.rank, rising, c == card) > 2;
    return count;
}

int SameRankCard(Cards cards, PlayingCard card, const MoveContext&) {
    return Count(cards, [&](PlayingCard c) { return c.rank == card.rank; });
}

int SameRankCardPeg(Cards cards, PlayingCard card, const MoveContext& context) {
    return 2 * card.rank > 30 ? 0 : SameRankCard(cards, card, context);
}

// The measures of a list that hold it against the "Card".
constexpr std::pair<std::string_view, int (*)(Cards, PlayingCard, const MoveContext&)> kCandidateMeasures[] = {
    {"SameRankCard", SameRankCard},
    {"SameRankCardPeg", SameRankCardPeg},
    {"PegRankScore", PegRankScore},
    {"PegSpecialScore", PegSpecialScore},
    {"PegRun", PegRun},
    {"PegSpecialRunCount", PegSpecialRunCount},
};

// Nothing for a measure that has no bearing on the trick's top card.
std::optional<int> TopTrickMeasure(PlayingCard card, std::string_view measure, const MoveContext& context) {
    const auto top = Read<PlayingCard>(context, "TopTrick");
    const bool follows = top && top->suit == card.suit;
    const int up = follows ? card.rank - top->rank : 0;
    // Near is high: a queen over a 9 of her suit is 3 up, so "TopTrickCloseUp" gives 7 and
    // "TopTrickCloseDown" 0. However far apart, a card on the right side gets at least 1; an equal
    // rank, another suit or a missing top card gets 0.
    const auto closeness = [](int distance) { return distance > 0 ? std::max(1, 10 - distance) : 0; };
    if (measure == "TopTrickSuit" || measure == "TrickMatch") return follows;
    if (measure == "TopTrickFarUp") return std::max(up, 0);
    if (measure == "TopTrickFarDown") return std::max(-up, 0);
    if (measure == "TopTrickCloseUp") return closeness(up);
    if (measure == "TopTrickCloseDown") return closeness(-up);
    return std::nullopt;
}

// Nothing for a key that isn't one of those that read as a number with a measure.
std::optional<float> PegNumber(std::string_view key, const MoveContext& context) {
    if (key == "Mistakes") return Read<float>(context, key).value_or(0);
    // The total as it stands, while "PegTotal" below adds the candidate: 20 with a queen reads as
    // 20 here and as 30 there. Without a candidate nothing is added.
    if (key == "PegCurrent") return Read<int>(context, "PegTotal").value_or(0);
    if (key == "PegTotal")
        return Read<int>(context, key).value_or(0) +
               CappedRank(Read<PlayingCard>(context, "Card").value_or(PlayingCard()));
    if (key != "PegDistance") return std::nullopt;
    const auto card = Read<PlayingCard>(context, "Card");
    const auto pile = Read<PlayingCards>(context, "PegPile");
    return card && pile && !pile->empty() ? std::abs(card->rank - pile->back().rank) : 0;
}

}  // namespace

float SceneContextValueFetcher::FetchValue(std::string_view key, const MoveContext& context,
                                           std::string_view measure) const {
    if (key == "Card" || key == "StarterCard") {
        if (const auto card = Read<PlayingCard>(context, key)) return GetMeasuredValue(*card, measure, context);
        logger->Log(
            Format("Context Fetcher lookin' for a 'PlayingCard' that the Move Context didn't have, key: {0}", key),
            kRed);
        return 0;
    }
    if (key == "HandCards" || key == "DiscardCards" || key == "XHand" || key == "PegPile") {
        const auto cards = Read<PlayingCards>(context, key);
        return cards ? GetMeasuredValue(*cards, measure, context) : 0;
    }
    // This must precede the lookup by type, which would return a stored "PegTotal" without the
    // candidate and ignore the measure.
    if (const auto number = PegNumber(key, context)) return GetMeasuredValue(*number, measure);

    const auto found = context.find(key);
    if (found == context.end()) return 0;
    const std::any* value = &found->second;
    if (const auto* number = std::any_cast<int>(value)) return *number;
    if (const auto* cards = std::any_cast<PlayingCards>(value)) return GetMeasuredValue(*cards, measure, context);
    if (const auto* flag = std::any_cast<bool>(value)) return *flag;
    if (const auto* number = std::any_cast<float>(value)) return *number;
    // A value of another type, such as the card under "TopTrick", only tells that it is there.
    return 1;
}

float SceneContextValueFetcher::GetMeasuredValue(float number, std::string_view measure) {
    return measure == "Half" ? number / 2 : number;
}

int SceneContextValueFetcher::GetMeasuredValue(PlayingCard card, std::string_view measure, const MoveContext& context) {
    if (measure.empty()) return card.rank;
    if (const auto suit = ParseEnum<PlayingCardSuit>(measure)) return card.suit == *suit;
    // Whole-number division: a 7 gives 3, where a plain number of 7 gives 3.5.
    if (measure == "Half") return card.rank / 2;
    if (measure == "Dovrane") return CappedRank(card);
    // The player stores the rank sum of each held suit under the suit's name with an "S" behind
    // it.
    if (measure == "SuitStrength") return Read<int>(context, EnumName(card.suit) + "S").value_or(0);
    // A measure that nothing here knows falls back to the rank, without a log entry.
    return TopTrickMeasure(card, measure, context).value_or(card.rank);
}

int SceneContextValueFetcher::GetMeasuredValue(const PlayingCards& cards, std::string_view measure,
                                               const MoveContext& context) const {
    const int size = static_cast<int>(cards.size());
    if (measure.empty()) return size;
    if (measure == "Total") return std::transform_reduce(cards.begin(), cards.end(), 0, std::plus(), CappedRank);
    // Goes by the order of the list, not by its extremes, so 9, 4 gives -5.
    if (measure == "Distance") return cards.empty() ? 0 : cards.back().rank - cards.front().rank;
    if (measure == "SameSuit") return 0;
    // Neither this nor "RunScore" sorts, so the list has to come in order of rank.
    if (measure == "SameRankScore") return SameRankScore(cards);
    if (measure == "RunScore") return CalculateRun(cards, 1);
    if (measure == "FifteensCount") return CalculateFifteens(cards, 0);
    for (const auto& [name, read] : kCandidateMeasures) {
        if (measure != name) continue;
        const auto card = Read<PlayingCard>(context, "Card");
        return card ? read(cards, *card, context) : 0;
    }
    // A number as the measure counts the cards of that capped rank: "10" finds a 10, a queen and
    // an ace, and "12" finds nothing.
    if (const auto rank = ParseInteger(measure))
        return Count(cards, [&](PlayingCard card) { return CappedRank(card) == *rank; });
    logger->Log(Format("Getting a filtered [{0}] value for cards but filter unhandled", measure), kRed);
    return size;
}
