#include "engine/motion/particles.h"

#include "engine/core/random.h"
#include "engine/motion/idle.h"

namespace engine {
namespace {

float Any(ParticleSystem::Range range) { return Random::Cosmetic().Range(range.least, range.most); }
int AnyIndex(std::size_t count) { return Random::Cosmetic().Range(0, static_cast<int>(count)); }

}  // namespace

void ParticleSystem::Play(bool withChildren) {
    if (withChildren) {
        for (const auto& system : Object().GetAllBelow<ParticleSystem>()) system->Play(false);
    } else if (IsActiveAndEnabled()) {
        if (looping) Idle::Wake();
        _emitting = true;
        _elapsed = _owed = 0;
        Emit(burst);
    }
}

void ParticleSystem::Emit(int count) {
    const Rect area = Object().LocalRect();
    for (count = std::min(count, maxParticles - static_cast<int>(_particles.size())); count > 0; --count) {
        const float heading = Radians(Any(direction)), life = Any(lifetime);
        _particles.push_back({
            .position = area.At(Vec2{Any({0, 1}), Any({0, 1})}),
            .velocity = Vec2(std::cos(heading), std::sin(heading)) * Any(speed),
            .remainingLifetime = life,
            .lifetime = life,
            .size = Any(size),
            .angle = Any(angle),
            .spin = Any(spin),
            .color = colors.empty() ? Color() : colors[AnyIndex(colors.size())],
            .picture = AnyIndex(sprites.size()),
        });
    }
}

void ParticleSystem::SetSortingOrder(int order) {
    Ref<Canvas> canvas = Object().Get<Canvas>();
    if (!canvas) canvas = Object().Add<Canvas>(Canvas::Nested);
    canvas->overrideSorting = true;
    canvas->sortingOrder = order;
}

void ParticleSystem::OnActivated() {
    if (playOnActivation) Play(false);
}

void ParticleSystem::OnDeactivated() {
    Stop();
    _particles.clear();
}

void ParticleSystem::OnFrame() {
    Age(Clock::DeltaTime());
    if (_emitting && !(looping && Idle::IsResting())) Run(Clock::DeltaTime());
}

void ParticleSystem::Age(float seconds) {
    const float kept = std::exp(-drag * seconds);
    for (Particle& particle : _particles) {
        particle.remainingLifetime -= seconds;
        particle.velocity = particle.velocity * kept + gravity * seconds;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.remainingLifetime <= 0; });
}

void ParticleSystem::Run(float seconds) {
    // After a stall, no more are owed than would still be alive.
    _owed += rate * std::min(seconds, looping ? lifetime.most : duration - _elapsed);
    const int due = static_cast<int>(_owed);
    _owed -= due;
    Emit(due);

    _elapsed += seconds;
    if (_elapsed < duration) return;
    _elapsed = 0;
    _emitting = looping;
    if (looping) Emit(burst);
}

void ParticleSystem::Draw(Painter& painter) {
    for (const Particle& particle : _particles) {
        const float age = InverseLerp(particle.lifetime, 0, particle.remainingLifetime);
        const float height = particle.size * sizeOverLife.Evaluate(age);
        const Color tint = particle.color.WithAlpha(particle.color.a * alphaOverLife.Evaluate(age));
        if (particle.picture >= std::ssize(sprites)) {
            painter.Quad(nullptr, Rect::Around(particle.position, {height, height}), Painter::kWhole, tint);
            continue;
        }
        const Sprite& sprite = sprites[particle.picture];
        const Vec2 natural = sprite.Size();
        if (natural.y > 0)
            painter.TurnedPicture(sprite, particle.position, natural * (height / natural.y), particle.angle, tint);
    }
}

void Trail::OnLateFrame() {
    constexpr float kLeastStep = 2;
    const double now = Clock::GameTime();
    // The newest stays, as the place where the next move begins.
    while (_points.size() > 1 && now - _points.front().time > time) _points.erase(_points.begin());

    const Vec2 here = Object().WorldPosition().XY();
    if (_points.empty() || (here - _points.back().world).Length() >= kLeastStep) {
        _points.push_back({here, now});
    } else if (_points.size() == 1) {
        _points.back().time = now;
    }
}

// Three vertices across: the colour in the middle, fading to nothing at both edges.
void Trail::Draw(Painter& painter) {
    const int count = static_cast<int>(_points.size());
    if (count < 2) return;
    const Matrix toLocal = Object().LocalToWorld().Inverse();
    _vertices.clear();
    _indices.clear();
    for (int i = 0; i < count; ++i) {
        const float age = InverseLerp(0, time, static_cast<float>(Clock::GameTime() - _points[i].time));
        const Vec2 along = (_points[std::min(i + 1, count - 1)].world - _points[std::max(i - 1, 0)].world).Normalized();
        const Vec2 aside = Vec2(-along.y, along.x) * (Lerp(startWidth, endWidth, age) / 2);
        const Color tint = Lerp(startColor, endColor, age);
        for (const float side : {-1.0f, 0.0f, 1.0f})
            _vertices.push_back(
                {toLocal.Point(_points[i].world + aside * side).XY(), side == 0 ? tint : tint.WithAlpha(0)});
        if (i == 0) continue;
        for (const int v : {3 * i, 3 * i + 1}) _indices.insert(_indices.end(), {v - 3, v - 2, v, v - 2, v + 1, v});
    }
    painter.Triangles(nullptr, _vertices, _indices);
}

}  // namespace engine
