/*
 * Switches a toggle on or off and, within a group, switches off the one chosen before. All changes
 * pass through Set, which does nothing if the state is the same.
 */
#include "engine/ui/toggle.h"

namespace engine {

// Set doesn't clear the group's entry when a toggle goes off, so the state is checked here.
Ref<Toggle> ToggleGroup::Chosen() const { return _chosen && _chosen->IsOn() ? _chosen : nullptr; }

void Toggle::SetOn(bool on) { Set(on, true); }
void Toggle::SetOnWithoutNotify(bool on) { Set(on, false); }

void Toggle::SetGroup(Ref<ToggleGroup> group) {
    if (_group && _group->_chosen.Get() == this) _group->_chosen = nullptr;
    _group = std::move(group);
    if (_on) BecomeChosen(true);
}

void Toggle::OnPointerClick(const PointerData&) {
    if (TryUse()) SetOn(_group || !_on);
}

void Toggle::Set(bool on, bool notify) {
    if (std::exchange(_on, on) == on) return;
    if (on) BecomeChosen(notify);
    Raise(onShownChanged, _on);
    if (notify) Raise(onValueChanged, _on);
}

void Toggle::BecomeChosen(bool notify) {
    if (!_group) return;
    const Ref<Toggle> before = std::exchange(_group->_chosen, this);
    // Switching off never reaches BecomeChosen, so this goes no deeper.
    if (before && before.Get() != this) before->Set(false, notify);
}

}  // namespace engine
