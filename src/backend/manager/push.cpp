#include "analytics/system_info_manager.h"
#include "backend/manager/requests.h"
#include "services/push_plugin.h"
#include "services/service_settings.h"

using namespace play_fab;
using Ombrix::SystemInfoManager;

namespace {

constexpr const char* kAndroidRegistration = "AndroidDevicePushNotificationRegistration";

struct PushState {
    bool gcmReady = false, tokenRequested = false, tokenSent = false;
    std::string gcmDeviceToken;
};
Global<PushState> push;

}  // namespace

void PlayFabManager::OnFirstFrame() {
    const std::string googleProjectId = services::SettingsOf("push")["googleProjectId"].Or("");
    if (SystemInfoManager::IsRunTimeGooglePlay() && !googleProjectId.empty())
        services::PushPlugin::Init(googleProjectId, OnGCMReady, OnGCMRegistration);
}

void PlayFabManager::OnFrame() {
    if (!IsLoggedIn()) return;
    if (push->gcmReady && !push->tokenRequested && sessionCount() > 1 && ExperienceLevel() > 2) {
        push->tokenRequested = true;
        services::PushPlugin::RequestToken();
    } else if (!push->tokenSent && !push->gcmDeviceToken.empty()) {
        push->tokenSent = true;
        Send<EmptyResult>(
            kAndroidRegistration, Json::Object{{"DeviceToken", push->gcmDeviceToken}},
            [](const EmptyResult*, const PlayFabError* error) {
                Log::Info(Format("{0}: {1}", kAndroidRegistration, error ? error->ErrorMessage : "Success!"));
            });
    }
}

void play_fab::SendPushTokenAgain() { push->tokenSent = false; }

void PlayFabManager::OnGCMReady(bool status) {
    Log::Info("OnGCMReady: " + ToText(status));
    if (status) push->gcmReady = true;
}

void PlayFabManager::OnGCMRegistration(const std::string& token) {
    Log::Info("OnGCMRegistration: " + std::string(token.empty() ? "" : "***"));
    if (token.empty()) return Log::Info("Push Token was null or empty: ");
    Log::Info("GCM Init Success");
    push->gcmDeviceToken = token;
    SendPushTokenAgain();
}

void PlayFabManager::RegisterForIOSNotifications(const std::string& hexToken, Reply<EmptyResult> handler) {
    SendIfLoggedIn("RegisterForIOSPushNotification", Json::Object{{"DeviceToken", hexToken}}, std::move(handler));
}

void PlayFabManager::RegisterForAndroidNotifications(Reply<EmptyResult> handler) {
    SendIfLoggedIn(kAndroidRegistration, {}, std::move(handler));
}

void PlayFabManager::SendTestNotification() {
    DebugLog("SendTestNotification");
    ExecuteCloudScript("onSendTestNotification", Json::Object(), [](const ExecuteCloudScriptResult& answer) {
        if (answer.Error) return Log::Error("Failed to send test notification");
        DebugLog("Test notification succeeded");
    });
}

void PlayFabManager::AttributeInstall() {
    if (!SystemInfoManager::IsBuildAndroid() && !SystemInfoManager::IsBuildIOS()) return;
    const char* field = SystemInfoManager::IsBuildAndroid() ? "Adid" : "Idfa";
    Send<EmptyResult>(
        "AttributeInstall", Json::Object{{field, SystemInfoManager::AdvertisingIdentifier()}},
        [](const EmptyResult*, const PlayFabError* error) { Log::Info(error ? error->ErrorMessage : "Success"); });
}
