#pragma once

#include "game/engine/hearts_game.h"
#include "table/hearts_game_events.h"
#include "tournament/tournament_manager.h"

// Moments of the first week that a test meets; it begins on the Wednesday before.
namespace week {

using namespace std::chrono_literals;

constexpr UtcTime kStart = std::chrono::sys_days(std::chrono::year(2025) / 1 / 17) + 12h, kFinish = kStart + 72h;
constexpr UtcTime kThursday = kStart - 20h, kFriday = kStart + 1h, kSunday = kStart + 48h;
constexpr UtcTime kLastHour = kFinish - 30min, kMonday = kFinish + 1h;
constexpr UtcTime kSpring = kStart + std::chrono::weeks(7);  // the next season's first tournament starts

}  // namespace week

// Adds the tournament to a stage. Set the clock before the start, or move it while the game is open:
//     Clock::SetUtcNow(week::kFriday);
//     StartAs({.level = 5});
//     FinishGameWorth(300);
//     MoveClockTo(week::kMonday);
template <class AnyStage>
class WithTournament : public AnyStage {
protected:
    static TournamentManager& Tournaments() { return TournamentManager::Instance(); }

    // Returns when the manager, which looks every ten seconds, has seen it and heard from the cloud.
    void MoveClockTo(UtcTime time) {
        Clock::SetUtcNow(time);
        LetPass(11);
    }
    // In long frames, which is quick.
    void LetPass(int seconds) {
        for (int frame = 0; frame < 4 * seconds; ++frame) this->Running().Step(0.25);
        this->Frames(10);
    }

    // Without playing it; the whole program hears of it. The cloud has answered when it returns, if it works.
    void FinishGameWorth(int points) {
        AnnounceGameWorth(points);
        this->Frames(10);
    }
    void AnnounceGameWorth(int points) {
        struct Over : HeartsGame {
            explicit Over(int endScore) { const_cast<HeartsDataModel&>(Model()).SetGameEndScore(endScore); }
            bool ShouldShowHUDUI(bool) const override { return false; }
            bool ShouldShowRoundOverUI(bool) const override { return false; }
            bool ShouldShowGameOverUI(bool) const override { return true; }
        } game(points);
        const std::vector<int> scores{6, 2, 2, 2};  // by the shipped variables these cancel out
        Hearts::NotificationManager::PostGuarded(HeartsGameEvents::GameEndEvent, this,
                                                 {scores, scores, HeartsGame::GetPlacements(scores), game});
    }
};
