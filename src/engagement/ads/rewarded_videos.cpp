#include "engagement/ads/rewarded_videos.h"

#include "analytics/analytics_manager.h"
#include "analytics/system_info_manager.h"
#include "foundation/core/notification_manager.h"

using services::MaxSdk;
using AdState = AnalyticsManager::AdEventStateType;

namespace {

constexpr float kReloadAfterStart = 5, kReloadAfterEnd = 2;

}  // namespace

void RewardedVideos::ListenToRewardedVideos() {
    auto& sdk = services::MaxSdkCallbacks::All();
    sdk.OnRewardedAdLoadedEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("RewardedVideoLoadedEvent: {0} LoadTime: {1} seconds", unit, Clock::RealTime() - adRequestTime);
        AnalyticsManager::Log_AdRewardedAttempted(AdState::Success);
        _loads.NoteLoaded(unit);
        NotificationManager::PostNotification(this, AdManager::RewardedVideoAvailable, unit);
    });
    sdk.OnRewardedAdLoadFailedEvent.Add(this, [this](const Unit& unit, int code) {
        AdManager::Log("RewardedVideoFailedEvent: {0}; {1}", unit, code);
        AdManager::Log("RewardedVideoFailedEvent: {0} failed after {1} seconds", unit,
                       Clock::RealTime() - adRequestTime);
        _loads.NoteGone(unit);
        AnalyticsManager::Log_AdRewardedAttempted(AdState::Fail);
        _loads.IncrementAdLoadFailureCount(unit);
    });
    sdk.OnRewardedAdDisplayedEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("RewardedVideoShownEvent: {0}", unit);
        AdManager::Log("Requesting replacement for ad unit {0}", unit);
        AnalyticsManager::Log_AdRewardedConsumed(AdState::Shown);
        _loads.NoteGone(unit);
        ++_rewardedShownInSession;
        NotificationManager::PostNotification(AdManager::RewardedVideoDisplayed);
        LoadRewardedVideo(unit, kReloadAfterStart);
        Clock::SetTimeScale(1);
    });
    sdk.OnRewardedAdFailedToDisplayEvent.Add(this, [this](const Unit& unit, int code) {
        AdManager::Log("RewardedVideoFailedToPlayEvent: {0}", code);
        AnalyticsManager::Log_AdRewardedAttempted(AdState::Unknown);
        _loads.NoteGone(unit);
        SignalRewardedVideoComplete(nullptr);
    });
    sdk.OnRewardedAdReceivedRewardEvent.Add(this, [this](const Unit& unit, const services::AdReward& reward) {
        AdManager::Log("RewardedVideoReceivedRewardEvent: {0}: {2} {1}", unit, reward.Label, reward.Amount);
        _loads.NoteGone(unit);
        NotificationManager::PostNotification(AdManager::RewardedVideoCompleted);
        AnalyticsManager::Log_AdRewardedConsumed(AdState::Other);
        SignalRewardedVideoComplete(&reward);
    });
    sdk.OnRewardedAdHiddenEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("RewardedVideoClosedEvent: {0}", unit);
        _loads.NoteGone(unit);
        NotificationManager::PostNotification(AdManager::RewardedVideoDismissed);
        AnalyticsManager::Log_AdRewardedConsumed(AdState::Other);
        LoadRewardedVideo(unit, kReloadAfterEnd);
        SignalRewardedVideoComplete(nullptr);
    });
}

// Only the first unit; the others are loaded when their locations are asked for.
void RewardedVideos::PrepareRewardedVideos() {
    const Unit unit = FirstUnit(_units.AllRewardedZones());
    if (unit.empty()) return AdManager::Log("All rewarded videos finished initialization");
    adRequestTime = Clock::RealTime();
    AdManager::Log("PrepareRewardedVideos: " + unit);
    LoadRewardedVideo(unit, _loads.GetBackoffDelay(unit));
}

void RewardedVideos::LoadRewardedVideos(const std::vector<Location>& locations) {
    if (!PlatformHasAds("LoadRewardedVideos: RVAs disabled on current platform: {0}")) return;
    for (const Location location : locations) {
        if (const Unit unit = _units.GetValue(location); !unit.empty()) {
            RequestRewardedVideo(unit);
        } else {
            Log::Error(Format("Could not find rewarded video identifier for location: {0}", location));
        }
    }
}

void RewardedVideos::LoadRewardedVideo(const Unit& unit, float delay) {
    if (PlatformHasAds("LoadRewardedVideo: RVAs disabled on current platform: {0}"))
        Timers::After(
            this, delay, [this, unit] { RequestRewardedVideo(unit); }, TimeBase::Game);
}

void RewardedVideos::RequestRewardedVideo(const Unit& unit) {
    _loads.SetAdRequestTime(unit);
    MaxSdk::LoadRewardedAd(unit);
}

bool RewardedVideos::HasIncentivizedAd(Location location) const { return HasRewardedVideo(_units.GetValue(location)); }

bool RewardedVideos::HasRewardedVideo(const Unit& unit) {
    if (unit.empty()) Log::Error("Cannot resolve null ad identifier");
    const bool isReady = !unit.empty() && MaxSdk::IsRewardedAdReady(unit);
    AdManager::Log("HasRewardedVideo: {0}={1}", unit, isReady);
    return isReady;
}

void RewardedVideos::ShowIncentivizedAd(Location location, AdManager::RewardedHandler handler) {
    if (!handler) handler = [](bool, int) {};
    if (Ombrix::SystemInfoManager::IsRuntimeEditor()) return handler(true, 1);
    const Unit unit = _units.GetValue(location);
    if (unit.empty()) {
        Log::Error(Format("Invalid ad location found: {0}", location));
    } else if (HasRewardedVideo(unit) && !incentivizedCompletionHandler) {  // a running video keeps its reward
        incentivizedCompletionHandler = std::move(handler);
        AdManager::Log("Showing Incentivized");
        return ShowRewardedVideo(unit);
    } else {
        AdManager::Log("No incentivizied ad available");
    }
    handler(false, 0);
}

void RewardedVideos::SignalRewardedVideoComplete(const services::AdReward* reward) {
    if (const AdManager::RewardedHandler handler = std::exchange(incentivizedCompletionHandler, nullptr))
        handler(reward != nullptr, reward ? reward->Amount : 0);
}

bool RewardedVideos::Test_LoadRewardedVideo(const std::string& id) {
    const Unit unit = FirstUnit(_units.AllRewardedZones());
    AdManager::Log("Test_LoadRewardedVideo: checking {0}:{1}", id, unit);
    if (MaxSdk::IsRewardedAdReady(unit)) return true;
    RequestRewardedVideo(unit);
    return false;
}

void RewardedVideos::Test_ShowRewardedVideo(AdManager::RewardedHandler handler) {
    incentivizedCompletionHandler = std::move(handler);
    ShowRewardedVideo(FirstUnit(_units.AllRewardedZones()));
}
