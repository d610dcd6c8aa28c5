/*
 * Makes the deck a container whose sort order is a random shuffle, resets the look of its cards
 * whenever its contents change, and creates the card objects in the 3D or the fake 3D form that
 * the global setting asks for.
 */
#include "game/rules/deck.h"

#include "table/so_controller.h"

void Deck::Initialize() {
    CardContainer::Initialize();
    if (deckImage) deckImage->SetActive(false);
    // Subscribing only if the handler isn't there yet keeps a repeated Initialize from running it
    // twice per change.
    if (const Delegate<> handler(this, &Deck::OnCardsAdded); !OnCardsChanged.Contains(handler)) AddSubscribe(handler);
}

void Deck::OnFrame() {
    CardContainer::OnFrame();
    if (Cards().empty() && deckImage2D) deckImage2D->SetActive(false);
}

CardList Deck::SortCards(CardList cards) const {
    Random::Fork().Shuffle(cards);
    return cards;
}

void Deck::OnCardsAdded() {
    for (const Ref<Card>& card : Cards()) {
        card->SetDarkened(false);
        card->SetColourSuit();
    }
}

CardList CardFactory::CreateCards(const std::vector<const CardData*>& cardDatas) {
    const bool show3dCards = SOController::inst().globalGameValue.show3dCards;
    CardList cards;
    for (const CardData* data : cardDatas) {
        const Ref<Card> card = Templates::Instantiate<Card>(show3dCards ? "Game/Card" : "Game/Card3DFake");
        card->Initialize(*data);
        card->Object().SetName((show3dCards ? "Card3D " : "Card3DFake ") + data->ID());
        cards.push_back(card);
    }
    return cards;
}
