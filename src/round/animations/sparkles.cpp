#include "round/animations/sparkles.h"

#include "engine/motion/tween.h"
#include "foundation/core/constants.h"

Vec2 RandomGridPoint(Vec2 leftDownCorner, Vec2 rightUpCorner) {
    constexpr int kColumns = 10, kRows = 5;
    const int column = Random::Cosmetic().Range(0, kColumns), row = Random::Cosmetic().Range(0, kRows);
    return leftDownCorner + (rightUpCorner - leftDownCorner) * Vec2(1.f * column / kColumns, 1.f * row / kRows);
}

void SmallPulseStar::Setup() {
    img = Object().Get<Image>();
    img->color = Color();
    Object().SetScale(0);
    Object().SetActive(false);
}

void SmallPulseStar::Splash(float popTime, float scale, Color color) {
    Tween::KillAll(this);
    img->color = color;
    Object().SetScale(0);
    Tween::Sequence(this)
        .Wait(0.1f)
        .Call([this] { Object().SetActive(true); })
        .Append(Tween::Scale(Object(), scale, popTime))
        .Join(Tween::Tint(img, Constants::colorWhiteAlfa, 0.4f * popTime).Delay(0.6f * popTime));
}

void StarMove::OnFirstFrame() {
    if (!_moved) Rewind();
}

void StarMove::Rewind() {
    parent->SetLocalPosition(start->LocalPosition());
    parent->SetScale(0);
    canvasGroup->alpha = 0;
}

void StarMove::Move(float timeMove, Ease ease, float alfa, bool needRotate) {
    _moved = true;
    Tween::KillAll(this);
    Rewind();
    const float half = timeMove / 2;
    const auto flight = Tween::Sequence(this)
                            .Append(Tween::MoveLocal(parent, end->LocalPosition(), timeMove).With(ease))
                            .Join(Tween::Scale(parent, 1, 0.2f * timeMove))
                            .Join(Tween::Fade(canvasGroup, alfa, 0.2f))
                            .Insert(half, Tween::Scale(parent, 0, half))
                            .Insert(half, Tween::Value(canvasGroup.Get(), 1.f, 0, half,
                                                       [this](float alpha) { canvasGroup->alpha = alpha; }));
    if (!img) return;
    img->Object().SetAngle(0);
    if (needRotate) {
        const auto angle = static_cast<float>(Random::Cosmetic().Range(100, 150));
        flight.Insert(0, Tween::Turn(img->Object(), angle, 3 * timeMove).With(Ease::Linear));
    }
}

void ParticleSystemGroup::Setup() {
    listParticleSystems = Object().GetAllBelow<ParticleSystem>(Among::All);
    for (const auto& system : listParticleSystems) {
        system->Object().SetActive(false);
        system->Object().SetScale(0.4f);
    }
}

void ParticleSystemGroup::Play() {
    for (const auto& system : listParticleSystems) {
        system->Object().SetActive(true);
        system->Play();
    }
}
