/*
 * Turns each message into an entry with its source, prints it to stderr if its kind is high
 * enough, and then hands it to the listeners. The threshold, the listeners and the flag against
 * recursion share one Global, and the four ways to log all end in Write.
 */
#include "engine/core/log.h"

#include <cstdio>
#include <optional>

#include "engine/core/event.h"
#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/type_name.h"

namespace engine {
namespace {

struct Console {
    Event<const LogEntry&> onEntry;
    std::optional<LogKind> printFrom = LogKind::Info;
    bool announcing = false;
};
Global<Console> console;

void Print(const LogEntry& entry) {
    static constexpr const char* kPrefixes[] = {"", "warning: ", "error: ", "exception: "};
    const std::string source = entry.kind == LogKind::Info ? "" : " (" + entry.source + ")";
    std::fprintf(stderr, "%s%s%s\n", kPrefixes[static_cast<int>(entry.kind)], entry.text.c_str(), source.c_str());
}

void Write(const LogEntry& entry) {
    if (console->printFrom && entry.kind >= *console->printFrom) Print(entry);
    // A listener that logs comes back here: its entry is printed but not announced, or the two
    // could call each other forever.
    if (std::exchange(console->announcing, true)) return;
    console->onEntry.InvokeGuarded("a log listener", entry);
    console->announcing = false;
}

std::string Describe(const Log::Place& place) {
    const std::string_view file = place.file_name();
    // Without a slash, rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
    return Format("{0}:{1}", file.substr(file.rfind('/') + 1), place.line());
}

}  // namespace

void Log::Info(std::string text, Place place) { Write({LogKind::Info, std::move(text), Describe(place)}); }
void Log::Warning(std::string text, Place place) { Write({LogKind::Warning, std::move(text), Describe(place)}); }
void Log::Error(std::string text, Place place) { Write({LogKind::Error, std::move(text), Describe(place)}); }

void Log::Exception(std::string source) {
    std::string text = "unknown exception";
    try {
        // Throws the current exception again to learn its type; outside a catch block this ends
        // the program.
        throw;
    } catch (const std::exception& error) {
        text = TypeName(typeid(error)) + ": " + error.what();
    } catch (...) {
    }
    Write({LogKind::Exception, std::move(text), std::move(source)});
}

Event<const LogEntry&>& Log::OnEntry() { return console->onEntry; }
void Log::PrintFrom(LogKind kind) { console->printFrom = kind; }
void Log::PrintNothing() { console->printFrom.reset(); }

}  // namespace engine
