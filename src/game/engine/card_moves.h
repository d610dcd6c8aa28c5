#pragma once

#include "table/cards/card_container.h"
#include "table/transitions/transition_factory.h"

// The commands' way of putting cards somewhere at once, from wherever they are. There may be none.
inline void SnapTo(CardContainer& destination, CardList cards) {
    if (cards.empty()) return;
    const Ref<CardContainer> source = cards.front()->CurrentContainer();
    destination.AddCards(source, std::move(cards), TransitionFactory::GetSnapTransition());
}
