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

    void OnTouchEnter(Vec3 location) const { onEnter.Invoke(location); }
    void OnTouchExit(Vec3 location) const { onExit.Invoke(location); }
    void OnTouchDown(Vec3 location) const { onDown.Invoke(location); }
    void OnTouchStay(Vec3 location) const { onStay.Invoke(location); }
    void OnTouchUp(Vec3 location) const { onUp.Invoke(location); }

    Event<Vec3> onEnter, onExit, onDown, onStay, onUp;

private:
    Ref<BoxCollider> inputCollider;
};
