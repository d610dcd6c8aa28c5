/*
 * Keeps the cards of one place on the table, moves them between places and passes the changes on
 * to the 2D mirror. AddCards takes each card from its present holder, adopts it, raises the events
 * and starts the transition; OnFrame drives that transition and, when it is complete, sends the
 * cards to their resting places. Two lists describe the same cards, _cards in display order and
 * cardsId in order of arrival, so Adopt and RemoveCard change both together.
 */
#include "table/cards/card_container.h"

#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "table/game_instance_manager.h"
#include "table/so_controller.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/card_animation.h"
#include "table/view2d/card_container_2d.h"

namespace {

std::string Listed(std::string text, const std::vector<std::string>& ids) {
    for (const std::string& id : ids) text += id + " ";
    return text;
}

}  // namespace

void CardContainer::Initialize() {
    if (!cardContainer2D) return;
    // A repeated call would otherwise subscribe the mirror twice and have it told of each change
    // twice.
    DisconnectMirror();
    cardContainer2D->Setup(this);
    OnCardsChanged.Add(cardContainer2D.Get(), &CardContainer2D::OnCardsChanged);
    OnCardRemoved.Add(cardContainer2D.Get(), &CardContainer2D::OnCardRemoved);
}

void CardContainer::OnDeactivated() { DisconnectMirror(); }

void CardContainer::DisconnectMirror() {
    if (!cardContainer2D) return;
    OnCardsChanged.Remove(cardContainer2D.Get(), &CardContainer2D::OnCardsChanged);
    OnCardRemoved.Remove(cardContainer2D.Get(), &CardContainer2D::OnCardRemoved);
}

void CardContainer::OnFrame() {
    if (!currentTransition) return;
    if (!currentTransition->IsComplete()) {
        currentTransition->Update(Clock::DeltaTime());
        return;
    }
    // Cleared before the callback runs: if that calls AddCards, the new transition lands in
    // currentTransition and must not be wiped afterwards.
    currentTransition = nullptr;
    // A copy: the callback may replace itself.
    if (const Callback ended = OnTransitionEnded) ended();
    ResetCardPositions();
}

void CardContainer::AddCards(Ref<CardContainer> from, CardList cards, std::unique_ptr<CardTransition> transition,
                             float startDelay) {
    if (cards.empty()) {
        Log::Error("addedCards.Count == 0");
        return;
    }
    delayOnStart = startDelay;
    // Sorted on its own as well, because the transition gets this list and not the whole of
    // _cards.
    cards = SortCards(std::move(cards));

    std::vector<Ref<CardContainer>> sources;
    for (const Ref<Card>& card : cards) {
        // Skips cards that are already here, and the second mention of a card listed twice. They
        // still go to the transition.
        if (GetIndexOfCard(*card) >= 0) continue;
        // The holder is found through the card itself; `from` is only passed on to the transition.
        // One call can therefore collect cards from several containers.
        if (const Ref<CardContainer> source = card->CurrentContainer()) {
            source->RemoveCard(card);
            if (std::ranges::find(sources, source) == sources.end()) sources.push_back(source);
        }
        Adopt(*card);
    }
    // Held back until all cards have moved: 13 cards from one source raise its OnCardRemoved 13
    // times but its OnCardsChanged once.
    for (const Ref<CardContainer>& source : sources) source->OnCardsChanged.Invoke();
    _cards = SortCards(std::move(_cards));
    OnCardsChanged.Invoke();

    if (currentTransition && !currentTransition->IsComplete()) currentTransition->Cancel();
    currentTransition = std::move(transition);
    // OnFrame then has nothing to finish, so no OnTransitionEnded and no ResetCardPositions follow
    // from this call.
    if (!currentTransition) return;
    const bool muted = cardContainer2D && cardContainer2D->muteSound;
    currentTransition->Initialize(std::move(from), *this, cards, startDelay, !muted);
    currentTransition->Start();
}

void CardContainer::AddCard(Ref<CardContainer> from, Ref<Card> card, std::unique_ptr<CardTransition> transition) {
    AddCards(std::move(from), {std::move(card)}, std::move(transition));
}

// Doesn't touch the previous holder's lists, so RemoveCard has to run there first. Clearing the
// touch events drops the handlers that were added while the card lay elsewhere.
void CardContainer::Adopt(Card& card) {
    card.StopAllRoutines();
    card.ClearTouchEvents();
    card.currentContainer = this;
    _cards.emplace_back(card);
    cardsId.push_back(card.CardID());
    card.Object().SetParent(Object(), Keep::PlaceOnScreen);
    if (card.card2D) card.card2D->SetCardContainer2D(cardContainer2D);
}

void CardContainer::RemoveCard(Ref<Card> card) {
    if (std::erase(_cards, card) == 0) {
        Log::Error(Format("Removing card {0}, that is not in container {1}", card->Object().Name(), Object().Name()));
        return;
    }
    // Relies on the id being in the list, which holds because Adopt adds card and id together.
    cardsId.erase(std::ranges::find(cardsId, card->CardID()));
    card->currentContainer = nullptr;
    // Raised last, so handlers find the card gone from both lists and without a container.
    // OnCardsChanged is left to AddCards.
    OnCardRemoved.Invoke(card);
}

bool CardContainer::HaveThisCard(std::string_view cardID) const {
    return std::ranges::find(cardsId, cardID) != cardsId.end();
}

bool CardContainer::HaveThisSuit(std::string_view suitID) const {
    return std::ranges::any_of(_cards, [&](const Ref<Card>& card) { return card->Suit().ID() == suitID; });
}

// Looks for this very object, whereas HaveThisCard compares ids.
int CardContainer::GetIndexOfCard(const Card& card) const {
    const auto found = std::ranges::find(_cards, &card, &Ref<Card>::Get);
    return found == _cards.end() ? -1 : static_cast<int>(found - _cards.begin());
}

bool CardContainer::IsInTransition() const {
    return (currentTransition && !currentTransition->IsComplete()) || (cardContainer2D && CheckCard2DToTransition());
}

bool CardContainer::CheckCard2DToTransition() const {
    return std::ranges::any_of(_cards,
                               [](const Ref<Card>& card) { return card->card2D && card->card2D->IsInTransition(); });
}

// The transition object stays in place, so OnFrame still does the closing steps once it reports
// itself complete.
void CardContainer::CancelTransition() {
    if (currentTransition && !currentTransition->IsComplete()) currentTransition->Cancel();
    for (const Ref<Card>& card : _cards) {
        if (!card) continue;  // the scene is ending
        card->CardAnimation().CancelAnimation();
        card->StopAllRoutines();
    }
}

// The cards get functions, not fixed places. When the container's contents change, a layout that
// depends on index or count shifts without another call.
void CardContainer::ResetCardPositions(const CardList& cards) {
    const Ref<CardContainer> self = this;
    for (const Ref<Card>& card : cards)
        card->PositionCard([self](const Card& c) { return self->GetTargetCardPosition(c); },
                           [self](const Card& c) { return self->GetTargetCardRotation(c); },
                           [self](const Card& c) { return self->GetTargetCardColliderCenter(c); },
                           [self](const Card& c) { return self->GetTargetCardColliderSize(c); });
}

void CardContainer::UpdateCard2D() {
    if (!cardContainer2D) return;
    const HeartsGame* game = GameInstanceManager::RunningGame();
    // Stays at 0 until the next AddCards sets a new delay.
    if (game && game->IsPlayActiveState()) delayOnStart = 0;

    const StyleCards2D& style = SOController::inst().styleCards2D;
    const float stagger = game && game->IsDealActiveState() ? style.timeWaitCardsDeal : 0;
    const bool resuming = SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame();
    const int count = static_cast<int>(_cards.size());
    for (int i = 0; i < count; ++i) {
        const Ref<Card2D> twin = _cards[i]->card2D;
        if (!twin) continue;
        if (resuming) {
            twin->MoveCard2D(_cards, 0, 0, true);
        } else if (cardContainer2D->hardTimeMove) {
            twin->MoveCard2D(_cards, cardContainer2D->GetTimeMoveCardToContainer(), 0, true);
        } else {
            // Later cards start sooner while dealing: with 13 cards and a timeWaitCardsDeal of
            // 0.1, the first waits 1.3 and the last 0.1, plus delayOnStart. Outside the deal only
            // delayOnStart counts.
            twin->MoveCard2D(_cards, style.timeMoveCardToContainer, stagger * (count - i) + delayOnStart, true);
        }
    }
}

std::string CardContainer::GetStringCardsId() const { return Listed("GetStringCardsId ", cardsId); }
std::string CardContainer::GetStringCards() const { return Listed("GetStringCards ", CardIDs(_cards)); }

void CardContainer::DebugShowCards() const {
    Log::Info(Object().Name() + " " + GetStringCardsId());
    Log::Info(Object().Name() + " " + GetStringCards());
}
