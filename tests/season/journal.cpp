/*
 * Keeps the player's deeds as a short list of the latest and as a running hash, and prints a fault
 * together with that list and the texts on screen at that moment.
 */
#include "season/journal.h"

#include <cstdio>

#include "engine/system/json.h"
#include "stage/sight.h"

namespace season {

constexpr std::size_t kDeedsShown = 12;

void Journal::Note(std::string_view deed) {
    const std::string line = IsoText(Clock::UtcNow()) + " " + std::string(deed);
    if (_isVerbose) std::printf("day %d %s\n", _day, line.c_str());
    // Multiplying before adding makes the order count, so the same deeds at the same times in
    // another order will normally give another number.
    _fingerprint = _fingerprint * 31 + std::hash<std::string>()(line);
    _lastDeeds.emplace_back(deed);
    if (_lastDeeds.size() > kDeedsShown) _lastDeeds.pop_front();
}

void Journal::Fault(const std::string& what) {
    // Compares the text alone, so a fault that returns on a later day isn't printed again.
    if (std::ranges::count(_faults, what) > 0) return;
    _faults.push_back(what);
    std::vector<std::string> texts;
    for (const sight::Writing& writing : sight::Writings()) texts.push_back(writing.text);
    std::puts(Format("FAULT at {0}, {1}: {2}\n    on screen: {3}\n    last done: {4}", Whereabouts(),
                     IsoText(Clock::UtcNow()), what, Join(texts, " | "),
                     Join(std::vector(_lastDeeds.begin(), _lastDeeds.end()), "; "))
                  .c_str());
    // Flushed at once, so the report is out even if the process dies right after.
    std::fflush(stdout);
}

}  // namespace season
