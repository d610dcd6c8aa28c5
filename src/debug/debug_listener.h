#pragma once

// The newest lines of the log, coloured by their kind, for the debug console.
class DebugListener {
public:
    static constexpr int kMostCharacters = 10000;  // in UTF-16 units

    static inline Global<Event<>> onNewLogEntry;
    static inline Global<Event<>> onNewLogErrorEntry;  // also when the count is reset

    static void Start();  // in debug mode only
    static void Stop();
    static void Clear();

    static std::string Console();
    static int ErrorCount() { return *_errorCount; }
    static void CleanErrorCount();

private:
    static void HandleLog(const LogEntry& entry);

    static inline Global<int> _errorCount;
};
