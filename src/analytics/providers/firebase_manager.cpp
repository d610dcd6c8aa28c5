#include "analytics/providers/firebase_manager.h"

using services::FirebaseClient;

void FirebaseManager::OnFirstFrame() {
    FirebaseClient::CheckAndFixDependencies(Bind(this, &FirebaseManager::OnDependenciesChecked));
}

void FirebaseManager::OnDependenciesChecked(int status) {
    _initialized = true;
    _disabled = status != FirebaseClient::kAvailable;
    if (_disabled) {
        Log::Warning(Format("Filed to initialize Firebase dependencies: {0}", status));
    } else {
        FirebaseClient::SetAnalyticsCollectionEnabled(true);
    }
    for (auto& [eventName, parameters] : std::exchange(_waiting, {})) LogEvent(eventName, std::move(parameters));
}

void FirebaseManager::LogEvent(std::string_view eventName, Parameters parameters) {
    if (!_initialized) {
        _waiting.emplace_back(eventName, std::move(parameters));
    } else if (_disabled) {
        Log::Warning("Firebase failed to initialize. Skipping LogEvent");
    } else {
        FirebaseClient::LogEvent(eventName, parameters);
    }
}
