#include "tutorial/dormant/game_tutorial_views.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/hand.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"
#include "table/user_action_manager.h"
#include "tutorial/host_pieces.h"
#include "tutorial/tips.h"
#include "ui/house/buttons.h"
#include "ui/views/view_template.h"

using namespace house;

namespace {

constexpr const char *GamePointsFormat = "_GAME_END_SCORE_", *QueenOfSpadesID = "QS";
constexpr const char* passConfirmationMessage = "Great choices! Now pass them to the player on your left.";
constexpr const char *kIntroAudioEvent = "OnAnimationPlayIntroAudio", *kOutroAudioEvent = "OnAnimationPlayOutroAudio";
constexpr int kMessageOrder = 11;  // over the pass screen and its shade, under the finger
constexpr auto dialogueIntroAudio = eAudioTypes::FTUE_prompt_appear_chimes;
constexpr auto dialogueOutroAudio = eAudioTypes::FTUE_UI_woosh;
constexpr auto playButtonClickedAudio = eAudioTypes::SFX_ui_click_generic;
constexpr Card::GlowStyle highlightedCardGlowStyle{color::Gold, 2, 0.05f, 0.15f};
constexpr Card::GlowStyle queenOfSpadesGlowStyle{color::Red, 3, 0.1f, 0.25f};

std::string FormatTutorialMessage(std::string message) {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    return game ? ReplaceAll(std::move(message), GamePointsFormat, ToText(game->Model().GameEndScore())) : message;
}

void ShowSampleMessage(SceneObject&) {
    const auto view = Templates::Instantiate<GameTutorialMessageStateView>("Views/GameTutorialMessageStateView");
    view->Initialize();
    view->Say({"The Queen of Spades is worth 13 points! Avoid collecting her."});
}

const ViewTemplate intro("GameTutorialIntroStateView", GameTutorialIntroStateView::Build);
const Template message("Views/GameTutorialMessageStateView", GameTutorialMessageStateView::Build);
const Sample messageSample("Views/GameTutorialMessageStateView", ShowSampleMessage);

}  // namespace

void GameTutorialIntroStateView::Build(SceneObject& root) {
    auto& view = root.Add<GameTutorialIntroStateView>();
    view.canvases = {MakeScreen(root)};
    SceneObject& all = AddBox(root, "Greeting");
    AddFade(all);
    host::AddFigure(all, 460, {-400, 0}, anchor::Bottom);
    view.introText1 = host::AddSpeechBubble(all, "", {{620, 230}, {-10, 230}});
    view.introText2 = host::AddSpeechBubble(all, "", {{660, 230}, {150, -20}});
    view.continueButton = AddButton(all, ButtonKind::Go, "CONTINUE", {{500, kButton}, {190, -290}}).Silent();
    view.AnimateWith(FadeIn(all).Event(0, kIntroAudioEvent), FadeOut(all).Event(0, kOutroAudioEvent));
}

void GameTutorialIntroStateView::Initialize() {
    UIView::Initialize();
    PlayOnEvent(kIntroAudioEvent, dialogueIntroAudio);
    PlayOnEvent(kOutroAudioEvent, dialogueOutroAudio);
    Observe(HeartsGameEvents::OnTutorialStartCheck, &GameTutorialIntroStateView::OnTutorialStartCheck);
    continueButton->onClick.Add(this, &GameTutorialIntroStateView::OnContinueButtonClicked);
}

void GameTutorialIntroStateView::OnTutorialStartCheck(Sender, const TutorialStartEventArgs& args) {
    constexpr auto group = eUIViewGroup::GameTutorialIntro;
    args.ShouldShowTutorialStart ? Post(UIEvents::OnUIViewGroupPushRequest, {View, group, group}) : RemoveGroup(group);
}

Routine GameTutorialIntroStateView::OnEnter(StateMachineCommandArgs args) {
    introText1->SetText(FormatTutorialMessage(IntroText1Message));
    introText2->SetText(FormatTutorialMessage(IntroText2Message));
    co_await UIView::OnEnter(args);
}

void GameTutorialIntroStateView::OnContinueButtonClicked() {
    if (!UserActionManager::IsUIInputAllowed()) return;
    AudioManager::Play(playButtonClickedAudio);
    RemoveGroup(eUIViewGroup::GameTutorialIntro);
}

void GameTutorialIntroStateView::OnMoveOutExit() {
    UIView::OnMoveOutExit();
    Post(HeartsGameEvents::OnStartNewRound);
}

// The message.

void GameTutorialMessageStateView::Build(SceneObject& root) {
    auto& view = root.Add<GameTutorialMessageStateView>();
    view.canvases = {MakeScreen(root)};
    SceneObject& bubble = AddBox(BaseTip::AddPlace(root), "Bubble");
    view.messageText = host::AddNightTip(bubble, "");

    Animator& animator = view.AnimateWith(PopIn(bubble), PopOut(bubble).Event(0, kOutroAudioEvent));
    animator.AddState("Say", Clip()).Then("Saying");
    animator.AddState("Saying", PopIn(bubble).Event(0, "OnTutorialChangeText").Event(0, kIntroAudioEvent));
    animator.AddState("Silent", PopOut(bubble).Event(0, kOutroAudioEvent));
    animator.Go(Animator::AnyState, "Say").On(TutorialMessageShowAnimatorTrigger);
    animator.Go(Animator::AnyState, "Silent").On(TutorialMessageHideAnimatorTrigger);
}

void GameTutorialMessageStateView::Initialize() {
    using Self = GameTutorialMessageStateView;
    UIView::Initialize();
    PlayOnEvent(kIntroAudioEvent, dialogueIntroAudio);
    PlayOnEvent(kOutroAudioEvent, dialogueOutroAudio);
    Expose("OnTutorialChangeText", &Self::OnTutorialChangeText);
    Observe(HeartsGameEvents::OnGameInitialized, &Self::OnGameInitialized);
    Observe(HeartsGameEvents::OnTutorialMessage, &Self::OnTutorialShowMessage);
    Observe(HeartsGameEvents::OnPassStateCheck, &Self::OnPassStateCheck);
    Observe(HeartsGameEvents::OnPlayStart, &Self::OnPlayStart);
    Observe(HeartsGameEvents::OnCardsPassed, &Self::OnCardsPassed);
}

void GameTutorialMessageStateView::SetSortOrder(int sortOrder) {
    UIView::SetSortOrder(std::max(sortOrder + 1, kMessageOrder));
}

void GameTutorialMessageStateView::OnGameInitialized(Sender, const HeartsGameInitializedEventArgs&) {
    HumanHand().onCardsSelected.Add(this, &GameTutorialMessageStateView::OnCardsSelected);
    HumanHand().onCardDragStarted.Add(this, &GameTutorialMessageStateView::OnCardDragStarted);
    HumanHand().onCardDragCancelled.Add(this, &GameTutorialMessageStateView::OnCardDragCanceled);
}

void GameTutorialMessageStateView::OnTutorialShowMessage(Sender, const TutorialMessageEventArgs& args) {
    constexpr auto group = eUIViewGroup::GameTutorialMessage;
    pendingTutorialMessage = args.TutorialMessageData;
    if (pendingTutorialMessage.TutorialMessage.empty()) {
        if (IsActiveAndEnabled()) RemoveGroup(group);
    } else if (IsActiveAndEnabled()) {
        ShowTutorialMessage();
    } else {
        const RoutineFactory show = [view = Ref(this)] { return view->ShowTutorialMessageFunc(); };
        Post(UIEvents::OnUIViewGroupPushRequest, {View, group, group, {show}});
    }
}

void GameTutorialMessageStateView::Say(TutorialMessageData message) {
    pendingTutorialMessage = std::move(message);
    ShowTutorialMessage();
}

Routine GameTutorialMessageStateView::ShowTutorialMessageFunc() {
    ShowTutorialMessage();
    co_await NextFrame{};
}

void GameTutorialMessageStateView::ShowTutorialMessage() {
    const bool isEmpty = pendingTutorialMessage.TutorialMessage.empty();
    ResetAnimatorTrigger(isEmpty ? TutorialMessageShowAnimatorTrigger : TutorialMessageHideAnimatorTrigger);
    ResetAndSetAnimatorTrigger(isEmpty ? TutorialMessageHideAnimatorTrigger : TutorialMessageShowAnimatorTrigger);
}

void GameTutorialMessageStateView::OnTutorialChangeText() {
    messageText->SetText(FormatTutorialMessage(pendingTutorialMessage.TutorialMessage));
}

// The glow.

void GameTutorialMessageStateView::OnPlayStart(Sender, const EventArgs&) {
    HeartsGame& game = Game();
    const int seat = game.CurrentPlayerIndex();
    const Ref<Card> forced = game.Rules().GetForcedCardToPlay(game.Pawn(seat).HandContainer().Cards(), seat);
    if (forced && game.GetPlayerInfoByID(seat).IsHuman()) {
        highlightedCard = forced;
        forced->EnableGlow(highlightedCardGlowStyle);
    }
    if (!GameInstanceManager::IsActiveGameFirstGame()) return;
    if (forced && forced->CardID() == QueenOfSpadesID) {
        queenOfSpades = forced;
        game.Pawn(seat).PlayContainer().OnTransitionEnded =
            Bind(this, &GameTutorialMessageStateView::OnQueenOfSpadesTransitionEnded);
    } else if (queenOfSpades) {
        std::exchange(queenOfSpades, nullptr)->DisableGlow();
    }
}

void GameTutorialMessageStateView::OnQueenOfSpadesTransitionEnded() {
    if (queenOfSpades) queenOfSpades->EnableGlow(queenOfSpadesGlowStyle);
}

void GameTutorialMessageStateView::OnPassStateCheck(Sender, const PassStateEventArgs& args) {
    if (!args.ShouldShowPassUI || !GameInstanceManager::IsActiveGameSecondGame()) return;
    passTutorialCards = Game().Rules().GetForcedCardsToPass(HumanHand().Cards(), HeartsGame::HumanPlayerIndex);
    RefreshPassTutorialHighlights({});
}

void GameTutorialMessageStateView::OnCardsSelected(const CardList& cards) {
    if (highlightedCard && !cards.empty() && cards.front() == highlightedCard)
        std::exchange(highlightedCard, nullptr)->DisableGlow();
    if (passTutorialCards.empty()) return;
    RefreshPassTutorialHighlights(cards);
    if (cards.size() == passTutorialCards.size() && !std::exchange(passConfirmationMessageShown, true))
        Post(HeartsGameEvents::OnTutorialMessage, {{passConfirmationMessage}});
}

void GameTutorialMessageStateView::RefreshPassTutorialHighlights(const CardList& selected) const {
    for (const Ref<Card>& card : passTutorialCards)
        std::ranges::count(selected, card) > 0 ? card->DisableGlow() : card->EnableGlow(highlightedCardGlowStyle);
}

void GameTutorialMessageStateView::OnCardsPassed(Sender, const CardsPassedEventArgs&) {
    if (passTutorialCards.empty()) return;
    ResetAndSetAnimatorTrigger(TutorialMessageHideAnimatorTrigger);
    for (const Ref<Card>& card : std::exchange(passTutorialCards, {})) card->DisableGlow();
}

void GameTutorialMessageStateView::OnCardDragStarted(Ref<Card>) {
    if (highlightedCard) highlightedCard->DisableGlow();
}

void GameTutorialMessageStateView::OnCardDragCanceled(Ref<Card>) {
    if (highlightedCard) highlightedCard->EnableGlow(highlightedCardGlowStyle);
}
