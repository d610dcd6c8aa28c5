#pragma once

#include "engine/core.h"

// Counts sessions, one for each start of the application, and tells whether this start is the first of a new version.
// The static calls need an initialised manager, but for the count.
class SessionManager : public Trackable {
public:
    void Initialize();
    void RecordSessionStart();

    static std::int64_t SessionCount();  // this one included
    static bool IsFirstSession() { return SessionCount() < 2; }

    // None of them holds after a fresh install.
    static bool IsNewVersion() { return Shared().isNewVersion; }
    static bool IsNewMajorVersion() { return Shared().isNewMajorVersion; }
    static bool IsNewMinorVersion() { return Shared().isNewMinorVersion || Shared().isNewMajorVersion; }

    static void RecordGameStart() { ++Shared().gameCount; }
    static int GameCount() { return Shared().gameCount; }  // in this session

private:
    static SessionManager& Shared() { return **sharedManager; }
    void CompareVersions(const std::optional<std::string>& last, std::string_view current);

    static inline Global<Ref<SessionManager>> sharedManager;
    int gameCount = 0;
    bool isNewVersion = false, isNewMajorVersion = false, isNewMinorVersion = false;
};
