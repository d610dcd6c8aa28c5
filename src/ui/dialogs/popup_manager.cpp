#include "ui/dialogs/popup_manager.h"

#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"
#include "table/splash_load_screen.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/modal.h"
#include "ui/widgets/component_view.h"

namespace {

// The dialogs that stay through a scene change: the new scene's popups would cover them, unread.
bool IsMessageUp() {
    return SceneObject::Find<ConfirmationCanvas>() || SceneObject::Find<ErrorCanvas>() ||
           SceneObject::Find<SuccessfulCanvas>();
}

}  // namespace

PopupManager::PopupManager() {
    _instance = this;
    LogUtils::Log("Initialize PopupManager", "red");
}

bool PopupManager::IsAnyPopupInQueue() { return Instance() && Instance()->GetInQueuePopupsCount<IUIPopup>() > 0; }

void PopupManager::ShowPopupWithPreviousClosing(PopupHandle popup) {
    Instance()->ShowPopupWithClosePrevious(std::move(popup));
}

void PopupManager::PostBeginShowPopupNotification() { NotificationManager::PostNotification(BeginShowPopups); }

void PopupManager::PostEndShowPopupNotification() {
    if (_isNeedToPostScrollEndEvent) NotificationManager::PostNotification(EndShowPopups);
}

void PopupManager::SetPopupAtFirst(PopupHandle popup) {
    if (!popup) return;
    WatchScene();
    _queuePopupList.push_front(std::move(popup));
}

void PopupManager::ShowPopup(PopupHandle popup) {
    if (!popup) return;
    WatchScene();
    _queuePopupList.push_back(std::move(popup));
    if (!_isActivePopupQueue) StartQueuePopup();
}

void PopupManager::SetPopupWaitList(PopupHandle popup) {
    if (!popup || (_currentMainPriorityLevel != 0 && !_queuePopupList.empty())) return;
    CheckForMainPriority(*popup.Get());
    WatchScene();
    _queuePopupList.push_back(std::move(popup));
}

void PopupManager::ShowPopupWithClosePrevious(PopupHandle popup) {
    if (!popup) return;
    CheckForMainPriority(*popup.Get());
    StopQueuePopup();
    SetPopupAtFirst(std::move(popup));
    if (const PopupHandle previous = _currentPopup) Guard("closing a popup", [&] { previous->ClosePopup(); });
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

void PopupManager::WatchScene() {
    if (_scene) return;
    auto& marker = SceneObject::Create("PopupQueue").Add<ComponentView>();
    marker.OnViewDestroy.Add(this, [this] {
        _scene = nullptr;
        _currentMainPriorityLevel = 0;
        Release();
    });
    _scene = marker;
}

Routine PopupManager::RunQueue(unsigned run) {
    _isActivePopupQueue = true;
    OnPopupActive->InvokeGuarded("OnPopupActive", true);
    const bool announced = !_queuePopupList.empty();
    if (announced) PostBeginShowPopupNotification();

    // The lobby is ready before it can be seen, and its popups would open on the splash screen.
    const auto mustWait = [] { return SplashLoadScreen::IsAboutToLeave() || IsMessageUp(); };
    while (run == _run && !_queuePopupList.empty() && mustWait()) co_await NextFrame{};
    while (run == _run && !_queuePopupList.empty()) co_await ShowNext(run);
    if (run != _run) co_return;

    _isActivePopupQueue = false;
    _currentPopup = nullptr;
    _currentMainPriorityLevel = 0;
    if (announced) {
        EnablePostNotificationEndShowPopup();
        PostEndShowPopupNotification();
    }
    // A listener may have begun the next run.
    if (!_isActivePopupQueue) OnPopupActive->InvokeGuarded("OnPopupActive", false);
}

Routine PopupManager::ShowNext(unsigned run) {
    const PopupHandle popup = _queuePopupList.front();
    _queuePopupList.pop_front();
    if (!popup) co_return;

    _currentPopup = popup;
    const auto& shown = *popup.Get();
    const std::string name = TypeName(typeid(shown));
    ServiceLogCommand::Instance().AddLog("Popup started " + name);
    // A routine of its own, so that the popup outlasts a run that is stopped.
    const RoutineHandle showing = RoutineHost::Instance().StartRoutine(Show(popup));
    while (run == _run && showing.IsRunning()) co_await NextFrame{};
    if (run == _run) ServiceLogCommand::Instance().AddLog("Popup finished " + name);
}

Routine PopupManager::Show(PopupHandle popup) {
    const Ref<Component> scene = _scene;
    const auto upBefore = SceneObject::FindAll<Modal>();
    const std::shared_ptr<WaitObject> shown = popup->ShowPopup();
    if (!shown) co_await NextFrame{};
    auto opened = SceneObject::FindAll<Modal>();
    std::erase_if(opened, [&](const Ref<Modal>& modal) { return std::ranges::count(upBefore, modal) > 0; });

    const auto* result = dynamic_cast<const WaitForDialogResult*>(shown.get());
    const auto canStillEnd = [&] {
        if (result && result->EndsWithADialog()) return true;
        if (std::ranges::any_of(opened, [](const Ref<Modal>& modal) { return modal && modal->IsUp(); })) return true;
        const bool abandoned = result && shown.use_count() == 1;
        return scene && !abandoned;
    };
    while (popup && shown && shown->KeepWaiting() && canStillEnd()) co_await NextFrame{};
    // If its run was stopped, nobody else takes note of its end.
    if (!_isActivePopupQueue && _currentPopup.Get() == popup.Get()) _currentPopup = nullptr;
}
