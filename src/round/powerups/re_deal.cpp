#include "round/powerups/re_deal.h"

#include "challenges/statistics/statistic_strategy_utils.h"
#include "engine/motion/particles.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/provider_manager.h"
#include "game/engine/flow_commands.h"
#include "game/engine/hearts_game.h"
#include "game/model/local_player_controller.h"
#include "game/model/save_manager.h"
#include "round/powerups/power_up_onboarding_view.h"
#include "round/powerups/powerup_store_manager.h"
#include "table/cards/hand.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/table_cameras.h"
#include "table/view2d/card_2d.h"
#include "ui/house/card_picture.h"
#include "ui/house/house.h"

namespace {

constexpr ReDealStartedEventArgs glowingParameters{
    .FadeInDelay = 0, .FadeOutDelay = 0.3f, .StepDelay = 0.04f, .FadeDuration = 0.15f};

const house::Sample reDealSamples[] = {
    {"ReDealPowerUpView", [](SceneObject& page) { ReDealPowerUpView::AddTo(page).ShowSample(true); }},
    {"ReDealPowerUpView/hint",
     [](SceneObject& page) {
         ReDealPowerUpView& view = ReDealPowerUpView::AddTo(page);
         view.Object().FindChild("ReDealCard")->SetAnchoredPosition({560, -420});
         view.ShowSample(false);
         view.ShowOnboarding();
     },
     2}};

}  // namespace

bool ReDealPowerUp::IsExecutable() const {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    return game && game->IsPassActiveState() && !game->IsGameOver();
}

void ReDealPowerUp::Execute() {
    if (!IsExecutable()) return;
    SaveManager::Current().SetSaveStateGame(SaveStateGame::none);
    _needToExecuteStepTwo = true;
    if (!IsTwoStepExecutable) ExecuteStepTwo();
}

void ReDealPowerUp::ExecuteStepTwo() {
    // The game may have been given up during the animation.
    if (!std::exchange(_needToExecuteStepTwo, false) || !IsExecutable()) return;
    HeartsGame& game = *GameInstanceManager::RunningGame();
    game.AddCommandGroup(ResetDeckCommand());
    game.StateMachine().SilentMode = true;  // or the round would go on to its first trick
    game.StateMachine().PopState();
    game.StateMachine().SilentMode = false;
    game.Pawn(HeartsGame::HumanPlayerIndex).HandContainer().SwitchToIdle();
    if (LocalPlayerController* human = StatisticStrategyUtils::GetHumanPlayerController(game)) human->SwitchToIdle();
    game.AddCommandGroup(DealStartCommand(), PushStateCommand(eHeartsGameStates::Deal));
}

void ReDealCardInHandController::OnCreated() {
    GetButton().onClick.Add(this, &ReDealCardInHandController::OnButtonClick);
}

void ReDealCardInHandController::OnButtonClick() {
    if (ProviderManager::GetManager<IPowerupManager>()->GetBalance(PowerupType::ReDeal) > 0) {
        OnReDealCardSelected.Invoke();
    } else if (const Ref<Camera> camera = TableCameras::Overlay()) {
        PowerupStoreManager::Current().ShowQuickStore(PowerupType::ReDeal, camera);
    }
}

void ReDealCardInHandController::SetCardToHand(const Placement& placement, bool showParticles, Callback arrived,
                                               float delay) {
    _cached = placement;
    SceneObject& card = Object();
    card.SetParent(placement.hand);
    card.SetAngle(placement.angle);
    card.SetScale(placement.scale);
    card.SetLocalPosition(placement.position - Vec3(0, card.Size().y, 0));
    card.SetActive(true);

    CanvasGroup& group = *card.Get<CanvasGroup>();
    group.interactable = false;
    group.alpha = 0;
    _sequence.Kill();
    _sequence = Tween::Sequence(this)
                    .Wait(delay)
                    .Append(Tween::MoveLocal(card, placement.position, showDuration))
                    .Join(Tween::Fade(group, 1, showDuration))
                    .OnComplete([this, &group, showParticles, arrived] {
                        if (showParticles) particleSystem->Play();
                        group.interactable = true;
                        if (arrived) arrived();
                    });
}

void ReDealCardInHandController::MoveTo(const Placement& placement) {
    _cached = placement;
    if (_sequence.IsRunning()) return;
    SceneObject& card = Object();
    const Ref<SceneObject> holder = card.Parent();
    card.SetParent(placement.hand);
    card.SetAngle(placement.angle);
    card.SetScale(placement.scale);
    card.SetLocalPosition(placement.position);
    card.SetParent(holder, Keep::PlaceOnScreen);
    card.SetAsFirstSibling();
}

ReDealPowerUpView& ReDealPowerUpView::AddTo(SceneObject& screen) {
    using namespace house;
    SceneObject& root = AddBox(screen, "ReDeal");
    root.SetActive(false);
    auto& view = root.Add<ReDealPowerUpView>();

    SceneObject& card = AddBox(root, "ReDealCard", {CardPicture::SizeFor(Card2D::kHeight)});
    AddPicture(card, "card_shadow", Box::Fill({-14, -14}));
    AddPicture(card, "card_back_redeal", Box::Fill()).takesTouches = true;
    card.Add<CanvasGroup>();
    AddClickSound(card.Add<Button>());
    view.inHandCard = card.Add<ReDealCardInHandController>();
    view.inHandCard->particleSystem = AddCardSparkles(card);
    view.inHandCard->OnReDealCardSelected.Add(&view, [&view] { view.PickUp(); });
    view.SetSmallCard(card, anchor::Top);

    view.onboardingView = PowerUpOnboardingView::AddTo(
        root, "Don't like your cards?\nTap for a <color=#FFC94A>New Hand</color>!", PowerUpOnboardingView::Side::Above);
    view.BuildPickedUpCard(AddBox(root, "Flight", {}).Add<ReDealPowerUpCardAnimation>());
    return view;
}

void ReDealPowerUpView::OnDeactivated() {
    Processing = false;
    if (!IsAlive() || !inHandCard) return;
    onboardingView->Object().SetActive(false);
    TakeCardFromHand();
}

void ReDealPowerUpView::SetFirstCardPosition(const SceneObject& hand, Vec2 localPos) {
    throughReDealPoint = Object().FromWorld(hand.ToWorld(localPos));
}

void ReDealPowerUpView::SetInPlayerHandTRS(const ReDealCardInHandController::Placement& placement) {
    _locked = true;
    inHandCard->SetCardToHand(placement, true, [this] { TakeCardFromHand(); });
}

void ReDealPowerUpView::TakeCardFromHand() {
    _smallCard->SetParent(Object(), Keep::PlaceOnScreen);
    _smallCard->SetAsFirstSibling();
    _locked = false;
}

void ReDealPowerUpView::ShowOnboarding() { onboardingView->Show(inHandCard->GetButton()); }

void ReDealPowerUpView::OnUseClicked() {
    Processing = _locked = true;
    SoundManager::PlaySound("GeneralUiClick");
    const auto reDeal = ProviderManager::GetManager<IPowerupManager>()->GetPowerUp<ReDealPowerUp>();
    reDeal->IsTwoStepExecutable = true;
    UsePowerUpIfOnline(reDeal, TableCameras::Overlay(), Bind(this, &ReDealPowerUpView::Activate));
}

void ReDealPowerUpView::Activate(const PowerUpUsageInfo& info) {
    const auto reDeal = std::dynamic_pointer_cast<ReDealPowerUp>(info.PowerUp);
    if (!info.IsActivated() || !reDeal) {
        Processing = _locked = false;
        return;
    }
    OnReDealStarted.Invoke();
    AudioManager::Play(eAudioTypes::SFX_powerups_generic_use);
    ShowBalance(*info.Amount);
    Tween::Fade(_fader, 0, 1);

    const Vec3 target = PlaceOf(*_smallCard);
    const Vec3 exit{target.x, -(Object().Size().y + cardAnimation->smallSize.y) / 2, target.z};
    cardAnimation.As<ReDealPowerUpCardAnimation>()->StarReDealAnimation(
        {}, throughReDealPoint, target, exit, _smallCard->Angle(),
        [this] {
            Hearts::NotificationManager::PostGuarded(HeartsGameEvents::OnReDealStarted, this, glowingParameters);
        },
        [reDeal] { reDeal->ExecuteStepTwo(); },
        [this] {
            inHandCard->TransferToCachedHand(
                false, [this] { OnCardReturned(); }, afterReDealShowCardDelay);
        });
}

void ReDealPowerUpView::OnCardReturned() {
    TakeCardFromHand();
    _fader->Object().SetActive(false);
    Processing = false;
    OnReDealEnded.Invoke();
    StartRoutine(OfferMoreOnceDealt());
}

// The game waits under a window, and on long frames the new hand is still being dealt.
Routine ReDealPowerUpView::OfferMoreOnceDealt() {
    while (!ReDealPowerUp().IsExecutable()) co_await NextFrame{};
    if (Balance() < 1) PowerupStoreManager::Current().ShowLowBalanceStore(PowerupType::ReDeal, TableCameras::Overlay());
}
