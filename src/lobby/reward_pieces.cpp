/*
 * Builds the decorations for reward windows: rays, confetti, sparkles, laurels and a bounce. Each
 * function hangs its pieces below the given parent and returns them for the caller to place or
 * play, except Bump, which animates an object that exists already.
 */
#include "lobby/reward_pieces.h"

#include "engine/motion/tween.h"
#include "round/animations/celebration.h"

using namespace house;

SceneObject& AddRays(SceneObject& parent, float size, Vec2 position) {
    SceneObject& holder = AddBox(parent, "Rays", {{size, size}, position});
    Image& rays = AddPicture(holder, "rays", Box::Fill(), Color::Hex(0xFFB850, 0.8f));
    rays.additive = true;
    // The picture spins inside the holder, so the caller can move or scale the holder freely.
    // Linear easing keeps the speed even from one turn to the next.
    Tween::Spin(rays.Object(), -360, 10).With(Ease::Linear).Forever().InRealTime();
    return holder;
}

std::vector<Ref<ParticleSystem>> AddConfetti(SceneObject& parent, Vec2 popper) {
    ParticleSystem& left = AddPopper(parent, {-popper.x, popper.y}, ConfettiSprites(), 44);
    ParticleSystem& right = AddPopper(parent, popper, ConfettiSprites(), 44);
    left.direction = {75, 150};
    // Mirrors the left popper's range: 180 - 150 = 30 and 180 - 75 = 105.
    right.direction = {30, 105};
    left.speed = right.speed = {600, 1900};
    ParticleSystem& shower = AddRain(parent, ConfettiSprites(), 24);
    shower.looping = false;
    shower.duration = 3;
    return {left, right, shower};
}

ParticleSystem& AddSparkleBurst(SceneObject& parent, float reach, Vec2 position) {
    auto& burst = AddBox(parent, "Sparkles", {{}, position}).Add<ParticleSystem>();
    burst.sprites = {"sparkle"};
    burst.colors = {color::GoldLight, color::Paper};
    burst.burst = 16;
    // Size and speed grow with the reach: 100 gives sizes from 20 to 40 and speeds from 300 to
    // 550.
    burst.size = {12 + 0.08f * reach, 24 + 0.16f * reach};
    burst.lifetime = {0.5f, 1};
    burst.drag = 5;
    burst.speed = {3 * reach, 5.5f * reach};
    burst.sizeOverLife = {{0, 1}, {1, 0.3f, Ease::InQuad}};
    return burst;
}

LeagueEmblem AddEmblemInLaurels(SceneObject& parent, const Box& box) {
    // Only the width counts for the laurels: 200 makes each 118 by 220, set 88 to its side and 16
    // down.
    const float size = box.size.x;
    SceneObject& wreath = AddBox(parent, "Wreath", box);
    AddPicture(wreath, "laurel_left", {Vec2(0.59f, 1.1f) * size, Vec2(-0.44f, -0.08f) * size});
    AddPicture(wreath, "laurel_right", {Vec2(0.59f, 1.1f) * size, Vec2(0.44f, -0.08f) * size});
    return LeagueEmblem::AddTo(wreath, {box.size});
}

// Ends at scale 1 whatever the object had before. OutBack runs a little past 1 before it settles.
void Bump(SceneObject& object, float scale) {
    object.SetScale(scale);
    Tween::Scale(object, 1, 0.35f).With(Ease::OutBack).InRealTime();
}
