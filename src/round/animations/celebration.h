#pragma once

#include "engine/motion/particles.h"
#include "round/animations/sparkles.h"

// The confetti and fireworks of a game's end. Each function adds one child to `parent`; nothing plays by itself.

// Falls from above the parent's whole width, for as long as it is active.
ParticleSystem& AddRain(SceneObject& parent, std::vector<Sprite> sprites, float rate);
// One shot, thrown up and falling back.
ParticleSystem& AddPopper(SceneObject& parent, Vec2 position, std::vector<Sprite> sprites, int count);
ParticleSystemGroup& AddFirework(SceneObject& parent, Vec2 position, float size);
std::vector<Sprite> ConfettiSprites();

// Lets each group go off once, in a random order, spread over about that many real seconds. Each is first moved by up
// to `jitter` along both axes.
void PlayInWaves(std::vector<Ref<ParticleSystemGroup>> groups, float seconds, float jitter = 0);
// Those below the object, inactive ones too, ready to be played.
std::vector<Ref<ParticleSystemGroup>> SetUpParticleGroups(const SceneObject& object);
