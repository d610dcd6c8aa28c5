#pragma once

#include "round/screens/round_screen_view.h"

namespace engine {
class Label;
}

// The host's two screens in the scripted games.

// Her greeting. The first deal waits until it has left.
class GameTutorialIntroStateView : public RoundScreenView {
public:
    static constexpr const char* IntroText1Message = "Hi, I'm Marisel.\nLet's play Hearts!";
    static constexpr const char* IntroText2Message = "I'll grab the cards.\nTry to get the lowest score!";

    static void Build(SceneObject& root);

    void Initialize() override;
    Routine OnEnter(StateMachineCommandArgs args) override;

private:
    void OnTutorialStartCheck(Sender, const TutorialStartEventArgs& args);
    void OnContinueButtonClicked();
    void OnMoveOutExit() override;

    Ref<Button> continueButton;
    Ref<Label> introText1, introText2;
};

// Her line of the moment, and a glow on the cards that the script expects.
class GameTutorialMessageStateView : public RoundScreenView {
public:
    static constexpr const char* TutorialMessageShowAnimatorTrigger = "TutorialMessageShow";
    static constexpr const char* TutorialMessageHideAnimatorTrigger = "TutorialMessageHide";

    static void Build(SceneObject& root);

    bool HasMoveInAnimation() const override { return false; }
    void Initialize() override;
    void SetSortOrder(int sortOrder) override;

    void Say(TutorialMessageData message);  // while it is on screen

private:
    void OnGameInitialized(Sender, const HeartsGameInitializedEventArgs&);
    void OnTutorialShowMessage(Sender, const TutorialMessageEventArgs& args);
    Routine ShowTutorialMessageFunc();
    void ShowTutorialMessage();
    void OnTutorialChangeText();

    void OnPlayStart(Sender, const EventArgs&);
    void OnQueenOfSpadesTransitionEnded();
    void OnPassStateCheck(Sender, const PassStateEventArgs&);
    void OnCardsSelected(const CardList& cards);
    void RefreshPassTutorialHighlights(const CardList& selected) const;
    void OnCardsPassed(Sender, const CardsPassedEventArgs&);
    void OnCardDragStarted(Ref<Card>);
    void OnCardDragCanceled(Ref<Card>);

    Ref<Label> messageText;
    TutorialMessageData pendingTutorialMessage;
    Ref<Card> highlightedCard, queenOfSpades;
    CardList passTutorialCards;
    bool passConfirmationMessageShown = false;
};
