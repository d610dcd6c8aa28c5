/*
 * Moves particles, draws them on top and animates scale and opacity, mostly from the frame
 * callbacks. The particle components that come to the front share one counter with the canvases,
 * so the order in which they ask decides who is above. The scale animation keeps its base scale
 * and remaining time between frames.
 */
#include "ui/widgets/effects.h"

#include "engine/motion/tween.h"
#include "ui/widgets/layer_order_tracker.h"

void ParticleMoveToPosition::OnFirstFrame() {
    // Read once: a target that is set or moved after this frame changes nothing, and without one
    // the particles are left alone.
    if (Target) destPosition = Target->WorldPosition();
}

Routine ParticleMoveToPosition::StartParticleRotine() {
    // The count is fixed here, at 50 or fewer, but the loop runs until the system has no particles
    // left.
    const std::size_t count = Particles(kMostParticles).size();
    while (!Particles(kMostParticles).empty()) {
        Steer(count);
        co_await NextFrame{};
    }
}

std::span<Particle> ParticleMoveToPosition::Particles(std::size_t most) {
    if (!system) system = Object().Get<ParticleSystem>();
    const std::span<Particle> all = system->Particles();
    return all.first(std::min(most, all.size()));
}

void ParticleMoveToPosition::Steer(std::size_t most) {
    if (!destPosition) return;
    const Vec2 destination = Object().FromWorld(*destPosition).XY();
    // At speed 2 a frame of 0.02 seconds covers 0.04 of the way. The clamp makes a frame longer
    // than half a second land on the destination instead of passing it.
    const float share = Clamp01(Clock::DeltaTime() * speed);
    for (Particle& particle : Particles(most))
        if (particle.remainingLifetime < delay && (particle.position - destination).Length() > 0.1f)
            particle.position = Lerp(particle.position, destination, share);
}

void BringParticleToFront::OnFirstFrame() {
    Object().Get<ParticleSystem>()->SetSortingOrder(LayerOrderTracker::NextOrderInLayer());
}

void SetParticleOrder::SetOrder() { targetParticleSystem->SetSortingOrder(LayerOrderTracker::NextOrderInLayer()); }

void SetParticleOrder::OnCreated() {
    Expose("SetOrder", &SetParticleOrder::SetOrder);
    Expose("PlayParticle", &SetParticleOrder::PlayParticle);
}

void SetParticleOrder::OnActivated() {
    if (setOnEnabled) SetOrder();
}

void ShrinkAnimation::StartAnimation() {
    // The curve multiplies the scale found here, so a start midway takes the already scaled size
    // as its base.
    initialScale = Object().LocalScale();
    remainingTime = duration;
}

bool ShrinkAnimation::AnimationUpdate(float seconds) {
    if (remainingTime >= 0) {
        remainingTime -= seconds;
        // The last step usually overshoots: with 0.01 left and a frame of 0.02 the progress would
        // be 1.005, and the clamp ends it on exactly 1. A duration of 0 goes straight to the end
        // without a division.
        SetProgress(duration > 0 ? Clamp01(1 - remainingTime / duration) : 1);
        return true;
    }
    if (!loop) return false;
    SetProgress(0);
    remainingTime = duration;
    return true;
}

void ShrinkAnimation::EndAnimation() {
    remainingTime = 0;
    Object().SetLocalScale(initialScale);
}

void FaderActive::OnFirstFrame() { Tween::Fade(Ref<Graphic>(faderImage), 0.98f, 0.25f); }
