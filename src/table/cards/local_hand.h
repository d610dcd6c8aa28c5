#pragma once

#include "foundation/core/notification_event.h"
#include "table/cards/hand.h"
#include "ui/statemachine/state_machine.h"

class LocalHand;
struct CardPlayedEventArgs;

enum class CardSelectionType { SingleTap, DoubleTap };

// A state hears the touches on the cards that the hand held when it was entered.
class LocalHandState : public State {
public:
    explicit LocalHandState(LocalHand& hand) : hand(hand) {}
    LocalHand& Hand() const { return hand; }

protected:
    void OnExit() override;

    LocalHand& hand;
};

// A touch picks or unpicks a card; one pick too many takes the place of the oldest.
class LocalHandPassState : public LocalHandState {
public:
    using LocalHandState::LocalHandState;

private:
    void OnEnter() override;
    void OnExit() override;
    void OnCardTouchDown(Ref<Card> card, Vec3);
    void OnDeadTap(Vec3);
    void OnGoldenHandAnimationStarted(Sender, const EventArgs&);
    void UpdateCardVisualState();
    void Unpick(Ref<Card> card);
    void Report();

    int PassCount = 0;
    CardList selectedCards;  // in the order picked
};

// A tap, a drag past the threshold or, in that mode, a second tap chooses the card to play.
class LocalHandPlayState : public LocalHandState {
public:
    using LocalHandState::LocalHandState;
    void OnCardSelectionTypeChanged(CardSelectionType type);

private:
    void OnEnter() override;
    void OnCardTouchDown(Ref<Card> card, Vec3);
    void OnCardTouchHeld(Ref<Card> card, Vec3 position);
    void OnCardTouchUp(Ref<Card> card, Vec3);
    void OnSingleTapUp(const Ref<Card>& card);
    void OnDoubleTapUp(const Ref<Card>& card);
    void ClearSelection(Vec3 = {});

    CardSelectionType currentSelectionType = CardSelectionType::SingleTap;
    Ref<Card> selectedCard;
    double timeOnTouchDown = 0;
};

// The human's hand. Its first card lies furthest to the right.
class LocalHand : public Hand {
public:
    static constexpr int MaxHandSize = 13;

    // The measures of the fan of 3D bodies; heights are in cards.
    static constexpr float MinWidthSpacing() { return 0.35f; }
    static constexpr float MaxWidthSpacing() { return 0.91f; }
    static constexpr float DepthSpacing() { return 0.01f; }
    static constexpr float SelectedHeight() { return 0.5f; }
    static constexpr float HoveredHeight() { return 0.3f; }
    static constexpr float DragThreshold() { return -2; }    // a body dragged to a lower z is played
    static constexpr float DragWaitTime() { return 0.25f; }  // the longest press that is a tap

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override { stateMachine.Reset(); }

    void SwitchToIdle() override;
    void SwitchToPass() override;
    void SwitchToPlay() override;
    bool IsChoosingPlay() const { return stateMachine.GetCurrentState() == &playState; }
    LocalHandPlayState& PlayState() { return playState; }
    void DarkenInvalidCards(bool forceAll);

    // For a touch manager.
    void OnDeadTap(Vec3 position) const { onTapOffHand.Invoke(position); }
    void OnTouchUI(Vec3 position) const { onUITouched.Invoke(position); }

    void SetCardDefaultPosition(Card& card) { RaiseCard(card, 0); }
    void SetCardHoveredPosition(Card& card) { RaiseCard(card, HoveredHeight()); }
    void SetCardSelectedPosition(Card& card) { RaiseCard(card, SelectedHeight()); }
    void SetCardDragPosition(Card& card);

    Vec3 GetTargetCardPosition(const Card& card) const override { return GetCardDefaultPosition(card); }
    Quat GetTargetCardRotation(const Card&) const override { return Quat::Euler(rotationOffset); }
    Vec3 GetTargetCardColliderSize(const Card& card) const override { return card.DefaultColliderSize(); }
    CardList SortCards(CardList cards) const override;

    Event<Vec3> onTapOffHand, onUITouched;
    Vec3 lastHeldPosition;  // in the hand's space
    Ref<Card> lastHeldCard;

private:
    Vec3 GetCardDefaultPosition(const Card& card) const;
    void RaiseCard(Card& card, float cardHeights);
    void OnCardPlayed(Sender, const CardPlayedEventArgs& args);
    void OnCardRemovedFromContainer(Ref<Card> card);
    void OnGoldenHandAnimationStarted(Sender, const EventArgs&);

    static constexpr Vec3 rotationOffset{};

    const CardSortingValue* sortingValues = &CardCatalog::HandSorting();
    LocalHandPassState passState{*this};
    LocalHandPlayState playState{*this};
    StateMachine stateMachine;
};
