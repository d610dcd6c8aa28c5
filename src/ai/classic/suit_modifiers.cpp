// The strategy modifiers that go by suits, by lists of cards or by chance, and those for the pass only.

#include "ai/classic/ai_strategy.h"
#include "ai/classic/knowledge_representation_model.h"

namespace {

// Holds back the cards of a listed suit while the choices have enough of it. With a threshold of 4
// and spades listed, a spade among four misses Max, but one among three gets it. Suits that aren't
// listed are never held back, so an empty list holds back nothing.
class DontUseSuitMajorityStrategyModifier : public PassLikePlayModifier {
    void Describe(JsonFields& fields) override {
        AIStrategyModifier::Describe(fields);
        fields("SuitMajorityThreshold", SuitMajorityThreshold)("SuitExceptions", SuitExceptions);
    }
    void CacheDataForPlay(CardNumber card, const AISimulationResult& result) override {
        const bool isSuitMajority = result.CurrentChoices().CountOfSuit(SuitOf(card)) >= SuitMajorityThreshold;
        _keep = isSuitMajority && std::ranges::count(SuitExceptions, DataOf(card).Suit().ID()) > 0;
    }
    float GenerateRewardValueForPlay(const SimulatedMove&) const override { return MaxIf(!_keep); }

    int SuitMajorityThreshold = 0;
    std::vector<std::string> SuitExceptions;
    bool _keep = false;
};

// Favours the suits whose choices have the greatest key.
class SuitModifier : public PassLikePlayModifier {
protected:
    virtual float Key(const CardNumbers& suitChoices, const AITable& table) const = 0;

    // A choice is given the key of its whole suit, so cards of one suit tie and only the suits
    // compete. The trick plays no part, which is why the answer can be worked out before any move
    // is judged.
    void CacheDataForPlay(CardNumber card, const AISimulationResult& result) override {
        const CardNumbers& choices = result.CurrentChoices();
        _preference = Scale(Position(card, choices, [&](CardNumber choice) {
            return Key(choices.Only(BitsOfSuit(SuitOf(choice))), result.Table());
        }));
    }
    float GenerateRewardValueForPlay(const SimulatedMove&) const override { return _preference; }

    float _preference = 0;  // scaled
};

class UseHighValueSuitStrategyModifier : public SuitModifier {
protected:
    // The average rank value, so that length alone doesn't make a suit high: values 12 and 5
    // average 8.5 and lose to a lone 9. The suit is never empty, as it holds at least the choice
    // that is asked about.
    float Key(const CardNumbers& suitChoices, const AITable& table) const override {
        return static_cast<float>(table.RankValueSum(suitChoices)) / suitChoices.size();
    }
};

// The minus sign turns the order round: averages of 8.5 and 9 become -8.5 and -9, and the first is
// now the greater.
class UseLowValueSuitStrategyModifier : public UseHighValueSuitStrategyModifier {
    float Key(const CardNumbers& suitChoices, const AITable& table) const override {
        return -UseHighValueSuitStrategyModifier::Key(suitChoices, table);
    }
};

// The shortest suit has the greatest key: one card gives -1, four give -4.
class UseUpSuitStrategyModifier : public SuitModifier {
    float Key(const CardNumbers& suitChoices, const AITable&) const override { return -suitChoices.size(); }
};

class UseUpSuitCountStrategyModifier : public UseUpSuitStrategyModifier {
    void Describe(JsonFields& fields) override {
        AIStrategyModifier::Describe(fields);
        fields("SuitCount", SuitCount);
    }
    void CacheDataForPlay(CardNumber card, const AISimulationResult& result) override {
        SuitModifier::CacheDataForPlay(card, result);
        // Counts the suits of the hand and not of the choices, which may be fewer when the seat
        // has to follow suit.
        _suitsHeld = result.KRModel().GetNumberOfSuits(result.PlayerIDToSim());
    }
    // Once the hand is down to SuitCount suits there is nothing more to use up. With 2, a seat
    // holding three suits still goes by suit length, and one holding two gets Min for all its
    // cards.
    float GenerateRewardValueForPlay(const SimulatedMove&) const override {
        return _suitsHeld <= SuitCount ? Min : _preference;
    }
    // The count of suits doesn't matter for a pass. The cache is filled here so that the
    // preference belongs to this card and not to one judged earlier.
    float GenerateRewardValueForPass(const SimulatedMove& move) override {
        CacheDataForPlay(move.card, move.result);
        return _preference;
    }

    int SuitCount = 0;
    int _suitsHeld = 0;
};

// A void is worth making in the first half of a round only.
class UseUpSuitThresholdStrategyModifier : public UseUpSuitStrategyModifier {
    // The remainder makes the limit start again every 13 tricks: a counter of 6 or 19 still
    // counts, 7 or 20 gives Min. A lead gives Min at any time.
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return move.Leads() || move.result.Table().currentTrick % HandSize > Threshold ? Min : _preference;
    }
    // Clubs are spared while there are three or fewer of them, even if they are the shortest suit.
    // From four on they are judged by length like the others.
    float GenerateRewardValueForPass(const SimulatedMove& move) override {
        CacheDataForPlay(move.card, move.result);
        return SuitOf(move.card) == kClubs && move.Choices().CountOfSuit(kClubs) <= PassAmount ? Min : _preference;
    }

    static constexpr int PassAmount = 3, HandSize = 13, Threshold = 6;
};

// Without a list, or with ids that are no cards, it names none.
class CardListModifier : public PassLikePlayModifier {
protected:
    void Describe(JsonFields& fields) override {
        AIStrategyModifier::Describe(fields);
        fields("Cards", Cards);
        // The mask is built only on reading; on writing, the ids go out and the mask stays as it
        // is. It starts from 0 so that a second reading doesn't keep cards of the first.
        if (!fields.IsReading()) return;
        _listed = 0;
        for (const std::string& id : Cards)
            if (const CardData* card = CardCatalog::Find(id)) _listed |= BitOf(card->Number());
    }

    std::vector<std::string> Cards;
    CardBits _listed = 0;
};

// With an empty mask every card gets Max here, while UseCardsStrategyModifier gives it to none.
// Either way the choices stay level.
class DontUseCardsStrategyModifier : public CardListModifier {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return MaxIf(!(_listed & BitOf(move.card)));
    }
};

class UseCardsStrategyModifier : public CardListModifier {
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return MaxIf(_listed & BitOf(move.card));
    }
};

// The other spades stay as guards for as long as a listed card does.
class SpadesSpecialConditionStrategyModifier : public CardListModifier {
    // The card's own bit is taken out, so a listed card doesn't hold itself back. With only the
    // queen listed and the queen and five of spades to choose from, the five misses Max and the
    // queen gets it; once she is gone, so does the five.
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return MaxIf(SuitOf(move.card) != kSpades || !(move.Choices().Bits() & _listed & ~BitOf(move.card)));
    }
};

// The ace of hearts can stop a moon shot.
class HoldAceOfHeartsStrategyModifier : public AIStrategyModifier {
    // With a shot possible and the ace among the choices, all cards but the ace get Max. Otherwise
    // none does, so the modifier favours no card.
    void CacheDataForPlay(CardNumber card, const AISimulationResult& result) override {
        _answer = MaxIf(result.Table().isShootTheMoonPossible && result.CurrentChoices().Contains(kAH) && card != kAH);
    }
    float GenerateRewardValueForPlay(const SimulatedMove&) const override { return _answer; }

    float _answer = 0;
};

class DontPassLastClubStrategyModifier : public AIStrategyModifier {
    float GenerateRewardValueForPass(const SimulatedMove& move) override {
        return MaxIf(SuitOf(move.card) != kClubs || move.Choices().CountOfSuit(kClubs) != 1);
    }
};

class PassStraightHighHeartsStrategyModifier : public AIStrategyModifier {
    // Adds up the high hearts among the choices together with the card itself, so an ace or a low
    // heart counts only when it is the one judged. The mask keeps a card from counting twice. The
    // divisor is a float, so a sum of 11 hands Scale a third and not 0.
    float GenerateRewardValueForPass(const SimulatedMove& move) override {
        if (SuitOf(move.card) != kHearts) return Min;
        const int subtotal = move.result.Table().RankValueSum(move.Choices().Only(HighHearts | BitOf(move.card)));
        return Scale(subtotal / third);
    }

    static constexpr float third = 33;
    // Taking a lower single bit from a higher one sets all the bits from the lower up to just
    // below the higher: binary 1000 less 0010 is 0110. The ace itself therefore stays out.
    static constexpr CardBits HighHearts = BitOf(kAH) - BitOf(kAH - 7);  // the seven to the king
};

// The queen stays if enough spades guard her, or if her next holder would play right after this seat.
class QueenOfSpadesPassStrategyModifier : public AIStrategyModifier {
    void Describe(JsonFields& fields) override {
        AIStrategyModifier::Describe(fields);
        fields("PassAcrossPercentageBias", PassAcrossPercentageBias);
    }
    // The guards are counted with the queen but without ace and king: Q, 9, 5 and 2 make four and
    // keep her, A, K, Q and 5 make only two. When she should go, the other cards miss Max so that
    // she stands out. Passing across, she gets the biased value instead of Max.
    float GenerateRewardValueForPass(const SimulatedMove& move) override {
        if (!move.Choices().Contains(kQS)) return Max;
        constexpr CardBits upToQueen = BitsOfSuit(kSpades) & ~BitOf(kAS) & ~BitOf(kKS);
        const bool isSpadesMajority = move.Choices().CountOf(upToQueen) >= SpadesMajorityThreshold;
        const PassDirection direction = move.result.Table().passDirection;
        const bool keepQueen = isSpadesMajority || direction == PassDirection::Left;
        if (move.card != kQS) return MaxIf(keepQueen);
        if (keepQueen) return Min;
        return direction == PassDirection::Across ? Scale(PassAcrossPercentageBias) : Max;
    }

    static constexpr int SpadesMajorityThreshold = 4;
    float PassAcrossPercentageBias = 0.5f;
};

class RandomStrategyModifier : public AIStrategyModifier {
    // The three ranges don't overlap, so the draws can't hit the same card twice. Together they
    // cover a full hand of 13.
    void CacheDataForPass(const AISimulationResult& result) override {
        cards = 0;
        for (const auto& [from, below] : {std::pair(0, 4), {4, 8}, {8, 13}}) Draw(result.CurrentChoices(), from, below);
    }
    void CacheDataForPlay(CardNumber, const AISimulationResult& result) override {
        cards = 0;
        Draw(result.CurrentChoices(), 0, result.CurrentChoices().size());
    }
    float GenerateRewardValueForPass(const SimulatedMove& move) override { return GenerateRewardValueForPlay(move); }
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        return MaxIf(cards & BitOf(move.card));
    }

    void Draw(const CardNumbers& choices, int from, int below) {
        const int index = Random::Range(from, below);
        // With fewer choices than the range expects, a draw may fall past the end and then marks
        // no card: index 9 of eight choices is skipped.
        if (index < choices.size()) cards |= BitOf(choices[index]);
    }

    CardBits cards = 0;
};

// These classes have no name outside this file, so a new one must be listed here to be of any use.
// SuitModifier is only a base and can't be made, as its Key is left open.
const ModifierTypes<DontPassLastClubStrategyModifier, DontUseCardsStrategyModifier, DontUseSuitMajorityStrategyModifier,
                    HoldAceOfHeartsStrategyModifier, PassStraightHighHeartsStrategyModifier,
                    QueenOfSpadesPassStrategyModifier, RandomStrategyModifier, SpadesSpecialConditionStrategyModifier,
                    UseCardsStrategyModifier, UseHighValueSuitStrategyModifier, UseLowValueSuitStrategyModifier,
                    UseUpSuitCountStrategyModifier, UseUpSuitStrategyModifier, UseUpSuitThresholdStrategyModifier>
    suitTypes;

}  // namespace
