#include "engagement/ads/ad_loads.h"

void AdLoads::NoteLoaded(const Unit& unit) {
    loadedAds.insert(unit);
    ResetAdLoadFailureCount(unit);
    MathTimeAdFill(unit);
}

int AdLoads::GetAdLoadFailureCount(const Unit& unit) const {
    if (adLoadFailureCount.contains(unit)) return adLoadFailureCount.at(unit);
    Log::Info(Format("Could not find '{0}' in adLoadFailureCount", unit));
    return 0;
}

float AdLoads::GetBackoffDelay(const Unit& unit) const {
    constexpr float kLongest = 30;
    if (!adLoadFailureCount.contains(unit)) return 0;
    return std::min(std::exp2(static_cast<float>(adLoadFailureCount.at(unit))), kLongest);
}

void AdLoads::MathTimeAdFill(const Unit& unit) const {
    if (!adLoadTime.contains(unit)) Log::Error(Format("MathTimeAdFill: adLoadTime missing key '{0}'", unit));
}
