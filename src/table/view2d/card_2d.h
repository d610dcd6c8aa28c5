#pragma once

#include "engine/core.h"
#include "table/cards/card_list.h"

class CardContainer2D;
class CardData;

// A card's twin on the canvas. It follows its card from holder to holder, and arrives at once.
class Card2D : public Component {
public:
    static inline Global<bool> staticIsOnBeginDrag;  // some card is being dragged

    void Setup(const CardData& data, Card& card);
    void SetCardContainer2D(Ref<CardContainer2D> holder);
    // To its slot among `cards`; with `reorder`, beneath its siblings.
    void MoveCard2D(const CardList& cards, float time, float wait, bool reorder);
    bool IsInTransition() const { return isInTransition; }

    void SetDarkened(bool darkened) { isDarkened = darkened; }
    bool IsDarkened() const { return isDarkened; }
    void AnimateGlowing(float /*fadeDuration*/, float /*inDelay*/, float /*outDelay*/) {}

    const CardData* cardData = nullptr;

private:
    Ref<Card> currentCard3D;
    Ref<CardContainer2D> currentCardContainer2D;
    bool isInTransition = false, isDarkened = false;
};
