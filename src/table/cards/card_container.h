#pragma once

#include <memory>

#include "engine/core.h"
#include "table/cards/card.h"
#include "table/transitions/card_transition.h"

class CardContainer2D;

// A place on the table that holds cards. It works the same with and without its mirror on the screen.
class CardContainer : public Component {
public:
    // Connects the mirror, if there is one. May be called again for another game.
    virtual void Initialize();
    void OnFrame() override;
    void OnDeactivated() override;

    // Takes the cards from whoever holds them; `from` may be none. A move that is still under way is ended first.
    // Without a transition the cards stay where they lie. An empty list is an error.
    void AddCards(Ref<CardContainer> from, CardList cards, std::unique_ptr<CardTransition> transition,
                  float startDelay = 0);
    void AddCard(Ref<CardContainer> from, Ref<Card> card, std::unique_ptr<CardTransition> transition);
    void RemoveCard(Ref<Card> card);

    const CardList& Cards() const { return _cards; }                     // in display order
    const std::vector<std::string>& CardsId() const { return cardsId; }  // in the order of arrival
    bool HaveThisCard(std::string_view cardID) const;
    bool HaveThisSuit(std::string_view suitID) const;
    int GetIndexOfCard(const Card& card) const;  // -1 if it isn't here

    // Also while the 2D twin of one of its cards is on its way.
    bool IsInTransition() const;
    void CancelTransition();
    void ResetMoveCardDelay() { delayOnStart = 0; }
    // Sends the cards to their resting places.
    void ResetCardPositions() { ResetCardPositions(_cards); }
    void ResetCardPositions(const CardList& cards);
    void UpdateCard2D();

    virtual Vec3 GetTargetCardPosition(const Card&) const { return {}; }
    virtual Quat GetTargetCardRotation(const Card&) const { return {}; }
    virtual Vec3 GetTargetCardColliderCenter(const Card&) const { return {}; }
    virtual Vec3 GetTargetCardColliderSize(const Card&) const { return {1, 1, 1}; }
    virtual CardList SortCards(CardList cards) const { return cards; }

    void AddSubscribe(Delegate<> handler) { OnCardsChanged.Add(std::move(handler)); }
    void DebugShowCards() const;
    std::string GetStringCardsId() const;
    std::string GetStringCards() const;

    Ref<CardContainer2D> cardContainer2D;  // the mirror; set before Initialize
    Event<> OnCardsChanged;
    Event<Ref<Card>> OnCardRemoved;
    Callback OnTransitionEnded;

private:
    void Adopt(Card& card);
    void DisconnectMirror();
    bool CheckCard2DToTransition() const;

    float delayOnStart = 0;
    CardList _cards;
    std::vector<std::string> cardsId;
    std::unique_ptr<CardTransition> currentTransition;
};
