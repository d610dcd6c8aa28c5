#pragma once

#include "engine/core.h"

// A seeded player lives with the whole game, from an empty folder, under a moved clock. The same seed gives the same
// run.
namespace season {

struct Plan {
    ProgramOptions options;  // its folders
    unsigned seed = 1;
    int days = 90;
    bool isVerbose = false;  // prints every deed
};

struct Outcome {
    std::vector<std::string> faults;       // each was printed when it happened
    OrderedMap<std::string, int> reached;  // how often, by feature
    OrderedMap<std::string, int> pace;
    double storedMegabytes = 0;   // the most
    std::size_t fingerprint = 0;  // of all that the player did
};

Outcome Live(const Plan& plan);

// Where the run under way is, for a crash.
const char* Whereabouts();

}  // namespace season
