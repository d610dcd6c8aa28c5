#pragma once

#include <span>

#include "game/rules/card_data.h"
#include "table/cards/card_list.h"

struct HeartsDataModel;
class HeartsGame;

// The rule book of one running game: what may be played and passed, who takes a trick, and what it costs.
class HeartsRules {
public:
    static constexpr int ShootTheMoonScore = 26;

    class PointCard {
    public:
        PointCard(const CardData& card, int points, bool canBeLeadAnyTime)
            : card(&card), points(points), canBeLeadAnyTime(canBeLeadAnyTime) {}

        const CardData& Card() const { return *card; }
        int Points() const { return points; }
        bool CanBeLeadAnyTime() const { return canBeLeadAnyTime; }  // also before hearts are broken

    private:
        const CardData* card;
        int points;
        bool canBeLeadAnyTime;
    };

    // What a rules asset sets.
    struct Values {
        const CardData* startingCard = nullptr;
        ::DeckData deckData;
        std::vector<const SuitData*> suitsData;
        std::vector<const RankData*> rankValues;  // from the lowest to the highest
        std::vector<PointCard> pointCards;
        int passCardCount = 3;

        // Those of data/rules.json.
        static const Values& Standard();
    };

    explicit HeartsRules(Values values = Values::Standard()) : _values(std::move(values)) {}
    HeartsRules(const HeartsRules&) = default;
    virtual ~HeartsRules() = default;

    // Binds it to a game, which must live for as long as it is asked about "the present situation".
    virtual void Initialize(HeartsGame& runningGame, const HeartsDataModel& model, const CardList& cards);
    void SetMinMaxHandRankValues(const CardList& cards, int cardsPerPlayer);

    const CardData& StartingCard() const { return *_values.startingCard; }
    const ::DeckData& DeckData() const { return _values.deckData; }
    const std::vector<const SuitData*>& SuitsData() const { return _values.suitsData; }
    int PassCardCount() const { return _values.passCardCount; }
    HeartsGame& Game() const;
    // The sums of the rank values of the weakest and the strongest hand.
    int MinRankValueForHand() const { return minRankValueForHand; }
    int MaxRankValueForHand() const { return maxRankValueForHand; }

    // `choices` is the seat's hand, `leadCard` none when the seat leads. The short forms take the present situation.
    virtual bool IsValidCardPlay(const CardList& choices, const Ref<Card>& playedCard, const Ref<Card>& leadCard,
                                 bool isFirstTrick, bool isHeartsBroken, int playerID) const;
    bool IsValidCardPlay(const CardList& choices, const Ref<Card>& playedCard) const;
    CardList GetValidChoices(const CardList& choices, const Ref<Card>& leadCard, bool isFirstTrick, bool isHeartsBroken,
                             int playerID) const;
    CardList GetValidChoices(const CardList& choices) const;
    // Exactly PassCardCount different cards of the hand; logs why not.
    bool IsValidCardPass(const CardList& choices, const CardList& passingCards) const;
    // None, and an empty list, when the seat is free to choose.
    virtual Ref<Card> GetForcedCardToPlay(const CardList& /*choices*/, int /*playerID*/) const { return nullptr; }
    virtual CardList GetForcedCardsToPass(const CardList& /*choices*/, int /*playerID*/) const { return {}; }

    const PointCard* GetPointCard(const CardData& cardData) const;  // null for a card without points
    int GetPointsForCard(const CardData& cardData) const;
    bool GetPointCardCanBeLedAnyTime(const CardData& cardData) const;
    bool ContainsPointCard(const CardList& cards) const { return GetNumberOfPointCards(cards) > 0; }
    int GetNumberOfPointCards() const { return static_cast<int>(_values.pointCards.size()); }
    int GetNumberOfPointCards(const CardList& cards) const;
    int GetPointsForTrick(const CardList& trick) const;
    // The points of each pile; when one pile has them all, 0 for that one and 26 for each of the others.
    std::vector<int> GetPointsForRound(const std::vector<CardList>& trickPiles) const;

    static int GetShootTheMoonScore() { return ShootTheMoonScore; }
    static bool HasMoonBeenShot(std::span<const int> points);
    bool IsShootTheMoonPossible() const;
    bool IsShootTheMoonPossibleForPlayer(int playerID) const;

    // The index of the highest card of the lead card's suit; -1 if there is none.
    int GetTrickWinner(const CardList& trickCards, const Ref<Card>& leadCard) const;
    int GetRankValue(const RankData& rank) const;  // -1 for a rank that the rules don't list
    int GetRankTotal() const { return static_cast<int>(_values.rankValues.size()) - 1; }
    bool IsRankHigher(const RankData& origRank, const RankData& newRank) const;  // an equal rank counts as higher
    int CompareCardRank(const Card& x, const Card& y) const;
    static bool ChoicesContainCard(const CardList& choices, const CardData& cardData);
    static bool ChoicesContainSuit(const CardList& choices, const SuitData& suitData);
    Ref<Card> GetHighestCardOfSuit(const CardList& cards, std::string_view suitID) const;
    Ref<Card> GetLowestCardOfSuit(const CardList& cards, std::string_view suitID) const;
    // How many of the suit's cards run down from the top rank, with so many gaps of such a length allowed.
    int GetRankLinkFromHighest(const SuitData& suit, const CardList& cards, int maxGapCount, int maxGapLength) const;

private:
    bool IsValidLead(const CardList& choices, const Card& card, bool isHeartsBroken) const;
    Ref<Card> GetOutermostCardOfSuit(const CardList& cards, std::string_view suitID, int direction) const;

    Values _values;
    HeartsGame* game = nullptr;
    int minRankValueForHand = 0, maxRankValueForHand = 0;
};

// Whoever holds one has a rule book of their own, with the standard values.
class HeartsRulesAsset {
public:
    ::HeartsRules& HeartsRules() { return heartsRules; }

private:
    ::HeartsRules heartsRules;
};
