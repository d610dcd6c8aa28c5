#pragma once

#include "engine/core.h"
#include "engine/motion/tween.h"
#include "engine/system/json.h"

namespace engine {
class Image;
class Label;
class ParticleSystem;
}  // namespace engine

// The way that a game's tournament points fly, from the middle of the badge's parent.
struct BezierLeverPoints {
    // Rises beside the column of that place, and arcs over the heads.
    static BezierLeverPoints ForPlace(int place);
    // Two cubic segments, as Tween::Follow takes them.
    std::vector<Vec3> ComputeNoisyBezierPointsAlloc(bool forceRandomiseCurve) const;

    Vec3 fromPoint{}, throughPoint{}, toPoint{};
    std::array<Vec2, 4> leverPoints{};         // after the start, before and after the middle, before the end
    float noiseRadiusX = 0, noiseRadiusY = 0;  // of the middle, as a share of the distance
    JSON_FIELDS(throughPoint, leverPoints, noiseRadiusX, noiseRadiusY)
};

class TournamentPointGoldenHeart : public Component {
public:
    static TournamentPointGoldenHeart& AddTo(SceneObject& parent);

    void OnFirstFrame() override;
    Tween DoAnchoredBezierCubic(std::vector<Vec3> path, float time);
    Tween DoNoisyBounceScale(float up, float hold, float down, bool randomizeAmplitude);  // returns the growth
    void SetAnchoredPosition3D(Vec3 position) { Object().SetLocalPosition(position); }
    void Destroy() { Object().Destroy(); }

    bool DoShake = false;
};

// The badge on the podium: golden hearts fly into it while it counts a game's points onto the tournament score.
class TournamentScoringAnimation : public Component {
public:
    // From assets/data/tournament_scoring.json, by the place in the game.
    struct ScoringAnimSetting {
        void Describe(JsonFields& fields);

        int spawnHeartsCount = 0;
        float totalSpawnTimeSec = 0, moveTimeSec = 0;
        float timeToScaleUpSec = 0, timeToHoldScaleSec = 0, timeToScaleDownSec = 0;
        bool doRandomScale = false;
        bool doBurstPlace = false, doBurstIcon = false, doHeartIconShake = false, doParticleBurst = false;
        float burstPlaceTimeSec = 0, burstIconTimeSec = 0, heartIconShakeTimeSec = 0;
        bool addScore = false;
        float addScoreTimeSec = 0;
        bool doShakeIcon = false, doShakeFrame = false;
        int doShakeIconCount = 0, doShakeFrameCount = 0;
        float doShakeIconSingleShakeTime = 0, doShakeIconDelay = 0;
        bool doIconGlow = false;
        float doIconGlowTimeSec = 0;
        bool doHeartPointShake = false;
    };

    static TournamentScoringAnimation& AddTo(SceneObject& parent);  // its position is that of its heart

    void MoveIconToAttachPosAnim(Vec3 attachScorePos, float animationTime, float currentScore);
    // Over when the last heart has set off. The first place is 0.
    RoutineHandle StartGoldenHeartsAnim(int playerPlace, const BezierLeverPoints& bezierPoints, float lastAddedScore);

private:
    void Build();
    Routine SendHearts(ScoringAnimSetting setting, BezierLeverPoints points);
    void CreatePointHeartSequence(const ScoringAnimSetting& setting, const BezierLeverPoints& points, bool anySize);
    void OnFirstHeartArrived(const ScoringAnimSetting& setting);
    void OnLastHeartArrived(const ScoringAnimSetting& setting);
    void DoShakeIcon(const ScoringAnimSetting& setting);
    static void DoRectBounceScale(Ref<SceneObject> rect, float total);
    void ShowScore(float score);

    Ref<SceneObject> _iconBackground, _scoreBackground, _frameBackground;
    Ref<SceneObject> _vfxBurstPlace, _vfxBurstIcon, _vfxGoldenHeartIcon;
    Ref<ParticleSystem> _vfxParticleBurst0, _vfxParticleBurst1;
    Ref<Image> _vfxHeartGlow;
    Ref<Label> _scoreText;
    float _currentScore = 0, _addingScore = 0;
};
