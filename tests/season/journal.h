#pragma once

#include "engine/core.h"

namespace season {

// What the player did and what went wrong.
class Journal {
public:
    Journal(unsigned seed, bool isVerbose) : _seed(seed), _isVerbose(isVerbose) {}

    void BeginDay(int day) { _day = day; }
    void Note(std::string_view deed);
    // Prints it with the seed, the day, the screen and the last deeds. The same text counts once.
    void Fault(const std::string& what);

    std::string Whereabouts() const { return Format("seed {0}, day {1}", _seed, _day); }
    const std::vector<std::string>& Faults() const { return _faults; }
    // Of all deeds and their times.
    std::size_t Fingerprint() const { return _fingerprint; }

private:
    unsigned _seed;
    bool _isVerbose;
    int _day = 0;
    std::deque<std::string> _lastDeeds;
    std::vector<std::string> _faults;
    std::size_t _fingerprint = 0;
};

}  // namespace season
