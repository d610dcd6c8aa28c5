#pragma once

#include "engine/core.h"

// The box in which a 3D object can be touched, while this is enabled.
struct BoxCollider : Component {
    Vec3 center, size{1, 1, 1};
};

// Receives the touches on a 3D object.
class TouchInputObject : public Component {
public:
    explicit TouchInputObject(Ref<BoxCollider> collider) : inputCollider(std::move(collider)) {}

    static constexpr float HoldDistanceFromCamera() { return 20; }

    // Only where 3D cards are shown.
    void EnableTouch(bool enable);

    Event<Vec3> onEnter, onExit, onDown, onStay, onUp;

private:
    Ref<BoxCollider> inputCollider;
};
