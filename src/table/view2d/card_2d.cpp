#include "table/view2d/card_2d.h"

#include "table/cards/card.h"
#include "table/view2d/card_container_2d.h"

void Card2D::Setup(const CardData& data, Card& card) {
    cardData = &data;
    currentCard3D = card;
    Object().SetName("Card2D " + data.ID());
}

void Card2D::SetCardContainer2D(Ref<CardContainer2D> holder) {
    currentCardContainer2D = std::move(holder);
    if (currentCardContainer2D) Object().SetParent(currentCardContainer2D->Object(), Keep::PlaceOnScreen);
}

void Card2D::MoveCard2D(const CardList&, float, float, bool reorder) {
    if (!currentCardContainer2D) return;
    Object().SetLocalPosition({});
    if (reorder) Object().SetAsFirstSibling();
}
