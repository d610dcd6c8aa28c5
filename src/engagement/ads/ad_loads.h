#pragma once

#include <map>
#include <set>

#include "engine/core.h"

// Remembers for each ad unit whether an ad is loaded, and how often loading has failed since it last worked.
class AdLoads {
public:
    using Unit = std::string;

    bool IsLoaded(const Unit& unit) const { return loadedAds.contains(unit); }
    void NoteLoaded(const Unit& unit);
    void NoteGone(const Unit& unit) { loadedAds.erase(unit); }
    void SetAdRequestTime(const Unit& unit) { adLoadTime[unit] = Clock::UtcNow(); }

    void IncrementAdLoadFailureCount(const Unit& unit) { ++adLoadFailureCount[unit]; }
    int GetAdLoadFailureCount(const Unit& unit) const;
    float GetBackoffDelay(const Unit& unit) const;  // the seconds to wait before the next request

private:
    void ResetAdLoadFailureCount(const Unit& unit) { adLoadFailureCount.erase(unit); }
    void MathTimeAdFill(const Unit& unit) const;

    std::set<Unit> loadedAds;
    std::map<Unit, int> adLoadFailureCount;
    std::map<Unit, UtcTime> adLoadTime;
};
