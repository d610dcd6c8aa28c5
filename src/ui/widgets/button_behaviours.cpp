/*
 * Small components that decide when a button can be clicked or seen, and when its click is passed
 * on. The click listeners subscribe once, at creation or at the first frame, and answer by
 * changing the button, raising an event of their own or starting a delay. The last two only switch
 * objects on and off, from a state set by code or from the popup event.
 */
#include "ui/widgets/button_behaviours.h"

#include "engine/ui/button.h"
#include "ui/dialogs/popup_manager.h"

void DisableButtonOnClick::OnFirstFrame() {
    Object().Get<Button>()->onClick.Add(this, &DisableButtonOnClick::HandleClick);
}

void DisableButtonOnClick::OnActivated() { Object().Get<Button>()->SetInteractable(true); }

void DisableButtonOnClick::HandleClick() {
    Object().Get<Button>()->SetInteractable(false);
    // Another listener to the same click may have switched this object off by now. Then no wait is
    // started, and OnActivated gives the button back.
    if (reEnableAfterSeconds > 0 && IsActiveAndEnabled()) StartRoutine(EnableLater());
}

Routine DisableButtonOnClick::EnableLater() {
    co_await Seconds{reEnableAfterSeconds};
    Object().Get<Button>()->SetInteractable(true);
}

void DismissButton::OnCreated() {
    _container->SetActive(false);
    _button->onClick.Add(this, [this] { Click.Invoke(); });
}

void DismissButton::OnFirstFrame() {
    if (_delayForShow > 0) {
        _delayAwaiter = StartRoutine(ShowLater());
    } else {
        ForceShow();
    }
}

Routine DismissButton::ShowLater() {
    co_await Seconds{_delayForShow};
    ForceShow();
}

void DismissButton::ForceShow() {
    // An early call from outside ends the wait, which would otherwise show the container a second
    // time.
    std::exchange(_delayAwaiter, {}).Stop();
    _container->SetActive(true);
}

void DelayedOnClicked::OnFirstFrame() { Object().Get<Button>()->onClick.Add(this, &DelayedOnClicked::HandleClick); }

void DelayedOnClicked::HandleClick() {
    if (std::exchange(waiting, true)) return;
    Timers::After(this, delay, [this] {
        // `waiting` falls only after the listeners have run, so a click that one of them causes is
        // dropped too.
        m_OnClick.InvokeGuarded("a delayed click");
        waiting = false;
    });
}

void FreeButton::SetState(State state) {
    // Initialized has no face: until the first change the faces stay as they were, and a return to
    // it hides them all.
    if (std::exchange(m_state, state) != state) StateUpdated();
}

void FreeButton::StateUpdated() {
    const std::pair<Ref<SceneObject>, State> faces[] = {{disabled, State::Disabled},
                                                        {activated, State::Activated},
                                                        {available, State::Available},
                                                        {notAvailable, State::Unavailable}};
    for (const auto& [face, state] : faces)
        if (face) face->SetActive(state == m_state);
}

void PopupManagerHideObject::SetPlayNowBtnState(bool popupsActive) {
    for (const auto& object : hideObjects)
        if (object) object->SetActive(!popupsActive);
}

void PopupManagerHideObject::OnActivated() {
    PopupManager::OnPopupActive->Add(this, &PopupManagerHideObject::SetPlayNowBtnState);
}

void PopupManagerHideObject::OnDeactivated() { PopupManager::OnPopupActive->RemoveOwner(this); }
