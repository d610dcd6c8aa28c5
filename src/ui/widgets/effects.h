#pragma once

#include "engine/core.h"
#include "engine/motion/particles.h"
#include "engine/ui/image.h"

// Makes the particles of its object's system fly, near the end of their lives, to where the target was at first.
class ParticleMoveToPosition : public Component {
public:
    void SetTargetTransform(Ref<SceneObject> target) { Target = std::move(target); }
    // The same as a routine, for the particles that are there when it starts.
    Routine StartParticleRotine();
    void StartParticle() {}

    void OnFirstFrame() override;
    void OnFrame() override { Steer(kMostParticles); }

    Ref<SceneObject> Target;
    float speed = 2;  // the share of the remaining way that is covered in a second
    float delay = 0;  // a particle flies once it has less than this to live

private:
    static constexpr std::size_t kMostParticles = 50;

    std::span<Particle> Particles(std::size_t most);
    void Steer(std::size_t most);

    Ref<ParticleSystem> system;
    std::optional<Vec3> destPosition;  // in the world
};

// Draws its object's particles above everything opened so far.
class BringParticleToFront : public Component {
public:
    void OnFirstFrame() override;
};

// The same for any system, on activation or when an animation asks for it.
class SetParticleOrder : public Component {
public:
    void SetOrder();
    void PlayParticle() { targetParticleSystem->Play(); }

    void OnCreated() override;
    void OnActivated() override;

    Ref<ParticleSystem> targetParticleSystem;
    bool setOnEnabled = false;
};

// Multiplies its object's scale by a curve over progress 0 to 1; it may as well grow.
class ShrinkAnimation : public Component {
public:
    void StartAnimation();
    bool AnimationUpdate(float seconds);  // false once it is over
    void SetProgress(float progress) { Object().SetLocalScale(initialScale * curve.Evaluate(progress)); }
    void EndAnimation();

    void OnFirstFrame() override { StartAnimation(); }
    void OnFrame() override { AnimationUpdate(Clock::DeltaTime()); }

    float duration = 2;
    Curve curve;
    bool loop = false;

private:
    float remainingTime = 0;
    Vec3 initialScale{1, 1, 1};
};

// Fades an image in, to almost opaque.
class FaderActive : public Component {
public:
    void OnFirstFrame() override;

    Ref<Image> faderImage;
};
