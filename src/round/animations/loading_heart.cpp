#include "round/animations/loading_heart.h"

#include "engine/ui/image.h"
#include "foundation/core/constants.h"

namespace {

void ResetRing(Image& ring, Color color) {
    ring.color = color;
    ring.Object().SetScale(0.8f);
}

}  // namespace

void LoadingHeart::ResetHearts() {
    Object().SetAnchoredPosition({0, -720});
    Object().SetScale(1, 1.3f);
    for (const auto& ring : {imgHearts1, imgHearts2})
        if (ring) ResetRing(*ring, Constants::colorWhiteAlfa);
}

void LoadingHeart::StartMove(bool isLoop, Callback action) {
    ResetHearts();
    _drop = Tween::Sequence(this).Append(Tween::Move(Object(), {0, -38}, timeMove).With(easeMoveHearts1));
    const auto bounce = [this](float y, float shareOfTime, Ease ease, float height) {
        _drop.Append(Tween::Move(Object(), {0, y}, shareOfTime * timeMove).With(ease))
            .Join(Tween::Scale(Object(), Vec3(1, height, 1), shareOfTime * timeMove));
    };
    bounce(-196, 0.7f, easeMoveHearts2, 0.4f);
    bounce(-86, 0.5f, easeMoveHearts1, 1.2f);
    bounce(-120, 0.3f, easeMoveHearts2, 1);
    _drop.Call([this, isLoop, action] { HeartsPlaceLoop(isLoop, action); });
}

void LoadingHeart::HeartsPlaceLoop(bool isLoop, Callback action) {
    if (stopWave) return;
    Wave(action);
    constexpr float kSwell = 0.15f, kShrink = 0.2f;
    const TweenSequence beat = Tween::Sequence(this);
    if (imgMainHeart) {
        beat.Append(Tween::Scale(imgMainHeart->Object(), 1.3f, kSwell).With(Ease::Linear));
        beat.Append(Tween::Scale(imgMainHeart->Object(), 1, kShrink).With(Ease::Linear));
    }
    if (isLoop) beat.CallAt(kSwell + kShrink + timePause, [this, action] { HeartsPlaceLoop(true, action); });
}

void LoadingHeart::Wave(Callback action) {
    if (stopWave) return;
    const TweenSequence wave = Tween::Sequence(this);
    float start = 0;
    for (const auto& ring : {imgHearts1, imgHearts2, imgHearts3}) {
        if (ring) {
            ResetRing(*ring, {});
            wave.Insert(start, Tween::Scale(ring->Object(), heartScale, timeHeartScale).With(Ease::Linear));
            wave.Insert(start, Tween::Fade(ring, 0, timeAlfa).With(Ease::Linear));
        }
        start += timePauseBetween;
    }
    if (action) wave.CallAt(2 * timePauseBetween + timeHeartScale, std::move(action));
}

void LoadingHeart::MoveDown(Callback action) {
    stopWave = true;
    _drop.Kill();
    Tween::Move(Object(), {0, -820}, 0.5f * timeMove).With(Ease::InBack).OnComplete(std::move(action));
}
