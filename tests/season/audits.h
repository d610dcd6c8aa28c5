#pragma once

#include "engine/core.h"

namespace season {

// The names of the device's queues in which something waits for the cloud.
std::vector<std::string> PendingQueues();
// A line for each thing in which the device's mirror differs from the account in the cloud.
std::vector<std::string> MirrorDifferences();

using Counts = std::map<std::string, double>;

// What the running game holds, from game to game without a restart.
class MemoryWatch {
public:
    void Count();  // after each game
    bool HasSeenEnough() const;
    // A line for each count that rises. Needs to have seen enough.
    std::vector<std::string> Judge() const;

private:
    std::vector<Counts> _games;
};

// What the game has stored, which must not go on rising.
class StorageWatch {
public:
    void Count(const std::filesystem::path& dataFolder);
    // A line for each count that has passed its bound, or, without one, whose low point rises from each third of the
    // samples to the next and doesn't level off.
    std::vector<std::string> Judge() const;

private:
    std::map<std::string, std::vector<double>> _samples;
    std::size_t _taken = 0;
};

double MegabytesIn(const std::filesystem::path& folder);

}  // namespace season
