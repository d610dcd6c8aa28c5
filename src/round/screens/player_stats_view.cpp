#include "round/screens/player_stats_view.h"

#include "game/model/save_manager.h"

void PlayerStatsView::OnFirstFrame() {
    if (!showSpades) HideSpade();
}

void PlayerStatsView::OnFrame() {
    if (!isIncrementing) return;
    incrementTimeElapsed += Clock::DeltaTime();
    isIncrementing = incrementTimeElapsed < incrementTime;
    const float share = isIncrementing ? incrementCurve.Evaluate(incrementTimeElapsed / incrementTime) : 1;
    const float counted = std::nearbyint(share * static_cast<float>(roundPoints - incrementStartPoints));
    ShowRoundPoints(incrementStartPoints + static_cast<int>(counted));
}

void PlayerStatsView::SetPlayerName(std::string_view name) {
    if (playerNameLabel) playerNameLabel->SetText(name);
}

void PlayerStatsView::SetPlayerGameScore(int points) {
    gamePoints = points;
    if (gamePointsLabel) gamePointsLabel->SetText(std::to_string(points));
}

void PlayerStatsView::SetTotalGameScore(int endScore) {
    if (gameTotalScoreText) gameTotalScoreText->SetText(Format("/{0}", endScore));
}

void PlayerStatsView::SetPlayerRoundScore(int total, bool instant) {
    roundPoints = total;
    if (instant || std::abs(total - _shownRoundPoints) <= 1) {
        isIncrementing = false;
        ShowRoundPoints(total);
    } else if (!isIncrementing) {
        isIncrementing = true;
        incrementStartPoints = _shownRoundPoints;
        incrementTimeElapsed = 0;
    }
}

void PlayerStatsView::ShowRoundPoints(int points) {
    if (roundPointsLabel) roundPointsLabel->SetText(std::to_string(points));
    if (std::exchange(_shownRoundPoints, points) != points) onRoundPointsShown.Invoke(points);
}

void PlayerStatsView::SetScoreTextColor(Color color) {
    if (gamePointsLabel) gamePointsLabel->color = color;
}

void PlayerStatsView::SetTotalScoreTextColor(Color color) {
    if (gameTotalScoreText) gameTotalScoreText->color = color;
}

void PlayerStatsView::SetCrown() {
    if (Placement == 0 && firstPlaceCrown) firstPlaceCrown->SetActive(true);
    if (Placement == 1 && secondPlaceCrown) secondPlaceCrown->SetActive(true);
}

void PlayerStatsView::DisableCrowns() {
    for (const auto& crown : {firstPlaceCrown, secondPlaceCrown})
        if (crown) crown->SetActive(false);
}

void PlayerStatsView::DisableSpades() {
    if (SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame()) return;
    showSpades = false;
    HideSpade();
}

void PlayerStatsView::HideSpade() {
    if (!spadeOnUI) return;
    spadeOnUI->Object().SetActive(false);
    spadeOnUI->Object().SetScale(0);
}
