#pragma once

#include "engine/core.h"

namespace engine {
class Button;
}

// Beside a button, which a click makes non-interactable: for that long or, with 0, until the next activation.
class DisableButtonOnClick : public Component {
public:
    float reEnableAfterSeconds = 0;

    void OnFirstFrame() override;
    void OnActivated() override;

private:
    void HandleClick();
    Routine EnableLater();
};

// A close button that shows only after a delay.
class DismissButton : public Component {
public:
    DismissButton(Ref<Button> button, Ref<SceneObject> container, float delayForShow)
        : _button(std::move(button)), _container(std::move(container)), _delayForShow(delayForShow) {}

    void ForceShow();

    void OnCreated() override;
    void OnFirstFrame() override;

    Event<> Click;

private:
    Routine ShowLater();

    Ref<Button> _button;
    Ref<SceneObject> _container;
    float _delayForShow;
    RoutineHandle _delayAwaiter;
};

// Beside a button: passes its click on after a delay in real time, and drops the clicks in between.
class DelayedOnClicked : public Component {
public:
    float delay = 1;
    Event<> m_OnClick;

    void OnFirstFrame() override;

private:
    void HandleClick();

    bool waiting = false;
};

// Shows the face of its state, and no other. Any face may be absent.
class FreeButton : public Component {
public:
    enum class State { Initialized, Disabled, Activated, Available, Unavailable };

    State state() const { return m_state; }
    void SetState(State state);

    Ref<SceneObject> disabled, activated, available, notAvailable;

private:
    void StateUpdated();

    State m_state = State::Initialized;
};

// Hides its objects while the popup queue runs.
class PopupManagerHideObject : public Component {
public:
    void SetPlayNowBtnState(bool popupsActive);

    void OnActivated() override;
    void OnDeactivated() override;

    std::vector<Ref<SceneObject>> hideObjects;
};
