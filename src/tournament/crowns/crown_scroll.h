#pragma once

#include "ui/house/pieces.h"

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine
class ParticleMoveToPosition;

// The marker on the line, with the player's crown points.
class CrownProgressPoint : public Component {
public:
    static inline Global<Ref<CrownProgressPoint>> Instance;  // the one made last

    static CrownProgressPoint& AddTo(SceneObject& line);
    void OnCreated() override { Instance = this; }

    SceneObject& CrownProgressRect() const { return Object(); }
    void SetCrownProgressPointPosition(float x, float points);

private:
    Ref<Label> crownProgresspointText;
};

// A crown on the track. It grows, and shines, as it nears the middle of the window.
class CrownScrollItem : public Component {
public:
    static constexpr const char *SHINE_ROTATE = "IsRotate", *CROWN_IDLE = "IsDisable", *CROWN_TAKED = "Taked";

    static void Build(SceneObject& root);

    void SetupCrownItem(Sprite image, int points);
    void Scroll() { SetCrownScrollState(); }
    void PlayTakedCrown();
    void OnActiveCrownPointsText(bool visible);
    void ShineAnimationStop(bool state);  // true lets it go on

    Ref<SceneObject> window;
    float positionY = 80;

private:
    static constexpr float minScaleValue = 0.65f, minScaleForShine = 0.8f, maxScaleForShine = 0.82f;
    static constexpr float centerDistanceMax = FromCameraUnits(60);

    void SetCrownScrollState();

    Ref<Image> crownImage, crownMaskImage;
    Ref<Label> crownStepPoints;
    Ref<Animator> crownAnimator, shineAnimator;
    Ref<SceneObject> scrollItemTransform, shineTransform;
    float scaleDelta = 0, scaleShineDelta = 0, distanceRatio = 0;
};

// Lets a crown's clips hold its shine.
class CrownShineScrollAnimator : public Component {
public:
    explicit CrownShineScrollAnimator(CrownScrollItem& item);

    void ShineAnimationStop() { crownScrollItem->ShineAnimationStop(false); }
    void ShineAnimationStart() { crownScrollItem->ShineAnimationStop(true); }

private:
    Ref<CrownScrollItem> crownScrollItem;
};

// The line under the crowns. Each threshold lies under its crown, and points between two in proportion.
class CrownProgressBar : public Component {
public:
    // When added points have arrived, on any bar: their crown level.
    static inline Global<Event<int>> OnCrownTaked;

    void Initialize(const std::vector<int>& thresholds, int crownPoints, int crownLevel);
    void SetupProgresBar(int stepSectorCount, int sectorCount, int crownCount, int stepCount, float oneStepLenghth);
    void SetScrollBarParametres(float width) { scrollPanel->SetSize(Horizontal, width); }
    static float GetScrollPosition(int stepCount, float stepLength, int level) {
        return -(stepCount * stepLength) * level;
    }
    void SetScrollTransformPosition();
    void SetBarLength(float width);
    void SetCrownPointsBar();

    int GetCrownStepPoint(int index) const { return scoreCrownPoints.at(index + 1); }
    // Good up to the crown after the one at which the bar stands.
    float GetProgresaBarRatio(float points);
    // Runs from crown to crown, `duration` for each stretch, and celebrates every crown on the way.
    void AddCrownPoints(float points, float from, float duration);

    Event<int> OnCrownActive;
    Event<int, bool> OnCrownPntsTextActive;

private:
    friend class CrownScrollBuilder;

    int CrownCount() const { return static_cast<int>(scoreCrownPoints.size()) - 1; }
    int CrownLevel(int points) const;
    void InitCrownProgressPointData(float width);
    void ShowOnTheWay(float points, int next, float target, bool over);
    Routine AnimateSlider(float points, float from, float duration);

    Ref<SceneObject> progresBarLine, scrollPanel;
    Ref<Image> progresBarImage;
    Ref<CrownProgressPoint> crownProgressPoint;
    std::vector<float> progressLineLengthValues;
    std::vector<int> scoreCrownPoints{0};
    float progresBarWidth = 0, oneStepLenghth = 0;
    int stepCount = 0, currentCrownLevel = 0, currentCrownPoint = 0, earnedCrownIndex = 1;
    int prevCrownlevel = -1;  // whose threshold the running marker has hidden
    float prevCrownPoints = -1;
};

// The season's crowns along a track that scrolls sideways.
class CrownScrollBuilder : public Component {
public:
    static constexpr Vec2 kSize{1220, 236};
    static inline Global<Ref<CrownScrollBuilder>> Instance;  // the one made last

    // Under the board's ribbon.
    static CrownScrollBuilder& AddTo(SceneObject& board, bool isSeasonPopup);
    void OnCreated() override { Instance = this; }
    void OnActivated() override;
    void OnDeactivated() override;

    // Once. Without crown rules the track stays empty.
    void SetupCrownPanel();
    void SetupCrownPanel(std::vector<int> thresholds, int crownPoints);

    static Sprite GetCrownSpriteByIndex(int index);
    // On the track made last, if that is still there. The player's crown points hold the reward already.
    static void AddCrownRewardPoints(int reward);
    static void AddCrownRewardPointsTest(int points);

    Ref<CrownProgressBar> crownProgressBar;
    std::vector<Ref<CrownScrollItem>> crownScrollItems;

private:
    static constexpr int oneSectorStepCount = 5;  // ticks up to the first crown; one less between two crowns

    void AddCrown(int level, int threshold, float x);
    void CheckChangeScrollValue(Vec2 position);
    void PlayNewCrownAddAnimation(int index);
    void OnActiveCrownPointsText(int index, bool visible);

    Ref<SceneObject> visiblePanel, progresBarParent;
    bool isSeasonPopup = false;
};

// Small crowns that fly to the marker, and then move it on.
class CrownRewardParticle : public Component {
public:
    static constexpr const char* Path = "Prefabs/Leaderboard/Crown/CrownRewardParticle";

    static void Build(SceneObject& root);
    void EmitCrown(Vec3 worldPosition, int crownPoints);

private:
    Ref<ParticleSystem> crownParticle;
    Ref<ParticleMoveToPosition> particleMoveToPosition;
    float timeToDestroy = 1.3f;
};
