#pragma once

#include "engine/core.h"
#include "table/cards/card_list.h"

NAMED_ENUM(PlayingCardSuit, Heart, Diamond, Spade, Club);

// A card as a profile sees it.
struct PlayingCard {
    std::string ConvertToCardId() const;  // "QS"
    std::string ToString() const;         // "(Sq)"
    bool operator==(const PlayingCard&) const = default;

    int rank = 0;  // 2 to 14, the ace
    PlayingCardSuit suit = PlayingCardSuit::Heart;
};

using PlayingCards = std::vector<PlayingCard>;

namespace DataModelExtensions {

// Logs an id that it can't read. An unknown rank becomes 0; a card of an unknown suit is left out.
PlayingCards ConvertDataModel(const CardList& cards);

}  // namespace DataModelExtensions

namespace LoggingExtensions {

std::string ToSmallString(PlayingCard card);  // "(S12)"
std::string ToSmallString(const PlayingCards& cards);

}  // namespace LoggingExtensions
