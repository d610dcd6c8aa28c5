#include "round/screens/game_end_screen_state_view.h"

#include "analytics/ftue_analytics.h"
#include "challenges/statistics/statistic_strategy_utils.h"
#include "foundation/audio/audio_manager.h"
#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "round/animations/animation_manager.h"
#include "round/animations/win_text_animation_on_end_round.h"
#include "round/screens/player_stats_view.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_animation.h"
#include "tutorial/tutorial_manager.h"
#include "ui/house/pieces.h"
#include "ui/views/view_template.h"
#include "ui/widgets/android_back_button.h"

namespace {

using EndView = GameEndScreenStateView;

constexpr int kSortingOrder = 10;

const ViewTemplate gameEnd("GameEndScreenStateView", EndView::Build);

}  // namespace

void GameEndScreenStateView::Build(SceneObject& root) {
    auto& view = root.Add<EndView>();
    view.canvases = {house::MakeScreen(root, kSortingOrder)};
    for (int seat = 0; seat < kSeats; ++seat) view.playerStats.push_back(root.AddChild("Seat").Add<PlayerStatsView>());

    // The fanfare is the banner's own; these come before it and after it.
    using enum eAudioTypes;
    view.introAudio = AudioClipData::Of(SFX_ui_generic_text_movement);
    view.cheerAudio = AudioClipData::OneOf(SFX_gameplay_crowd_cheer01, SFX_gameplay_crowd_cheer03);
    view.fireworksStartAudio = AudioClipData::Of(SFX_gameplay_fireworks_start);
    view.fireworksLoopAudio = AudioClipData::Of(SFX_gameplay_fireworks_loop);
    view.youWinAudio = AudioClipData::Of(SFX_gameplay_post_round_ranking_up);
    view.youLoseAudio = AudioClipData::Of(SFX_gameplay_post_round_ranking_down);
    view.outroAudio = AudioClipData::Of(SFX_ui_summary_drop);

    // The shade lifts as the banner's own fade comes down.
    SceneObject& shade = house::AddFade(root).Object();
    Clip moveIn = Clip().Alpha(shade, {{0, 0}, {0.4f, 0.8f}, {3.8f, 0.8f}, {4.3f, 0}});
    const auto cue = [&](float time, const char* name, void (EndView::*play)()) {
        view.Expose(name, play);
        moveIn.Event(time, name);
    };
    cue(0.1f, "OnAnimationPlayIntroAudio", &EndView::OnAnimationPlayIntroAudio);
    cue(0.5f, "OnAnimationPlayFireworksAudio", &EndView::OnAnimationPlayFireworksAudio);
    cue(1, "OnAnimationPlayCheerAudio", &EndView::OnAnimationPlayCheerAudio);
    cue(2.3f, "OnAnimationPlayYouWinAudio", &EndView::OnAnimationPlayYouWinAudio);
    Clip moveOut = moveIn.Still(0);
    view.AnimateWith(std::move(moveIn), std::move(moveOut));
}

void GameEndScreenStateView::Initialize() {
    UIView::Initialize();
    Observe(HeartsGameEvents::OnGameInitialized, &EndView::OnGameInitialized);
    Observe(HeartsGameEvents::OnPlayerGameScoreAdded, &EndView::OnPlayerGameScoreUpdated);
    Observe(HeartsGameEvents::GameEndScoresSetEvent, &EndView::OnGameEndScoresSet);
    Observe(HeartsGameEvents::OnGameOverCheck, &EndView::OnGameOverCheck);
    for (int seat = 0; seat < kSeats; ++seat) {
        playerStats[seat]->PlayerID = seat;
        playerStats[seat]->SetPlayerName(RowOf(seat).namePlayer);
    }
}

void GameEndScreenStateView::OnGameInitialized(Sender, const HeartsGameInitializedEventArgs& args) {
    for (const auto& panel : playerStats) panel->SetTotalGameScore(args.Game->Model().GameEndScore());
}

void GameEndScreenStateView::OnPlayerGameScoreUpdated(Sender, const GameScoreUpdatedEventArgs& args) {
    playerStats.at(args.PlayerID)->SetPlayerGameScore(args.Total);
}

void GameEndScreenStateView::OnGameEndScoresSet(Sender, const GameEndEventArgs& args) {
    listPlayerScoreInfo.clear();
    for (int seat = 0; seat < kSeats; ++seat) {
        PlayerStatsView& panel = *playerStats[seat];
        panel.SetPlayerGameScore(args.GamePoints.at(seat));
        panel.Placement = args.Placements.at(seat).Placement;
        listPlayerScoreInfo.push_back(RowOf(seat, panel.GamePoints(), panel.Placement));
    }
    PlayerScoreInfo& human = listPlayerScoreInfo[HeartsGame::HumanPlayerIndex];
    placement = human.place;
    if (const auto root = GameHeartsManager::Instance()) human.expReward = root->GetExpRewardByPlace(placement);
    CheckForEqualPlaces(listPlayerScoreInfo);
}

void GameEndScreenStateView::CheckForEqualPlaces(std::vector<PlayerScoreInfo>& rows) {
    for (auto row = rows.begin(); row != rows.end(); ++row)
        while (std::ranges::find(rows.begin(), row, row->place, &PlayerScoreInfo::place) != row) ++row->place;
}

void GameEndScreenStateView::OnGameOverCheck(Sender, const GameOverEventArgs& args) {
    args.ShouldShowGameOverUI ? AdvanceToGroup(eUIViewGroup::GameEnd) : RemoveGroup(eUIViewGroup::GameEnd);
}

Routine GameEndScreenStateView::OnEnter(StateMachineCommandArgs args) {
    Log(" GameEndScreenStateView OnEnter");
    SaveManager::Current().ClearGameInfo();
    // It would open the menu, and offer to forfeit a game that has been counted.
    AndroidBackButton::Instance().Claim(*this, [] {});
    AudioManager::SetCurrentSnapshot(AudioManager::Settings().gameScoreboardSnapshot);
    if (const auto hub = AnimationManager::Instance()) {
        if (const auto banner = hub->GetWinTextAnimationOnEndRound())
            banner->onLeaving.Add(this, &EndView::OnAnimationPlayOutroAudio);
        hub->SetWinScore(listPlayerScoreInfo);
    }
    SendAnalytics();
    MoveCardSpotsOut();
    while (!cardSpotsMovedOut) co_await NextFrame{};
    co_await UIView::OnEnter(args);
}

void GameEndScreenStateView::MoveCardSpotsOut() {
    cardSpotsMovedOut = !SceneObject::Find<CardSpotsAnimation>();  // nobody would answer
    Post(UIEvents::SetCardSpotsVisible, {false, Bind(this, &EndView::OnCardSpotsMovedOut)});
}

void GameEndScreenStateView::OnMoveInEnter() {
    Log(" OnMoveInEnter OnExit");
    UIView::OnMoveInEnter();
}

Routine GameEndScreenStateView::OnExit(StateMachineCommandArgs args) {
    Log(" GameEndScreenStateView OnExit");
    co_await UIView::OnExit(args);
}

void GameEndScreenStateView::SendAnalytics() const {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game) return;
    std::vector<int> scores = game->GetPlayerGamePoints();
    const int score = scores[HeartsGame::HumanPlayerIndex];
    const int rank = StatisticStrategyUtils::GetPlayerPlacement(*game) + 1;
    std::ranges::sort(scores);
    const RankedScores ranked(scores);

    FtueAnalytics::Send_game_over(rank, score, ranked, game->CurrentRound(), rank < 3);
    const TutorialManager* tutorial = GameHeartsManager::Tutorial();
    if (!tutorial || !tutorial->IsSkillCheckRound())
        FtueAnalytics::Send_game2_over_dialog(rank, score, ranked, game->CurrentRound(), rank < 3);
}

void GameEndScreenStateView::OnAnimationPlayYouWinAudio() {
    if (IsInTopTwo()) AudioManager::Play(youWinAudio);
    if (placement >= YouLosePlacementThreshold) AudioManager::Play(youLoseAudio);
}

void GameEndScreenStateView::OnAnimationPlayCheerAudio() {
    if (IsInTopTwo()) AudioManager::Play(cheerAudio);
}

void GameEndScreenStateView::OnAnimationPlayFireworksAudio() {
    if (placement != YouWinPlacementThreshold) return;
    AudioManager::Play(fireworksStartAudio);
    AudioManager::Play(fireworksLoopAudio);
}

void GameEndScreenStateView::OnAnimationPlayIntroAudio() { AudioManager::Play(introAudio); }

void GameEndScreenStateView::OnAnimationPlayOutroAudio() { AudioManager::Play(outroAudio); }
