#include "round/screens/game_score_state_view.h"

#include "engagement/ads/banner_invoker.h"
#include "foundation/audio/audio_manager.h"
#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "game/rules/hearts_rules.h"
#include "profile/screens/avatar_panel.h"
#include "profile/screens/player_profile_dialog.h"
#include "round/animations/animation_manager.h"
#include "round/animations/hearts_2d_broken_animation.h"
#include "round/animations/spades_animation_on_card_2d.h"
#include "round/animations/table_banners.h"
#include "round/screens/player_stats_view.h"
#include "round/screens/table_seat.h"
#include "round/screens/trick_taking_points_animation.h"
#include "table/cards/card_container.h"
#include "table/cards/hand.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/safe_area_controller.h"
#include "ui/house/house.h"

namespace {

constexpr int kLiftedDepth = 5;  // over the cards
// The side seats, from the points that they hang on.
constexpr Vec2 kLeftAtRest{380, 450}, kRightAtRest{-380, -330}, kClearOfNotch{120, 0};

// The seat that the table is waiting for, or -1. The game's own index moves on after a trick's last card, too.
int SeatOnTurn() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game || game->CurrentPlayerIndex() < 0 || !(game->IsPlayActiveState() || game->IsTrickActiveState()))
        return -1;
    const PlayerPawn& pawn = game->Pawn(game->CurrentPlayerIndex());
    const bool mustPlay = pawn.PlayContainer().Cards().empty() && !pawn.HandContainer().Cards().empty();
    return mustPlay ? game->CurrentPlayerIndex() : -1;
}

// As in the lobby. The score board and the podium take the pictures from the table.
void ShowProfile(const TableSeat& seat, GameHeartsManager& table) {
    auto& portrait = PlayerProfileAvatarPanel::AddTo(seat.Portrait());
    portrait.onChanged.Add(&table, [&portrait, &table] {
        table.avatars[0] = portrait.avatarImage->sprite;
        table.backFrame[0] = portrait.frameImage->sprite;
    });
    portrait.FollowPlayer();
}

void ShowSample(SceneObject&) {
    const struct {
        const char *name, *avatar;
        int round, game;
    } players[] = {{"You", "avatar_fox", 3, 12},
                   {"Barnaby", "avatar_owl", 0, 29},
                   {"Clementine Featherby", "avatar_hare", 20, 117},
                   {"Otto", "avatar_badger", 1, 0}};
    const auto view = SceneObject::Build("Scores", nullptr, GameScoreStateView::Build).Get<GameScoreStateView>();
    for (int id = 0; const auto& player : players) {
        TableSeat& seat = view->Seat(id++);
        seat.SetAvatar(player.avatar, "frame_plain");
        seat.Stats().SetPlayerName(player.name);
        seat.Stats().SetPlayerRoundScore(player.round, true);
        seat.Stats().SetPlayerGameScore(player.game);
        seat.Stats().SetTotalGameScore(150);
    }
    view->SetEnabled(false);
    view->Seat(0).SetHasTurn(true);
    view->GetPlayerStatsView(2).showSpades = true;
    SpadesAnimationOnCard2D::AnimationSpadeOnUI(*view->GetPlayerStatsView(2).GetSpadeOnUI(), true);
}

const Template scoreView("Views/GameScoreStateView", GameScoreStateView::Build);
const house::Sample scoreSample("Views/GameScoreStateView", ShowSample);

}  // namespace

void GameScoreStateView::Build(SceneObject& root) {
    using namespace house;
    auto& view = root.Add<GameScoreStateView>();
    Canvas& canvas = MakeScreen(root.AddChild("Seats"));
    view.canvases = {canvas};
    view.DrawAtDepth(0);
    // The seats pop by themselves; this keeps the screen up until they have gone.
    view.AnimateWith(Clip(), Clip().Lasting(0.25f));

    SceneObject& panel = AddBox(canvas.Object(), "Panel");
    view.canvasGroup = panel.Add<CanvasGroup>();
    SceneObject& area = AddSideArea(panel);
    view._seats = {TableSeat::Create(AddSafeArea(panel), {140, -690}, anchor::TopLeft),
                   TableSeat::Create(AddBox(area, "Left", {{}, {-190, -806}, anchor::TopLeft}), kLeftAtRest, {}),
                   TableSeat::Create(AddPlaceUnderBanner(panel), {0, -92}, anchor::Top),
                   TableSeat::Create(AddBox(area, "Right", {{}, {190, -26}, anchor::TopRight}), kRightAtRest, {})};

    SceneObject& effects = MakeScreen(root.AddChild("Effects"), AnimationManager::EffectsOrder).Object();
    std::vector<Ref<SceneObject>> tokens;
    for (const auto& seat : view._seats) tokens.emplace_back(seat->HeartToken());
    view.trickTakingPointsAnimation = TrickTakingPointsAnimation::Create(effects, std::move(tokens));
    view.heartsBrokenAnimation = effects.Add<HeartsBrokenAnimation>();
    view.shootTheMoonAnimation = ShootTheMoonAnimation::Create(effects);
    view.shootTheMoonAnimator = view.shootTheMoonAnimation->Object().Get<Animator>();
    AnimationManager::PreparePictures(effects);
}

void GameScoreStateView::Initialize() {
    using Self = GameScoreStateView;
    UIView::Initialize();
    Observe(HeartsGameEvents::OnPlayerGameScoreAdded, &Self::OnPlayerGameScoreUpdated);
    Observe(HeartsGameEvents::OnPlayerRoundScoreSet, &Self::OnPlayerRoundScoreSet);
    Observe(HeartsGameEvents::OnPlayerRoundScoreReset, &Self::OnPlayerRoundScoreReset);
    Observe(HeartsGameEvents::RoundEndEvent, &Self::OnRoundEnd);
    Observe(HeartsGameEvents::OnHUDCheck, &Self::OnHUDCheck);
    Observe(HeartsGameEvents::OnHeartsBroken, &Self::OnHeartsBroken);
    Observe(HeartsGameEvents::OnShootTheMoon, &Self::OnShootTheMoon);
    heartsBrokenAnimation->OnPlayHeartsBrokenAudio.Add(this, &Self::OnAnimationPlayHeartsBrokenAudio);
    shootTheMoonAnimation->OnAnimationComplete.Add(this, &Self::OnShootTheMoonAnimationComplete);
    TrickTakingPointsAnimation& points = *trickTakingPointsAnimation;
    points.OnShootTheMoonAnimationFinished.Add(this, &Self::EndShootTheMoon);
    points.SetPlayerRoundScore = points.IncrementPlayerRoundScore = Bind(this, &Self::OnPlayerRoundScoreUpdated);

    SeatPlayers();
    if (const auto hub = AnimationManager::Instance()) hub->SetGameScoreStateView(this);
    if (const Ref<SafeAreaController> safeArea = *SafeAreaController::inst) {
        safeArea->actionTypeSafeArea.Add(this, &Self::OnSafeAreaChanged);
        safeArea->HardUpdate();
    }
}

void GameScoreStateView::SeatPlayers() {
    const auto games = GameInstanceManager::Instance();
    if (!games || !games->LastRequestedGame()) return;
    for (int id = 0; id < kSeats; ++id) {
        const PlayerScoreInfo player = RowOf(id);
        Seat(id).SetAvatar(player.avatar, player.backFrame);
        PlayerStatsView& stats = GetPlayerStatsView(id);
        stats.PlayerID = id;
        stats.SetPlayerName(player.namePlayer);
        stats.SetTotalGameScore(games->LastRequestedGame()->HeartsDataModel().GameEndScore());

        if (IsResumedAfterPass()) stats.SetPlayerRoundScore(SaveManager::Current().GetPlayerScoreOnRound(id), true);
        stats.showSpades = IsResumedWithQueen(id);
        if (stats.showSpades) SpadesAnimationOnCard2D::AnimationSpadeOnUI(*stats.GetSpadeOnUI(), true);
    }
    const auto table = GameHeartsManager::Instance();
    if (table && PlayerProfilePanelInGameController::IsWanted()) ShowProfile(Seat(0), *table);
}

Routine GameScoreStateView::OnEnter(StateMachineCommandArgs args) {
    _isOpen = true;
    if (const auto table = GameHeartsManager::Instance()) table->SetAndroidBackButton();
    AnimationManager::OpenModalInCenter(canvasGroup);
    trickTakingPointsAnimation->Initialize();
    ClearLastRound();
    co_await UIView::OnEnter(args);
}

Routine GameScoreStateView::OnExit(StateMachineCommandArgs args) {
    _isOpen = false;
    AnimationManager::CloseModalInCenter(
        canvasGroup, Bind(trickTakingPointsAnimation.Get(), &TrickTakingPointsAnimation::Uninitialize));
    EndShootTheMoon();
    co_await UIView::OnExit(args);
}

void GameScoreStateView::OnFrame() {
    const auto hub = AnimationManager::Instance();
    const auto table = GameHeartsManager::Instance();
    const bool heartsBreak = hub && hub->hearts2DBrokenAnimation && hub->hearts2DBrokenAnimation->isRun;
    const bool inPlay = table && (table->isTrickActiveState || table->isPlayActiveState);
    SetCameraDepht(inPlay && !heartsBreak ? kLiftedDepth : 0);

    const int onTurn = SeatOnTurn();
    for (int id = 0; const auto& seat : _seats) seat->SetHasTurn(id++ == onTurn);
}

PlayerStatsView& GameScoreStateView::GetPlayerStatsView(int seat) const { return Seat(seat).Stats(); }

void GameScoreStateView::TestPlayShootTheMoonDEBUG() {
    shootTheMoonAnimator->SetTrigger(ShootTheMoonAnimation::Trigger);
}

void GameScoreStateView::ClearLastRound() {
    updateScoreBoardEvent.InvokeOnce();
    for (const auto& seat : _seats) seat->Stats().DisableSpades();
}

void GameScoreStateView::OnPlayerGameScoreUpdated(Sender, const GameScoreUpdatedEventArgs& args) {
    GetPlayerStatsView(args.PlayerID).SetPlayerGameScore(args.Total);
}

void GameScoreStateView::OnPlayerRoundScoreSet(Sender, const RoundScoreSetEventArgs& args) {
    PlayerStatsView& stats = GetPlayerStatsView(args.PlayerID);
    stats.SetPlayerRoundScore(args.Points, true);
    // The queen's trick may have been taken back.
    if (!SaveManager::Current().GetPlayerContainerById(args.PlayerID).takedQueenSpades) stats.DisableSpades();
}

void GameScoreStateView::OnPlayerRoundScoreReset(Sender, const RoundScoreSetEventArgs& args) {
    updateScoreBoardEvent.Add(
        this, [this, args] { GetPlayerStatsView(args.PlayerID).SetPlayerRoundScore(args.Points, true); });
}

void GameScoreStateView::OnPlayerRoundScoreUpdated(int seat, int, int total) {
    GetPlayerStatsView(seat).SetPlayerRoundScore(total, false);
}

void GameScoreStateView::OnRoundEnd(Sender, const RoundEndEventArgs&) {
    shootTheMoonAnimator->ResetTrigger(ShootTheMoonAnimation::Trigger);
}

void GameScoreStateView::OnHUDCheck(Sender, const HUDEventArgs& args) {
    // Kept open between the rounds, it has no next opening to wait for.
    if (args.ShouldShowHUDUI && _isOpen && !updateScoreBoardEvent.IsEmpty()) ClearLastRound();
    args.ShouldShowHUDUI ? PushGroup(eUIViewGroup::GameScore) : RemoveGroup(eUIViewGroup::GameScore);
}

void GameScoreStateView::OnHeartsBroken(Sender, const HeartsBrokenEventArgs&) {
    if (const auto hub = AnimationManager::Instance()) hub->ShowHearts2DBrokenAnimation();
}

void GameScoreStateView::OnAnimationPlayHeartsBrokenAudio() {
    AudioManager::Play(AudioClipData::Of(eAudioTypes::SFX_gameplay_hearts_broken));
}

void GameScoreStateView::OnSafeAreaChanged(TypeSafeArea type) {
    ClearAllTween();
    if (type == TypeSafeArea::none) return;
    const bool notchIsLeft = type == TypeSafeArea::right;
    listTween = {Tween::Move(Seat(1).Object(), notchIsLeft ? kLeftAtRest + kClearOfNotch : kLeftAtRest, 1),
                 Tween::Move(Seat(3).Object(), notchIsLeft ? kRightAtRest : kRightAtRest - kClearOfNotch, 1)};
}

void GameScoreStateView::ClearAllTween() {
    for (const Tween& tween : std::exchange(listTween, {})) tween.Kill();
}

void GameScoreStateView::OnShootTheMoon(Sender, const ShootTheMoonEventArgs& args) {
    // Unseen, the banner would never play, and never let the game go.
    if (!_isOpen || !IsActiveAndEnabled()) {
        for (const PlayerInfo& seat : args.HeartsGame->PlayerInfos())
            GetPlayerStatsView(seat.ID()).SetPlayerRoundScore(seat.CurrentRoundScore(), true);
        return;
    }
    shootTheMoonWinner = args.TrickWinner;
    // The game has taken the shooter's points already; here they stay until they fly off.
    GetPlayerStatsView(shootTheMoonWinner).SetPlayerRoundScore(HeartsRules::ShootTheMoonScore, true);
    args.HeartsGame->AddAnimation(ShootTheMoonAnimationID);
    AnimatorExtensions::ResetAndSetTrigger(*shootTheMoonAnimator, ShootTheMoonAnimation::Trigger);
}

void GameScoreStateView::OnShootTheMoonAnimationComplete() {
    if (shootTheMoonWinner >= 0 && GameInstanceManager::RunningGame())
        trickTakingPointsAnimation->DoShootTheMoonStartAnimation(shootTheMoonWinner);
}

void GameScoreStateView::EndShootTheMoon() {
    if (std::exchange(shootTheMoonWinner, -1) < 0) return;
    if (HeartsGame* game = GameInstanceManager::RunningGame()) game->RemoveAnimation(ShootTheMoonAnimationID);
}
