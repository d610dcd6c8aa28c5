#pragma once

#include "ai/classic/card_numbers.h"
#include "game/model/hearts_data_model.h"
#include "table/cards/card_list.h"

class HeartsGame;
class HeartsRules;

// The game at the moment of one decision, and its rule book, in card numbers.
class AITable {
public:
    static constexpr int SeatCount = 4;

    struct Seat {
        CardNumbers hand;    // another seat's is looked at only with EagleEye
        CardNumbers played;  // its card in this trick
        int wonPointCards = 0, roundPoints = 0, totalPoints = 0;
        bool isShootTheMoonPossible = true;
    };

    explicit AITable(HeartsGame& game);
    // Before a deal. The rule book must outlive it.
    AITable(const HeartsRules& rules, const CardList& deck);

    const HeartsRules& Rules() const { return *_rules; }
    int Points(CardNumber card) const { return _points[card]; }
    int RankValue(CardNumber card) const { return _rankValues[card]; }
    int RankValueSum(const CardNumbers& cards) const;
    CardList CardsOf(const CardNumbers& numbers) const;
    // What the rule book lets a seat with those cards play.
    CardNumbers ValidLeads(const CardNumbers& cards, int playerID) const;
    CardNumbers ValidFollows(const CardNumbers& cards, CardNumber leadCard, int playerID) const;

    std::array<Seat, SeatCount> seats;
    int cardsPerPlayer = 13, currentTrick = 0;
    PassDirection passDirection = PassDirection::None;
    bool isFirstTrick = false, isHeartsBroken = false, isShootTheMoonPossible = true;

private:
    const HeartsRules* _rules;
    std::array<Ref<Card>, kCardCount> _deck;
    std::array<int, kCardCount> _points{}, _rankValues{};
};
