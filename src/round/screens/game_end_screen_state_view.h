#pragma once

#include "foundation/audio/audio_clip_data.h"
#include "round/screens/round_screen_view.h"

class PlayerStatsView;

// Takes over when the game is over: it dims the table, sets the place banner going and makes the sounds around it.
// The player leaves through the diagram that follows the banner.
class GameEndScreenStateView : public RoundScreenView {
public:
    static constexpr int YouWinPlacementThreshold = 0, SecondPlacementThreshold = 1, YouLosePlacementThreshold = 3;

    static void Build(SceneObject& root);
    // Of rows that share a place, the later ones move down.
    static void CheckForEqualPlaces(std::vector<PlayerScoreInfo>& rows);

    bool NeedSortOrder() const override { return false; }
    void Initialize() override;
    Routine OnEnter(StateMachineCommandArgs args) override;
    Routine OnExit(StateMachineCommandArgs args) override;

private:
    void OnMoveInEnter() override;

    void OnGameInitialized(Sender, const HeartsGameInitializedEventArgs& args);
    void OnPlayerGameScoreUpdated(Sender, const GameScoreUpdatedEventArgs& args);
    void OnGameEndScoresSet(Sender, const GameEndEventArgs& args);
    void OnGameOverCheck(Sender, const GameOverEventArgs& args);
    void MoveCardSpotsOut();
    void OnCardSpotsMovedOut() { cardSpotsMovedOut = true; }
    void SendAnalytics() const;

    bool IsInTopTwo() const { return placement >= YouWinPlacementThreshold && placement <= SecondPlacementThreshold; }
    void OnAnimationPlayYouWinAudio();
    void OnAnimationPlayCheerAudio();
    void OnAnimationPlayFireworksAudio();
    void OnAnimationPlayIntroAudio();
    void OnAnimationPlayOutroAudio();

    std::vector<Ref<PlayerStatsView>> playerStats;  // by seat; the diagram shows what they hold
    AudioClipData youWinAudio, youLoseAudio, cheerAudio, fireworksStartAudio, fireworksLoopAudio, introAudio,
        outroAudio;
    int placement = -1;  // the human's; shared places count as the better one
    bool cardSpotsMovedOut = false;
    std::vector<PlayerScoreInfo> listPlayerScoreInfo;
};
