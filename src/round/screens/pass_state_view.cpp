#include "round/screens/pass_state_view.h"

#include "analytics/ftue_analytics.h"
#include "engine/motion/animator.h"
#include "engine/system/unicode.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/constants.h"
#include "foundation/core/provider_manager.h"
#include "foundation/util/event_names.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "round/animations/animation_manager.h"
#include "round/powerups/re_deal.h"
#include "table/cards/hand.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/user_action_manager.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/user_hand_2d.h"
#include "tutorial/dormant/tutorial_finger_state_view.h"
#include "tutorial/first_game_funel_tracker.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_on_game_scene.h"
#include "ui/house/house.h"

namespace {

constexpr int kPanelOrder = 7, kRaisedHandOrder = 8, kHandOrder = 2;
constexpr float kSkipDelay = 0.3f;

std::string Instruction(PassDirection direction) {
    if (direction == PassDirection::None) return "NO PASSING\nTHIS ROUND";
    return "S<size=200>ELECT <size=265>3</size> CARDS\nTO PASS </size><size=265><color=#C70408>" +
           Unicode::ToUpper(EnumName(direction)) + "</color></size>";
}

// The arrow is drawn pointing left.
float ArrowAngle(PassDirection direction) {
    return direction == PassDirection::Right ? 180 : direction == PassDirection::Across ? -90 : 0;
}

void TellTutorial(int selectedCount) {
    if (const auto tutorial = *TutorialOnGameScene::inst) tutorial->SetCountCardSelectedOnPassState(selectedCount);
}

CardPosAndAngleInfo SlotOf(const UserHand2D& hand, const Card& card, const CardList& cards) {
    return hand.GetLocalPositionInContainer(*card.card2D->cardData, cards);
}

void MakeRoomForReDealCard(UserHand2D& hand) {
    hand.PrepareHandForPassing(true);
    hand.OnCardsChanged();
}

ReDealCardInHandController::Placement PlaceOfReDealCard(const UserHand2D& hand, const CardList& cards) {
    const CardPosAndAngleInfo first = SlotOf(hand, *cards.front(), cards);
    return {.hand = hand.Object(),
            .position = Vec2(first.localPos.x + hand.GetDistanceBetweenCard2D(), first.localPos.y * 0.5f),
            .angle = first.localAngle.z - 0.5f,
            .scale = hand.GetScaleCard2D()};
}

void AddTwinkle(SceneObject& sparkles) {
    Clip twinkle;
    float start = 0;
    for (const auto& sparkle : sparkles.Children()) {
        twinkle.Scale(sparkle, {{start, 1}, {start + 0.2f, 1.4f, Ease::OutQuad}, {start + 0.5f, 1, Ease::InOutSine}});
        start += 0.3f;
    }
    sparkles.Add<Animator>().AddState("Twinkle", twinkle.Lasting(1.6f).Looping());
}

SceneObject::Builder Showing(PassDirection direction, int cardAmount) {
    return [=](SceneObject&) {
        const auto view = Templates::Instantiate<PassStateView>("Views/PassStateView");
        view->ShowChoice(direction, cardAmount, 3);
        view->OpenPanel();
    };
}

const Template passScreen("Views/PassStateView", PassStateView::Build);
const house::Sample passSamples[] = {{"Views/PassStateView", Showing(PassDirection::Left, 3)},
                                     {"Views/PassStateView/across", Showing(PassDirection::Across, 1)},
                                     {"Views/PassStateView/none", Showing(PassDirection::None, 0)}};

}  // namespace

void PassStateView::Initialize() {
    UIView::Initialize();
    if (const Ref<TutorialOnGameScene> tutorial = *TutorialOnGameScene::inst)
        tutorial->tipsSelectThisCard = tipsSelectThisCard;
    if (Constants::isLowAspectRatio()) tipsRectTransform->SetSize(Horizontal, 300);
    TutorialFingerStateView::PassButtonRectTransform = passButton->Object();

    Observe(HeartsGameEvents::OnPassStateCheck, &PassStateView::OnPassStateCheck);
    Observe(HeartsGameEvents::OnPlayerPassCardSelected, &PassStateView::OnPassCardSelected);
    passButton->onClick.Add(this, &PassStateView::OnPassButtonClicked);
    continueButton->onClick.Add(this, &PassStateView::OnContinueButtonClicked);
    redealPowerupView->OnReDealStarted.Add(this, &PassStateView::ReDealStarted);
    redealPowerupView->OnReDealEnded.Add(this, &PassStateView::ReDealEnded);
    Screen::OnResized().Add(this, &PassStateView::OnResized);
}

void PassStateView::SetSortOrder(int) { UIView::SetSortOrder(kPanelOrder); }

void PassStateView::OnPassStateCheck(Sender, const PassStateEventArgs& args) {
    _selectedCardAmount = 0;
    if (args.ShouldShowPassUI) TellTutorial(0);
    if (!args.ShouldShowPassUI) {
        RemoveGroup(eUIViewGroup::Pass);
        if (IsPassOver()) OnPassCompleted(false);  // the game has gone on without waiting for the answer
    } else if (GameInstanceManager::IsActiveGameFirstGame()) {
        Post(HeartsGameEvents::OnContinueNonPassingRound);
    } else {
        PushGroup(eUIViewGroup::Pass);
    }
    // The menu holds the deal, but not this panel, which then comes up before the hand.
    if (_isAsking) SetupReDeal();
}

bool PassStateView::IsPassOver() {
    const HeartsGame& game = Game();
    return game.CurrentTrick() > 0 || game.IsTrickActiveState() || game.IsPlayActiveState();
}

bool PassStateView::HasChoice() {
    if (IsResumedAfterPass() || IsPassOver()) return false;
    const auto powerups = ProviderManager::GetManager<IPowerupManager>();
    return Game().PassThisRound() || (powerups && powerups->IsUnlocked(PowerupType::ReDeal));
}

bool PassStateView::IsReady() const { return _selectedCardAmount == Game().Rules().PassCardCount(); }

Routine PassStateView::OnEnter(StateMachineCommandArgs args) {
    if (!IsPassOver()) HumanHand2D().PrepareHandForPassing();
    FirstGameFunelTracker::SelectFreeCard();
    if (GameHeartsManager::Instance()->IsGameStartedAsTutorial()) FtueAnalytics::Send_round_1_pass_start();

    if (HasChoice()) {
        Ask();
    } else {
        if (!IsResumedAfterPass()) GameHeartsManager::Instance()->SetActiveMenuBtn(true);
        HumanHand2D().SetCanvasOrderInLayer(kHandOrder, false);
        Timers::After(this, kSkipDelay, Bind(this, &PassStateView::OnSkipPass));
    }
    SetAnimatorBool("IsPassRound", Game().PassThisRound());
    SendFtueStep(FtueStatisticEventNameHolder::SourceStartPass);
    HumanHand().ResetMoveCardDelay();
    co_await UIView::OnEnter(args);
}

// Another screen may take it away unanswered.
Routine PassStateView::OnExit(StateMachineCommandArgs args) {
    if (std::exchange(_isAsking, false)) ClosePanel({});
    backFadeImg->takesTouches = false;
    co_await UIView::OnExit(args);
}

void PassStateView::Ask() {
    _isAsking = true;
    HumanHand2D().SetCanvasOrderInLayer(kRaisedHandOrder, true);
    OpenPanel();
    SetPassButton(_selectedCardAmount);
    SetupReDeal();
}

void PassStateView::SetupReDeal() {
    const auto powerups = ProviderManager::GetManager<IPowerupManager>();
    const CardList& cards = HumanHand().Cards();
    if (!powerups || !powerups->IsAvailable() || !powerups->IsUnlocked(PowerupType::ReDeal)) return;
    if (cards.empty() || redealPowerupView->Object().ActiveSelf()) return;  // too early, or offered already

    UserHand2D& hand = HumanHand2D();
    MakeRoomForReDealCard(hand);
    redealPowerupView->Object().SetActive(true);
    redealPowerupView->SetFirstCardPosition(hand.Object(), SlotOf(hand, *cards.back(), cards).localPos);
    redealPowerupView->SetInPlayerHandTRS(PlaceOfReDealCard(hand, cards));

    if (powerups->IsOnboardingShown(PowerupType::ReDeal)) return;
    powerups->OnboardingWasShown(PowerupType::ReDeal);
    redealPowerupView->ShowOnboarding();
}

void PassStateView::OnResized() {
    if (!_isAsking || !redealPowerupView->Object().ActiveSelf() || !Game().IsPassActiveState()) return;
    UserHand2D& hand = HumanHand2D();
    MakeRoomForReDealCard(hand);
    redealPowerupView->FollowHand(PlaceOfReDealCard(hand, HumanHand().Cards()));
}

void PassStateView::OpenPanel() {
    backFadeImg->takesTouches = true;
    SetFadeBackImage(true, false);
    AnimationManager::OpenModalInCenter(canvasGroup);
}

void PassStateView::ClosePanel(Callback closed) {
    redealPowerupView->ResetView();
    SetFadeBackImage(false, false);
    HumanHand2D().SetCanvasOrderInLayer(kHandOrder, false);
    AnimationManager::CloseModalInCenter(canvasGroup, std::move(closed));
}

void PassStateView::OnPassCardSelected(Sender, const PlayerPassCardSelectedEventArgs& args) {
    SetPassButton(args.SelectedCount);
    TellTutorial(args.SelectedCount);
    HumanHand2D().OnCardsChanged();
}

void PassStateView::SetPassButton(int cardAmount) {
    _selectedCardAmount = cardAmount;
    if (!_isAsking) return;
    const HeartsGame& game = Game();
    ShowChoice(game.CurrentPassDirection(), cardAmount, game.Rules().PassCardCount());
    for (const Ref<Card>& card : HumanHand().Cards())
        card->SetDarkened(IsReady() && !card->card2D->IsSelectedInPassPhase());
    ShowHelpArrow(cardAmount == 3 && GameHeartsManager::IsTutorialGame() &&
                  GameHeartsManager::Tutorial()->IsNeedRailTutor());
}

void PassStateView::ShowChoice(PassDirection direction, int cardAmount, int passCardCount) {
    passBigText->SetText(Instruction(direction));
    passButton->SetKind(cardAmount == passCardCount ? house::ButtonKind::Go : house::ButtonKind::Off);
    passButton->SetText(Format("PASS {0}/{1}", cardAmount, passCardCount));
    imgArrow->Object().SetAngle(ArrowAngle(direction));
    imgArrow->Object().SetScale(direction == PassDirection::Across ? 0.72f : 1);
    passButton->Object().SetActive(direction != PassDirection::None);
    continueButton->Object().SetActive(direction == PassDirection::None);
}

// The panel may be back before a new hand is all dealt. An answer given then would never reach the game.
void PassStateView::OnContinueButtonClicked() {
    if (Game().IsPassActiveState() || IsPassOver()) OnPassCompleted(false);
}

void PassStateView::OnPassButtonClicked() {
    if (IsReady()) return OnPassCompleted(true);
    if (!GameHeartsManager::IsTutorialGame()) return;
    ArrowHelpOnPassState& help = GameHeartsManager::Tutorial()->ArrowHelpOnPassState;
    if (help.isEnable) help.SetState(StateHelperInGame::show);
}

void PassStateView::OnPassCompleted(bool isPass) {
    if (!std::exchange(_isAsking, false)) return;
    GameHeartsManager::Instance()->SetActiveMenuBtn(true);
    FirstGameFunelTracker::ClickPass();
    if (Game().CurrentRound() == 1) FtueAnalytics::Send_round_1_pass_complete();
    if (Game().CurrentRound() == 2) FtueAnalytics::Send_round_2_pass_complete();

    ClosePanel(Bind(this, [this, isPass] { OnPanelClosed(isPass); }));
    if (TutorialManager* tutorial = GameHeartsManager::Tutorial()) tutorial->HideSelectedOnPassStateCheck();
    SendFtueStep(FtueStatisticEventNameHolder::SourceStartPlay);
    SoundManager::PlaySound("GeneralUiClick");
}

void PassStateView::OnPanelClosed(bool isPass) {
    // The game refuses a pass that lost a card while the panel was closing, and would wait for ever.
    if (isPass && !IsReady() && !IsPassOver()) return Ask();

    AudioManager::Play(passButtonClickedAudio);
    ResetAndSetAnimatorTrigger(MoveOutAnimatorTrigger);
    canvasGroup->Object().SetActive(false);
    RemoveGroup(eUIViewGroup::PassGoldenHand);
    if (isPass) {
        Post(HeartsGameEvents::OnPlayerPassConfirmed);
        HumanHand2D().PrepareHandForReceiveCards();
    } else {
        Post(HeartsGameEvents::OnContinueNonPassingRound);
    }
}

void PassStateView::OnSkipPass() {
    if (!UserActionManager::IsUIInputAllowed()) return;
    HumanHand2D().PrepareHandForPlay();
    RemoveGroup(eUIViewGroup::PassGoldenHand);
    Post(HeartsGameEvents::OnContinueNonPassingRound);
}

void PassStateView::ReDealStarted() {
    _selectedCardAmount = 0;
    passButton->SetEnabled(false);
    FadePanel(0);
}

void PassStateView::ReDealEnded() {
    // The new cards can be picked before the panel is back; while they are being dealt, the count is of the old ones.
    SetPassButton(Game().IsPassActiveState() ? _selectedCardAmount : 0);
    HumanHand2D().OnCardsChanged();
    HumanHand().ResetMoveCardDelay();
    passButton->SetEnabled(true);
    FadePanel(1);
}

void PassStateView::FadePanel(float alpha) {
    for (const auto& group : {canvasGroup, fadeCanvasGroup}) Tween::Fade(group, alpha, 0.2f);
}

void PassStateView::Build(SceneObject& root) {
    using namespace house;
    auto& view = root.Add<PassStateView>();
    view.canvases = {MakeScreen(root, kPanelOrder)};
    view.backFadeImg = AddFade(root);
    view.backFadeImg->color = Color::Clear();
    view.backFadeImg->takesTouches = false;
    view.fadeCanvasGroup = view.backFadeImg->Object().Add<CanvasGroup>();

    SceneObject& panel = AddLacePanel(AddBox(root, "Place", {{}, {0, 106}}), {{980, 344}}).Object();
    view.canvasGroup = panel.Add<CanvasGroup>();
    panel.SetActive(false);

    // The instruction's tags are sizes of 200 and more.
    constexpr float kTextScale = 0.44f;
    view.passBigText = AddText(panel, "", type::Title(200), {Vec2(880, 240) / kTextScale, {0, 34}});
    view.passBigText->format.lineSpacing = 0.92f;
    view.passBigText->Object().SetScale(kTextScale);

    view.passButton = AddButton(panel, ButtonKind::Off, "PASS", {{600, 134}, {0, 3}, anchor::Bottom}).Silent();
    view.imgArrow = view.passButton->Sparkling().SetSymbol("arrow_pass", {112, 70});
    AddTwinkle(*view.passButton->Object().FindChild("Sparkles"));
    view.AddHelpArrow(view.passButton->Object());
    view.continueButton = AddButton(panel, ButtonKind::Go, "CONTINUE", {{500, 134}, {0, 3}, anchor::Bottom}).Silent();

    view.tipsRectTransform = AddBox(AddBox(root, "TipPlace", {{}, {0, -192}}), "SelectThisCard", {{340, 96}});
    view.tipsSelectThisCard = AddBox(*view.tipsRectTransform, "Group").Add<CanvasGroup>();
    view.tipsSelectThisCard->alpha = 0;
    AddText(AddNightPanel(view.tipsSelectThisCard->Object(), Box::Fill()).Object(),
            "Select <b><color=#F2C50F>this card</color></b>", type::Body().Colored(color::OnNight), Box::Fill({20, 8}));

    view.redealPowerupView = ReDealPowerUpView::AddTo(root);
    auto& overTheHand = view.redealPowerupView->Object().Add<Canvas>(Canvas::Nested);
    overTheHand.overrideSorting = true;
    overTheHand.sortingOrder = kRaisedHandOrder + 1;

    // The panel pops by itself; the way out lasts until the shade has faded.
    view.AnimateWith(Clip(), Clip().Lasting(0.25f));
}
