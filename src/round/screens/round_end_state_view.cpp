#include "round/screens/round_end_state_view.h"

#include "analytics/ftue_analytics.h"
#include "engagement/ads/ad_manager.h"
#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/util/event_names.h"
#include "foundation/util/interpolators.h"
#include "game/engine/hearts_game.h"
#include "game/rules/reinforcement_data.h"
#include "round/animations/animation_manager.h"
#include "round/animations/perfect_round_animation.h"
#include "round/powerups/points_blocker.h"
#include "round/powerups/power_up_onboarding_view.h"
#include "round/powerups/powerup_store_manager.h"
#include "round/screens/player_stats_view.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/table_cameras.h"
#include "table/user_action_manager.h"
#include "table/view2d/user_hand_2d.h"
#include "tutorial/first_game_funel_tracker.h"
#include "ui/house/house.h"
#include "ui/widgets/labels.h"

namespace {

constexpr auto introAudio = eAudioTypes::SFX_ui_summary_drop;
constexpr auto outroAudio = eAudioTypes::SFX_ui_summary_rise;
constexpr auto rankingUpAudio = eAudioTypes::SFX_gameplay_post_round_ranking_up;
constexpr auto rankingDownAudio = eAudioTypes::SFX_gameplay_post_round_ranking_down;
constexpr auto reinforcementGoodAudio = eAudioTypes::SFX_gameplay_round_reinforcement_GOOD;
constexpr auto reinforcementGreatAudio = eAudioTypes::SFX_gameplay_round_reinforcement_GREAT;
constexpr auto reinforcementAmazingAudio = eAudioTypes::SFX_gameplay_round_reinforcement_AMAZING;
constexpr auto pointsBlockerClickAudio = eAudioTypes::SFX_powerups_generic_use;
constexpr auto pointsBlockerLockdownAudio = eAudioTypes::SFX_powerups_points_blocker_02_lockdown;
constexpr auto pointsBlockerEndAudio = eAudioTypes::SFX_powerups_generic_complete;

constexpr int kHuman = HeartsGame::HumanPlayerIndex;
constexpr int kScoreBoardDepth = 11, kBlockerOrder = 12, kLiftedRowOrder = 13;
constexpr Vec2 kBoard{1220, 786}, kRow{1120, 125};
constexpr float kFirstRow = 140, kRowGap = 12, kNameSize = 44;
// In a row, from its left.
constexpr float kHeartX = 652, kSlashX = 1008;

// What goes with each kind of praise, in the order of eReinforcementMessageType.
struct Praise {
    const char *text, *trigger, *audioEvent;
    eAudioTypes audio;
    float width;
    Vec2 place;     // from the board's corner: on the screen, and clear of the column heads
    float letters;  // their size, in the picture's units
    Vec2 blank;     // the middle of the picture's blank, from the picture's
};
constexpr Praise kPraises[] = {
    {"AMAZING!",
     "MoveIn_Reinforcement_Amazing",
     "OnAnimationPlayReinforcementAmazingAudio",
     reinforcementAmazingAudio,
     370,
     {-46, 24},
     94,
     {0, -16}},
    {"GREAT!",
     "MoveIn_Reinforcement_Great",
     "OnAnimationPlayReinforcementGreatAudio",
     reinforcementGreatAudio,
     360,
     {-22, 0},
     70,
     {0, 4}},
    {"GOOD!",
     "MoveIn_Reinforcement_Good",
     "OnAnimationPlayReinforcementGoodAudio",
     reinforcementGoodAudio,
     330,
     {-46, 16},
     64,
     {0, 2}},
};

void Pop(SceneObject& object) {
    Tween::KillAll(&object);
    object.SetScale(0);
    Tween::Scale(object, 1, 0.28f).With(Ease::OutBack).Delay(0.3f);
}

using Offer = RoundEndStateView::SampleOffer;

SceneObject::Builder Showing(std::vector<int> points, std::vector<int> totals, Offer offer = Offer::None) {
    return [=](SceneObject&) {
        Templates::Instantiate<RoundEndStateView>("Views/RoundEndStateView")->ShowSample(points, totals, offer);
    };
}

const Template roundEnd("Views/RoundEndStateView", RoundEndStateView::Build);
const house::Sample roundEndSamples[] = {
    {"Views/RoundEndStateView", Showing({2, 7, 14, 3}, {12, 29, 17, 20}), 2},
    {"Views/RoundEndStateView/amazing", Showing({0, 1, 25, 0}, {88, 104, 112, 88}), 2},
    {"Views/RoundEndStateView/good", Showing({5, 1, 20, 0}, {5, 1, 20, 0}), 2},
    {"PointsBlockerPowerUpView", Showing({14, 7, 2, 3}, {24, 29, 14, 20}, Offer::PickedUp), 2},
    {"PointsBlockerPowerUpView/hint", Showing({14, 7, 2, 3}, {24, 29, 14, 20}, Offer::Hinted), 2}};

}  // namespace

void RoundEndStateView::OnCreated() {
    for (const Praise& praise : kPraises) PlayOnEvent(praise.audioEvent, praise.audio);
    PlayOnEvent("OnAnimationPlayIntroAudio", introAudio);
    PlayOnEvent("OnAnimationPlayPointsBlockerLockdownAudio", pointsBlockerLockdownAudio);
    Expose("OnPointsBlockerAnimationReachesRoundPoints",
           [this] { StartRoutine(PointsCountDownCouroutine(roundPoints)); });
    Expose("OnPointsBlockerDisableButton", &RoundEndStateView::OnPointsBlockerDisableButton);
    Expose("OnAnimationPlayPointsBlockerEndAudio", [this] {
        AudioManager::Play(pointsBlockerEndAudio);
        if (!_isCountingDown) continueButton->SetInteractable(true);
    });
}

void RoundEndStateView::Initialize() {
    UIView::Initialize();
    Observe(HeartsGameEvents::OnGameInitialized, &RoundEndStateView::OnGameInitialized);
    Observe(HeartsGameEvents::OnRoundStartCheck, &RoundEndStateView::OnRoundStart);
    Observe(HeartsGameEvents::SpadeQueenTakeEvent, &RoundEndStateView::OnSpadeQueenTake);
    Observe(HeartsGameEvents::RoundEndEvent, &RoundEndStateView::OnRoundEnd);
    Observe(HeartsGameEvents::OnRoundOverCheck, &RoundEndStateView::OnRoundOverCheck);
    Observe(HeartsGameEvents::OnPlayerRoundScoreReset, &RoundEndStateView::OnPlayerRoundScoreSet);
    Observe(HeartsGameEvents::OnPlayerRoundScoreAdded, &RoundEndStateView::OnPlayerRoundScoreUpdated);
    Observe(HeartsGameEvents::OnPlayerGameScoreAdded, &RoundEndStateView::OnPlayerGameScoreUpdated);
    continueButton->onClick.Add(this, &RoundEndStateView::OnContinueButtonClicked);
    pointBlockerView->OnPointBlockerClicked.Add(this, &RoundEndStateView::OnPointsBlockerButtonClicked);
    pointsBlockerActivateAnimation->OnPointsAreReadyForUpdating.Add(this,
                                                                    &RoundEndStateView::UpdatePointsAfterPointBlocker);

    for (int seat = 0; seat < kSeats; ++seat) {
        SetTextOnOneLine(*playerStats[seat]->playerNameLabel, RowOf(seat).namePlayer, kNameSize);
        if (IsResumedWithQueen(seat)) ShowSpade(seat);
    }
    AdManager::PrepareInterstitialBetweenAds("Round State View Init");
}

void RoundEndStateView::OnGameInitialized(Sender, const HeartsGameInitializedEventArgs& args) {
    for (const auto& row : playerStats) row->SetTotalGameScore(args.Game->Model().GameEndScore());
}

void RoundEndStateView::OnRoundStart(Sender, const RoundStartUICheckEventArgs& args) {
    titleText->SetText(Format("ROUND {0}", args.RoundNumber));
}

void RoundEndStateView::OnRoundEnd(Sender, const RoundEndEventArgs& args) {
    for (int seat = 0; seat < kSeats; ++seat) {
        playerStats[seat]->SetPlayerGameScore(args.GamePoints.at(seat));
        playerStats[seat]->SetPlayerRoundScore(args.RoundPoints.at(seat), true);
    }
    SetPlacements(args.Placements);
    roundPoints = args.RoundPoints[kHuman];
}

void RoundEndStateView::OnRoundOverCheck(Sender, const RoundOverEventArgs& args) {
    args.ShouldShowRoundOverUI ? AdvanceToGroup(eUIViewGroup::RoundEnd) : RemoveGroup(eUIViewGroup::RoundEnd);
}

void RoundEndStateView::OnPlayerRoundScoreSet(Sender, const RoundScoreSetEventArgs& args) {
    if (args.Points != 0) playerStats.at(args.PlayerID)->SetPlayerRoundScore(args.Points, true);
}

void RoundEndStateView::OnPlayerRoundScoreUpdated(Sender, const RoundScoreAddedEventArgs& args) {
    playerStats.at(args.PlayerID)->SetPlayerRoundScore(args.Total, true);
}

void RoundEndStateView::OnPlayerGameScoreUpdated(Sender, const GameScoreUpdatedEventArgs& args) {
    if (!_isCountingDown) playerStats.at(args.PlayerID)->SetPlayerGameScore(args.Total);
}

// A trick can be taken back, so the queen may change hands.
void RoundEndStateView::ShowSpade(int seat) {
    for (const auto& row : playerStats) {
        row->showSpades = row->PlayerID == seat;
        row->GetSpadeOnUI()->Object().SetActive(row->showSpades);
        row->GetSpadeOnUI()->Object().SetScale(1);
    }
}

void RoundEndStateView::SetPlacements(const std::vector<PlacementInfo>& placements) {
    for (int seat = 0; seat < kSeats; ++seat) {
        playerStats[seat]->DisableCrowns();
        playerStats[seat]->Placement = placements.at(seat).Placement;
        placeTexts[seat]->SetText("");
    }
}

Routine RoundEndStateView::OnEnter(StateMachineCommandArgs args) {
    // The player may have signed in or out since the last round.
    for (int seat = 0; seat < kSeats; ++seat) {
        const PlayerScoreInfo player = RowOf(seat);
        avatars[seat]->sprite = player.avatar;
        frames[seat]->sprite = player.backFrame;
    }

    continueButton->SetEnabled(true);
    continueButton->SetInteractable(false);
    animator->ResetTrigger("UsePointsBlocker");
    ShowHelpArrow(false);
    if (GameHeartsManager::IsTutorialGame()) Timers::After(this, 2, [this] { ShowHelpArrow(true); });
    SendFtueStep(FtueStatisticEventNameHolder::SourceRoundOver);

    if (roundPoints == 0) {
        AnimationManager::Instance()->GetPerfectRoundAnimation()->AnimationShow(Bind(this, &RoundEndStateView::PopIn));
    } else {
        PopIn();
    }
    AudioManager::SetCurrentSnapshot(AudioManager::Settings().gameScoreboardSnapshot);
    OfferPointsBlocker();
    AdManager::DestroyBanner();

    // The praise is stamped on a board that can be seen.
    while (!_isOpen) co_await NextFrame{};
    co_await UIView::OnEnter(args);
}

void RoundEndStateView::PopIn() {
    _isOpen = true;
    AnimationManager::OpenModalsInCenter(canvasGroups);
    FirstGameFunelTracker::SeeRoundResults();
    SetFadeBackImage(true, false);
    Timers::After(this, 0.5f, Bind(this, &RoundEndStateView::OnRoundEndMoveInAnimationEnd));
}

Routine RoundEndStateView::MoveIn() {
    if (isMovedIn) co_return;
    ResetAndSetAnimatorTrigger(ChoosePraise());
    co_await WaitOnAnimations(true);
}

std::string RoundEndStateView::ChoosePraise() {
    const ReinforcementMessageData* message = ReinforcementData::Load().PraiseFor(roundPoints);
    positiveReinforcementImage->Object().SetActive(message != nullptr);
    if (!message) return MoveInAnimatorTrigger;

    const Praise& praise = kPraises[static_cast<int>(message->MessageType())];
    positiveReinforcementImage->sprite = message->MessageSprite();
    positiveReinforcementImage->SetNativeSize();
    SceneObject& corner = *positiveReinforcementImage->Object().Parent();
    corner.SetScale(praise.width / message->MessageSprite().Size().x);
    corner.SetAnchoredPosition(praise.place);
    positiveReinforcementText->format.size = praise.letters;
    positiveReinforcementText->SetText(praise.text);
    positiveReinforcementText->Object().SetAnchoredPosition(praise.blank);
    return praise.trigger;
}

void RoundEndStateView::OnRoundEndMoveInAnimationEnd() {
    ArrangeLeaderboard();
    continueButton->SetInteractable(true);
    pointBlockerView->AccentToButton();
    if (GameInstanceManager::IsActiveGameFirstGame() && Game().CurrentRound() == 1)
        continueTutorialFingerTime = Clock::GameTime() + continueTutorialFingerDelay;
}

void RoundEndStateView::OnUpdate(float) {
    if (!continueTutorialFingerTime || Clock::GameTime() < *continueTutorialFingerTime) return;
    continueTutorialFingerTime.reset();
    Post(UIEvents::OnSetTutorialFingerPosition, {continueButton->Object().WorldPosition().XY(), {180, -10}});
}

void RoundEndStateView::ArrangeLeaderboard() {
    ReorderPlayerStats();
    for (int i = 0; i < kSeats; ++i) {
        PlayerStatsView& row = *orderedStats[i];
        TransformInterpolator& move = *row.TransformInterpolator();
        move.SetStart(row.RectTransform());
        move.SetStops({slots[i]});
        move.Play();
        row.SetCrown();

        Label& place = *placeTexts[row.PlayerID];
        place.SetText(std::to_string(row.Placement + 1));
        place.color = row.Placement == 0 ? house::color::OnPaper : house::color::OnPaperSoft;
        for (const Ref<SceneObject>& honour : {Ref(place.Object()), row.firstPlaceCrown, row.secondPlaceCrown})
            Pop(*honour);
    }
    // The rows aim at points on the screen, which are off if the board or the window has changed size since.
    Timers::After(this, totalDuration, Bind(this, &RoundEndStateView::SnapRows), TimeBase::Game);
}

void RoundEndStateView::ReorderPlayerStats() {
    const int before = GetLocalPlayerOrderedStatsPosition();
    std::ranges::sort(orderedStats, {}, [](const auto& row) { return std::pair(row->Placement, row->PlayerID); });
    const int after = GetLocalPlayerOrderedStatsPosition();
    if (after < before) AudioManager::Play(rankingUpAudio);
    if (after > before) AudioManager::Play(rankingDownAudio);
}

int RoundEndStateView::GetLocalPlayerOrderedStatsPosition() const {
    return static_cast<int>(std::ranges::find(orderedStats, playerStats[kHuman]) - orderedStats.begin());
}

void RoundEndStateView::SnapRows() {
    for (const auto& row : playerStats) row->TransformInterpolator()->SnapToDestination();
}

void RoundEndStateView::OnContinueButtonClicked() {
    // The shade behind the card lets taps through until it is seen.
    if (!UserActionManager::IsUIInputAllowed() || pointBlockerView->IsPickedUp()) return;
    continueButton->SetEnabled(false);
    pointBlockerView->SetLocked(true);
    GameHeartsManager::Instance()->roundAndGameTimer.SetRoundTime(0);
    if (Game().CurrentRound() == 1) FtueAnalytics::Send_round_1_dialog_dismiss();
    if (Game().CurrentRound() == 2) FtueAnalytics::Send_round_2_dialog_dismiss();
    SoundManager::PlaySound("GeneralUiClick");

    const auto afterAd = [this](bool displayed) {
        RoundStartAfterContinueButtonPress();
        if (displayed) AdManager::PrepareInterstitial(false);
    };
    AdManager::ShowInterstitialAd(Bind(this, afterAd), InterstitialPlacements::RoundOver, false);
}

void RoundEndStateView::RoundStartAfterContinueButtonPress() {
    if (!std::exchange(_isOpen, false)) return;
    GameHeartsManager::Instance()->SetFadeBackImage(true, false);  // the table's shade takes over from the board's
    for (const auto& row : playerStats) row->DisableSpades();
    SetFadeBackImage(false, false);
    AudioManager::Play(outroAudio);
    AnimationManager::CloseModalsInCenter(Bind(this, &RoundEndStateView::OnBoardClosed), canvasGroups);
}

void RoundEndStateView::OnBoardClosed() {
    FirstGameFunelTracker::CloseRoundResults();
    SnapRows();
    positiveReinforcementImage->Object().SetActive(false);
    if (GameInstanceManager::IsActiveGameFirstGame()) {
        Post(UIEvents::OnSetTutorialFingerVisible, {false});
        continueTutorialFingerTime.reset();
    }
    RemoveGroup(eUIViewGroup::RoundEnd);
}

Routine RoundEndStateView::OnExit(StateMachineCommandArgs args) {
    HumanHand2D().PrepareHandForPassing();
    pointBlockerOnboardingView->Object().SetActive(false);
    pointBlockerView->Object().SetActive(false);
    AudioManager::SetCurrentSnapshot(AudioManager::Settings().gamePlayingSnapshot);
    AdManager::InvokeBanner();
    co_await UIView::OnExit(args);
}

void RoundEndStateView::OnMoveOutExit() {
    UIView::OnMoveOutExit();
    ContinueRound();
}

void RoundEndStateView::OfferPointsBlocker() {
    constexpr auto kBlocker = PowerupType::PointBlocker;
    const auto powerups = ProviderManager::GetManager<IPowerupManager>();
    if (roundPoints <= 0 || !powerups || !powerups->IsAvailable() || !powerups->IsUnlocked(kBlocker)) return;
    const bool explained = powerups->IsOnboardingShown(kBlocker);
    if (!explained && Game().IsGameOver()) return;

    pointBlockerView->SetPointsToBlockText(roundPoints);
    pointBlockerView->Object().SetActive(true);
    if (explained) return;
    powerups->OnboardingWasShown(kBlocker);
    pointBlockerOnboardingView->Show(pointBlockerView->GetPickUpButton());
}

void RoundEndStateView::UpdatePointsBlockerButtonTexts(int currentAmount) const {
    _pointBlockerTexts.Show(currentAmount, Format(PointsBlockerPowerUpView::kBlockFormat, roundPoints));
}

void RoundEndStateView::OnPointsBlockerButtonClicked() {
    // Not for a board that is being left: nothing would come of it.
    if (!UserActionManager::IsUIInputAllowed() || !continueButton->AcceptsInput()) return;
    pointBlockerView->SetLocked(true);
    continueButton->SetInteractable(false);
    Post(UIEvents::OnSetTutorialFingerVisible, {false});

    const auto blocker = ProviderManager::GetManager<IPowerupManager>()->GetPowerUp<PointsBlockerPowerup>();
    blocker->playerId = kHuman;
    blocker->points = roundPoints;
    UsePowerUpIfOnline(blocker, TableCameras::RoundOver(), Bind(this, &RoundEndStateView::OnPowerUpActivated));
}

void RoundEndStateView::OnPowerUpActivated(const PowerUpUsageInfo& info) {
    if (!info.IsActivated()) {
        pointBlockerView->SetLocked(false);
        continueButton->SetInteractable(true);
        return;
    }
    AudioManager::Play(pointsBlockerClickAudio);
    Game().SetPointsBlockerUsedThisRound();
    pointBlockerView->HideAsActivated(pointBlockerActivateTime);
    // By its place on the board: players who share a place still have a row each.
    pointsBlockerActivateAnimation->PlayAnimation(GetLocalPlayerOrderedStatsPosition() + 1);
    pointBlockerButton->SetText(Format("BLOCK {0} PTS", roundPoints));
}

void RoundEndStateView::UpdatePointsAfterPointBlocker() {
    continueButton->SetInteractable(false);
    ResetAndSetAnimatorTrigger("UsePointsBlocker");
    Timers::After(this, 2, [] {
        if (ProviderManager::GetManager<IPowerupManager>()->GetBalance(PowerupType::PointBlocker) > 0) return;
        PowerupStoreManager::Current().ShowLowBalanceStore(PowerupType::PointBlocker, TableCameras::RoundOver());
    });
}

Routine RoundEndStateView::PointsCountDownCouroutine(int from) {
    std::vector<int> totals = Game().GetPlayerGamePoints();
    Game().AddCommandGroup(BlockPointsCommand(from));
    _isCountingDown = true;
    for (int left = from - 1; left >= 0; --left) {
        playerStats[kHuman]->SetPlayerRoundScore(left, true);
        playerStats[kHuman]->SetPlayerGameScore(--totals[kHuman]);
        co_await Seconds{totalCountdownTime / static_cast<float>(from)};
    }
    _isCountingDown = false;
    SetPlacements(HeartsGame::GetPlacements(totals));
    ArrangeLeaderboard();
    // On slow frames the count outlasts its animation.
    if (!animator->IsIn("UsePointsBlocker")) continueButton->SetInteractable(true);
}

void RoundEndStateView::ShowSample(const std::vector<int>& points, const std::vector<int>& totals, SampleOffer offer) {
    constexpr const char* kNames[] = {"You", "Barnaby", "Clementine", "Otto"};
    constexpr const char* kAvatars[] = {"avatar_fox", "avatar_owl", "avatar_hare", "avatar_badger"};
    UIView::Initialize();
    for (int seat = 0; seat < kSeats; ++seat) {
        SetTextOnOneLine(*playerStats[seat]->playerNameLabel, kNames[seat], kNameSize);
        playerStats[seat]->SetTotalGameScore(std::ranges::max(totals) < 50 ? 50 : 150);
        avatars[seat]->sprite = kAvatars[seat];
    }
    OnRoundStart(this, {true, 3});
    OnRoundEnd(this, {points, totals, HeartsGame::GetPlacements(totals)});
    ShowSpade(2);
    PopIn();
    StartRoutine(MoveIn());
    if (offer == SampleOffer::None) return;
    pointBlockerView->SetPointsToBlockText(roundPoints);
    pointBlockerView->ShowSample(offer == SampleOffer::PickedUp);
    if (offer == SampleOffer::Hinted) pointBlockerOnboardingView->Show(pointBlockerView->GetPickUpButton());
}

void RoundEndStateView::Build(SceneObject& root) {
    using namespace house;
    auto& view = root.Add<RoundEndStateView>();
    view.canvases = {MakeScreen(root)};
    view.DrawAtDepth(kScoreBoardDepth);
    view.backFadeImg = AddFade(root);
    view.backFadeImg->color = Color::Clear();

    SceneObject& holder = AddShrinkingBox(root, kBoard + Vec2(260, 260));
    SceneObject& panel = AddLacePanel(AddBox(holder, "Place", {{}, {0, 14}}), {kBoard}).Object();
    view.canvasGroups = {panel.Add<CanvasGroup>()};
    panel.SetActive(false);
    view.titleText = AddRibbon(panel, "", {{660, 128}, {0, -10}, anchor::Top});
    AddText(panel, "THIS ROUND", type::Caption(), {{240, 40}, {748, -114}, anchor::TopLeft});
    AddText(panel, "TOTAL", type::Caption(), {{200, 40}, {1048, -114}, anchor::TopLeft});
    // The human's row comes last, and so passes over the others.
    for (int seat = kSeats - 1; seat >= 0; --seat) view.AddRow(panel, seat);
    view.orderedStats = view.playerStats;

    view.continueButton = AddButton(panel, ButtonKind::Go, "CONTINUE", {{500, 130}, {0, -2}, anchor::Bottom}).Silent();
    view.continueButton->SetInteractable(false);
    view.AddHelpArrow(view.continueButton->Object());

    SceneObject& corner = AddBox(panel, "Praise", {{}, {}, anchor::TopRight});
    corner.SetAngle(-10);
    view.positiveReinforcementImage = AddPicture(corner, "praise_good", {});
    view.positiveReinforcementText =
        AddText(view.positiveReinforcementImage->Object(), "", type::Title().Colored(color::OnGold), {{490, 120}});

    const Box overHeart{{112, 112}, {kHeartX, 0}, anchor::Left};
    view.AddMotion(AddPicture(view.playerStats[kHuman]->Object(), "powerup_points_blocker_icon", overHeart).Object());
    view.AddPointsBlocker(panel);
}

void RoundEndStateView::AddPointsBlocker(SceneObject& panel) {
    using namespace house;
    std::array<Vec2, kSeats> hearts;
    for (int i = 0; i < kSeats; ++i) hearts[i] = slots[i]->LocalPosition().XY() + Vec2(kHeartX - kRow.x / 2, 0);
    pointsBlockerActivateAnimation = PointsBlockerActivateAnimation::AddTo(panel, hearts);
    pointBlockerButton = AddButton(panel, ButtonKind::Gold, "", {{330, kTileButton}, {-440, -2}, anchor::Bottom});
    pointBlockerButton->Object().SetName("PointBlockerButton");
    _pointBlockerTexts = OfferTexts(*pointBlockerButton);
    pointBlockerButton->Object().SetActive(false);

    SceneObject& layer = AddBox(Object(), "PointsBlocker");
    auto& canvas = layer.Add<Canvas>(Canvas::Nested);
    canvas.overrideSorting = true;
    canvas.sortingOrder = kBlockerOrder;
    SceneObject& dim = AddFade(layer).Object();
    dim.SetActive(false);
    SceneObject& corner = AddBox(AddShrinkingBox(layer, kBoard + Vec2(260, 260)), "Corner", {{}, {496, -388}});
    canvasGroups.emplace_back(AddBox(corner, "Pop", {}).Add<CanvasGroup>());
    pointBlockerView = PointsBlockerPowerUpView::Build(layer, canvasGroups.back()->Object());

    auto& dimming = layer.Add<PointsBlockerPowerUpOnboardingView>();
    dimming.background = dim.Add<CanvasGroup>();
    dimming.playerPlate = playerStats[kHuman]->Object().Add<Canvas>(Canvas::Nested);
    dimming.playerPlate->sortingOrder = kLiftedRowOrder;
    pointBlockerOnboardingView =
        PowerUpOnboardingView::AddTo(layer, "Ouch! Tap this card to\n<color=#FFC94A>block</color> the points you took.",
                                     PowerUpOnboardingView::Side::Left);
    pointBlockerOnboardingView->listeners = {dimming};
}

void RoundEndStateView::AddRow(SceneObject& panel, int seat) {
    using namespace house;
    const Box slot{kRow, {0, -kFirstRow - kRow.y / 2 - static_cast<float>(seat) * (kRow.y + kRowGap)}, anchor::Top};
    slots[seat] = AddBox(panel, "Slot", slot);
    SceneObject& row = house::AddRow(panel, slot, seat == kHuman).Object();
    const auto around = [](float x, Vec2 size) { return Box{size, {x, 0}, anchor::Left}; };
    const auto between = [&](float left, float right) { return around((left + right) / 2, {right - left, 100}); };

    auto& stats = row.Add<PlayerStatsView>();
    playerStats[seat] = stats;
    stats.PlayerID = seat;
    placeTexts[seat] = AddText(row, "", type::Number(), between(22, 102));

    const Avatar avatar = AddAvatar(row, {{98, 98}, {172, -3}, anchor::Left});
    avatars[seat] = avatar.picture;
    frames[seat] = avatar.frame;
    const auto addCrown = [&](Sprite crown) -> SceneObject& {
        SceneObject& object = AddPicture(avatar.object, crown, {{66, 55}, {-35, 47}}).Object();
        object.SetAngle(18);
        return object;
    };
    stats.firstPlaceCrown = addCrown("crown_gold");
    stats.secondPlaceCrown = addCrown("crown_silver");
    stats.playerNameLabel =
        AddText(row, "", type::Name(kNameSize).Aligned(anchor::Left), {{290, 100}, {254, 0}, anchor::Left});
    stats.playerNameLabel->Object().SetPivot(anchor::Left);

    const TextStyle points = type::Number(66).Colored(color::OnPaper).Aligned(anchor::Left);
    stats.spadeOnUI = AddPicture(row, "spade_token", around(kHeartX - 70, {58, 58}));
    Image& heart = AddPicture(row, "heart_token_zero", around(kHeartX, {74, 74}));
    Label& plus = AddText(row, "+", points, between(kHeartX + 46, kHeartX + 98));
    plus.Object().SetActive(false);
    Label& number = AddText(row, "0", points, {{96, 100}, {kHeartX + 50, 0}, anchor::Left});
    number.Object().SetPivot(anchor::Left);
    stats.roundPointsLabel = number;
    stats.onRoundPointsShown.Add(&stats, [&heart, &plus, &number](int shown) {
        heart.sprite = shown == 0 ? "heart_token_zero" : "heart_token";
        plus.Object().SetActive(shown != 0);
        number.Object().SetAnchoredPosition({kHeartX + (shown == 0 ? 50 : 84), 0});
        plus.color = number.color = shown == 0 ? color::OnPaper : color::RedOnPaper;
    });
    stats.gamePointsLabel = AddText(row, "0", type::Number().Aligned(anchor::Right), between(862, kSlashX - 10));
    stats.gameTotalScoreText = AddText(row, "", type::Number(46).Colored(color::OnPaperSoft).Aligned(anchor::Left),
                                       {{100, 60}, {kSlashX + 42, -9}, anchor::Left});

    auto& move = row.Add<TransformInterpolator>();
    move.startOnEnable = false;
    move.SetDurations(totalDuration, 0, {1});
    move.SetPositionCurves(boardRearrangingCurves);
    stats.transformInterpolator = move;
}

void RoundEndStateView::AddMotion(SceneObject& shield) {
    constexpr float kStampAt = 0.45f;
    SceneObject& sticker = positiveReinforcementImage->Object();
    sticker.SetActive(false);
    const Clip intro = Clip().Alpha(sticker, Curve::Constant(0)).Event(0, "OnAnimationPlayIntroAudio");
    AnimateWith(intro, Clip().Lasting(0.25f));

    for (const Praise& praise : kPraises) {
        Clip stamp = intro;
        stamp.Scale(sticker, {{kStampAt, 1.6f}, {kStampAt + 0.32f, 1, Ease::OutBack}})
            .Alpha(sticker, {{kStampAt, 0}, {kStampAt + 0.1f, 1}})
            .Event(kStampAt, praise.audioEvent);
        animator->AddState(praise.trigger, stamp).Then("Shown").Add<UIViewStateBehaviour>(UIViewAnimationType::MoveIn);
        animator->Go(Animator::AnyState, praise.trigger).On(praise.trigger);
    }

    constexpr float kLanded = 0.32f, kCounted = kLanded + totalCountdownTime + totalDuration;
    shield.Add<CanvasGroup>().alpha = 0;
    Clip block = StampIn(shield);
    block.Alpha(shield, {{0, 0}, {0.1f, 1}, {kCounted, 1}, {kCounted + 0.2f, 0}})
        .Event(0, "OnPointsBlockerDisableButton")
        .Event(0, "OnAnimationPlayPointsBlockerLockdownAudio")  // which falls shut as the shield hits the row
        .Event(kLanded, "OnPointsBlockerAnimationReachesRoundPoints")
        .Event(kCounted + 0.2f, "OnAnimationPlayPointsBlockerEndAudio");
    animator->AddState("UsePointsBlocker", block).Then("Shown");
    animator->Go("Shown", "UsePointsBlocker").On("UsePointsBlocker");
}
