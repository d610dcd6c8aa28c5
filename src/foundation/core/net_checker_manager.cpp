/*
 * Sends HEAD requests to the probe address and takes status 200 as being online. One-off checks
 * and the endless periodic loop share the same probe and the same known state, but only the loop
 * posts NET_STATE.
 */
#include "foundation/core/net_checker_manager.h"

#include "engine/system/http.h"
#include "foundation/core/notification_manager.h"
#include "services/service_settings.h"

NetCheckerManager::NetCheckerManager() : echoServer(services::SettingsOf("probe")["address"].ToText()) {}

void NetCheckerManager::CheckNetUpdateWithCallback(std::function<void(bool)> callback) {
    StartRoutine(Probe([callback = std::move(callback)](bool online) {
        // Set before the callback, so that a callback asking for the known state gets this answer.
        internetConnectonIsAvalible = online;
        if (callback) callback(online);
    }));
}

void NetCheckerManager::CheckNetUpdateWithCallbackStatic(std::function<void(bool)> callback) {
    Instance().CheckNetUpdateWithCallback(std::move(callback));
}

void NetCheckerManager::CheckNet() {
    // Without this, a second start would leave two loops probing side by side.
    netCheckRotine.Stop();
    netCheckRotine = StartRoutine(ProbeForEver(Seconds{timeBetweenCheck}));
}

Routine NetCheckerManager::ProbeForEver(Seconds waitForSeconds) {
    // One-off probes may have changed the known state both ways meanwhile.
    const std::function<void(bool)> announceChange = [this](bool online) {
        // Both values are replaced before either is tested. Say offline is known and announced,
        // and a one-off probe finds the net: the next periodic answer is already known but not yet
        // announced, so it is posted.
        const bool isKnown = std::exchange(*internetConnectonIsAvalible, online) == online;
        const bool isAnnounced = std::exchange(lastAnnounced, online) == online;
        if (!isKnown || !isAnnounced) NotificationManager::PostNotification(NET_STATE);
    };
    while (true) {
        co_await Probe(announceChange);
        // Counted from the answer, so the time between two requests is this wait plus the time the
        // answer took.
        co_await waitForSeconds;
    }
}

Routine NetCheckerManager::Probe(std::function<void(bool)> onAnswer) {
    const HttpRequest request{HttpMethod::Head, echoServer, {}, {}, static_cast<float>(requestTimeOut)};
    const std::shared_ptr<HttpCall> call = Http::Send(request);
    co_await call;
    onAnswer(call->response.status == 200);
}
