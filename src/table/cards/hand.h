#pragma once

#include "table/cards/card_container.h"

// The cards of one seat. Only the human's hand does anything when it is switched.
class Hand : public CardContainer {
public:
    virtual void SwitchToIdle() {}
    virtual void SwitchToPass() {}
    virtual void SwitchToPlay() {}

    int playerID = -1;
    Event<const CardList&> onCardsSelected;  // the seat's choice, to pass or to play
    Event<Ref<Card>> onCardDragStarted, onCardDragCancelled;
};
