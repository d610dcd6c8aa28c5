#pragma once

#include <deque>

#include "ui/dialogs/wait_for_dialog_result.h"

class IUIPopupManager;

// Each kind of popup has its own kind of record.
struct BaseUIPopupData {
    virtual ~BaseUIPopupData() = default;
};

// Whatever implements this is also a Trackable, and has an owner elsewhere: the queue passes over one that has ended.
class IUIPopup {
public:
    virtual ~IUIPopup() = default;

    virtual bool IsMainPriority() const = 0;
    virtual int GetPriority() const = 0;
    // The queue waits for the result or, given none, for one frame.
    virtual std::shared_ptr<WaitObject> ShowPopup() = 0;
    virtual void SetPopupData(const BaseUIPopupData& data) = 0;
    virtual void ClosePopup() = 0;
    // If it has something to show now, it queues itself, normally with SetPopupWaitList.
    virtual void CheckIsCanBeShown(IUIPopupManager& manager) = 0;
};

template <class TUIPopupData>
class BaseUIPopup : public Trackable, public IUIPopup {
public:
    void SetPopupData(const BaseUIPopupData& data) final { SetPopupData(dynamic_cast<const TUIPopupData*>(&data)); }
    // Null for a record of another kind. Valid during the call.
    virtual void SetPopupData(const TUIPopupData* data) = 0;
};

// Shows popups one at a time. All calls ignore an absent popup.
class IUIPopupManager {
public:
    virtual ~IUIPopupManager() = default;

    // The one being shown is no longer in the queue.
    template <class T>
    int GetInQueuePopupsCount() const {
        return static_cast<int>(
            std::ranges::count_if(Queued(), [](const Ref<IUIPopup>& popup) { return bool(popup.As<T>()); }));
    }
    virtual Ref<IUIPopup> CurrentPopup() const = 0;
    // Doesn't start the queue.
    virtual void SetPopupAtFirst(Ref<IUIPopup> popup) = 0;
    // Appends it, and sees to it that the queue runs.
    virtual void ShowPopup(Ref<IUIPopup> popup) = 0;
    // Doesn't start the queue. A main-priority popup throws out those before it, and keeps out those after it.
    virtual void SetPopupWaitList(Ref<IUIPopup> popup) = 0;
    virtual void ShowPopupWithClosePrevious(Ref<IUIPopup> popup) = 0;
    virtual void StartQueuePopup() = 0;
    // Breaks the run off without telling anybody; the popup being shown stays.
    virtual void StopQueuePopup() = 0;
    // Empties the queue.
    virtual void Release() = 0;

private:
    virtual const std::deque<Ref<IUIPopup>>& Queued() const = 0;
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
    static void ShowPopupWithPreviousClosing(Ref<IUIPopup> popup);

    static void PostBeginShowPopupNotification();
    static void PostEndShowPopupNotification();
    static void EnablePostNotificationEndShowPopup() { _isNeedToPostScrollEndEvent = true; }
    static void DisablePostNotificationEndShowPopup() { _isNeedToPostScrollEndEvent = false; }

    Ref<IUIPopup> CurrentPopup() const override { return _currentPopup; }
    void SetPopupAtFirst(Ref<IUIPopup> popup) override;
    void ShowPopup(Ref<IUIPopup> popup) override;
    void SetPopupWaitList(Ref<IUIPopup> popup) override;
    void ShowPopupWithClosePrevious(Ref<IUIPopup> popup) override;
    void StartQueuePopup() override;
    void StopQueuePopup() override;
    void Release() override { _queuePopupList.clear(); }

private:
    const std::deque<Ref<IUIPopup>>& Queued() const override { return _queuePopupList; }
    void CheckForMainPriority(const IUIPopup& popup);
    Routine RunQueue(unsigned run);
    Routine ShowNext(unsigned run);

    static inline Global<Ref<PopupManager>> _instance;
    static inline Global<bool> _isNeedToPostScrollEndEvent{true};

    std::deque<Ref<IUIPopup>> _queuePopupList;
    Ref<IUIPopup> _currentPopup;
    int _currentMainPriorityLevel = 0;
    bool _isActivePopupQueue = false;
    // Goes up with each stop. A popup may stop its own run before there is a handle to stop it by.
    unsigned _run = 0;
};
