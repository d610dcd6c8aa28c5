#pragma once

#include <functional>
#include <vector>

// Something that the player has started, and the test of whether it is over.
struct UserAction {
    std::function<bool()> Predicate;
};

// What buttons ask before they act. Neither a change of screens nor a running action holds them back.
class UserActionManager {
public:
    static bool IsUIInputAllowed() { return true; }
    static void StartNewAction(std::function<bool()> predicate);
    // Known from the first action or question on.
    static bool IsUITransitioning();
};
