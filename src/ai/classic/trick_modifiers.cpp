// The strategy modifiers that judge a trick's outcome, or a card's rank and points.

#include "ai/classic/ai_strategy.h"
#include "ai/classic/knowledge_representation_model.h"
#include "game/rules/hearts_rules.h"

namespace {

// Only a queen that wins the trick misses Max; one that goes to another seat is as good as any
// other card.
class DontPlayQueenOfSpadesStrategyModifier : public PassLikePlayModifier {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return MaxIf(move.card != kQS || !move.Wins());
    }
};

// The three top spades should go where they can't take the queen, and the queen first.
class DumpQueenAceKingSpadesModifier : public AIStrategyModifier {
    // Cards other than the three stay neutral at a half, so they rank between a good and a bad
    // moment for a top spade. Leading one of the three is always a bad moment.
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        if (move.card != kQS && move.card != kKS && move.card != kAS) return Scale(0.5f);
        if (move.Leads()) return Min;

        const auto fell = [&](CardNumber card) { return move.trick.BranchContainsCard(card); };
        const bool followsSuit = move.trick.LeadSuit() == kSpades;
        // The queen may go when she is discarded on another suit, or when the ace or king in the
        // same trick beats her.
        if (move.card == kQS) return MaxIf(!followsSuit || fell(kAS) || fell(kKS));
        // If spades were led and the queen fell, the king still gets Max when the ace is there to
        // take her, but not without it. The ace has no such cover. While the queen is among the
        // choices, neither of them gets Max, which lets her go first.
        const bool isCovered = move.card == kKS && fell(kAS);
        const bool takesQueen = followsSuit && !isCovered && fell(kQS);
        return MaxIf(!takesQueen && !move.Choices().Contains(kQS));
    }
};

// A won trick is worth less the more points it brings: 1 point hands Scale a quarter to take off,
// 4 points a whole. What a lost trick holds makes no difference.
class LostTrickStrategyModifier : public PassLikePlayModifier {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return move.Wins() ? 1 - Scale(move.trick.Points() / maxPointsPerTrick) : Max;
    }

    static constexpr float maxPointsPerTrick = 4;
};

// Unlike LostTrickStrategyModifier, this one doesn't mind winning a trick without points, and all
// tricks with points count alike.
class LostTrickWithPointsStrategyModifier : public PassLikePlayModifier {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return MaxIf(move.trick.Points() <= 0 || !move.Wins());
    }
};

// Points should go to whoever leads the game; if that is the seat alone, to whoever is last.
class LowestScoreWonTrickStrategyModifier : public AIStrategyModifier {
    // The fewest points lead the game. With totals of 10, 20, 35 and 50, the seat with 10 aims at
    // 50 and the others aim at 10. If two seats share the 10, neither leads alone, and each aims
    // at the other.
    void CacheDataForPlay(CardNumber, const AISimulationResult& result) override {
        const auto& seats = result.Table().seats;
        constexpr auto total = &AITable::Seat::totalPoints;
        const int firstPlacePoints = std::ranges::min_element(seats, {}, total)->totalPoints;
        const int lastPlacePoints = std::ranges::max_element(seats, {}, total)->totalPoints;
        const bool leadsAlone = result.CurrentPoints(result.PlayerIDToSim()) == firstPlacePoints &&
                                std::ranges::count(seats, firstPlacePoints, total) == 1;
        _targetPoints = leadsAlone ? lastPlacePoints : firstPlacePoints;
    }
    // Seats are matched by their points, so every seat with the target total will do. The test for
    // winning keeps out the seat itself, whose own total may be the target when it shares the
    // lead.
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return MaxIf(move.trick.Points() > 0 && !move.Wins() &&
                     move.result.CurrentPoints(move.Winner()) == _targetPoints);
    }

    int _targetPoints = 0;
};

class WonTrickStrategyModifier : public PassLikePlayModifier {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override { return MaxIf(move.Wins()); }
};

class UseHighCardsWithoutWinningStrategyModifier : public AIStrategyModifier {
    void CacheDataForPlay(CardNumber card, const AISimulationResult& result) override {
        const AITable& table = result.Table();
        // The cast keeps the fraction; dividing whole numbers would make nearly every rank 0.
        highCardIndex = static_cast<float>(table.RankValue(card)) / table.Rules().GetRankTotal();
    }
    // Winning a trick without points is no harm, so a high card keeps its value there.
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return move.Leads() || (move.trick.Points() >= 1 && move.Wins()) ? Min : Scale(highCardIndex);
    }
    // A pass has no trick to judge, so the rank alone decides. The cache is filled here for the
    // card in question.
    float GenerateRewardValueForPass(const SimulatedMove& move) override {
        CacheDataForPlay(move.card, move.result);
        return Scale(highCardIndex);
    }

    float highCardIndex = 0;
};

// The numbers are factors for the rank value. Under Low, ranks of 12 and 3 become -12 and -3,
// which puts the 3 at the favoured end.
enum class Favour { Low = -1, High = 1 };

// Knows where the card's rank stands among the choices: 1 at the favoured end.
template <Favour favour, class Base = PassLikePlayModifier>
class RankModifier : public Base {
protected:
    // `this->` and `Base::` are needed because the base is a template parameter, and its members
    // aren't found by their bare names.
    void CacheDataForPlay(CardNumber card, const AISimulationResult& result) override {
        _preference = this->Scale(Base::Position(card, result.CurrentChoices(), [&](CardNumber choice) {
            return static_cast<int>(favour) * result.Table().RankValue(choice);
        }));
    }
    float GenerateRewardValueForPlay(const SimulatedMove&) const override { return _preference; }

    float _preference = 0;  // scaled
};

class UseHighCardsStrategyModifier : public RankModifier<Favour::High> {};

class UseLowCardsStrategyModifier : public RankModifier<Favour::Low> {};

// The preference works both ways: with 0.75, taking points gives Max + 0.75 and anything else Max
// - 0.75. High cards therefore gain and risk the most, and the reward can go above Max.
class WonTrickWithPointsStrategyModifier : public RankModifier<Favour::High, AIStrategyModifier> {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return move.trick.Points() > 0 && move.Wins() ? Max + _preference : Max - _preference;
    }
};

class LeadLowStrategyModifier : public RankModifier<Favour::Low> {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return move.Leads() ? _preference : Min;
    }
};

// No points fall on the first trick.
class SafeHighClubStrategyModifier : public RankModifier<Favour::High> {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        // A seat with all 13 cards has yet to play in this round, so this holds for its first card
        // only. After that every card gets Min.
        const bool isFullHand = move.result.KRModel().GetNumberOfCards(move.result.PlayerIDToSim()) == handSize;
        return isFullHand && SuitOf(move.card) == kClubs ? _preference : Min;
    }

    static constexpr int handSize = 13;
};

// Low spades are led to flush the queen out.
class SiegeSpadeStrategyModifier : public RankModifier<Favour::High> {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        constexpr CardBits topSpades = BitOf(kQS) | BitOf(kKS) | BitOf(kAS);
        const bool besieges = move.Leads() && SuitOf(move.card) == kSpades && !(move.Choices().Bits() & topSpades) &&
                              move.result.KRModel().GetAnyPlayerHasCard(kQS);
        return besieges ? 1 - _preference : Min;
    }
};

// Choices worth the same points share a place. The cached place is unscaled, unlike that of
// RankModifier, so Scale has to be applied when it is read.
class UsePointCardsStrategyModifier : public PassLikePlayModifier {
    void CacheDataForPlay(CardNumber card, const AISimulationResult& result) override {
        usePointCard =
            Position(card, result.CurrentChoices(), [&](CardNumber choice) { return result.Table().Points(choice); });
    }
    float GenerateRewardValueForPlay(const SimulatedMove&) const override { return Scale(usePointCard); }

    float usePointCard = 0;
};

// The list is the only way to these classes from outside the file. RankModifier itself isn't in
// it, only the classes that settle its favour.
const ModifierTypes<DontPlayQueenOfSpadesStrategyModifier, DumpQueenAceKingSpadesModifier, LeadLowStrategyModifier,
                    LostTrickStrategyModifier, LostTrickWithPointsStrategyModifier, LowestScoreWonTrickStrategyModifier,
                    SafeHighClubStrategyModifier, SiegeSpadeStrategyModifier, UseHighCardsStrategyModifier,
                    UseHighCardsWithoutWinningStrategyModifier, UseLowCardsStrategyModifier,
                    UsePointCardsStrategyModifier, WonTrickStrategyModifier, WonTrickWithPointsStrategyModifier>
    trickTypes;

}  // namespace
