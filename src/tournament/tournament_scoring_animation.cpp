#include "tournament/tournament_scoring_animation.h"

#include "engine/motion/particles.h"
#include "engine/system/assets.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/util/ui_tween_helpers.h"
#include "ui/house/pieces.h"
#include "ui/house/sample.h"

using namespace house;

namespace {

struct ScoringShow {
    static const ScoringShow& Get() { return Assets::Load<ScoringShow>("tournament_scoring"); }

    std::array<TournamentScoringAnimation::ScoringAnimSetting, 4> settings;
    std::array<BezierLeverPoints, 4> paths;
    JSON_FIELDS(settings, paths)
};

constexpr Vec3 kPlaqueAtRest{0.5f, 1, 1};  // it is built twice as wide

SceneObject& AddBurst(SceneObject& parent, float size) {
    SceneObject& ring = AddPicture(parent, "collect_ring", {{size, size}}).Object();
    ring.SetActive(false);
    return ring;
}

ParticleSystem& AddSparks(SceneObject& parent, Sprite picture, int count) {
    auto& sparks = AddBox(parent, "Sparks", {{40, 40}}).Add<ParticleSystem>();
    sparks.sprites = {std::move(picture)};
    sparks.burst = count;
    sparks.speed = {350, 750};
    sparks.drag = 4;
    sparks.spin = {-120, 120};
    return sparks;
}

const Sample sample(
    "TournamentScoringAnimation",
    [](SceneObject& screen) {
        BezierLeverPoints path = BezierLeverPoints::ForPlace(0);
        path.fromPoint = {-179, -120, 0};
        path.toPoint = {380, 278, 0};
        auto& badge = TournamentScoringAnimation::AddTo(screen);
        badge.MoveIconToAttachPosAnim(path.toPoint, 0.3f, 1240);
        badge.StartGoldenHeartsAnim(0, path, 86);
    },
    1.1f);

}  // namespace

BezierLeverPoints BezierLeverPoints::ForPlace(int place) { return ScoringShow::Get().paths.at(place); }

std::vector<Vec3> BezierLeverPoints::ComputeNoisyBezierPointsAlloc(bool forceRandomiseCurve) const {
    const auto moved = [](Vec3 point, Vec2 by) { return Vec3{point.x + by.x, point.y + by.y, point.z}; };
    const Vec3 way = toPoint - fromPoint;
    const float reach = forceRandomiseCurve ? std::hypot(way.x, way.y, way.z) : 0;
    RandomSource& random = Random::Cosmetic();
    const Vec3 middle = moved(throughPoint, {reach * noiseRadiusX * random.Range(-1.0f, 1.0f),
                                             reach * noiseRadiusY * random.Range(-1.0f, 1.0f)});
    return {middle,  moved(fromPoint, leverPoints[0]), moved(middle, leverPoints[1]),
            toPoint, moved(middle, leverPoints[2]),    moved(toPoint, leverPoints[3])};
}

TournamentPointGoldenHeart& TournamentPointGoldenHeart::AddTo(SceneObject& parent) {
    return AddPicture(parent, "heart_gold", {{72, 72}}).Object().Add<TournamentPointGoldenHeart>();
}

void TournamentPointGoldenHeart::OnFirstFrame() {
    if (!DoShake) return;
    Tween::Sequence(this).Append(Tween::Turn(Object(), 30, 0.4f)).Append(Tween::Turn(Object(), -30, 0.4f)).Forever();
}

Tween TournamentPointGoldenHeart::DoAnchoredBezierCubic(std::vector<Vec3> path, float time) {
    return UiTweenHelpers::AnchoredPath3D(Object(), std::move(path), time, PathType::CubicBezier)
        .With(Ease::InOutQuart);
}

Tween TournamentPointGoldenHeart::DoNoisyBounceScale(float up, float hold, float down, bool randomizeAmplitude) {
    Object().SetScale(0);
    const float peak = randomizeAmplitude ? Random::Cosmetic().Range(0.3f, 0.6f) : 1;
    return Tween::Scale(Object(), peak, up).OnComplete([this, hold, down] {
        Timers::After(this, hold, [this, down] { Tween::Scale(Object(), 0, down).With(Ease::InQuart); });
    });
}

void TournamentScoringAnimation::ScoringAnimSetting::Describe(JsonFields& fields) {
    fields("spawnHeartsCount", spawnHeartsCount)("totalSpawnTimeSec", totalSpawnTimeSec)("moveTimeSec", moveTimeSec);
    fields("timeToScaleUpSec", timeToScaleUpSec)("timeToHoldScaleSec", timeToHoldScaleSec);
    fields("timeToScaleDownSec", timeToScaleDownSec)("doRandomScale", doRandomScale);
    fields("doBurstPlace", doBurstPlace)("burstPlaceTimeSec", burstPlaceTimeSec);
    fields("doBurstIcon", doBurstIcon)("burstIconTimeSec", burstIconTimeSec);
    fields("doHeartIconShake", doHeartIconShake)("heartIconShakeTimeSec", heartIconShakeTimeSec);
    fields("doParticleBurst", doParticleBurst)("addScore", addScore)("addScoreTimeSec", addScoreTimeSec);
    fields("doShakeIcon", doShakeIcon)("doShakeIconCount", doShakeIconCount);
    fields("doShakeIconSingleShakeTime", doShakeIconSingleShakeTime)("doShakeIconDelay", doShakeIconDelay);
    fields("doShakeFrame", doShakeFrame)("doShakeFrameCount", doShakeFrameCount);
    fields("doIconGlow", doIconGlow)("doIconGlowTimeSec", doIconGlowTimeSec)("doHeartPointShake", doHeartPointShake);
}

TournamentScoringAnimation& TournamentScoringAnimation::AddTo(SceneObject& parent) {
    auto& badge = AddBox(parent, "TournamentScoring", {{124, 124}}).Add<TournamentScoringAnimation>();
    badge.Build();
    return badge;
}

void TournamentScoringAnimation::Build() {
    SceneObject& badge = Object();
    _frameBackground = AddPicture(badge, "glow", {{190, 190}}, color::Gold.WithAlpha(0.45f)).Object();
    _scoreBackground = AddBox(badge, "Plaque", {{520, 92}, {150, 0}});
    AddNightPanel(*_scoreBackground, {{260, 92}}).Object().SetScale(1 / kPlaqueAtRest.x, 1);
    _scoreBackground->SetScale(kPlaqueAtRest.x, kPlaqueAtRest.y);
    _scoreText = AddText(badge, "", type::Number(58).Colored(color::Gold), {{190, 72}, {166, 2}});
    AddText(badge, "TOURNAMENT", type::Caption().Colored(color::OnNight), {{260, 40}, {166, 68}});
    _vfxBurstIcon = AddBurst(badge, 300);
    _vfxParticleBurst0 = AddSparks(badge, "sparkle", 14);
    _vfxParticleBurst1 = AddSparks(badge, "heart_gold", 8);
    _iconBackground = AddBox(badge, "Icon");
    _vfxGoldenHeartIcon = AddPicture(*_iconBackground, "heart_gold", Box::Fill()).Object();
    _vfxHeartGlow = AddPicture(badge, "glow", {{260, 260}}, Color::Hex(0xFFF2C8).WithAlpha(0.7f));
    _vfxHeartGlow->Object().SetActive(false);
    _vfxBurstPlace = AddBurst(badge, 220);
}

void TournamentScoringAnimation::ShowScore(float score) { _scoreText->SetText(ToText(static_cast<long long>(score))); }

void TournamentScoringAnimation::MoveIconToAttachPosAnim(Vec3 attachScorePos, float animationTime, float currentScore) {
    ShowScore(_currentScore = currentScore);
    Object().SetAnchoredPosition({0.55f * Object().Parent()->Size().x, attachScorePos.y});
    Tween::MoveX(Object(), attachScorePos.x, animationTime).With(Ease::OutSine);
}

RoutineHandle TournamentScoringAnimation::StartGoldenHeartsAnim(int playerPlace, const BezierLeverPoints& bezierPoints,
                                                                float lastAddedScore) {
    _addingScore = lastAddedScore;
    return StartRoutine(SendHearts(ScoringShow::Get().settings.at(playerPlace), bezierPoints));
}

Routine TournamentScoringAnimation::SendHearts(ScoringAnimSetting setting, BezierLeverPoints points) {
    if (setting.doBurstPlace) {
        _vfxBurstPlace->SetParent(Object().Parent());
        _vfxBurstPlace->SetAnchoredPosition(points.fromPoint.XY());
        DoRectBounceScale(_vfxBurstPlace, setting.burstPlaceTimeSec);
    }
    Timers::After(this, setting.moveTimeSec, [this, setting] { OnFirstHeartArrived(setting); });

    const int count = setting.spawnHeartsCount;
    const float interval = count > 1 ? setting.totalSpawnTimeSec / static_cast<float>(count - 1) : 0;
    for (int i = 0; i < count; ++i) {
        CreatePointHeartSequence(setting, points, i % 3 != 0);
        if (interval > 0) co_await RealSeconds{interval};
    }
    Timers::After(this, 0.9f * setting.moveTimeSec, [this, setting] { OnLastHeartArrived(setting); });
    if (!setting.doParticleBurst) co_return;
    Timers::After(this, 0.7f * setting.moveTimeSec, [this] {
        _vfxParticleBurst0->Play();
        _vfxParticleBurst1->Play();
    });
}

void TournamentScoringAnimation::CreatePointHeartSequence(const ScoringAnimSetting& setting,
                                                          const BezierLeverPoints& points, bool anySize) {
    auto& heart = TournamentPointGoldenHeart::AddTo(*Object().Parent());
    heart.DoShake = setting.doHeartPointShake;
    heart.SetAnchoredPosition3D(points.fromPoint);
    heart.DoAnchoredBezierCubic(points.ComputeNoisyBezierPointsAlloc(true), setting.moveTimeSec)
        .OnComplete(Bind(&heart, &TournamentPointGoldenHeart::Destroy));
    heart.DoNoisyBounceScale(setting.timeToScaleUpSec, setting.timeToHoldScaleSec, setting.timeToScaleDownSec,
                             setting.doRandomScale && anySize);
}

void TournamentScoringAnimation::OnFirstHeartArrived(const ScoringAnimSetting& setting) {
    SoundManager::PlaySound("ExperienceGained");
    if (setting.addScore)
        Tween::Value(this, 0.0f, 1, setting.addScoreTimeSec,
                     [this](float share) { ShowScore(_currentScore + _addingScore * share); });
    if (setting.doShakeIcon)
        Timers::After(this, setting.doShakeIconDelay >= 0.1f ? setting.doShakeIconDelay : 0,
                      [this, setting] { DoShakeIcon(setting); });
    if (setting.doShakeFrame) {
        Tween::Sequence(this)
            .Append(Tween::Scale(_frameBackground, 1.8f, 0.05f))
            .Append(Tween::Scale(_frameBackground, 1, 0.05f))
            .Loops(setting.doShakeFrameCount);
    }
}

void TournamentScoringAnimation::DoShakeIcon(const ScoringAnimSetting& setting) {
    const float half = setting.doShakeIconSingleShakeTime;
    Tween::Sequence(this)
        .Append(Tween::Scale(_iconBackground, 1.2f, half))
        .Join(Tween::Scale(_scoreBackground, kPlaqueAtRest * 1.2f, half))
        .Append(Tween::Scale(_iconBackground, 1, half))
        .Join(Tween::Scale(_scoreBackground, kPlaqueAtRest, half))
        .Loops(setting.doShakeIconCount);
}

void TournamentScoringAnimation::OnLastHeartArrived(const ScoringAnimSetting& setting) {
    if (setting.doBurstIcon) DoRectBounceScale(_vfxBurstIcon, setting.burstIconTimeSec);
    if (setting.doHeartIconShake) {
        const float half = setting.heartIconShakeTimeSec / 2;
        Tween::Sequence(this)
            .Append(Tween::Turn(_vfxGoldenHeartIcon, -10, half))
            .Join(Tween::Scale(_vfxGoldenHeartIcon, 1.2f, half))
            .Append(Tween::Turn(_vfxGoldenHeartIcon, 0, half))
            .Join(Tween::Scale(_vfxGoldenHeartIcon, 1, half));
    }
    if (setting.doIconGlow) {
        const float time = setting.doIconGlowTimeSec, alpha = std::exchange(_vfxHeartGlow->color.a, 0.0f);
        _vfxHeartGlow->Object().SetActive(true);
        Tween::Sequence(this)
            .Append(Tween::Fade(_vfxHeartGlow, alpha, 0.2f * time))
            .Wait(0.6f * time)
            .Append(Tween::Fade(_vfxHeartGlow, 0, 0.2f * time))
            .Call([this] { _vfxHeartGlow->Object().SetActive(false); });
    }
}

void TournamentScoringAnimation::DoRectBounceScale(Ref<SceneObject> rect, float total) {
    rect->SetActive(true);
    rect->SetScale(0);
    Tween::Sequence(rect.Get())
        .Append(Tween::Scale(rect, 1, total / 2))
        .Append(Tween::Scale(rect, 0, total / 2))
        .Call([rect] { rect->SetActive(false); });
}
