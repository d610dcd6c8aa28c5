#pragma once

// Starts the push service, and tells it who the player is: after each login, and when they sign in or out.
class OneSignalManager {
public:
    void Initialize();
    static void TagUser();
};
