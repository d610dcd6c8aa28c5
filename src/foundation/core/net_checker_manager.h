#pragma once

#include "foundation/core/singletons.h"

// Finds out whether the back end can be reached, by asking the probe address every few seconds of game time.
class NetCheckerManager : public SceneSingleton<NetCheckerManager> {
public:
    // Posted, without sender or data, when a periodic probe's answer is news: to the listeners, or to whoever asked.
    static constexpr std::string_view NET_STATE = "nc:internetState";

    NetCheckerManager();

    static void StartCheckNetConnection() { Instance().CheckNet(); }
    // The last probe's answer; false before the first.
    static bool InternetConnectonIsAvalible() { return *internetConnectonIsAvalible; }
    // Probes now, and answers once, in a later frame. A change that it finds is posted with the next periodic one.
    void CheckNetUpdateWithCallback(std::function<void(bool)> callback);
    static void CheckNetUpdateWithCallbackStatic(std::function<void(bool)> callback);
    // Counts only if it is set before the start.
    static void SetTimeBetweenCheck(int seconds) { Instance().timeBetweenCheck = static_cast<float>(seconds); }

private:
    void CheckNet();
    Routine ProbeForEver(Seconds waitForSeconds);
    Routine Probe(std::function<void(bool)> onAnswer);

    float timeBetweenCheck = 4;
    std::string echoServer;
    int requestTimeOut = 2;
    static inline Global<bool> internetConnectonIsAvalible;
    bool lastAnnounced = false;
    RoutineHandle netCheckRotine;
};
