/*
 * Turns touches on the human's cards into choices of what to pass or play, and lays out and
 * darkens those cards. A state subscribes to the cards' touch events on entry and unsubscribes on
 * exit; its choices go out through hand.onCardsSelected, as the whole list of picks while passing
 * and as one card while playing. DarkenInvalidCards sets which cards can be touched, so it runs
 * after a state is pushed and again when a lead is played. A drag writes lastHeldPosition and
 * lastHeldCard, which the position functions read.
 */
#include "table/cards/local_hand.h"

#include "foundation/audio/sound_manager.h"
#include "foundation/core/notification_manager.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/touch_input_object.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/user_hand_2d.h"

namespace {

using Bus = Hearts::NotificationManager;

// Throws when no game is running, so the states and the darkening work only during one.
const HeartsGame& Game() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game) throw std::logic_error("no game is running");
    return *game;
}

bool Holds(const CardList& cards, const Ref<Card>& card) { return std::ranges::find(cards, card) != cards.end(); }

void MarkPicked(const Card& card, bool picked, bool refresh) {
    if (card.card2D) card.card2D->SetSelectedInPassState(picked, refresh);
}

}  // namespace

void LocalHandState::OnExit() {
    hand.onTapOffHand.RemoveOwner(this);
    hand.onUITouched.RemoveOwner(this);
    for (const Ref<Card>& card : hand.Cards()) {
        if (!card) continue;  // the scene is ending
        for (Card::TouchEvent* touch : {&card->onTouchObjectDown, &card->onTouchObjectStay, &card->onTouchObjectUp})
            touch->RemoveOwner(this);
    }
}

void LocalHandPassState::OnEnter() {
    PassCount = Game().Rules().PassCardCount();
    selectedCards.clear();
    hand.onTapOffHand.Add(this, &LocalHandPassState::OnDeadTap);
    Bus::AddObserverToEvent(HeartsGameEvents::GoldenHandAnimationStartEvent, this,
                            &LocalHandPassState::OnGoldenHandAnimationStarted);
    NotificationManager::AddObserver(GameInstanceManager::UPDATE_HAND_VISUAL_KEY, this,
                                     [this](const Notification&) { UpdateCardVisualState(); });
    for (const Ref<Card>& card : hand.Cards()) card->onTouchObjectDown.Add(this, &LocalHandPassState::OnCardTouchDown);
}

void LocalHandPassState::OnExit() {
    LocalHandState::OnExit();
    Bus::RemoveObserverFromEvent(HeartsGameEvents::GoldenHandAnimationStartEvent, this,
                                 &LocalHandPassState::OnGoldenHandAnimationStarted);
    // The update handler was added to the other NotificationManager, not to Bus, so it needs its
    // own removal.
    NotificationManager::RemoveObserver(this);
    for (const Ref<Card>& card : hand.Cards())
        if (card) MarkPicked(*card, false, false);
}

void LocalHandPassState::OnCardTouchDown(Ref<Card> card, Vec3) {
    const bool wasPicked = Holds(selectedCards, card);
    if (wasPicked) {
        Unpick(card);
    } else {
        // With a PassCount of 3 and A, B, C picked, touching D drops A and leaves B, C, D. The
        // check for an empty list keeps front() valid when PassCount is 0.
        if (!selectedCards.empty() && std::ssize(selectedCards) >= PassCount) Unpick(selectedCards.front());
        selectedCards.push_back(card);
        MarkPicked(*card, true, true);
        hand.SetCardSelectedPosition(*card);
    }
    SoundManager::PlaySound(wasPicked ? "CardSwapDiselect" : "CardSwapSelect");
    Report();
}

void LocalHandPassState::OnDeadTap(Vec3) {
    if (selectedCards.empty()) return;
    Unpick(selectedCards.front());
    Report();
}

void LocalHandPassState::OnGoldenHandAnimationStarted(Sender, const EventArgs&) {
    while (!selectedCards.empty()) Unpick(selectedCards.front());
    // One report with the empty list, after the last pick is down.
    Report();
}

void LocalHandPassState::UpdateCardVisualState() {
    for (const Ref<Card>& card : hand.Cards()) MarkPicked(*card, Holds(selectedCards, card), true);
}

// Takes the Ref by value, since callers pass selectedCards.front(): a reference to it would point
// into the list that erase is changing.
void LocalHandPassState::Unpick(Ref<Card> card) {
    std::erase(selectedCards, card);
    MarkPicked(*card, false, true);
    hand.SetCardDefaultPosition(*card);
}

void LocalHandPassState::Report() { hand.onCardsSelected.Invoke(selectedCards); }

void LocalHandPlayState::OnEnter() {
    selectedCard = nullptr;
    hand.onTapOffHand.Add(this, &LocalHandPlayState::ClearSelection);
    hand.onUITouched.Add(this, &LocalHandPlayState::ClearSelection);
    for (const Ref<Card>& card : hand.Cards()) {
        card->onTouchObjectDown.Add(this, &LocalHandPlayState::OnCardTouchDown);
        card->onTouchObjectStay.Add(this, &LocalHandPlayState::OnCardTouchHeld);
        card->onTouchObjectUp.Add(this, &LocalHandPlayState::OnCardTouchUp);
    }
}

void LocalHandPlayState::OnCardTouchDown(Ref<Card> card, Vec3) {
    hand.SetCardDragPosition(*card);
    hand.onCardDragStarted.Invoke(card);
    timeOnTouchDown = Clock::GameTime();
}

void LocalHandPlayState::OnCardTouchHeld(Ref<Card> card, Vec3 position) {
    hand.lastHeldPosition = hand.Object().FromWorld(position);
    hand.lastHeldCard = std::move(card);
}

void LocalHandPlayState::OnCardTouchUp(Ref<Card> card, Vec3) {
    switch (currentSelectionType) {
        case CardSelectionType::SingleTap: return OnSingleTapUp(card);
        case CardSelectionType::DoubleTap: return OnDoubleTapUp(card);
    }
}

// Whether a tapped card may be played is for the seat to say.
void LocalHandPlayState::OnSingleTapUp(const Ref<Card>& card) {
    // A press of up to 0.25 s is a tap, wherever the card is; a longer one depends on the
    // threshold and the rules.
    const bool tapped = Clock::GameTime() - timeOnTouchDown <= LocalHand::DragWaitTime();
    // Adding the velocity lets a flick count: at z -1.5 with a velocity of -0.8 the sum is -2.3,
    // past the threshold of -2, though the card itself hasn't reached it.
    const bool thrown = card->Object().LocalPosition().z + card->PositionVelocity().z < LocalHand::DragThreshold();
    if (tapped || (thrown && Game().Rules().IsValidCardPlay(hand.Cards(), card))) {
        hand.onCardsSelected.Invoke({card});
    } else {
        hand.SetCardDefaultPosition(*card);
        hand.onCardDragCancelled.Invoke(card);
    }
}

// The first tap selects and raises the card, in place of one selected before; the second plays it
// if the rules allow, and otherwise lowers it.
void LocalHandPlayState::OnDoubleTapUp(const Ref<Card>& card) {
    if (card != selectedCard) {
        ClearSelection();
        selectedCard = card;
        hand.SetCardSelectedPosition(*card);
    } else if (Game().Rules().IsValidCardPlay(hand.Cards(), card)) {
        hand.onCardsSelected.Invoke({card});
    } else {
        ClearSelection();
    }
}

void LocalHandPlayState::ClearSelection(Vec3) {
    if (const Ref<Card> card = std::exchange(selectedCard, nullptr)) hand.SetCardDefaultPosition(*card);
}

void LocalHandPlayState::OnCardSelectionTypeChanged(CardSelectionType type) {
    if (selectedCard) hand.SetCardDefaultPosition(*selectedCard);
    currentSelectionType = type;
}

void LocalHand::OnCreated() {
    Bus::AddObserverToEvent(HeartsGameEvents::OnCardPlayed, this, &LocalHand::OnCardPlayed);
    Bus::AddObserverToEvent(HeartsGameEvents::GoldenHandAnimationStartEvent, this,
                            &LocalHand::OnGoldenHandAnimationStarted);
    OnCardRemoved.Add(this, &LocalHand::OnCardRemovedFromContainer);
}

void LocalHand::OnFrame() {
    Hand::OnFrame();
    stateMachine.Update(Clock::DeltaTime());
}

void LocalHand::SwitchToIdle() {
    stateMachine.PopState();
    // Without a held card GetCardDefaultPosition counts the whole hand again.
    lastHeldCard = nullptr;
}

void LocalHand::SwitchToPass() {
    // Pushed first, because DarkenInvalidCards asks for the current state to tell passing from
    // playing.
    stateMachine.PushState(passState);
    DarkenInvalidCards(false);
}

void LocalHand::SwitchToPlay() {
    stateMachine.PushState(playState);
    DarkenInvalidCards(false);
    if (const Ref<UserHand2D> fan = cardContainer2D.As<UserHand2D>()) {
        fan->PrepareHandForPlay();
        fan->OnCardsChanged();
    }
}

// A card outside choices is dark; a card can be touched if it is in forced, or in choices when
// nothing is forced. With four valid cards of which one is forced, all four stay bright but only
// that one reacts. With forceAll both lists stay empty, so the whole hand is dark and takes no
// touch.
void LocalHand::DarkenInvalidCards(bool forceAll) {
    const HeartsGame& game = Game();
    const HeartsRules& rules = game.Rules();
    const bool passing = stateMachine.GetCurrentState() == &passState;

    CardList choices, forced;
    if (passing && !forceAll) {
        choices = Cards();
        forced = rules.GetForcedCardsToPass(choices, playerID);
    } else if (!forceAll) {
        choices = rules.GetValidChoices(Cards(), game.LeadCard(game.CurrentPlayerIndex()), game.IsFirstTrick(),
                                        game.IsHeartsBroken(), playerID);
        if (const Ref<Card> card = rules.GetForcedCardToPlay(choices, playerID)) forced = {card};
    }
    for (const Ref<Card>& card : Cards()) {
        card->SetDarkened(!Holds(choices, card));
        card->InputObject().EnableTouch(Holds(forced.empty() ? choices : forced, card));
    }
}

void LocalHand::OnCardPlayed(Sender, const CardPlayedEventArgs& args) {
    const HeartsGame& game = Game();
    const Ref<Card>& played = game.Deck().at(args.PlayCardCommand.CardID);
    if (args.PlayCardCommand.PlayerID == playerID) {
        played->SetDarkened(false);
        DarkenInvalidCards(true);
    } else if (played == game.LeadCard(game.CurrentPlayerIndex())) {
        // A lead by another seat changes which cards are valid, so they are worked out anew; the
        // cards that follow it in the trick don't.
        DarkenInvalidCards(false);
    }
}

// DarkenInvalidCards visits only cards in the hand, so one that leaves must be switched off here.
void LocalHand::OnCardRemovedFromContainer(Ref<Card> card) { card->InputObject().EnableTouch(false); }

void LocalHand::OnGoldenHandAnimationStarted(Sender, const EventArgs&) {
    for (const Ref<Card>& card : Cards()) card->InputObject().EnableTouch(false);
}

// The fuller the hand, the closer the cards; they close the gap of one that is dragged away.
Vec3 LocalHand::GetCardDefaultPosition(const Card& card) const {
    int index = GetIndexOfCard(card), count = static_cast<int>(Cards().size());
    if (lastHeldCard && lastHeldCard->Object().LocalPosition().z < DragThreshold()) {
        // The comparison counts as 1 or 0: with index 1 of five cards dragged away, indices 2, 3
        // and 4 become 1, 2 and 3 of four, and the held card keeps its own.
        index -= GetIndexOfCard(*lastHeldCard) < index;
        --count;
    }
    // One card gives 0.91, seven give 0.63 and thirteen 0.35.
    const float spacing = Lerp(MaxWidthSpacing(), MinWidthSpacing(), InverseLerp(1, MaxHandSize, count));
    // Indices are centred on 0: with 13 cards the first lies at x = 6 * 0.35 = 2.1 and the last at
    // -2.1. The small step in depth keeps overlapping cards out of one plane.
    return {((count - 1) / 2.0f - index) * spacing, DepthSpacing() * index, 0};
}

// The touch box stays behind, over the place that the card has left.
void LocalHand::RaiseCard(Card& card, float cardHeights) {
    const Ref<LocalHand> self = this;
    const Vec3 rise{0, 0, cardHeights * Card::Height()};
    // For a height of 0.5 the box loses half a card in z and its centre moves down a quarter: its
    // top edge stays where the unraised card's was, while its bottom edge rises with the card.
    card.PositionCard([=](const Card& c) { return self->GetCardDefaultPosition(c) + rise; },
                      [=](const Card& c) { return self->GetTargetCardRotation(c); },
                      [=](const Card&) { return rise * -0.5f; },
                      [=](const Card& c) { return c.DefaultColliderSize() - rise; });
}

void LocalHand::SetCardDragPosition(Card& card) {
    const Ref<LocalHand> self = this;
    // Reads lastHeldPosition at the time of the call, and so returns the newest place that
    // OnCardTouchHeld has stored.
    card.PositionCard([=](const Card&) { return self->lastHeldPosition; },
                      [=](const Card& c) { return self->GetTargetCardRotation(c); }, [](const Card&) { return Vec3(); },
                      &Card::DefaultColliderSize);
}

CardList LocalHand::SortCards(CardList cards) const {
    // Swapping the arguments reverses the order and still gives false for equal cards, as sort
    // requires; negating IsBefore would give true.
    const auto descending = [this](const CardData& a, const CardData& b) { return sortingValues->IsBefore(b, a); };
    std::ranges::sort(cards, descending, &Card::CardData);
    return cards;
}
