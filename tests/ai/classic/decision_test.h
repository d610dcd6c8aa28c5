#pragma once

#include "ai/classic/ai_simulation_system.h"
#include "ai/classic/ai_strategy.h"
#include "ai/classic/knowledge_representation_model.h"
#include "game/rules/deck.h"
#include "game/rules/hearts_rules.h"
#include "support/engine_test.h"

// A classic seat's decision without a game: the test lays out the table and what seat 0 knows.
class DecisionTest : public EngineTest {
protected:
    DecisionTest() { rules.SetMinMaxHandRankValues(deck, 13); }

    // "2C 10H QS"
    static CardNumbers Numbers(std::string_view ids) {
        CardNumbers cards;
        for (const std::string_view id : Split(ids, ' '))
            if (!id.empty()) cards.Add(NumberOf(id));
        return cards;
    }
    // `settings` are further members of its JSON object.
    static std::shared_ptr<AIStrategyModifier> Modifier(std::string_view type, std::string_view settings = "") {
        const std::string text = Format(R"({{"$type": "{0}", "Weight": 1, "Max": 1{1}}})", type, settings);
        return Json::Parse(text).As<std::shared_ptr<AIStrategyModifier>>({.typeNames = true});
    }
    // The cards that each seat may hold, from seat 0 on.
    void Know(std::initializer_list<std::string_view> possibleHands) {
        model.ResetKnowledge(4);
        int seat = 0;
        for (const std::string_view ids : possibleHands) {
            for (const CardNumber card : Numbers(ids)) model.AddCard(seat, card);
            ++seat;
        }
    }

    HeartsRules rules;
    const CardList deck = CardFactory::CreateCards(rules.DeckData().Cards());
    AITable table{rules, deck};
    KnowledgeRepresentationModel model{0, 4};
};
