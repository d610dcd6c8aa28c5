#include "lobby/medals/medal_animations.h"

#include "table/game_hearts_manager.h"
#include "ui/statemachine/ui_events.h"

AddAnimationDialogUIController& AddAnimationDialogUIController::SetupAnimation(Callback completionCallback) {
    _completionCallback.Add(nullptr, std::move(completionCallback));
    return *this;
}

std::shared_ptr<WaitObject> AddAnimationDialogUIController::ShowPopup() {
    _completionCallback.InvokeOnce();
    return nullptr;
}

void AddMedalAnimationInGameDialog::Show(const Callback& completionHandler) {
    completionHandler();
    const auto table = GameHeartsManager::Instance();
    if (!table) return;
    Timers::After(table.Get(), 0.5f, [table] {
        table->SetActiveMenuBtn(true);
        Hearts::NotificationManager::PostEventNotification(UIEvents::AddMedalAnimationFinished, table.Get(),
                                                           AddMedalAnimationFinishedEventArgs::Instance());
    });
}
