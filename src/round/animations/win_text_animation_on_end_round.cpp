#include "round/animations/win_text_animation_on_end_round.h"

#include "engine/system/assets.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/constants.h"
#include "lobby/experience/player_earned_experience_view.h"
#include "round/animations/animation_manager.h"
#include "round/animations/celebration.h"
#include "round/animations/final_score_diagram_animation.h"
#include "table/game_hearts_manager.h"
#include "table/so_controller.h"
#include "ui/dialogs/template_registry.h"
#include "ui/house/pieces.h"

using namespace house;

namespace {

void AddBanner(SceneObject& block, PlaceInfo& info, bool withRightImage) {
    SceneObject& banner = AddBox(block, "Banner");
    info.leftImage = AddPicture(banner, info.emblem, {{600, 600}, {0, -200}});
    info.leftImage->Object().SetPivot(anchor::Bottom);

    constexpr Vec2 kRibbon{940, 190};
    SceneObject& ribbon = *AddRibbon(banner, info.title, {kRibbon, {0, -250}}).Object().Parent();
    if (withRightImage) info.rightImage = ribbon.Get<Image>();
    if (!info.moveDownRightPartAnimation) return;
    // It comes loose, and hangs from a point left of its middle.
    constexpr float kNail = 0.36f;
    ribbon.SetPivot({kNail, 0.5f});
    ribbon.SetAnchoredPosition(ribbon.AnchoredPosition() + Vec2((kNail - 0.5f) * kRibbon.x, 0));
}

Image& AddHalo(SceneObject& parent, Sprite sprite, float size) {
    Image& halo = AddPicture(parent, std::move(sprite), {{size, size}, {0, 90}});
    halo.gradient = Color::Hex(0xFF9A30);  // gold, once it is added to the garden's teal
    halo.additive = true;
    return halo;
}

// The first and the last mark the corners of the field in which they splash.
void AddSmallStars(SceneObject& parent) {
    constexpr int kCount = 48;
    constexpr Vec2 kLeftDown{-780, -380}, kRightUp{950, 620};
    for (int i = 0; i < kCount; ++i)
        AddPicture(parent, nullptr, {{84, 84}, i == 0 ? kLeftDown : kRightUp}).Object().Add<SmallPulseStar>();
}

StarMove& AddFlyingStar(SceneObject& parent) {
    SceneObject& flight = AddBox(parent, "FlyingStar");
    auto& star = flight.Add<StarMove>();
    star.start = AddBox(flight, "Start", {{}, {-520, -200}});
    star.end = AddBox(flight, "End", {{}, {560, -160}});
    star.parent = AddPicture(flight, "star_small_2", {{130, 130}}).Object();
    star.canvasGroup = star.parent->Add<CanvasGroup>();
    star.canvasGroup->alpha = 0;
    return star;
}

}  // namespace

void PlaceInfo::Describe(JsonFields& fields) {
    fields("emblem", emblem, JsonFields::Required)("title", title, JsonFields::Required);
    fields("soundName", soundName, JsonFields::Required);
    fields("timeBlockTextSlowToBig", timeBlockTextSlowToBig, JsonFields::Required);
    fields("needStartAngleMove", needStartAngleMove)("needSlowToBig", needSlowToBig);
    fields("bigSmallLeftRightAnimation", bigSmallLeftRightAnimation)("timeScaleY", timeScaleY);
    fields("moveDownRightPartAnimation", moveDownRightPartAnimation);
    fields("needPulseStar", needPulseStar)("pulseStar", pulseStar)("scalePulsarStars", scalePulsarStars);
    fields("needBackBigParticle", needBackBigParticle)("needWaveParticle", needWaveParticle);
    fields("needMiddleStarMove", needMiddleStarMove);
}

WinTextAnimationOnEndRound& WinTextAnimationOnEndRound::Create(SceneObject& parent,
                                                               Ref<FinalScoreDiagramAnimation> diagram) {
    const auto build = [&](SceneObject& root) {
        auto& banner = root.Add<WinTextAnimationOnEndRound>();
        banner._diagram = diagram;
        banner.Build();
    };
    return *SceneObject::Build("PlaceBanner", parent, build).Get<WinTextAnimationOnEndRound>();
}

void WinTextAnimationOnEndRound::Build() {
    SceneObject& screen = MakeScreen(Object(), SortingOrder).Object();
    screen.SetActive(false);
    imgFade = AddBox(screen, "Fade").Add<Image>(nullptr, Constants::colorBlackAlfa);
    imgFade->gradient = Color().WithAlpha(0.7f);  // lighter than behind a dialog: the garden is part of the picture
    heartsRain = AddRain(screen, {"heart_small_1", "heart_small_1", "heart_small_3"}, 26);
    heartsRain->size = {36, 76};
    heartsRain->spin = {-30, 30};
    heartsRain->speed = {340, 560};
    heartsRain->looping = false;
    heartsRain->duration = 2.4f;

    SceneObject& all = AddBox(screen, "FullBlock");
    fullBlockParent = all;
    backBigStar = AddHalo(all, "rays", 1700);
    backSmallStar = AddHalo(all, "halo", 1000);
    for (const Vec2 position : {Vec2(-620, 270), Vec2(640, 220), Vec2(-700, -90), Vec2(720, -140)})
        AddFirework(all, position, position.y > 0 ? 460 : 360);
    AddSmallStars(all);
    star1 = AddPopper(all, {-300, -120}, {"star_small_1", "star_small_2"}, 18);
    star2 = AddPopper(all, {300, -120}, {"star_small_1", "star_small_2"}, 18);
    star1->direction = {95, 175};
    star2->direction = {5, 85};

    blockText = AddBox(all, "Block");
    const auto& banners = Assets::Load<std::vector<PlaceInfo>>("place_banners");
    for (std::size_t place = 0; place < placeInfos.size(); ++place) {
        placeInfos[place] = banners.at(place);
        AddBanner(*blockText, placeInfos[place], place == 0 || place == placeInfos.size() - 1);
    }
    middleStarMove = AddFlyingStar(all);
}

void WinTextAnimationOnEndRound::OnCreated() {
    for (const PlaceInfo& info : placeInfos) info.leftImage->Object().Parent()->SetActive(false);
    backBigStar->color = backSmallStar->color = Constants::colorWhiteAlfa;
    listSmallPulseStar = Object().GetAllBelow<SmallPulseStar>(Among::All);
    for (const auto& star : listSmallPulseStar) star->Setup();
    for (const auto& system : {heartsRain, star1, star2}) system->Object().SetActive(false);
    blockText->SetScale(0);
    leftDownCorner = listSmallPulseStar.front()->Object().AnchoredPosition();
    rightUpCorner = listSmallPulseStar.back()->Object().AnchoredPosition();
    listBackParticleSystemGroup = SetUpParticleGroups(Object());
}

void WinTextAnimationOnEndRound::ShowFinalScore(const std::vector<PlayerScoreInfo>& rows) {
    if (Constants::isLowAspectRatio()) fullBlockParent->SetScale(0.73f);
    _diagram->Object().SetActive(true);
    const auto human = std::ranges::find(rows, true, &PlayerScoreInfo::isHuman);
    const int place = human == rows.end() ? 0 : human->place;
    const int experience = human == rows.end() ? 0 : human->expReward;
    Object().SetActive(true);
    AnimationManager::PreparePictures(Object());
    AnimationManager::PreparePictures(_diagram->Object());

    const Callback showDiagram = Bind(this, [this, rows, place] { _diagram->ShowAnimation(rows, place); });
    Timers::After(this, 0.6f, [=, this] { ShowPlace(showDiagram, place, experience); });
}

void WinTextAnimationOnEndRound::ShowPlace(Callback callback, int place, int experience) {
    if (place < 0 || place >= std::ssize(placeInfos)) return;
    const PlaceInfo& info = placeInfos[place];
    info.leftImage->Object().Parent()->SetActive(true);
    ShowAnimation(info, [=, this] { ShowExperience(callback, place, experience); });
}

void WinTextAnimationOnEndRound::ShowAnimation(const PlaceInfo& info, Callback left) {
    iMoveBack = false;
    imgFade->color = Constants::colorBlackAlfa;
    Timers::After(this, 3.5f, [this] { ShowFade(true, 0.5f); });
    Timers::After(this, 0.25f, [&info] { SoundManager::PlaySound(info.soundName); });
    if (info.needBackBigParticle) ShowBackBigParticle();

    blockText->SetScale(0);
    blockText->SetAngle(0);
    const float tilt = info.needStartAngleMove ? startRotationZTextBlock : 0;
    const float grown = info.needSlowToBig ? slowBigScaleTextBlock : normalScaleTextBlock;
    Tween::Sequence(this)
        .Append(Tween::Scale(blockText, bigScaleTextBlock, timeToBigScaleTextBlock))
        .Join(Tween::Turn(blockText, tilt, timeToBigScaleTextBlock))
        .Call([this, &info] {
            if (info.needPulseStar) WaveSmallHearts(6, info);
        })
        .Append(Tween::Scale(blockText, normalScaleTextBlock, timeToNormalScaleTextBlock))
        .Join(Tween::Turn(blockText, 0, timeToNormalScaleTextBlock))
        .Call([this, &info] { Grow(info); })
        .Append(Tween::Scale(blockText, grown, info.timeBlockTextSlowToBig))
        .Append(Tween::Scale(blockText, 1.1f * grown, 0.2f))
        .Join(Tween::Tint(backBigStar, Constants::colorWhiteAlfa, 0.2f))
        .Join(Tween::Tint(backSmallStar, Constants::colorWhiteAlfa, 0.2f))
        .Call(std::move(left))
        .Call([this] { iMoveBack = true; })
        .Append(Tween::Scale(blockText, 0, 0.3f));
}

void WinTextAnimationOnEndRound::ShowBackBigParticle() {
    for (const auto& system : {heartsRain, star1, star2}) {
        system->Object().SetActive(true);
        system->Play();
    }
    for (const auto& halo : {backBigStar, backSmallStar})
        Tween::Tint(halo, Color().WithAlpha(0.4f), 0.8f * timeToBigScaleTextBlock);
    backSmallStar->Object().SetAngle(-2);
    Tween::Spin(backBigStar->Object(), angleBackBigStar, timeBackBigStar).With(Ease::Linear);
    Tween::Turn(backSmallStar->Object(), -5, timeBackBigStar).With(Ease::Linear);
}

void WinTextAnimationOnEndRound::Grow(const PlaceInfo& info) {
    if (info.needWaveParticle) StartBackWaveSmallParticle();
    if (info.needMiddleStarMove)
        middleStarMove->Move(moveTimeMiddleStarMove, smallStarEaseMiddleStarMove, alfaMiddleStar, false);
    Timers::After(this, 0.3f, [this, &info] {
        if (info.bigSmallLeftRightAnimation) Pulse(info);
        if (info.moveDownRightPartAnimation && info.rightImage)
            Tween::Turn(info.rightImage->Object(), -15, 1).With(Ease::OutElastic);
    });
}

void WinTextAnimationOnEndRound::Pulse(const PlaceInfo& info) {
    const auto pulseBoth = [this, &info] {
        const float up = info.timeScaleY, back = 0.7f * up;
        ScaleYText(info.leftImage->Object(), up, back);
        if (info.rightImage)
            Timers::After(this, 1.3f * up, [=, &info] { ScaleYText(info.rightImage->Object(), up, back); });
    };
    pulseBoth();
    if (!info.rightImage) return;
    Timers::After(this, 0.4f * info.timeBlockTextSlowToBig, [this, &info, pulseBoth] {
        if (info.needMiddleStarMove)
            middleStarMove->Move(moveTimeMiddleStarMove, smallStarEaseMiddleStarMove, alfaMiddleStar, false);
        pulseBoth();
    });
}

void WinTextAnimationOnEndRound::ScaleYText(Ref<SceneObject> box, float timeUp, float timeBack) {
    Tween::Sequence(box.Get())
        .Append(Tween::ScaleAxis(box, Vertical, sizeScaleY, timeUp).With(easeScaleSmallText))
        .Append(Tween::ScaleAxis(box, Vertical, 1, timeBack).With(easeScaleSmallText));
}

void WinTextAnimationOnEndRound::ShowExperience(Callback callback, int place, int experience) {
    onLeaving.Invoke();
    const auto root = GameHeartsManager::Instance();
    const auto window =
        TemplateRegistry::GetNewObjectByType<PlayerEarnedExperienceView>(PlayerEarnedExperienceView::TemplateId);
    window->SetupBeforeShow(root && root->canvas2D ? root->canvas2D->Object() : Object());
    window->Setup(std::move(callback), place, experience);
}

void WinTextAnimationOnEndRound::ShowFade(bool on, float time) {
    Tween::Tint(imgFade, on ? SOController::inst().globalGameValue.fadeColor : Constants::colorBlackAlfa, time);
}

void WinTextAnimationOnEndRound::WaveSmallHearts(float fullTime, const PlaceInfo& info) {
    RandomSource& random = Random::Cosmetic();
    for (const auto& star : listSmallPulseStar) {
        star->SetPos(RandomGridPoint(leftDownCorner, rightUpCorner));
        star->SetSprite(info.pulseStar);
    }
    const int count = static_cast<int>(random.Range(0.6f, 1.f) * std::ssize(listSmallPulseStar));
    for (int i = 0; i < count; ++i) {
        Timers::After(this, fullTime / count * i * random.Range(0.8f, 1.f), [this, &info, i] {
            if (!iMoveBack) listSmallPulseStar[i]->Splash(timeToBigSmallHeart, info.scalePulsarStars, Color());
        });
    }
}

void WinTextAnimationOnEndRound::StartBackWaveSmallParticle() {
    if (!iMoveBack) PlayInWaves(listBackParticleSystemGroup, 4);
}
