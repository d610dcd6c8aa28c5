#pragma once

#include "engine/ui/button.h"

namespace engine {

// A value from 0 at its left edge to 1 at its right. Without a knob it is a bar that only shows the value.
class Slider : public Control, public IDragHandler {
public:
    // The fill's right anchor and the knob's anchors follow the value, each within its own parent.
    void SetParts(Ref<SceneObject> fill, Ref<SceneObject> knob = nullptr);
    Ref<SceneObject> Fill() const { return _fill; }

    float Value() const { return _value; }
    void SetValue(float value);  // clamped

    Event<float> onValueChanged;

    void OnPointerDown(const PointerData& pointer) override;
    void OnDrag(const PointerData& pointer) override { Follow(pointer); }

private:
    void Follow(const PointerData& pointer);
    void PlaceParts();

    Ref<SceneObject> _fill, _knob;
    float _value = 0;
};

}  // namespace engine
