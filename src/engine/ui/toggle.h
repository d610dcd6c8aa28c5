#pragma once

#include "engine/ui/button.h"

namespace engine {

class Toggle;

// At most one of its toggles is on, and a tap doesn't switch that one off.
class ToggleGroup : public Component {
public:
    Ref<Toggle> Chosen() const;

private:
    friend class Toggle;
    Ref<Toggle> _chosen;
};

class Toggle : public Control, public IPointerClickHandler {
public:
    bool IsOn() const { return _on; }
    void SetOn(bool on);
    void SetOnWithoutNotify(bool on);
    // A toggle that is on when it joins takes the place of the group's chosen one.
    void SetGroup(Ref<ToggleGroup> group);

    Event<bool> onValueChanged;  // by the player or by SetOn
    Event<bool> onShownChanged;  // every change, for the look

    void OnPointerClick(const PointerData&) override;

private:
    void Set(bool on, bool notify);
    void BecomeChosen(bool notify);

    Ref<ToggleGroup> _group;
    bool _on = false;
};

}  // namespace engine
