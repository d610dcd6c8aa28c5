#include "round/animations/celebration.h"

#include "ui/house/pieces.h"

ParticleSystem& AddRain(SceneObject& parent, std::vector<Sprite> sprites, float rate) {
    auto& rain = house::AddBox(parent, "Rain", house::Box::Band(160, -120)).Add<ParticleSystem>();
    rain.sprites = std::move(sprites);
    rain.looping = true;
    rain.rate = rate;
    rain.lifetime = {2.8f, 4};
    rain.size = {22, 40};
    rain.speed = {200, 380};
    rain.direction = {250, 290};
    rain.gravity = {0, -30};
    rain.angle = {-30, 30};
    rain.spin = {-140, 140};
    rain.alphaOverLife = {{0, 1}, {0.75f, 1}, {1, 0}};
    return rain;
}

ParticleSystem& AddPopper(SceneObject& parent, Vec2 position, std::vector<Sprite> sprites, int count) {
    auto& popper = house::AddBox(parent, "Popper", {{40, 40}, position}).Add<ParticleSystem>();
    popper.sprites = std::move(sprites);
    popper.burst = count;
    popper.lifetime = {1.3f, 2.1f};
    popper.size = {28, 52};
    popper.speed = {500, 1500};
    popper.direction = {35, 145};
    popper.drag = 2.2f;
    popper.gravity = {0, -620};
    popper.spin = {-260, 260};
    return popper;
}

ParticleSystemGroup& AddFirework(SceneObject& parent, Vec2 position, float size) {
    const float unit = size / 0.4f;  // a group shrinks its systems
    SceneObject& firework = house::AddBox(parent, "Firework", {{}, position});

    auto& bloom = firework.AddChild("Bloom").Add<ParticleSystem>();
    bloom.sprites = {"firework"};
    bloom.burst = 1;
    bloom.size = {unit, unit};
    bloom.lifetime = {1.2f, 1.2f};
    bloom.speed = {0, 0};
    bloom.gravity = {0, -0.1f * unit};
    bloom.angle = {0, 360};
    bloom.sizeOverLife = {{0, 0.1f}, {1, 1, Ease::OutQuart}};

    auto& sparks = firework.AddChild("Sparks").Add<ParticleSystem>();
    sparks.sprites = {"sparkle"};
    sparks.colors = {house::color::GoldLight, house::color::Paper};
    sparks.burst = 14;
    sparks.size = {0.05f * unit, 0.1f * unit};
    sparks.lifetime = {1, 1.6f};
    sparks.speed = {1.2f * unit, 2.2f * unit};
    sparks.drag = 3.2f;
    sparks.gravity = {0, -0.5f * unit};
    return firework.Add<ParticleSystemGroup>();
}

std::vector<Sprite> ConfettiSprites() {
    return {"confetti_1", "confetti_2", "confetti_3", "confetti_4", "confetti_5", "confetti_6"};
}

void PlayInWaves(std::vector<Ref<ParticleSystemGroup>> groups, float seconds, float jitter) {
    RandomSource& random = Random::Cosmetic();
    random.Shuffle(groups);
    for (int k = 0; k < std::ssize(groups); ++k) {
        const Vec2 shift(random.Range(-jitter, jitter), random.Range(-jitter, jitter));
        const float delay = seconds / std::ssize(groups) * k * random.Range(0.8f, 1.2f);
        Timers::After(groups[k].Get(), delay, [group = groups[k], shift] {
            group->Object().SetAnchoredPosition(group->Object().AnchoredPosition() + shift);
            group->Play();
        });
    }
}

std::vector<Ref<ParticleSystemGroup>> SetUpParticleGroups(const SceneObject& object) {
    const auto groups = object.GetAllBelow<ParticleSystemGroup>(Among::All);
    for (const auto& group : groups) group->Setup();
    return groups;
}
