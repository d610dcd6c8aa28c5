#include "round/animations/perfect_round_animation.h"

#include "engine/motion/tween.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/constants.h"
#include "ui/house/house.h"

namespace {

constexpr float timeToBigHeart = 0.3f, scaleBigHeart = 1.1f;
constexpr float kRest = 3;

constexpr Vec2 kSmallStars[] = {{-330, 190},  {360, 150},  {-470, -30}, {250, 290}, {480, -50},   {-210, 300},
                                {-390, -280}, {330, -290}, {-520, 150}, {520, 200}, {-120, -300}, {130, -320}};

void BuildPerfectRound(SceneObject& root, Ref<Image>& star, Ref<CanvasGroup>& text) {
    using namespace house;
    star = AddPicture(root, "rays", {{1000, 1000}, {0, 60}});
    star->gradient = Shading(color::Gold);
    int count = 0;
    for (const Vec2 position : kSmallStars)
        AddPicture(root, Format("star_small_{0}", 1 + count++ % 2), {{110, 110}, position})
            .Object()
            .Add<SmallStarPerfectRound>();

    SceneObject& praise = AddBox(root, "Praise", {});
    text = praise.Add<CanvasGroup>();
    AddPicture(praise, "star_big", {{480, 480}, {0, 70}});
    AddRibbon(praise, "PERFECT ROUND", {{840, 128}, {0, -160}});
}

const house::Sample perfectRoundSample(
    "table/perfect_round",
    [](SceneObject& canvas) {
        auto& animation = PerfectRoundAnimation::Create(canvas);
        animation.Initialize();
        animation.AnimationShow({});
    },
    1.7f);

}  // namespace

void SmallStarPerfectRound::Setup() {
    Tween::KillAll(this);
    img = Object().Get<Image>();
    img->color = Constants::colorWhiteAlfa;
    Object().SetScale(0);
}

void SmallStarPerfectRound::Splash(float popTime, float smallScale, float bigScale) {
    img->color = Color();
    Object().SetScale(0);
    Object().SetActive(true);
    Tween::Sequence(this)
        .Append(Tween::Scale(Object(), bigScale, popTime))
        .Append(Tween::Scale(Object(), smallScale, smallScale))
        .Wait(0.8f)
        .Append(Tween::Tint(img, Constants::colorWhiteAlfa, popTime));
}

PerfectRoundAnimation& PerfectRoundAnimation::Create(SceneObject& canvas) {
    auto& animation = house::AddBox(canvas, "PerfectRound", {{}, {0, 60}}).Add<PerfectRoundAnimation>();
    BuildPerfectRound(animation.Object(), animation.backStar, animation.backText);
    return animation;
}

void PerfectRoundAnimation::Initialize() {
    listSmallStarPerfectRound = Object().GetAllBelow<SmallStarPerfectRound>(Among::All);
    Reset();
    Object().SetActive(false);
}

void PerfectRoundAnimation::Reset() {
    backText->Object().SetScale(0);
    backText->alpha = 0;
    backStar->Object().SetScale(0);
    backStar->color = Constants::colorWhiteAlfa;
    for (const auto& star : listSmallStarPerfectRound) star->Setup();
}

void PerfectRoundAnimation::AnimationShow(Callback action) {
    Reset();
    Object().SetActive(true);
    SoundManager::PlaySound("PerfectRound");

    SceneObject &text = backText->Object(), &star = backStar->Object();
    Tween::KillAll(&star);
    star.SetAngle(0);
    Tween::Turn(star, -799, 8).With(Ease::Linear);
    Tween::Sequence(this)
        .Append(Tween::Scale(text, textBigScale, timeScaleBigText))
        .Join(Tween::Scale(star, 0.7f * textBigScale, timeScaleBigText))
        .Join(Tween::Fade(backText, 1, timeScaleBigText))
        .Join(Tween::Tint(backStar, Color(), timeScaleBigText))
        .Call([this] { WaveSmallStars(); })
        .Append(Tween::Scale(text, textSmallScale, timeScaleSmallText))
        .Join(Tween::Scale(star, textSmallScale, timeScaleSmallText))
        .Wait(kRest)
        .Append(Tween::Fade(backText, 0, 0.6f))
        .Join(Tween::Scale(text, 1.2f * textSmallScale, 0.2f))
        .Join(Tween::Scale(text, 0, 0.4f).Delay(0.2f))
        .Join(Tween::Scale(star, 0, 0.4f))
        .Join(Tween::Tint(backStar, Constants::colorWhiteAlfa, 0.4f))
        .OnComplete([this, action = std::move(action)] {
            Object().SetActive(false);
            if (action) action();
        });
}

void PerfectRoundAnimation::WaveSmallStars() {
    RandomSource& random = Random::Cosmetic();
    auto stars = listSmallStarPerfectRound;
    for (int removed = 0; removed < random.Range(2, 4); ++removed)
        stars.erase(stars.begin() + random.Range(0, static_cast<int>(stars.size()) - 1));

    float position = 0;
    for (const auto& star : stars) {
        const float scale = scaleBigHeart * random.Range(0.4f, 1.f);
        Timers::After(star.Get(), random.Range(0.1f, 0.2f) * position++,
                      [star, scale] { star->Splash(timeToBigHeart, 0.8f * scale, scale); });
    }
}
