#pragma once

#include <span>
#include <vector>

#include "engine/motion/curve.h"
#include "engine/ui/graphic.h"

namespace engine {

// In the local units of its system.
struct Particle {
    Vec2 position, velocity;
    float remainingLifetime, lifetime;
    float size, angle, spin;
    Color color;
    int picture;
};

// Small pictures that are born anywhere in its object's rectangle, fly, and fade; on game time. Deactivation clears it.
class ParticleSystem : public Graphic {
public:
    // Each particle draws its own value.
    struct Range {
        float least, most;
    };

    // Begins a run: the burst now, then the rate for the duration. Does nothing while inactive.
    void Play(bool withChildren = true);
    // Those that are in the air live on.
    void Stop() { _emitting = false; }
    void Emit(int count);
    bool IsPlaying() const { return _emitting || !_particles.empty(); }

    // The living ones, oldest first. They may be steered.
    std::span<Particle> Particles() { return _particles; }
    // Lifts it out of its canvas to that place in the drawing order.
    void SetSortingOrder(int order);

    void OnActivated() override;
    void OnDeactivated() override;
    void OnFrame() override;
    void Draw(Painter& painter) override;

    bool playOnActivation = false, looping = false;
    float duration = 1;
    int burst = 0;
    float rate = 0;  // a second
    int maxParticles = 300;

    std::vector<Sprite> sprites;  // each particle takes one of these, and one of the colours
    std::vector<Color> colors;
    Range lifetime{0.7f, 1.1f}, size{24, 48};  // size is the picture's height
    Range speed{150, 400}, direction{0, 360}, angle{0, 0}, spin{0, 0};
    Vec2 gravity;
    float drag = 0;  // the speed falls to 1/e in 1/drag seconds
    // Over the share of its life that has passed.
    Curve sizeOverLife = Curve::Constant(1);
    Curve alphaOverLife{{0, 0}, {0.1f, 1}, {0.6f, 1}, {1, 0}};

private:
    void Age(float seconds);
    void Run(float seconds);

    std::vector<Particle> _particles;
    float _elapsed = 0, _owed = 0;
    bool _emitting = false;
};

// A ribbon along the way that its object has come in the last moments. Deactivation clears it.
class Trail : public Graphic {
public:
    void Clear() { _points.clear(); }

    void OnDeactivated() override { Clear(); }
    void OnLateFrame() override;
    void Draw(Painter& painter) override;

    float time = 0.3f;
    float startWidth = 24, endWidth = 0;  // at the object and at the tail, in world units
    Color startColor, endColor = Color().WithAlpha(0);

private:
    struct Point {
        Vec2 world;
        double time;
    };

    std::vector<Point> _points;  // oldest first
    std::vector<Vertex> _vertices;
    std::vector<int> _indices;
};

}  // namespace engine
