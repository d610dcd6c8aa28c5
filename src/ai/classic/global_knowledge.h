#pragma once

#include "ai/classic/card_numbers.h"
#include "engine/core.h"
#include "foundation/core/sender.h"

class HeartsGame;
class KnowledgeRepresentationModel;
struct CardPlayedEventArgs;
struct CardsDealtEventArgs;
struct CardsPassedEventArgs;
struct ReDealStartedEventArgs;

// Tells every seat's knowledge what that seat can see of each deal, pass and play. Each is one step of its history.
class GlobalKnowledge : public Trackable {
public:
    // Listens from now until its end. The game must outlive it.
    explicit GlobalKnowledge(HeartsGame& game);

private:
    void OnCardsDealt(Sender, const CardsDealtEventArgs& args);
    void OnCardsPassed(Sender, const CardsPassedEventArgs& args);
    void OnCardPlayed(Sender, const CardPlayedEventArgs& args);
    void OnReDealStarted(Sender, const ReDealStartedEventArgs& args);

    int PlayerCount() const;
    KnowledgeRepresentationModel& Model(int seat) const;
    void SaveHandKnowledge() const;
    // The cards that a seat can't hold if it has played that one.
    CardBits RuledOutBy(const CardData& played, bool heartsBroken) const;

    HeartsGame& _game;
};
