#pragma once

#include "game/engine/hearts_game.h"
#include "game/rules/deck.h"
#include "game/rules/hearts_rules.h"
#include "support/engine_test.h"
#include "table/transitions/transition_factory.h"

// The 52 cards, held by nobody and not shown.
class CardsTest : public EngineTest {
protected:
    Ref<Card> One(std::string_view id) const { return allCards[CardCatalog::Card(id).Number()]; }
    // "2C 10H QS"
    CardList Some(std::string_view ids) const {
        CardList cards;
        for (std::string_view id : Split(ids, ' '))
            if (!id.empty()) cards.push_back(One(id));
        return cards;
    }
    static std::string Text(const CardList& cards) { return Join(CardIDs(cards), " "); }

    void Snap(CardContainer& to, std::string_view ids) const {
        to.AddCards(nullptr, Some(ids), TransitionFactory::GetSnapTransition());
    }

    const CardList allCards = CardFactory::CreateCards(HeartsRules().DeckData().Cards());
};

// A game that never starts, and stands wherever a test puts it.
class StandingGame : public HeartsGame {
public:
    bool ShouldShowHUDUI(bool) const override { return false; }
    bool ShouldShowRoundOverUI(bool) const override { return false; }
    bool ShouldShowGameOverUI(bool) const override { return false; }
};

MATCHER_P(IsNear, expected, "") {
    *result_listener << Format("which is ({0}, {1}, {2})", arg.x, arg.y, arg.z);
    return (arg - expected).Length() < 1e-4f;
}
