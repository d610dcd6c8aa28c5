#pragma once

// Starts the push service, and tells it after each login who the player is.
class OneSignalManager {
public:
    void Initialize();
    static void TagUser();
};
