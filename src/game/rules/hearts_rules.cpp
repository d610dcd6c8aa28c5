/*
 * Holds the rules of play: which cards may be led, played or passed, what they are worth and who
 * wins a trick. The values come from the "rules" asset, whose ids RulesFile resolves to the
 * catalog's own objects, so that later comparisons by address work. Most questions are answered
 * from the arguments alone. The shorter overloads and the questions about shooting the moon read
 * the running game instead, so Initialize has to bind one first. Playing and leading share the
 * point card table, and comparisons of strength go through GetRankValue.
 */
#include "game/rules/hearts_rules.h"

#include <numeric>

#include "engine/system/assets.h"
#include "game/engine/hearts_game.h"
#include "game/model/hearts_data_model.h"
#include "table/cards/card.h"

namespace {

// A card, suit or rank that a file names by its id.
template <class T, const T& (*lookUp)(std::string_view)>
struct Named {
    // The lookup throws for an unknown id, so a misspelt card, suit or rank fails while the file
    // is loaded and not in the middle of a game.
    static Named FromJson(const Json& json) { return {&lookUp(json.As<std::string>())}; }
    Json ToJson() const { return data->ID(); }
    // Lets ToValues build its lists of plain pointers straight from ranges of Named.
    operator const T*() const { return data; }

    const T* data = nullptr;
};
using NamedCard = Named<CardData, CardCatalog::Card>;

struct RulesFile {
    struct PointCard {
        void Describe(JsonFields& fields) {
            fields("card", card, JsonFields::Required)("points", points)("canBeLeadAnyTime", canBeLeadAnyTime);
        }

        NamedCard card;
        int points = 0;
        bool canBeLeadAnyTime = false;
    };

    void Describe(JsonFields& fields) {
        constexpr auto required = JsonFields::Required;
        fields("startingCard", startingCard, required)("deck", deck, required)("suits", suits, required);
        fields("rankValues", ranks, required)("pointCards", pointCards, required)("passCardCount", passCardCount);
    }

    HeartsRules::Values ToValues() const {
        HeartsRules::Values values{.startingCard = startingCard,
                                   .deckData = DeckData({deck.begin(), deck.end()}),
                                   .suitsData = {suits.begin(), suits.end()},
                                   .rankValues = {ranks.begin(), ranks.end()},
                                   .passCardCount = passCardCount};
        for (const PointCard& entry : pointCards)
            values.pointCards.emplace_back(*entry.card.data, entry.points, entry.canBeLeadAnyTime);
        return values;
    }

    NamedCard startingCard;
    std::vector<NamedCard> deck;
    std::vector<Named<SuitData, CardCatalog::Suit>> suits;
    std::vector<Named<RankData, CardCatalog::Rank>> ranks;
    std::vector<PointCard> pointCards;
    int passCardCount = 3;
};

bool Holds(const CardList& cards, const Ref<Card>& card) { return std::ranges::find(cards, card) != cards.end(); }

int SeatsWithPoints(const std::vector<int>& points) {
    return static_cast<int>(std::ranges::count_if(points, [](int seatPoints) { return seatPoints > 0; }));
}

}  // namespace

const HeartsRules::Values& HeartsRules::Values::Standard() {
    static const Values values = Assets::Load<RulesFile>("rules").ToValues();
    return values;
}

void HeartsRules::Initialize(HeartsGame& runningGame, const HeartsDataModel& model, const CardList& cards) {
    game = &runningGame;
    SetMinMaxHandRankValues(cards, model.CardsPerPlayer());
}

// Finds the lowest and highest sum of rank values that one hand can have, by adding up the ends of
// the sorted list. With four cards each of the values 0 to 12 and 13 cards per player, the lowest
// is 4 * (0 + 1 + 2) + 3 = 15 and the highest 4 * (12 + 11 + 10) + 9 = 141. The clamp keeps both
// ends inside the list when there are fewer cards than a hand needs.
void HeartsRules::SetMinMaxHandRankValues(const CardList& cards, int cardsPerPlayer) {
    std::vector<int> values;
    for (const Ref<Card>& card : cards) values.push_back(GetRankValue(card->Rank()));
    std::ranges::sort(values);
    const int count = std::clamp(cardsPerPlayer, 0, static_cast<int>(values.size()));
    minRankValueForHand = std::accumulate(values.begin(), values.begin() + count, 0);
    maxRankValueForHand = std::accumulate(values.end() - count, values.end(), 0);
}

HeartsGame& HeartsRules::Game() const {
    if (!game) throw std::logic_error("the rule book is bound to no game");
    return *game;
}

// The choices must be the player's whole hand, since being out of a suit is judged from them. No
// lead card means that this card opens the trick. Otherwise the suit must be followed if possible;
// a player who can't may play anything, except that in the first trick a point card is allowed
// only when the hand holds nothing else.
bool HeartsRules::IsValidCardPlay(const CardList& choices, const Ref<Card>& playedCard, const Ref<Card>& leadCard,
                                  bool isFirstTrick, bool isHeartsBroken, int) const {
    if (!Holds(choices, playedCard)) {
        Log::Error("playing card that is not in list of choices " + playedCard->CardID());
        return false;
    }
    if (!leadCard) return IsValidLead(choices, *playedCard, isHeartsBroken);
    if (playedCard->CompareSuit(*leadCard)) return true;
    if (ChoicesContainSuit(choices, leadCard->Suit())) return false;
    if (!isFirstTrick || !GetPointCard(playedCard->CardData())) return true;
    return GetNumberOfPointCards(choices) == std::ssize(choices);
}

// Whoever holds the starting card must lead it, whatever else is true. After that, a point card
// that can't be led at any time has to wait until hearts are broken, unless the hand consists of
// such cards only; without that exception the player would have no valid lead.
bool HeartsRules::IsValidLead(const CardList& choices, const Card& card, bool isHeartsBroken) const {
    if (ChoicesContainCard(choices, StartingCard())) return card.CardData().CompareCard(StartingCard());
    const auto mustWait = [this](const Card& candidate) {
        const PointCard* entry = GetPointCard(candidate.CardData());
        return entry && !entry->CanBeLeadAnyTime();
    };
    return isHeartsBroken || !mustWait(card) ||
           std::ranges::all_of(choices, [&](const Ref<Card>& held) { return mustWait(*held); });
}

bool HeartsRules::IsValidCardPlay(const CardList& choices, const Ref<Card>& playedCard) const {
    // Game() throws if no game is bound, which is why the plain pointer can be used after it.
    const int seat = Game().CurrentPlayerIndex();
    return IsValidCardPlay(choices, playedCard, game->LeadCard(seat), game->IsFirstTrick(), game->IsHeartsBroken(),
                           seat);
}

CardList HeartsRules::GetValidChoices(const CardList& choices, const Ref<Card>& leadCard, bool isFirstTrick,
                                      bool isHeartsBroken, int playerID) const {
    CardList valid;
    std::ranges::copy_if(choices, std::back_inserter(valid), [&](const Ref<Card>& card) {
        return IsValidCardPlay(choices, card, leadCard, isFirstTrick, isHeartsBroken, playerID);
    });
    return valid;
}

CardList HeartsRules::GetValidChoices(const CardList& choices) const {
    const int seat = Game().CurrentPlayerIndex();
    return GetValidChoices(choices, game->LeadCard(seat), game->IsFirstTrick(), game->IsHeartsBroken(), seat);
}

// Checks the number of cards first, then that each one is held and is listed once. Without the
// last check, one card named three times would pass as three cards.
bool HeartsRules::IsValidCardPass(const CardList& choices, const CardList& passingCards) const {
    if (std::ssize(passingCards) != PassCardCount()) {
        Log::Error(Format("passing number of cards does not match rules {0} chosen vs rules {1}", passingCards.size(),
                          PassCardCount()));
        return false;
    }
    for (const Ref<Card>& card : passingCards) {
        if (!Holds(choices, card)) {
            Log::Error("passing card that is not in list of choices " + card->CardID());
            return false;
        }
        if (std::ranges::count(passingCards, card) > 1) {
            Log::Error("passing the same card twice " + card->CardID());
            return false;
        }
    }
    return true;
}

// Null means that the card isn't in the table. An entry worth 0 points still counts as a point
// card for the rules of play, so test the pointer and not the points.
const HeartsRules::PointCard* HeartsRules::GetPointCard(const CardData& cardData) const {
    for (const PointCard& entry : _values.pointCards)
        if (entry.Card().CompareCard(cardData)) return &entry;
    return nullptr;
}

int HeartsRules::GetPointsForCard(const CardData& cardData) const {
    const PointCard* entry = GetPointCard(cardData);
    return entry ? entry->Points() : 0;
}

bool HeartsRules::GetPointCardCanBeLedAnyTime(const CardData& cardData) const {
    const PointCard* entry = GetPointCard(cardData);
    return entry && entry->CanBeLeadAnyTime();
}

int HeartsRules::GetNumberOfPointCards(const CardList& cards) const {
    return static_cast<int>(
        std::ranges::count_if(cards, [this](const Ref<Card>& card) { return GetPointCard(card->CardData()); }));
}

int HeartsRules::GetPointsForTrick(const CardList& trick) const {
    int points = 0;
    for (const Ref<Card>& card : trick) points += GetPointsForCard(card->CardData());
    return points;
}

// Adds up each pile and remembers the one whose running total hits the moon score exactly. That
// pile's owner then gets 0 and the others the full score: if pile 1 of four did it, the result is
// the moon score for piles 0, 2 and 3. The change waits until all piles are counted, as it would
// otherwise be mixed with sums still being made.
std::vector<int> HeartsRules::GetPointsForRound(const std::vector<CardList>& trickPiles) const {
    std::vector<int> points(trickPiles.size());
    std::optional<std::size_t> shooter;
    for (std::size_t pile = 0; pile < trickPiles.size(); ++pile) {
        for (const Ref<Card>& card : trickPiles[pile]) {
            points[pile] += GetPointsForCard(card->CardData());
            if (points[pile] == ShootTheMoonScore) shooter = pile;
        }
    }
    if (shooter) {
        std::ranges::fill(points, ShootTheMoonScore);
        points[*shooter] = 0;
    }
    return points;
}

// Works on the result of GetPointsForRound too, where the full score stands with the other seats
// and not with the one who shot the moon.
bool HeartsRules::HasMoonBeenShot(std::span<const int> points) {
    return std::ranges::find(points, ShootTheMoonScore) != points.end();
}

bool HeartsRules::IsShootTheMoonPossible() const { return SeatsWithPoints(Game().GetPlayerRoundPoints()) < 2; }

// True if nobody has points yet or this player alone has some. With points 0, 5, 0, 0 it holds for
// player 1 (one seat with points, one expected) but not for player 0 (one seat, none expected). An
// id outside the list throws.
bool HeartsRules::IsShootTheMoonPossibleForPlayer(int playerID) const {
    const std::vector<int> points = Game().GetPlayerRoundPoints();
    return SeatsWithPoints(points) == (points.at(playerID) > 0 ? 1 : 0);
}

// Returns a position in trickCards, not a seat, so the caller has to map it. With ranks valued
// from two up to ace, a lead of 9H and the trick 9H, QS, KH, 10H, the lead itself sets 0, the
// spade is skipped for its suit, the king sets 2 and the ten is too low: the answer is 2. It stays
// -1 if no card of the led suit is at least as high as the lead.
int HeartsRules::GetTrickWinner(const CardList& trickCards, const Ref<Card>& leadCard) const {
    const Card* best = &*leadCard;
    int winner = -1;
    for (int i = 0; i < std::ssize(trickCards); ++i) {
        const Card& card = *trickCards[i];
        if (!card.CompareSuit(*best) || !IsRankHigher(best->Rank(), card.Rank())) continue;
        best = &card;
        winner = i;
    }
    return winner;
}

// The value is the position in the rules' rank list, so the order of that list decides what beats
// what. An unlisted rank gets -1 and is below all listed ones.
int HeartsRules::GetRankValue(const RankData& rank) const {
    const auto found = std::ranges::find(_values.rankValues, &rank);
    return found == _values.rankValues.end() ? -1 : static_cast<int>(found - _values.rankValues.begin());
}

// Equal ranks count as higher. GetTrickWinner relies on this: the lead card must match itself to
// be recorded as the winner when nothing beats it.
bool HeartsRules::IsRankHigher(const RankData& origRank, const RankData& newRank) const {
    return GetRankValue(newRank) >= GetRankValue(origRank);
}

int HeartsRules::CompareCardRank(const Card& x, const Card& y) const {
    return GetRankValue(x.Rank()) - GetRankValue(y.Rank());
}

bool HeartsRules::ChoicesContainCard(const CardList& choices, const CardData& cardData) {
    return std::ranges::any_of(choices, [&](const Ref<Card>& card) { return card->CardData().CompareCard(cardData); });
}

bool HeartsRules::ChoicesContainSuit(const CardList& choices, const SuitData& suitData) {
    return std::ranges::any_of(choices, [&](const Ref<Card>& card) { return card->CardData().CompareSuit(suitData); });
}

Ref<Card> HeartsRules::GetHighestCardOfSuit(const CardList& cards, std::string_view suitID) const {
    return GetOutermostCardOfSuit(cards, suitID, 1);
}

Ref<Card> HeartsRules::GetLowestCardOfSuit(const CardList& cards, std::string_view suitID) const {
    return GetOutermostCardOfSuit(cards, suitID, -1);
}

// The direction turns the comparison round: 1 keeps the highest card, -1 the lowest. Null if the
// suit isn't among the cards.
Ref<Card> HeartsRules::GetOutermostCardOfSuit(const CardList& cards, std::string_view suitID, int direction) const {
    Ref<Card> kept;
    for (const Ref<Card>& card : cards)
        if (card->Suit().ID() == suitID && (!kept || CompareCardRank(*card, *kept) * direction >= 0)) kept = card;
    return kept;
}

// Counts the held cards of a suit from the top rank down, until there are too many gaps or one is
// too long. With ranks from two to ace, one gap of up to two ranks allowed and A, K, 10 and 8
// held, Q and J form the first gap, 10 is still counted, and the missing 9 opens a second gap that
// ends the scan: the result is 3.
int HeartsRules::GetRankLinkFromHighest(const SuitData& suit, const CardList& cards, int maxGapCount,
                                        int maxGapLength) const {
    int held = 0, gaps = 0, gapLength = 0;
    // The start value is used directly as an index, so it has to be below the size of the rank
    // list.
    for (int value = GetRankTotal(); value >= 0; --value) {
        const RankData& rank = *_values.rankValues[value];
        if (std::ranges::any_of(cards,
                                [&](const Ref<Card>& card) { return card->CardData().CompareCard(rank, suit); })) {
            ++held;
            gapLength = 0;
            continue;
        }
        // Only the first missing rank after a held one, or at the top, opens a new gap; further
        // ones make it longer.
        if (gapLength++ == 0) ++gaps;
        if (gaps > maxGapCount || gapLength > maxGapLength) break;
    }
    return held;
}
