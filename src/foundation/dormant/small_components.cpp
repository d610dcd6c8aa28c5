#include "foundation/dormant/small_components.h"

#include <numeric>

#include "engine/motion/idle.h"
#include "engine/motion/tween.h"
#include "engine/ui/label.h"

void BillboardRotator::OnFrame() {
    const Vec3 toCamera = mainCamera->Object().WorldPosition() - Object().WorldPosition();
    Object().SetLocalRotation(Quat::LookRotation(toCamera));
}

void TurnAnimation::OnFrame() {
    Object().SetLocalRotation(
        Quat::Euler(Object().LocalRotation().EulerAngles() + Vec3(0, 0, speed * Clock::DeltaTime() * Idle::Pace())));
}

void RotateAnimation::OnFrame() {
    rotation += speed * (Clock::DeltaTime() * Idle::Pace());
    Object().SetLocalRotation(Quat::Euler(rotation));
}

void VacillationAnimation::OnCreated() {
    Tween::Sequence(this)
        .Wait(Random::Cosmetic().Range(_animationInterval.x, _animationInterval.y))
        .Append(Tween::TurnBy(Object(), _turnAngle, _animationTime))
        .Append(Tween::TurnBy(Object(), -2 * _turnAngle, 2 * _animationTime))
        .Append(Tween::TurnBy(Object(), _turnAngle, _animationTime))
        .Forever();
}

int FpsCounter::AverageFPS() const {
    return static_cast<int>(std::accumulate(_fpsBuffer.begin(), _fpsBuffer.end(), 0LL) / std::ssize(_fpsBuffer));
}

void FpsCounter::OnFrame() {
    const float seconds = Clock::DeltaTime(TimeBase::Real);
    if (seconds < 1e-6f) return;
    _fpsBuffer[_fpsBufferIndex] = static_cast<int>(1 / seconds);
    _fpsBufferIndex = (_fpsBufferIndex + 1) % _fpsBuffer.size();
}

void FpsDisplay::Display(Label& label, int fps) {
    const int shown = std::clamp(fps, 0, 99);
    const char digits[] = {static_cast<char>('0' + shown / 10), static_cast<char>('0' + shown % 10)};
    label.SetText({digits, 2});
}
