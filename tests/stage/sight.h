#pragma once

#include "engine/core.h"

// What a player can read and reach on the screen.
namespace sight {

// All of one label, without its tags and with spaces for its line breaks.
struct Writing {
    std::string text;
    Ref<SceneObject> object;
};

// Back to front, also those that something else is drawn over.
std::vector<Writing> Writings();

// Whether the object that a tap on this one is meant for would answer it.
bool AcceptsTap(const Ref<SceneObject>& object);
// A point on the object, or on one of its graphics, where a finger reaches it; the middle is tried first.
std::optional<Vec2> FreePoint(SceneObject& object);

}  // namespace sight
