// The kinds of computer player that can be seated at a table without a window.

#include "ai/ai_player_controller.h"
#include "game/engine/headless_game.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"

namespace {

int RankOf(const Ref<Card>& card) { return card->Rank().Number(); }

std::vector<std::string> FirstByRank(CardList cards, auto order, int count) {
    std::ranges::stable_sort(cards, order, RankOf);
    cards.resize(count);
    return CardIDs(cards);
}

// A beginner with three rules of thumb, as a yardstick: pass the three highest cards; duck under the trick's highest
// card, or else shed the highest; when void, get rid of the queen of spades and high hearts. It leads its lowest.
class SimplePlayerController : public PlayerController {
public:
    void SwitchToPass() override {
        SubmitPass(FirstByRank(HandCards(), std::greater(), Game().Rules().PassCardCount()));
    }

    void SwitchToPlay() override {
        const CardList legal = Game().Rules().GetValidChoices(HandCards());
        const Ref<Card> top = TopOfTrick();
        const auto preference = [&](const Ref<Card>& card) {
            if (!top) return std::pair(0, -RankOf(card));
            if (card->CompareSuit(*top)) return std::pair<int, int>(RankOf(card) < RankOf(top), RankOf(card));
            return std::pair(Game().Rules().GetPointsForCard(card->CardData()), RankOf(card));
        };
        SubmitPlay(std::ranges::max(legal, {}, preference)->CardID());
    }

private:
    Ref<Card> TopOfTrick() const {
        Ref<Card> top = Game().LeadCard(playerID);
        for (int seat = 0; seat < Game().PlayerCount(); ++seat)
            for (const Ref<Card>& card : Game().Pawn(seat).PlayContainer().Cards())
                if (card->CompareSuit(*top) && RankOf(card) > RankOf(top)) top = card;
        return top;
    }
};

// Goes for the moon in every round, without a thought: passes its three lowest cards, leads and follows with its
// highest, and discards its lowest card without points.
class HighPlayerController : public PlayerController {
public:
    void SwitchToPass() override { SubmitPass(FirstByRank(HandCards(), std::less(), Game().Rules().PassCardCount())); }

    void SwitchToPlay() override {
        const Ref<Card> lead = Game().LeadCard(playerID);
        const auto preference = [&](const Ref<Card>& card) {
            if (!lead || card->CompareSuit(*lead)) return std::pair(0, RankOf(card));
            return std::pair(-Game().Rules().GetPointsForCard(card->CardData()), -RankOf(card));
        };
        SubmitPlay(std::ranges::max(Game().Rules().GetValidChoices(HandCards()), {}, preference)->CardID());
    }
};

const Template highSeat(SeatKindTemplate("high"), [](SceneObject& root) { root.Add<HighPlayerController>(); });
const Template competentSeat(SeatKindTemplate("competent"),
                             [](SceneObject& root) { root.Add<AIPlayerController>(true); });
const Template classicSeat(SeatKindTemplate("classic"), [](SceneObject& root) { root.Add<AIPlayerController>(false); });
const Template simpleSeat(SeatKindTemplate("simple"), [](SceneObject& root) { root.Add<SimplePlayerController>(); });

}  // namespace
