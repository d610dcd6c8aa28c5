#pragma once

#include "engine/core.h"

namespace season {

// The names of the device's queues in which something waits for the cloud.
std::vector<std::string> PendingQueues();
// A line for each thing in which the device's mirror differs from the account in the cloud.
std::vector<std::string> MirrorDifferences();

// Counts that must not go on rising.
class Growth {
public:
    using Counts = std::map<std::string, double>;

    // A smaller rise from one sample to the next is taken for noise.
    explicit Growth(double leastRise) : _leastRise(leastRise) {}

    // What the running game holds, and what it has stored.
    static Counts InMemory();
    static Counts OnDisk(const std::filesystem::path& dataFolder);

    void Add(const Counts& counts);
    // A line for each count that has passed its bound, or, without one, whose low point rises from each third of the
    // samples to the next and doesn't level off. Starts afresh.
    std::vector<std::string> Judge();

private:
    double _leastRise;
    std::map<std::string, std::vector<double>> _samples;
    std::size_t _taken = 0;
};

double MegabytesIn(const std::filesystem::path& folder);

}  // namespace season
