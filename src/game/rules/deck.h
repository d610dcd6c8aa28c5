#pragma once

#include "table/cards/card_container.h"

// Holds every card that no seat has, and shuffles itself whenever cards are added.
class Deck : public CardContainer {
public:
    void Initialize() override;
    void OnFrame() override;
    CardList SortCards(CardList cards) const override;

    Ref<SceneObject> deckImage, deckImage2D;  // either may be none

private:
    void OnCardsAdded();
};

class CardFactory {
public:
    // One new card object, without a parent, for each definition.
    static CardList CreateCards(const std::vector<const CardData*>& cardDatas);
};
