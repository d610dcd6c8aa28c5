#pragma once

#include "engine/input/input.h"

namespace engine {

enum class ControlState { Normal, Pressed, Disabled };

// Something that the player works with the pointer. Unless a graphic on its object or below takes touches, its own
// rectangle does. It draws nothing: whoever gives it a look listens to it.
class Control : public Component, public IPointerPressHandler {
public:
    // Not interactable: it looks disabled, and swallows taps. With the component disabled instead, it keeps its look,
    // and taps go on to its parents.
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    // Active, enabled and interactable, in no group that forbids it.
    bool AcceptsInput() const;
    ControlState State() const;

    Event<ControlState> onStateChanged;
    // The player, not code, has used it; comes before the effect. For its sound.
    Event<> onUsed;

    void OnActivated() override;
    void OnDeactivated() override { SetPressed(false); }
    void OnPointerDown(const PointerData&) override { SetPressed(AcceptsInput()); }
    void OnPointerUp(const PointerData&) override { SetPressed(false); }

protected:
    // What a listener throws is logged with this object's path, and the next one runs.
    template <class... Args>
    void Raise(const Event<Args...>& event, std::type_identity_t<Args>... args) const {
        event.InvokeGuarded("a listener of " + Object().Path(), args...);
    }
    // Announces onUsed, if the control accepts input.
    bool TryUse();

private:
    void SetPressed(bool pressed);
    void AnnounceState();

    bool _interactable = true, _pressed = false;
    ControlState _announced = ControlState::Normal;
};

class Button : public Control, public IPointerClickHandler {
public:
    // Listeners may remove themselves or destroy the button.
    Event<> onClick;

    // Runs the listeners, whether the player could tap it or not.
    void Click() { Raise(onClick); }

    void OnPointerClick(const PointerData&) override;
};

}  // namespace engine
