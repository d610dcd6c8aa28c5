/*
 * Keeps a value between 0 and 1 and shows it through the anchors of a fill and a knob. A press or
 * drag goes through Follow to SetValue, which places the parts before it tells the handlers.
 */
#include "engine/ui/slider.h"

namespace engine {

void Slider::SetParts(Ref<SceneObject> fill, Ref<SceneObject> knob) {
    _fill = std::move(fill);
    _knob = std::move(knob);
    SetEnabled(bool(_knob));  // a mere bar leaves the pointer to the list or button that it is part of
    PlaceParts();
}

void Slider::SetValue(float value) {
    // NaN equals nothing, itself included, so it would count as a change on every call.
    value = std::isnan(value) ? 0 : Clamp01(value);
    if (std::exchange(_value, value) == value) return;
    PlaceParts();
    Raise(onValueChanged, value);
}

void Slider::OnPointerDown(const PointerData& pointer) {
    Control::OnPointerDown(pointer);
    if (TryUse()) Follow(pointer);
}

void Slider::Follow(const PointerData& pointer) {
    if (!_knob || !AcceptsInput()) return;
    const SceneObject& track = *_knob->Parent();
    // Measured on the knob's parent, whose fractions the anchors are: on a track from -100 to 100,
    // a press at 50 gives 0.75.
    SetValue(InverseLerp(track.LocalRect().min.x, track.LocalRect().max.x, track.FromScreen(pointer.position).x));
}

void Slider::PlaceParts() {
    if (_fill) _fill->SetAnchors({0, _fill->AnchorMin().y}, {_value, _fill->AnchorMax().y});
    if (_knob) _knob->SetAnchors({_value, _knob->AnchorMin().y}, {_value, _knob->AnchorMax().y});
}

}  // namespace engine
