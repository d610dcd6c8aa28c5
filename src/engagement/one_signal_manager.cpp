/*
 * Starts the push service and keeps the player's tags on it up to date. Initialize registers for
 * logins, changes of the Facebook state and account switches; each of them ends in TagUser, which
 * gathers all tags from the present state. So it can be called at any time and as often as needed.
 */
#include "engagement/one_signal_manager.h"

#include "backend/account_keys.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_utils.h"
#include "services/push_service.h"
#include "services/service_settings.h"

namespace {

// At a start, the sign-in comes after the login.
void OnSocialStateChanged(const Notification&) {
    // A user who is still known while the state is back at Initialized has signed out. States in
    // between send no tags.
    const bool hasSignedOut =
        FacebookManager::CurrentUser() && FacebookManager::State() == FacebookManager::ManagerState::Initialized;
    if (FacebookManager::IsSignedIn() || hasSignedOut) OneSignalManager::TagUser();
}

}  // namespace

void OneSignalManager::Initialize() {
    NotificationManager::AddObserver(PlayFabManager::LoginNotification, [](const Notification&) { TagUser(); });
    NotificationManager::AddObserver(FacebookManager::UserStateUpdatedNotification, OnSocialStateChanged);
    // A switch changes the player id, so user_id has to be sent again.
    AccountKeys::OnSwitched->Add(nullptr, TagUser);
    LogUtils::Log("Initialize OneSignal", "red");
    services::PushService::Initialize(services::SettingsOf("push")["applicationId"].Or(""));
}

void OneSignalManager::TagUser() {
    services::PushService::Tags tags = {{"user_type", "Nonpayer"}, {"user_id", PlayFabManager::PlayFabId()}};
    // Left out altogether in other builds, rather than sent as "false".
    if (AppController::IsDebug()) tags["is_test"] = "true";
    // A tag can't be taken back, so signing out empties it.
    if (const auto* user = FacebookManager::CurrentUser())
        tags["user_name"] = FacebookManager::IsSignedIn() ? user->first_name : "";
    services::PushService::AddTags(tags);
}
