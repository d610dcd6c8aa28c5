/*
 * Remembers which news the player hasn't seen, as a set of ids for each type, and counts them for
 * the badges. Updates of the active challenge come in through TrackChallenge and add or remove its
 * id; a switch of account empties everything. BreadcrumbCountUpdated follows each of these, so
 * that listeners can ask GetCountByTypes again. The sets live in memory only.
 */
#include "challenges/breadcrumb_controller.h"

#include "backend/account_keys.h"
#include "challenges/challenge_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/logging/log_utils.h"

using enum BreadcrumbEventType;

namespace {

// The cast needs the exact pointer type: an ActiveChallenge* passes, a pointer to a derived class
// doesn't. Empty data gives null without a log entry.
template <class T>
T* SafeCastNotificationData(const Notification& notification) {
    if (T* const* data = std::any_cast<T*>(&notification.data)) return *data;
    if (notification.data.has_value())
        Log::Error(Format("Wrong notification data type\nType={0}\nExpected type={1}",
                          TypeName(notification.data.type()), TypeName<T>()));
    return nullptr;
}

}  // namespace

Ref<IBreadcrumbController> BreadcrumbController::OfApplication() {
    const auto root = AppController::SharedController();
    return root && root->providerManager ? root->providerManager->BreadcrumbController.get() : nullptr;
}

void BreadcrumbController::Initialize() {
    LogUtils::Log("Initialize Breadcrumb controller", "red");
    NotificationManager::AddObserver(ChallengeManager::ChallengeUpdatedNotification, this,
                                     &BreadcrumbController::TrackChallenge);
    AccountKeys::OnSwitched->Add(this, [this] {
        _trackingList.clear();
        BreadcrumbCountUpdated.Invoke();
    });
}

// The id is the same for every challenge, so repeated updates in one state count once.
void BreadcrumbController::TrackChallenge(const Notification& notification) {
    // The `::` is needed because the constant ActiveChallenge of this class hides the type.
    const auto* challenge = SafeCastNotificationData<::ActiveChallenge>(notification);
    if (!challenge) return;
    switch (challenge->state) {
        case ChallengeState::Charging: return RemoveBreadcrumbValue(ChallengeComplete, ActiveChallenge);
        case ChallengeState::Available: return AddBreadcrumbValue(ChallengeNew, ActiveChallenge);
        case ChallengeState::Started: return RemoveBreadcrumbValue(ChallengeNew, ActiveChallenge);
        case ChallengeState::Completed: return AddBreadcrumbValue(ChallengeComplete, ActiveChallenge);
        default: return;
    }
}

int BreadcrumbController::GetCountByTypes(const std::vector<BreadcrumbEventType>& types) const {
    int count = 0;
    for (const auto& [type, ids] : _trackingList)
        if (std::ranges::count(types, type) > 0) count += static_cast<int>(ids.size());
    // Three new ids and eight complete ones, with both types asked for, make 11 and show as 9.
    return std::min(count, MaxValueForShow);
}

void BreadcrumbController::ClearTrackingAvailableBreadcrumbs() {
    // Takes the set out and leaves an empty one, so the size is that of before. News of completed
    // challenges stays.
    const std::size_t tracked = std::exchange(_trackingList[ChallengeNew], {}).size();
    if (tracked == 0) return;
    BreadcrumbCountUpdated.Invoke();
    Log::Info(Format("All available breadcrumbs cleared from tracking list. Previous tracked: {0}", tracked));
}

void BreadcrumbController::AddBreadcrumbValue(BreadcrumbEventType type, const std::string& id) {
    _trackingList[type].insert(id);
    BreadcrumbCountUpdated.Invoke();
}

void BreadcrumbController::RemoveBreadcrumbValue(BreadcrumbEventType type, const std::string& id) {
    _trackingList[type].erase(id);
    BreadcrumbCountUpdated.Invoke();
}
