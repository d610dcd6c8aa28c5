/*
 * Keeps log entries as coloured lines in a queue, with a running count of their length so that
 * trimming needn't measure them all again. Start subscribes HandleLog, which stores an entry and
 * raises the events; Console joins the stored lines. The error count is separate: Clear leaves it
 * alone.
 */
#include "debug/debug_listener.h"

#include <deque>

#include "foundation/core/app_controller.h"
#include "foundation/logging/utf16_length.h"

namespace {

Global<std::deque<std::string>> loggedStatements;
Global<std::size_t> characterCount;

std::string LineFor(const LogEntry& entry) {
    if (entry.kind == LogKind::Info) return Format("<color=white>INFO: {0}</color>", entry.text);
    if (entry.kind == LogKind::Warning) return Format("<color=yellow>WARNING: {0}</color>", entry.text);
    return Format("<color=red>ERROR: {0}\n{1}</color>", entry.text, entry.source);
}

}  // namespace

void DebugListener::Start() {
    if (!AppController::IsDebug()) return;
    // Unsubscribing first keeps a repeated Start from adding the handler twice.
    Stop();
    Clear();
    Log::OnEntry().Add(nullptr, &HandleLog);
}

void DebugListener::Stop() { Log::OnEntry().Remove(nullptr, &HandleLog); }

void DebugListener::Clear() {
    loggedStatements->clear();
    characterCount = 0u;
}

std::string DebugListener::Console() {
    std::string text;
    // One more for each line's newline. The count is in UTF-16 units, so text beyond ASCII may
    // still make the string grow.
    text.reserve(*characterCount + loggedStatements->size());
    for (const std::string& line : *loggedStatements) text.append(line).push_back('\n');
    return text;
}

void DebugListener::CleanErrorCount() {
    _errorCount = 0;
    onNewLogErrorEntry->InvokeGuarded("DebugListener.onNewLogErrorEntry");
}

// What a listener throws in here is logged, but doesn't come back: the log passes over its handlers' own entries.
void DebugListener::HandleLog(const LogEntry& entry) {
    if (entry.kind >= LogKind::Error) {
        ++*_errorCount;
        onNewLogErrorEntry->InvokeGuarded("DebugListener.onNewLogErrorEntry");
    }
    *characterCount += Utf16Length(loggedStatements->emplace_back(LineFor(entry)));
    // The new line is already counted, so one that is longer than the limit by itself empties the
    // queue, itself included.
    while (*characterCount > kMostCharacters) {
        *characterCount -= Utf16Length(loggedStatements->front());
        loggedStatements->pop_front();
    }
    onNewLogEntry->InvokeGuarded("DebugListener.onNewLogEntry");
}
