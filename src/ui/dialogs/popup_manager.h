#pragma once

#include <deque>

#include "ui/dialogs/wait_for_dialog_result.h"

class IUIPopupManager;

// Each kind of popup has its own kind of record.
struct BaseUIPopupData {
    virtual ~BaseUIPopupData() = default;
};

// Only ShowPopup has no default. Whatever implements this is also a Trackable. It ends soon after its wait: its
// callbacks take `this` through Bind.
class IUIPopup : public std::enable_shared_from_this<IUIPopup> {
public:
    virtual ~IUIPopup() = default;

    virtual bool IsMainPriority() const { return false; }
    virtual int GetPriority() const { return 0; }
    // The queue waits for the result, best the dialog's Ended(), or, given none, for one frame. A wait that is not tied
    // to a dialog is also over when its scene has gone, or when nobody is left who could complete it.
    virtual std::shared_ptr<WaitObject> ShowPopup() = 0;
    virtual void SetPopupData(const BaseUIPopupData&) {}
    virtual void ClosePopup() {}
    // If it has something to show now, it queues itself, normally with SetPopupWaitList.
    virtual void CheckIsCanBeShown(IUIPopupManager&) {}
};

template <class TUIPopupData>
class BaseUIPopup : public Trackable, public IUIPopup {
public:
    void SetPopupData(const BaseUIPopupData& data) final { SetPopupData(dynamic_cast<const TUIPopupData*>(&data)); }
    // Null for a record of another kind. Valid during the call.
    virtual void SetPopupData(const TUIPopupData*) {}
};

// A popup in the queue's hands. One that was made with make_shared is kept alive, also when it is handed over as
// `this`; any other must have an owner elsewhere, and is passed over once it has ended.
class PopupHandle {
public:
    PopupHandle(std::nullptr_t = nullptr) {}
    template <KindOf<IUIPopup> T>
    PopupHandle(T* popup) : _popup(popup), _share(popup ? popup->weak_from_this().lock() : nullptr) {}
    template <KindOf<IUIPopup> T>
    PopupHandle(T& popup) : PopupHandle(&popup) {}
    template <KindOf<IUIPopup> T>
    PopupHandle(const Ref<T>& popup) : PopupHandle(popup.Get()) {}
    template <KindOf<IUIPopup> T>
    PopupHandle(const std::shared_ptr<T>& popup) : PopupHandle(popup.get()) {}

    explicit operator bool() const { return bool(_popup); }
    IUIPopup* operator->() const { return &*_popup; }
    IUIPopup* Get() const { return _popup.Get(); }

private:
    Ref<IUIPopup> _popup;
    std::shared_ptr<IUIPopup> _share;
};

// Shows popups one at a time: `ShowPopup(std::make_shared<PrizePopup>())`. All calls ignore an absent popup. What still
// waits when its scene ends is dropped.
class IUIPopupManager {
public:
    virtual ~IUIPopupManager() = default;

    // The one being shown is no longer in the queue.
    template <class T>
    int GetInQueuePopupsCount() const {
        return static_cast<int>(std::ranges::count_if(
            Queued(), [](const PopupHandle& popup) { return dynamic_cast<T*>(popup.Get()) != nullptr; }));
    }
    virtual Ref<IUIPopup> CurrentPopup() const = 0;
    // Doesn't start the queue.
    virtual void SetPopupAtFirst(PopupHandle popup) = 0;
    // Appends it, and sees to it that the queue runs.
    virtual void ShowPopup(PopupHandle popup) = 0;
    // Doesn't start the queue. A main-priority popup throws out those before it, and keeps out those after it.
    virtual void SetPopupWaitList(PopupHandle popup) = 0;
    virtual void ShowPopupWithClosePrevious(PopupHandle popup) = 0;
    virtual void StartQueuePopup() = 0;
    // Breaks the run off without telling anybody; the popup being shown stays.
    virtual void StopQueuePopup() = 0;
    // Empties the queue.
    virtual void Release() = 0;

private:
    virtual const std::deque<PopupHandle>& Queued() const = 0;
};

class PopupManager : public Trackable, public IUIPopupManager {
public:
    static constexpr const char* BeginShowPopups = "BeginShowPopup";
    static constexpr const char* EndShowPopups = "EndShowPopup";

    // True when a run of popups starts, false when it ends.
    static inline Global<Event<bool>> OnPopupActive;

    PopupManager();

    static Ref<PopupManager> Instance() { return *_instance; }  // the one made last
    static bool IsAnyPopupInQueue();
    static void ShowPopupWithPreviousClosing(PopupHandle popup);

    static void PostBeginShowPopupNotification();
    static void PostEndShowPopupNotification();
    static void EnablePostNotificationEndShowPopup() { _isNeedToPostScrollEndEvent = true; }
    static void DisablePostNotificationEndShowPopup() { _isNeedToPostScrollEndEvent = false; }

    Ref<IUIPopup> CurrentPopup() const override { return _currentPopup.Get(); }
    void SetPopupAtFirst(PopupHandle popup) override;
    void ShowPopup(PopupHandle popup) override;
    void SetPopupWaitList(PopupHandle popup) override;
    void ShowPopupWithClosePrevious(PopupHandle popup) override;
    void StartQueuePopup() override;
    void StopQueuePopup() override;
    void Release() override { _queuePopupList.clear(); }

private:
    const std::deque<PopupHandle>& Queued() const override { return _queuePopupList; }
    void CheckForMainPriority(const IUIPopup& popup);
    void WatchScene();
    Routine RunQueue(unsigned run);
    Routine ShowNext(unsigned run);
    Routine Show(PopupHandle popup);

    static inline Global<Ref<PopupManager>> _instance;
    static inline Global<bool> _isNeedToPostScrollEndEvent{true};

    std::deque<PopupHandle> _queuePopupList;
    PopupHandle _currentPopup;
    Ref<Component> _scene;  // ends with the scene for which the queue was filled
    int _currentMainPriorityLevel = 0;
    bool _isActivePopupQueue = false;
    // Goes up with each stop. A popup may stop its own run before there is a handle to stop it by.
    unsigned _run = 0;
};
