#pragma once

// Collects the log for the debug console. There is no console to read it in.
class DebugListener {
public:
    static void Start() {}
};
