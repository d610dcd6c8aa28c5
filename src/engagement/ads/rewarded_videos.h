#pragma once

#include "engagement/ads/ad_loads.h"
#include "engagement/ads/ad_settings.h"

// Loads the videos that earn the player something, shows them, and reports what was earned.
class RewardedVideos : public Trackable {
public:
    using Location = AdManager::RewardedAdLocation;

    RewardedVideos(const AdUnitConfiguration& units, AdLoads& loads) : _units(units), _loads(loads) {}

    void ListenToRewardedVideos();
    void PrepareRewardedVideos();
    void LoadRewardedVideos(const std::vector<Location>& locations);
    bool HasIncentivizedAd(Location location) const;
    void ShowIncentivizedAd(Location location, AdManager::RewardedHandler handler);

    int RewardedShownInSession() const { return _rewardedShownInSession; }
    bool Test_LoadRewardedVideo(const std::string& id);
    void Test_ShowRewardedVideo(AdManager::RewardedHandler handler);

private:
    using Unit = AdLoads::Unit;

    void LoadRewardedVideo(const Unit& unit, float delay);
    void RequestRewardedVideo(const Unit& unit);
    static bool HasRewardedVideo(const Unit& unit);
    static void ShowRewardedVideo(const Unit& unit) { services::MaxSdk::ShowRewardedAd(unit); }
    void SignalRewardedVideoComplete(const services::AdReward* reward);

    const AdUnitConfiguration& _units;
    AdLoads& _loads;
    int _rewardedShownInSession = 0;
    double adRequestTime = 0;  // of the first, in real time
    AdManager::RewardedHandler incentivizedCompletionHandler;
};
