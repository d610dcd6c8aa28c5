#pragma once

#include "foundation/core/singletons.h"
#include "services/analytics/provider_clients.h"

// Starts the Firebase client. Events wait for that, and are skipped with a warning if it fails.
class FirebaseManager : public SceneSingleton<FirebaseManager> {
public:
    using Parameters = std::vector<services::FirebaseClient::Parameter>;

    void OnFirstFrame() override;
    void LogEvent(std::string_view eventName, Parameters parameters);

private:
    void OnDependenciesChecked(int status);

    bool _initialized = false, _disabled = false;
    std::vector<std::pair<std::string, Parameters>> _waiting;
};
