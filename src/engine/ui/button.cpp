/*
 * Tracks whether a control is pressed or disabled and passes on the player's use of it. Both
 * setters end in AnnounceState, which tells listeners of real changes alone; a click runs onClick
 * after TryUse has announced onUsed.
 */
#include "engine/ui/button.h"

#include "engine/ui/graphic.h"

namespace engine {

void Control::SetInteractable(bool interactable) {
    _interactable = interactable;
    AnnounceState();
}

bool Control::AcceptsInput() const {
    return _interactable && IsActiveAndEnabled() && CanvasGroup::AllowsInteraction(Object());
}

ControlState Control::State() const {
    if (!_interactable) return ControlState::Disabled;
    return _pressed ? ControlState::Pressed : ControlState::Normal;
}

void Control::OnActivated() {
    const auto takesTouches = [](const Ref<Graphic>& graphic) { return graphic->takesTouches; };
    if (std::ranges::none_of(Object().GetAllBelow<Graphic>(), takesTouches)) Object().GetOrAdd<TouchArea>();
}

bool Control::TryUse() {
    if (!AcceptsInput()) return false;
    Raise(onUsed);
    return true;
}

void Control::SetPressed(bool pressed) {
    _pressed = pressed;
    AnnounceState();
}

void Control::AnnounceState() {
    // The announced state is replaced first, so a listener that changes the state again is
    // compared with the new one.
    if (std::exchange(_announced, State()) != State()) Raise(onStateChanged, State());
}

void Button::OnPointerClick(const PointerData&) {
    if (TryUse()) Click();
}

}  // namespace engine
