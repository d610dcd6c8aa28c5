#pragma once

#include "engine/core.h"

namespace engine {
class Camera;
}

// Hands out ever higher sorting orders, so that what opened last is drawn on top.
class LayerOrderTracker {
public:
    static int NextOrderInLayer() { return ++*lastOrderInLayer; }
    // Gives the object's canvas the next order and that camera, or else the main one, and makes it the last sibling.
    static void BringToFront(SceneObject& object, Ref<Camera> camera = nullptr);

private:
    static inline Global<int> lastOrderInLayer{100};
};
