#pragma once

#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Animator;
class Label;
}  // namespace engine

// Counts the last game's points over into the tournament score. Nothing opens it: the podium has its own badge.
class LeaderboardGameOverAnimationPanel : public PresentableCanvas {
public:
    static void Build(SceneObject& root);
    static Ref<LeaderboardGameOverAnimationPanel> ShowLeaderboardAnimation(SceneObject& parent);

    void SetParent(SceneObject& parent);
    void InitData();
    void StartLeaderboardScoreAnimation();
    void StartAnimationScoreAdd();
    void CloseDialog() override {}

    int addscore = 0;

private:
    Ref<Label> playerScore, opponentScore, currentLeaderboardCount, leaderboardGameResultScore;
    Ref<Animator> gameOverLeaderboardAnimator;
    int currentScore = 0;
};
