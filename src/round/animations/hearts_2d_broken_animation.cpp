#include "round/animations/hearts_2d_broken_animation.h"

#include "engine/motion/tween.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/constants.h"
#include "round/animations/sparkles.h"
#include "ui/house/house.h"

namespace {

constexpr float kLeadIn = 0.6f;
constexpr float timeScaleHearts = 0.3f, kHeartScale = 0.65f;
constexpr float timeMove = 0.7f, disMove = 330, timeWaitHide = 0.3f;
constexpr float waitForText = 0.04f, timeScaleBigText = 0.2f, textBigScale = 1.12f;
constexpr float timeScaleSmallText = 0.12f, textSmallScale = 1;
constexpr float timeToBigSmallHeart = 0.8f, scaleSmallHeart = 1;
constexpr Vec2 leftDownCorner{-360, -130}, rightUpCorner{440, 270};

constexpr Vec2 kHeartSize{620, 620};
constexpr float kShardAngles[] = {-50, -124, 165, 105, 45};  // counter-clockwise from straight up
constexpr int kSmallHearts = 6;

OnePartHeart& AddShard(SceneObject& heart, int number, float angle) {
    SceneObject& shard = house::AddBox(heart, "Shard", {});
    shard.SetAngle(angle);
    Image& picture = house::AddPicture(shard, Format("heart_shard_{0}", number), {kHeartSize});
    picture.Object().SetAngle(-angle);
    return shard.Add<OnePartHeart>(picture);
}

void ShowSample(SceneObject& canvas) { Hearts2DBrokenAnimation::Create(canvas).ShowAnim(); }
const house::Sample whole("table/hearts_broken_1", ShowSample, 0.93f), burst("table/hearts_broken_2", ShowSample, 1.2f);

}  // namespace

void OnePartHeart::Hide() {
    Tween::KillAll(this);
    img->color = Constants::colorWhiteAlfa;
}

void OnePartHeart::Move() {
    img->color = Color();
    Object().SetAnchoredPosition({});
    const Vec3 up = Object().LocalRotation() * Vec3(0, 1, 0);
    Tween::Sequence(this)
        .Append(Tween::Move(Object(), Vec2(up.x, up.y) * disMove, timeMove).With(Ease::Linear))
        .Insert(timeWaitHide, Tween::Tint(img, Constants::colorWhiteAlfa, timeMove - timeWaitHide));
}

void SmallHeart::Setup() {
    img = Object().Get<Image>();
    Object().SetActive(false);
}

void SmallHeart::Splash(Vec2 position, float time, float scale) {
    Tween::KillAll(this);
    img->color = Color();
    Object().SetScale(0);
    Object().SetAnchoredPosition(position);
    Object().SetActive(true);
    Tween::Sequence(this)
        .Append(Tween::Scale(Object(), scale, time))
        .Insert(0.6f * time, Tween::Tint(img, Constants::colorWhiteAlfa, 0.4f * time));
}

Hearts2DBrokenAnimation& Hearts2DBrokenAnimation::Create(SceneObject& canvas) {
    using namespace house;
    SceneObject& root = AddBox(canvas, "HeartsBroken", {{}, {0, 70}});
    root.SetActive(false);
    auto& animation = root.Add<Hearts2DBrokenAnimation>();

    for (int i = 0; i < kSmallHearts; ++i) {
        auto& small = AddPicture(root, Format("heart_small_{0}", 1 + i % 3), {{130, 130}}).Object().Add<SmallHeart>();
        small.Setup();
        animation.listSmallHeart.emplace_back(small);
    }
    SceneObject& heart = AddBox(root, "Heart", {});
    animation.fullHearts = heart;
    for (int number = 1; const float angle : kShardAngles)
        animation.listOnePartHearts.emplace_back(AddShard(heart, number++, angle));
    animation.oneImageHearts = AddPicture(heart, "heart_whole", {kHeartSize});

    // Between the trick and the hand, so that both can still be read.
    Label& text = AddRibbon(root, "HEARTS BROKEN", {{720, 112}, {0, -250}});
    animation.imageBrokenHearts = text.Object().Parent()->Add<CanvasGroup>();
    return animation;
}

void Hearts2DBrokenAnimation::ShowAnim() {
    isRun = true;
    Tween::KillAll(this);
    Tween::Sequence(this).Wait(kLeadIn).InRealTime().OnComplete([this] { Play(); });
}

void Hearts2DBrokenAnimation::Play() {
    SceneObject& text = imageBrokenHearts->Object();
    Object().SetScale(Constants::isLowAspectRatio() ? 0.8f : 1);
    Object().SetActive(true);
    oneImageHearts->Object().SetActive(true);
    for (const auto& shard : listOnePartHearts) shard->Hide();
    fullHearts->SetScale(0);
    text.SetScale(0);
    imageBrokenHearts->alpha = 0;
    SoundManager::PlaySound("HeartsBroken");

    Tween::Sequence(this)
        .Append(Tween::Scale(fullHearts, kHeartScale, timeScaleHearts).With(Ease::Linear))
        .Wait(0.05f)
        .Call([this] { Break(); });
    Tween::Sequence(this)
        .Wait(0.6f * timeScaleHearts)
        .Call([this] { WaveSmallHearts(); })
        .Append(Tween::Scale(text, textBigScale, timeScaleBigText))
        .Append(Tween::Scale(text, textSmallScale, timeScaleSmallText))
        .Insert(0.6f * timeScaleHearts + waitForText, Tween::Fade(imageBrokenHearts, 1, timeScaleBigText))
        .Wait(0.8f)
        .Append(Tween::Fade(imageBrokenHearts, 0, 0.8f))
        .Wait(0.2f)
        .OnComplete([this] {
            isRun = false;
            Object().SetActive(false);
        });
}

void Hearts2DBrokenAnimation::Break() {
    oneImageHearts->Object().SetActive(false);
    for (const auto& shard : listOnePartHearts) shard->Move();
}

void Hearts2DBrokenAnimation::WaveSmallHearts() {
    RandomSource& random = Random::Cosmetic();
    for (int i = 0; i < random.Range(kSmallHearts - 1, kSmallHearts + 1); ++i) {
        const Vec2 position = RandomGridPoint(leftDownCorner, rightUpCorner);
        Timers::After(this, random.Range(0.05f, 0.2f) * i, [heart = listSmallHeart[i], position] {
            heart->Splash(position, timeToBigSmallHeart, scaleSmallHeart);
        });
    }
}
