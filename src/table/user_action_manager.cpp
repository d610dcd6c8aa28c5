/*
 * Keeps one shared record: a UI queue event sets the flag that IsUITransitioning returns, and
 * StartNewAction adds to its actions.
 */
#include "table/user_action_manager.h"

#include "ui/statemachine/ui_events.h"

namespace {

struct Actions : Trackable {
    Actions() {
        Hearts::NotificationManager::AddObserverToEvent(UIEvents::UIActionQueueEmpty, this,
                                                        &Actions::OnUIActionQueueEmpty);
    }
    // A queue that still holds actions means that the screens are changing, hence the negation.
    void OnUIActionQueueEmpty(Sender, const UIActionQueueEmptyEventArgs& args) { isUITransitioning = !args.IsEmpty; }

    bool isUITransitioning = false;
    std::vector<UserAction> currentUserActions;
};

Global<Actions> actions;

}  // namespace

void UserActionManager::StartNewAction(std::function<bool()> predicate) {
    actions->currentUserActions.push_back({std::move(predicate)});
}

bool UserActionManager::IsUITransitioning() { return actions->isUITransitioning; }
