#include "round/dormant/golden_hand_state_view.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "game/engine/hearts_game.h"
#include "table/cards/golden_hand_container.h"
#include "table/cards/level_info.h"
#include "table/cards/local_hand.h"
#include "table/game_instance_manager.h"
#include "table/transitions/transition_factory.h"
#include "table/user_action_manager.h"
#include "table/view2d/card_animation.h"
#include "ui/views/view_template.h"

namespace {

constexpr auto goldenHandOnClickAudio = eAudioTypes::SFX_powerups_generic_use;
constexpr auto goldenHandStartAnimationAudio = eAudioTypes::SFX_powerups_golden_hand_01_bar_sizzle;
constexpr auto goldenHandCardWaveAudio = eAudioTypes::SFX_powerups_golden_hand_02_cards_turn_gold;
constexpr auto goldenHandReturnToHandAudio = eAudioTypes::SFX_powerups_golden_hand_03_cards_returned_to_hand;
constexpr auto goldenHandEndAudio = eAudioTypes::SFX_powerups_generic_complete;

constexpr int kGoldenHandOrder = 9;  // over the pass screen's shade
constexpr float kWaveStep = 0.07f;

const ViewTemplate goldenHand("GoldenHandStateView", GoldenHandStateView::Build);

}  // namespace

void GoldenHandStateView::OnCreated() {
    Expose("SendHandToGoldenHandContainer", &GoldenHandStateView::SendHandToGoldenHandContainer);
    Expose("AnimateNextCardInWave", &GoldenHandStateView::AnimateNextCardInWave);
    Expose("ReturnGoldenHandToPlayerHandContainer", &GoldenHandStateView::ReturnGoldenHandToPlayerHandContainer);
    Expose("OnGoldenHandEnd", &GoldenHandStateView::OnGoldenHandEnd);
    PlayOnEvent("OnAnimationPlayGoldenHandStartAudio", goldenHandStartAnimationAudio);
    PlayOnEvent("OnAnimationPlayGoldenHandWaveAudio", goldenHandCardWaveAudio);
}

void GoldenHandStateView::Initialize() {
    UIView::Initialize();
    Observe(HeartsGameEvents::OnPassStateCheck, &GoldenHandStateView::OnPassStateCheck);
    Observe(HeartsGameEvents::GoldenHandUsedEvent, &GoldenHandStateView::OnGoldenHandWasUsed);
    AddCustomAnimationEventCallback("GoldenHandMoveIn", AnimationUpdateType::Exit,
                                    Bind(this, &GoldenHandStateView::OnGoldenHandMoveInAnimationComplete));
    goldenHandButton->onClick.Add(this, &GoldenHandStateView::OnGoldenHandButtonClicked);
}

void GoldenHandStateView::SetSortOrder(int) { UIView::SetSortOrder(kGoldenHandOrder); }

void GoldenHandStateView::OnPassStateCheck(Sender, const PassStateEventArgs& args) {
    args.ShouldShowGoldenHandUI ? PushGroup(eUIViewGroup::GoldenHand) : RemoveGroup(eUIViewGroup::GoldenHand);
}

void GoldenHandStateView::OnGoldenHandMoveInAnimationComplete() {
    if (!GameInstanceManager::IsActiveGameTutorial())
        Post(UIEvents::OnSetTutorialFingerPosition, {goldenHandButton->Object().WorldPosition().XY(), {-200, 20}});
}

void GoldenHandStateView::OnGoldenHandButtonClicked() {
    if (!UserActionManager::IsUIInputAllowed()) return;
    Post(UIEvents::OnSetTutorialFingerVisible, {false});
    UpdateGoldenHandButtonTexts(OfferTexts::kUncounted);
    goldenHandButton->SetEnabled(false);
    AudioManager::Play(goldenHandOnClickAudio);
    SetAnimatorBool("UseGoldenHand", true);
    RemoveGroup(eUIViewGroup::GoldenHandAnimation);
    Post(HeartsGameEvents::GoldenHandAnimationStartEvent);
}

void GoldenHandStateView::SendHandToGoldenHandContainer() {
    GoldenHandContainer& fan = Game().LevelInfo().GoldenHandContainer();
    cardWaveIndex = static_cast<int>(HumanHand().Cards().size());
    fan.PrepareToReceiveNormalHand();
    fan.OnTransitionEnded = Bind(this, &GoldenHandStateView::OnGoldenHandContainerReceivedCards);
    fan.AddCards(HumanHand(), HumanHand().Cards(), Game().TransitionFactory().GetGoldenHandMoveInTransition());
}

void GoldenHandStateView::OnGoldenHandContainerReceivedCards() {
    HeartsGame& game = Game();
    GoldenHandContainer& fan = game.LevelInfo().GoldenHandContainer();
    fan.PrepareToChangeHandToGold();
    fan.OnTransitionEnded = nullptr;
    game.AddCommandGroup(
        GoldenHandCommand(game.GetExistingPlayerHandStrings(fan), game.GetPlayerHandStringsAfterGoldenHand()));
}

void GoldenHandStateView::OnGoldenHandWasUsed(Sender, const EventArgs&) {
    SetAnimatorBool("UseGoldenHand", false);
    ResetAndSetAnimatorTrigger("FinishGoldenHand");
}

void GoldenHandStateView::AnimateNextCardInWave() {
    if (cardWaveIndex == 0) return;
    Card& card = *Game().LevelInfo().GoldenHandContainer().Cards().at(--cardWaveIndex);
    card.CardAnimation().PlayBobbingAnimation();
    card.SetColourGold();
}

void GoldenHandStateView::ReturnGoldenHandToPlayerHandContainer() {
    AudioManager::Play(goldenHandReturnToHandAudio);
    GoldenHandContainer& fan = Game().LevelInfo().GoldenHandContainer();
    HumanHand().OnTransitionEnded = Bind(this, &GoldenHandStateView::OnGoldenHandReturnedToPlayerHandContainer);
    HumanHand().AddCards(fan, fan.Cards(), Game().TransitionFactory().GetGoldenHandMoveOutTransition());
}

void GoldenHandStateView::OnGoldenHandEnd() {
    goldenHandButton->SetEnabled(true);
    ResetAndSetAnimatorTrigger("GoldenHandEnded");
    AudioManager::Play(goldenHandEndAudio);
    for (const Ref<Card>& card : HumanHand().Cards()) card->SetColourGold();
}

void GoldenHandStateView::OnGoldenHandReturnedToPlayerHandContainer() {
    HumanHand().OnTransitionEnded = nullptr;
    const HeartsGame& game = Game();
    if (game.PassThisRound()) {
        AdvanceToGroup(eUIViewGroup::GoldenHandAnimation);
        Post(HeartsGameEvents::OnPassStateCheck, {game.ShouldShowPassUI(false), false, game.ShouldShowPauseUI(false)});
    } else {
        RemoveGroup(eUIViewGroup::GoldenHand);
        Post(HeartsGameEvents::OnContinueNonPassingRound);
    }
}

void GoldenHandStateView::Build(SceneObject& root) {
    using namespace house;
    auto& view = root.Add<GoldenHandStateView>();
    view.canvases = {MakeScreen(root, kGoldenHandOrder)};
    StockButton& button = AddButton(AddSafeArea(root), ButtonKind::Gold, "GOLDEN HAND",
                                    {{440, kTileButton}, {-256, -90}, anchor::TopRight});
    button.Silent().SetIcon("powerup_golden_hand_icon");
    view.goldenHandButton = button;
    view._texts = OfferTexts(button);
    view.UpdateGoldenHandButtonTexts(OfferTexts::kUncounted);

    SceneObject& object = button.Object();
    Clip use = FadeOut(object), wave;
    use.Event(0, "OnAnimationPlayGoldenHandStartAudio").Event(0.3f, "SendHandToGoldenHandContainer");
    wave.Event(0, "OnAnimationPlayGoldenHandWaveAudio");
    for (int card = 1; card <= LocalHand::MaxHandSize; ++card)
        wave.Event(static_cast<float>(card) * kWaveStep, "AnimateNextCardInWave");
    const float end = wave.Length() + 0.5f;
    wave.Event(end, "ReturnGoldenHandToPlayerHandContainer").Event(end, "OnGoldenHandEnd");

    Animator& animator = view.AnimateWith(PopIn(object), Clip());
    animator.State("MoveIn").Then("GoldenHandMoveIn");
    animator.AddState("GoldenHandMoveIn", Clip().Lasting(0.2f)).Then("Shown").Add<EnterExitStateBehaviour>();
    animator.AddState("Use", use);
    animator.AddState("Wave", wave);
    animator.Go("Shown", "Use").If("UseGoldenHand");
    animator.Go("Use", "Wave").On("FinishGoldenHand");
    animator.Go("Wave", "Shown").On("GoldenHandEnded");
}
