#pragma once

#include <source_location>
#include <string>
#include <string_view>

namespace engine {

template <class...>
class Event;

enum class LogKind { Info, Warning, Error, Exception };

struct LogEntry {
    LogKind kind;
    std::string text;
    std::string source;  // a file and line, or the object and call in which an exception was thrown
};

// The console. Main thread only.
class Log {
public:
    using Place = std::source_location;

    static void Info(std::string text, Place place = Place::current());
    static void Warning(std::string text, Place place = Place::current());
    static void Error(std::string text, Place place = Place::current());
    // Inside a catch block: logs the exception at hand.
    static void Exception(std::string source);

    // Hears every entry, but for those that its own handlers write.
    static Event<const LogEntry&>& OnEntry();
    // Entries of a lower kind don't reach the terminal.
    static void PrintFrom(LogKind kind);
    static void PrintNothing();
};

// Runs a call whose failure must not stop the caller. False if it threw; that is logged.
template <class F>
bool Guard(std::string_view where, F&& call) {
    try {
        call();
        return true;
    } catch (...) {
        Log::Exception(std::string(where));
        return false;
    }
}

}  // namespace engine
