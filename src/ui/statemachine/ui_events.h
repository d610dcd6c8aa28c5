#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/core/notification_event.h"
#include "ui/statemachine/ui_view_ids.h"

using RoutineFactory = std::function<Routine()>;

struct LockInputEventArgs {
    bool LockInput = false;
};

// A request to push, advance to or remove a group of screens.
struct UITransitionEventArgs {
    UITransitionEventArgs(eUIView viewContext, eUIViewGroup viewGroupContext, eUIViewGroup viewTarget,
                          std::vector<RoutineFactory> funcs = {})
        : ViewContext(viewContext),
          ViewGroupContext(viewGroupContext),
          UIViewGroupTarget(viewTarget),
          Funcs(std::move(funcs)) {}

    eUIView ViewContext;            // the screen that asks
    eUIViewGroup ViewGroupContext;  // its group: the one that an advance leaves
    eUIView UIViewTarget = eUIView::Root;
    eUIViewGroup UIViewGroupTarget;
    std::vector<RoutineFactory> Funcs;  // run one after another when the change is over
};

struct PlayerLevelUpdatedAnimationEventArgs {
    Callback OnAnimationComplete;
};

struct SetTutorialFingerVisibleEventArgs {
    bool IsVisible = false;
};

struct SetTutorialFingerPositionEventArgs {
    Vec2 Position, Offset;  // anchored, on the finger's canvas
};

struct SetCardSpotsVisibleEventArgs {
    bool IsVisible = false;
    Callback OnComplete;
};

struct TransitionBackgroundEventArgs {
    std::string NewBackgroundID;
    int PlayerLevel = 0;
    Callback OnComplete;
};

struct OnSetBackgroundImageEventArgs {
    std::string BackgroundID;
};

struct CloseNavBarMenuEventArgs {
    eUIViewGroup ViewGroupToClose = eUIViewGroup::None;
};

struct UIActionQueueEmptyEventArgs {
    bool IsEmpty = false;
};

struct CurrencyUpdateEventArgs {
    int UpdateAmount = 0, TotalAmount = 0;
    bool IsSpecialAnimation = false;
    Callback OnAnimationComplete;
};

struct AddMedalAnimationFinishedEventArgs {
    static const AddMedalAnimationFinishedEventArgs& Instance() {
        static constexpr AddMedalAnimationFinishedEventArgs instance;
        return instance;
    }
};

// The screens' events. A request only queues a change, which begins with the screen machine's next frame;
// UIActionQueueEmpty tells when a run of changes has begun (false) and ended (true).
struct UIEvents {
    static inline INotificationEvent<LockInputEventArgs> OnLockInput;
    static inline INotificationEvent<UITransitionEventArgs> OnUIViewGroupPushRequest;
    static inline INotificationEvent<UITransitionEventArgs> OnUIViewGroupAdvanceRequest;
    static inline INotificationEvent<UITransitionEventArgs> OnUIViewGroupRemoveRequest;
    static inline INotificationEvent<EventArgs> OnBackgroundButtonClicked;
    static inline INotificationEvent<EventArgs> OnRateUsSeenThisLaunch;
    static inline INotificationEvent<PlayerLevelUpdatedAnimationEventArgs> OnPlayPlayerLevelUpdatedAnimation;
    static inline INotificationEvent<SetTutorialFingerVisibleEventArgs> OnSetTutorialFingerVisible;
    static inline INotificationEvent<SetTutorialFingerPositionEventArgs> OnSetTutorialFingerPosition;
    static inline INotificationEvent<SetCardSpotsVisibleEventArgs> SetCardSpotsVisible;
    static inline INotificationEvent<TransitionBackgroundEventArgs> TransitionBackground;
    static inline INotificationEvent<OnSetBackgroundImageEventArgs> OnSetBackgroundImageEvent;
    static inline INotificationEvent<CloseNavBarMenuEventArgs> CloseNavBarMenuEvent;
    static inline INotificationEvent<UIActionQueueEmptyEventArgs> UIActionQueueEmpty;
    static inline INotificationEvent<CurrencyUpdateEventArgs> OnUpdateCurrency;
    static inline INotificationEvent<AddMedalAnimationFinishedEventArgs> AddMedalAnimationFinished;
};
