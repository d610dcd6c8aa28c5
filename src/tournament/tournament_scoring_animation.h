#pragma once

#include "engine/core.h"

// The way that a game's tournament points fly, in the final score diagram's own space.
struct BezierLeverPoints {
    Vec3 fromPoint, toPoint;
};

// Adds a game's points to the tournament score on the final score diagram. Without tournaments it shows nothing.
class TournamentScoringAnimation : public Component {
public:
    void MoveIconToAttachPosAnim(Vec3 /*attachScorePos*/, float /*animationTime*/, float /*currentScore*/) {}
    void StartGoldenHeartsAnim(int /*playerPlace*/, const BezierLeverPoints&, float /*lastAddedScore*/) {}
};
