#pragma once

#include "engine/motion/particles.h"
#include "lobby/leagues/league_emblem.h"

// What the windows that hand something over are decorated with.

// Golden, and turning slowly.
SceneObject& AddRays(SceneObject& parent, float size, Vec2 position = {});
// Two poppers that far left and right of the parent's middle, and a short shower. Nothing plays by itself.
std::vector<Ref<ParticleSystem>> AddConfetti(SceneObject& parent, Vec2 popper);
// One burst to all sides, to about that distance.
ParticleSystem& AddSparkleBurst(SceneObject& parent, float reach, Vec2 position = {});
// The box is the emblem's; the laurels stand round it.
LeagueEmblem AddEmblemInLaurels(SceneObject& parent, const house::Box& box);
// Jumps to that scale and springs back.
void Bump(SceneObject& object, float scale);
