#pragma once

#include "foundation/core/notification_event.h"
#include "game/engine/hearts_game.h"
#include "game/model/game_event_args.h"

// Four computers play game after game, with no screens and no queue: a command runs inside the call that adds it, so
// a frame is spent only on each pass and each card.
class AutoHeartsGame : public HeartsGame {
public:
    // By seat, over all games of this program.
    struct AutoGameResults {
        std::array<int, 4> scores{};  // of the last one
        std::array<int, 4> totalScores{};
        std::array<float, 4> averageScore{};
        std::array<int, 4> totalPlacements{};  // by place: how often seat 0 took it
        std::array<float, 4> totalPlacementsPercentages{};
        std::array<int, 4> shootTheMoonCount{}, intentionalShootTheMoonCount{};
        std::array<int, 4> preventShootTheMoonCount{};  // tricks taken to stop a shot
    };

    // Every game beyond that many logs this error as it begins, and is played all the same.
    static constexpr int totalGamesToSim = 1000;
    static constexpr std::string_view kFinishedMessage = "SIM FINISHED";

    static inline Global<AutoGameResults> results;
    static inline Global<int> gameCount;

    void Initialize(HeartsDataModel model, ::LevelInfo& levelInfo, CardList cards,
                    ::TransitionFactory& transitionFactory, HeartsRules& rules) override;
    void Uninitialize() override;
    void AddAction(Callback action, bool runImmediately, float delay) override;
    void DelayAction(const Callback& action) { AddAction(action, true, 0); }
    void SaveCommands() override {}

    bool ShouldShowHUDUI(bool redo) const override { return ShouldShowPauseUI(redo) && !AreHandsEmpty(); }
    bool ShouldShowRoundOverUI(bool) const override { return false; }
    bool ShouldShowGameOverUI(bool) const override { return false; }

private:
    void OnRoundStart(Sender, const RoundStartUICheckEventArgs& args);
    void OnRoundEnd(Sender, const RoundEndEventArgs&);
    void OnGameEnd(Sender, const GameEndEventArgs& args);
    void OnShootTheMoon(Sender, const ShootTheMoonEventArgs& args);
    void OnTrickEnd(Sender, const TrickEndEventArgs& args);
};
