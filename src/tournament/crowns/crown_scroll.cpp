#include "tournament/crowns/crown_scroll.h"

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/ui/scroll_view.h"
#include "foundation/audio/sound_manager.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "tournament/tournament_manager.h"
#include "ui/widgets/effects.h"
#include "ui/widgets/layer_order_tracker.h"

using namespace house;

namespace {

constexpr float kLineDown = 160;  // in the stage's picture
constexpr Color kTrackInk = Color::Hex(0x051820), kFarCrown = Color::Hex(0xD9C2D2);

const Template scrollTemplates[] = {
    {"Prefabs/Leaderboard/Crown/CrownScrollItem", CrownScrollItem::Build},
    {CrownRewardParticle::Path, CrownRewardParticle::Build},
};

void AddTick(SceneObject& parent, const Box& box) {
    AddPicture(AddPicture(parent, "dot", box, kTrackInk).Object(), "dot", Box::Fill({3, 3}), color::Gold);
}

// From the left end of the line's height.
Box OnTheLine(Vec2 size, float x, float up = 0) { return {size, {x, up - kLineDown}, anchor::TopLeft}; }

}  // namespace

// The marker.

CrownProgressPoint& CrownProgressPoint::AddTo(SceneObject& line) {
    Image& plate = AddPicture(line, "row_own", {{124, 48}, {}, anchor::Left});
    plate.pictureScale = 0.75f;
    auto& marker = plate.Object().Add<CrownProgressPoint>();
    marker.crownProgresspointText =
        AddText(plate.Object(), "0", type::Number(42).Colored(color::OnGold), Box::Fill({8, 0}));
    return marker;
}

void CrownProgressPoint::SetCrownProgressPointPosition(float x, float points) {
    Object().SetAnchoredPosition({x, Object().AnchoredPosition().y});
    crownProgresspointText->SetText(Format("{0:F0}", points));
}

// A crown.

void CrownScrollItem::Build(SceneObject& root) {
    auto& item = root.Add<CrownScrollItem>();
    root.Add<CrownShineScrollAnimator>(item);

    item.shineTransform = AddBox(root, "Shine", {{190, 190}, {0, -6}});
    SceneObject& halo = AddPicture(*item.shineTransform, "halo", Box::Fill(), color::GoldLight).Object();
    item.shineAnimator = halo.Add<Animator>();
    item.shineAnimator->AddState("Still");
    item.shineAnimator->AddState("Rotate", Clip().Angle(halo, {{0, 0}, {18, -360}}).Looping());
    item.shineAnimator->Go("Still", "Rotate").If(SHINE_ROTATE);
    item.shineAnimator->Go("Rotate", "Still").If(SHINE_ROTATE, false);

    item.scrollItemTransform = AddBox(root, "Crown", {{168, 137}});
    item.crownImage = AddPicture(*item.scrollItemTransform, "crown_gold", Box::Fill());
    SceneObject& crown = item.crownImage->Object();
    item.crownMaskImage = AddPicture(crown, "crown_gold", Box::Fill(), Color().WithAlpha(0));
    item.crownMaskImage->additive = true;
    auto& sparkles = AddBox(root, "Sparkles", {{80, 60}}).Add<ParticleSystem>();
    sparkles.sprites = {"sparkle"};
    sparkles.colors = {color::GoldLight, color::PaperTop};
    sparkles.speed = {200, 520};
    sparkles.drag = 2;

    Animator& animator = *(item.crownAnimator = root.Add<Animator>());
    animator.AddState("Idle");
    animator.AddState("Disabled");
    Clip taken;
    taken.Scale(crown, {{0, 1}, {0.14f, 1.5f, Ease::OutQuad}, {0.5f, 1, Ease::OutBack}})
        .Tint(item.crownMaskImage, Color().WithAlpha(0), Color(), {{0, 0}, {0.14f, 0.8f}, {0.7f, 0}})
        .Event(0, "ShineAnimationStop")
        .Event(0.5f, "ShineAnimationStart");
    animator.AddState(CROWN_TAKED, std::move(taken)).Then("Idle").OnEnter([&sparkles] { sparkles.Emit(22); });
    animator.Go(Animator::AnyState, CROWN_TAKED).On(CROWN_TAKED);
    animator.Go("Idle", "Disabled").If(CROWN_IDLE);
    animator.Go("Disabled", "Idle").If(CROWN_IDLE, false);

    item.crownStepPoints =
        AddText(root, "", type::Number(38).Colored(color::OnNight), {{140, 44}, {0, -item.positionY - 44}});
}

void CrownScrollItem::SetupCrownItem(Sprite image, int points) {
    crownImage->sprite = crownMaskImage->sprite = std::move(image);
    crownStepPoints->SetText(ToText(points));
    scaleDelta = scrollItemTransform->LocalScale().x - minScaleValue;
    scaleShineDelta = maxScaleForShine - minScaleForShine;
    SetCrownScrollState();
}

void CrownScrollItem::SetCrownScrollState() {
    // Measured in the window, which is scaled while its dialog opens.
    distanceRatio = 1 - std::abs(window->FromWorld(Object().WorldPosition()).x) / centerDistanceMax;
    const float scale = std::clamp(minScaleValue + distanceRatio * scaleDelta, minScaleValue, 1.0f);
    scrollItemTransform->SetScale(scale);
    crownImage->color = Lerp(kFarCrown, Color::White(), Clamp01(distanceRatio));
    crownAnimator->SetBool(CROWN_IDLE, distanceRatio < 0);
    shineAnimator->SetBool(SHINE_ROTATE, scale > minScaleForShine);
    shineTransform->SetScale(Clamp01(1 - (maxScaleForShine - scale) / scaleShineDelta));
}

void CrownScrollItem::PlayTakedCrown() {
    crownAnimator->SetTrigger(CROWN_TAKED);
    SoundManager::PlaySound("CrownTaked");
}

void CrownScrollItem::OnActiveCrownPointsText(bool visible) {
    Tween::KillAll(crownStepPoints.Get());
    Tween::Fade(*crownStepPoints, visible ? 1 : 0, 0.2f);
}

void CrownScrollItem::ShineAnimationStop(bool state) { shineAnimator->SetEnabled(state); }

CrownShineScrollAnimator::CrownShineScrollAnimator(CrownScrollItem& item) : crownScrollItem(item) {
    Expose("ShineAnimationStop", &CrownShineScrollAnimator::ShineAnimationStop);
    Expose("ShineAnimationStart", &CrownShineScrollAnimator::ShineAnimationStart);
}

// The bar.

void CrownProgressBar::Initialize(const std::vector<int>& thresholds, int crownPoints, int crownLevel) {
    scoreCrownPoints = thresholds;
    scoreCrownPoints.insert(scoreCrownPoints.begin(), 0);
    currentCrownPoint = crownPoints;
    currentCrownLevel = std::max(crownLevel, 0);
    earnedCrownIndex = std::max(currentCrownLevel, 1);
}

void CrownProgressBar::SetupProgresBar(int stepSectorCount, int sectorCount, int crownCount, int steps, float step) {
    stepCount = steps;
    oneStepLenghth = step;
    progressLineLengthValues.clear();
    for (int k = 0; k <= crownCount; ++k)
        progressLineLengthValues.push_back(static_cast<float>(k * stepSectorCount) / sectorCount);
}

void CrownProgressBar::SetScrollTransformPosition() {
    scrollPanel->SetAnchoredPosition({GetScrollPosition(stepCount, oneStepLenghth, currentCrownLevel), 0});
    GamePlayLogCommand::Instance().AddLog("Crown Point TableInit", currentCrownPoint);
}

void CrownProgressBar::SetBarLength(float width) {
    progresBarWidth = width;
    progresBarLine->SetSize(Horizontal, width);
    InitCrownProgressPointData(width);
    progresBarLine->SetAsLastSibling();
}

void CrownProgressBar::InitCrownProgressPointData(float width) {
    crownProgressPoint->SetCrownProgressPointPosition(GetProgresaBarRatio(currentCrownPoint) * width,
                                                      currentCrownPoint);
}

int CrownProgressBar::CrownLevel(int points) const {
    int level = -1;
    while (level + 1 < CrownCount() && GetCrownStepPoint(level + 1) <= points) ++level;
    return level;
}

float CrownProgressBar::GetProgresaBarRatio(float points) {
    int end = std::max(CrownLevel(currentCrownPoint) + 1, 1);
    if (scoreCrownPoints[end] < points) earnedCrownIndex = ++end;
    end = std::min(end, CrownCount());
    const float share =
        (points - scoreCrownPoints[end - 1]) / std::max(1, scoreCrownPoints[end] - scoreCrownPoints[end - 1]);
    return Clamp01(Lerp(progressLineLengthValues[end - 1], progressLineLengthValues[end], share));
}

// The marker takes the place of a threshold that it is close to.
void CrownProgressBar::SetCrownPointsBar() {
    progresBarImage->fillAmount = GetProgresaBarRatio(currentCrownPoint);
    const int held = CrownLevel(currentCrownPoint);
    if (held < 0) return;
    const int next = std::min(held + 1, CrownCount() - 1);
    const float way = InverseLerp(GetCrownStepPoint(held), GetCrownStepPoint(next), currentCrownPoint);
    if (way <= 0.05f || way >= 0.95f) OnCrownPntsTextActive.Invoke(way <= 0.05f ? held : next, false);
}

void CrownProgressBar::AddCrownPoints(float points, float from, float duration) {
    if (CrownCount() == 0) return;
    currentCrownPoint = static_cast<int>(from);
    StartRoutine(AnimateSlider(points, from, duration));
}

Routine CrownProgressBar::AnimateSlider(float points, float from, float duration) {
    const int held = CrownLevel(static_cast<int>(from));
    const bool over = held + 1 >= CrownCount();
    const int next = over ? held : held + 1;
    if (held >= 0) OnCrownPntsTextActive.Invoke(held, true);
    if (!over) OnCrownPntsTextActive.Invoke(next, true);
    const float target = over ? (from + points) * 2 : GetCrownStepPoint(next);
    const float remaining = points - (target - from);
    const float to = remaining > 0 ? target : from + points;

    const Tween run = Tween::Value(this, from, to, duration,
                                   [this, next, target, over](float now) { ShowOnTheWay(now, next, target, over); });
    co_await run.Ended();
    currentCrownPoint = static_cast<int>(to);

    if (remaining >= 0) {
        const Tween glide = Tween::MoveX(scrollPanel, GetScrollPosition(stepCount, oneStepLenghth, next), 0.5f);
        co_await glide.Ended();
        if (earnedCrownIndex >= held + 1) OnCrownActive.Invoke(next);
        co_await Seconds{1};
    }
    if (remaining > 0) {
        StartRoutine(AnimateSlider(remaining, to, duration));
    } else {
        OnCrownTaked->Invoke(CrownLevel(currentCrownPoint));
    }
}

void CrownProgressBar::ShowOnTheWay(float points, int next, float target, bool over) {
    progresBarImage->fillAmount = GetProgresaBarRatio(points);
    crownProgressPoint->SetCrownProgressPointPosition(progresBarImage->fillAmount * progresBarWidth, points);
    if (prevCrownlevel == -1 && (over || points / target > 0.95f)) {
        OnCrownPntsTextActive.Invoke(next, false);
        prevCrownlevel = next;
        prevCrownPoints = target;
        Log::Info(Format("HIDE INDEX {0}", next));
    } else if (prevCrownlevel != -1 && points / prevCrownPoints > 1.05f) {
        OnCrownPntsTextActive.Invoke(prevCrownlevel, true);
        Log::Info(Format("SHOW INDEX {0}", std::exchange(prevCrownlevel, -1)));
    }
}

// The track.

CrownScrollBuilder& CrownScrollBuilder::AddTo(SceneObject& board, bool isSeasonPopup) {
    SceneObject& stage = AddPicture(board, "crown_stage", {kSize, {0, -84 - kSize.y / 2}, anchor::Top}).Object();
    auto& builder = stage.Add<CrownScrollBuilder>();
    builder.isSeasonPopup = isSeasonPopup;
    // Inside the stage's gold rim, but for the top, over which a crown may stand.
    builder.visiblePanel = AddBox(stage, "Window", {{kSize.x - 12, kSize.y}});
    auto& view = builder.visiblePanel->Add<ScrollView>();
    builder.progresBarParent = view.AddContent(Horizontal);
    view.onValueChanged.Add(&builder, &CrownScrollBuilder::CheckChangeScrollValue);

    auto& bar = stage.Add<CrownProgressBar>();
    builder.crownProgressBar = bar;
    bar.scrollPanel = builder.progresBarParent;
    return builder;
}

void CrownScrollBuilder::OnActivated() {
    crownProgressBar->OnCrownActive.Add(this, &CrownScrollBuilder::PlayNewCrownAddAnimation);
    crownProgressBar->OnCrownPntsTextActive.Add(this, &CrownScrollBuilder::OnActiveCrownPointsText);
}

void CrownScrollBuilder::OnDeactivated() {
    crownProgressBar->OnCrownActive.RemoveOwner(this);
    crownProgressBar->OnCrownPntsTextActive.RemoveOwner(this);
}

void CrownScrollBuilder::SetupCrownPanel() {
    const auto& tournaments = TournamentManager::Instance();
    if (const auto crowns = tournaments.CrownsData()) SetupCrownPanel(crowns->levels, tournaments.CrownPoints());
}

void CrownScrollBuilder::SetupCrownPanel(std::vector<int> thresholds, int crownPoints) {
    const int crowns = std::min<int>(thresholds.size(), CrownScrollAsset::Get().GetCrownCount());
    if (crowns == 0) return;
    thresholds.resize(crowns);
    const float half = visiblePanel->Size().x / 2, step = half / oneSectorStepCount;
    const int between = oneSectorStepCount - 1, ticks = crowns * between + 1;
    const float length = (ticks - 1) * step;

    CrownProgressBar& bar = *crownProgressBar;
    SceneObject& groove = AddBox(*progresBarParent, "Groove", OnTheLine({length, 18}, step + length / 2));
    groove.Add<Image>(nullptr, kTrackInk);
    bar.progresBarImage = AddBox(groove, "Fill", Box::Fill({0, 3})).Add<Image>();
    bar.progresBarImage->gradient = Shading::Down(color::GoldLight, color::GoldDeep);
    for (int tick = 0; tick < ticks; ++tick) {
        const bool underCrown = tick > 0 && tick % between == 0;
        const float x = (tick + 1) * step, size = underCrown ? 36 : 24;
        if (underCrown) AddCrown(tick / between - 1, thresholds[tick / between - 1], x);
        AddTick(*progresBarParent, OnTheLine({size, size}, x));
    }
    bar.progresBarLine = AddBox(*progresBarParent, "Line", OnTheLine({}, step));
    bar.progresBarLine->SetPivot(anchor::Left);
    bar.crownProgressPoint = CrownProgressPoint::AddTo(*bar.progresBarLine);

    const int reached = std::upper_bound(thresholds.begin(), thresholds.end(), crownPoints) - thresholds.begin();
    bar.Initialize(thresholds, crownPoints, reached - 1);
    bar.SetupProgresBar(between, ticks - 1, crowns, between, step);
    bar.SetScrollBarParametres(half + ticks * step);
    bar.SetScrollTransformPosition();
    bar.SetBarLength(length);
    bar.SetCrownPointsBar();
    CheckChangeScrollValue({});
}

void CrownScrollBuilder::AddCrown(int level, int threshold, float x) {
    const std::string variant = CrownScrollAsset::Get().GetCrownScrollItem(isSeasonPopup);
    const auto item = Templates::Instantiate<CrownScrollItem>(variant, progresBarParent);
    if (!item) return;
    item->Object().Place({}, {x, item->positionY - kLineDown}, anchor::TopLeft);
    item->window = visiblePanel;
    item->SetupCrownItem(GetCrownSpriteByIndex(level), threshold);
    crownScrollItems.push_back(item);
}

Sprite CrownScrollBuilder::GetCrownSpriteByIndex(int index) {
    return CrownScrollAsset::Get().GetCrownSpriteBylevel(index);
}

void CrownScrollBuilder::AddCrownRewardPoints(int reward) {
    if (const auto track = *Instance)
        track->crownProgressBar->AddCrownPoints(reward,
                                                std::max(0, TournamentManager::Instance().CrownPoints() - reward), 1);
}

void CrownScrollBuilder::AddCrownRewardPointsTest(int points) {
    if (const auto track = *Instance)
        track->crownProgressBar->AddCrownPoints(points, TournamentManager::Instance().CrownPoints(), 1);
}

void CrownScrollBuilder::CheckChangeScrollValue(Vec2) {
    for (const auto& item : crownScrollItems) item->Scroll();
}

void CrownScrollBuilder::PlayNewCrownAddAnimation(int index) {
    if (index < std::ssize(crownScrollItems)) crownScrollItems[index]->PlayTakedCrown();
}

void CrownScrollBuilder::OnActiveCrownPointsText(int index, bool visible) {
    if (index < std::ssize(crownScrollItems)) crownScrollItems[index]->OnActiveCrownPointsText(visible);
}

// The burst.

void CrownRewardParticle::Build(SceneObject& root) {
    MakeScreen(root, LayerOrderTracker::NextOrderInLayer());
    auto& burst = root.Add<CrownRewardParticle>();
    SceneObject& source = AddBox(root, "Crowns", {{80, 40}});
    ParticleSystem& crowns = *(burst.crownParticle = source.Add<ParticleSystem>());
    crowns.sprites = {"crown_gold"};
    crowns.lifetime = {1.0f, burst.timeToDestroy};
    crowns.size = {52, 76};
    crowns.speed = {350, 900};
    crowns.drag = 4;
    crowns.angle = {-20, 20};
    crowns.sizeOverLife = {{0, 0.5f}, {0.15f, 1}, {0.7f, 1}, {1, 0.5f}};
    crowns.alphaOverLife = {{0, 1}, {0.9f, 1}, {1, 0}};
    burst.particleMoveToPosition = source.Add<ParticleMoveToPosition>();
    burst.particleMoveToPosition->delay = 0.65f;
    burst.particleMoveToPosition->speed = 6;
}

void CrownRewardParticle::EmitCrown(Vec3 worldPosition, int crownPoints) {
    crownParticle->Object().SetWorldPosition(worldPosition);
    crownParticle->Emit(Random::Cosmetic().Range(10, 16));
    const Ref<CrownProgressPoint> marker = *CrownProgressPoint::Instance;
    if (marker) particleMoveToPosition->SetTargetTransform(marker->CrownProgressRect());
    const auto arrive = [this, marker, crownPoints] {
        Object().Destroy();
        if (marker) CrownScrollBuilder::AddCrownRewardPoints(crownPoints);  // unless its dialog has been closed
    };
    Timers::After(this, timeToDestroy, arrive, TimeBase::Game);
}
