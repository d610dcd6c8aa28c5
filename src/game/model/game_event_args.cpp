/*
 * Looks for point cards among passed cards and among the losers' cards of a trick.
 */
#include "game/model/game_event_args.h"

#include "table/cards/card.h"
#include "table/view2d/card_2d.h"

bool HumanTakeCardsOnPassEventArgs::IsTrickHaveQS() const {
    return std::ranges::count(Cards, kQueenOfSpades, &Card::CardID) > 0;
}

bool TrickEndFullInfoEventArgs::IsTrickHavePoint() const {
    const auto isHeart = [](const Ref<Card2D>& card) { return card->cardData->Suit().ID() == "H"; };
    // The queen is a spade, so the suit test alone would miss a trick whose only points are hers.
    return IsTrickHaveQS() || std::ranges::any_of(OtherCard2D, isHeart);
}

bool TrickEndFullInfoEventArgs::IsTrickHaveQS() const {
    return std::ranges::any_of(OtherCard2D,
                               [](const Ref<Card2D>& card) { return card->cardData->ID() == kQueenOfSpades; });
}
