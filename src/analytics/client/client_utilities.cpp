/*
 * Gives routines things to wait on and a way to run them so that a thrown exception ends in a
 * handler instead of the caller.
 */
#include "analytics/client/client_utilities.h"

#include "analytics/system_info_manager.h"

namespace Ombrix {

WaitForReachabilityChange::WaitForReachabilityChange() {
    SystemInfoManager::CurrentReachability();  // the device reports from its first use on
    SystemInfoManager::OnReachabilityChanged->Add(this, &WaitForReachabilityChange::Complete);
}

namespace Internal {

// The short-circuiting tests also settle an empty list: waiting for all of nothing is over at
// once, while waiting for any of nothing never ends.
bool YieldCombiner::KeepWaiting() const {
    return waitAll ? std::ranges::any_of(yields, &WaitObject::KeepWaiting)
                   : std::ranges::all_of(yields, &WaitObject::KeepWaiting);
}

float BackOffSeconds(int failuresBefore) { return std::min(std::exp2(static_cast<float>(failuresBefore)), 30.0f); }

Routine Extensions::RunThrowingIterator(Routine routine, ErrorHandler errorHandler) {
    try {
        co_await std::move(routine);
    } catch (const std::exception& error) {
        errorHandler(error);
    }
}

RoutineHandle Extensions::StartSafeRoutine(Component& component, Routine routine, ErrorHandler errorHandler) {
    return component.StartRoutine(RunThrowingIterator(std::move(routine), std::move(errorHandler)));
}

}  // namespace Internal
}  // namespace Ombrix
