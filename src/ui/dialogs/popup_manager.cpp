#include "ui/dialogs/popup_manager.h"

#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"

PopupManager::PopupManager() {
    _instance = this;
    LogUtils::Log("Initialize PopupManager", "red");
}

bool PopupManager::IsAnyPopupInQueue() { return Instance() && Instance()->GetInQueuePopupsCount<IUIPopup>() > 0; }

void PopupManager::ShowPopupWithPreviousClosing(Ref<IUIPopup> popup) {
    Instance()->ShowPopupWithClosePrevious(std::move(popup));
}

void PopupManager::PostBeginShowPopupNotification() { NotificationManager::PostNotification(BeginShowPopups); }

void PopupManager::PostEndShowPopupNotification() {
    if (_isNeedToPostScrollEndEvent) NotificationManager::PostNotification(EndShowPopups);
}

void PopupManager::SetPopupAtFirst(Ref<IUIPopup> popup) {
    if (popup) _queuePopupList.push_front(std::move(popup));
}

void PopupManager::ShowPopup(Ref<IUIPopup> popup) {
    if (!popup) return;
    _queuePopupList.push_back(std::move(popup));
    if (!_isActivePopupQueue) StartQueuePopup();
}

void PopupManager::SetPopupWaitList(Ref<IUIPopup> popup) {
    if (!popup || (_currentMainPriorityLevel != 0 && !_queuePopupList.empty())) return;
    CheckForMainPriority(*popup);
    _queuePopupList.push_back(std::move(popup));
}

void PopupManager::ShowPopupWithClosePrevious(Ref<IUIPopup> popup) {
    if (!popup) return;
    CheckForMainPriority(*popup);
    StopQueuePopup();
    SetPopupAtFirst(std::move(popup));
    if (const Ref<IUIPopup> previous = _currentPopup) Guard("closing a popup", [&] { previous->ClosePopup(); });
    // Closing may have queued another popup, and so have started the run already.
    if (!_isActivePopupQueue) StartQueuePopup();
}

void PopupManager::StartQueuePopup() { RoutineHost::Instance().StartRoutine(RunQueue(_run)); }

void PopupManager::StopQueuePopup() {
    ++_run;
    _isActivePopupQueue = false;
}

void PopupManager::CheckForMainPriority(const IUIPopup& popup) {
    if (!popup.IsMainPriority() || popup.GetPriority() <= _currentMainPriorityLevel) return;
    _currentMainPriorityLevel = popup.GetPriority();
    _queuePopupList.clear();
}

Routine PopupManager::RunQueue(unsigned run) {
    _isActivePopupQueue = true;
    OnPopupActive->InvokeGuarded("OnPopupActive", true);
    const bool announced = !_queuePopupList.empty();
    if (announced) PostBeginShowPopupNotification();

    while (run == _run && !_queuePopupList.empty()) co_await ShowNext(run);
    if (run != _run) co_return;

    _isActivePopupQueue = false;
    _currentPopup = nullptr;
    if (announced) {
        EnablePostNotificationEndShowPopup();
        PostEndShowPopupNotification();
    }
    // A listener may have begun the next run.
    if (!_isActivePopupQueue) OnPopupActive->InvokeGuarded("OnPopupActive", false);
    _currentMainPriorityLevel = 0;
}

Routine PopupManager::ShowNext(unsigned run) {
    const Ref<IUIPopup> popup = _queuePopupList.front();
    _queuePopupList.pop_front();
    if (!popup) co_return;

    _currentPopup = popup;
    const std::string name = TypeName(typeid(*popup.Get()));
    ServiceLogCommand::Instance().AddLog("Popup started " + name);
    std::shared_ptr<WaitObject> shown;
    Guard("showing " + name, [&] { shown = popup->ShowPopup(); });
    if (!shown) co_await NextFrame{};
    while (run == _run && popup && shown && shown->KeepWaiting()) co_await NextFrame{};
    if (run == _run) ServiceLogCommand::Instance().AddLog("Popup finished " + name);
}
