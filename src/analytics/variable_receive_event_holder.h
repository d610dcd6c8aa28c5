#pragma once

// For how long the remote variables took to arrive for the first time. It isn't reported.
class VariableReceiveEventHolder {
public:
    static void StartTrackTime() {}
    static void InitVariableLoadEventTracking() {}
};
