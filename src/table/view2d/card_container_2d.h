#pragma once

#include "engine/core.h"

class Card;
class CardContainer;

// A container's mirror on the canvas: the twins of its cards lie below it.
class CardContainer2D : public Component {
public:
    void Setup(Ref<CardContainer> container) { cardContainer = std::move(container); }
    // Lays the container's cards out again.
    void OnCardsChanged();
    void OnCardRemoved(Ref<Card>) {}
    float GetTimeMoveCardToContainer() const;

    bool hardTimeMove = false;  // moves into it take `timeMove`, without the deal's stagger
    float timeMove = 0;
    bool muteSound = false;

private:
    Ref<CardContainer> cardContainer;
};
