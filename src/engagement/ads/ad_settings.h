#pragma once

#include "engagement/ads/ad_manager.h"
#include "engine/system/json.h"
#include "services/ads/max_sdk.h"

// How interstitials are paced. Times are in seconds; remote variables replace most of these.
class AdSettings {
public:
    bool DebugMode() const { return debugMode; }
    void SetDebugMode(bool value);

    bool skipSessionCheck = false;          // loads interstitials for new players too
    bool useSwitchViewCountAdShow = false;  // paces by requests, not by time
    InterstitialPlacements activeInterstitialPlacements = InterstitialPlacements::RoundOver;
    float timeOffline = 900;  // an absence this long starts a new ad session
    float firstShowInterstitialTime = 30, recurringInterstitialTimer = 15;
    int switchViewCountForShow = 0;
    const services::BannerPosition applovinBannerPosition = services::BannerPosition::TopCenter;

private:
    bool debugMode = false;
};

struct AdLocation {
    std::string id, adUnitId;
    JSON_FIELDS(id, adUnitId)

    const std::string& ResolvedAdUnitId() const { return adUnitId; }
};

struct Ads {
    std::vector<AdLocation> bannerAds, interstitialAds, rewardedVideoAds;
    JSON_FIELDS(bannerAds, interstitialAds, rewardedVideoAds)
};

struct AdNetworkConfiguration {
    static const AdNetworkConfiguration& Get(std::string_view name);

    Ads editor, android, iOS, amazon;
    JSON_FIELDS(editor, android, iOS, amazon)
};

// The ad units of this platform, by the names of their locations.
class AdUnitConfiguration {
public:
    using Names = std::vector<std::string>;

    AdUnitConfiguration() = default;
    explicit AdUnitConfiguration(const AdNetworkConfiguration& config);

    static bool SkipAdLocation(std::string_view locationId);  // test units are for debug mode

    // Empty, with a logged error, if there is none.
    std::string GetValue(const std::string& id) const;
    template <NamedEnum Location>
    std::string GetValue(Location location) const {
        return GetValue(EnumName(location));
    }
    std::string GetIdentifiersKey(std::string_view adUnitId) const;  // its first location, or nothing

    Names AllIdentifiers() const;  // units
    Names AllZones() const;        // locations
    const Names& AllInterstitialZones() const { return interstitialIdentifiers; }
    const Names& AllRewardedZones() const { return rewardedIdentifiers; }
    const Names& AllBannerZones() const { return bannerIdentifiers; }

private:
    void Add(const std::vector<AdLocation>& locations, Names& units, std::string_view logLine);

    OrderedMap<std::string, std::string> identifiers;
    Names interstitialIdentifiers, rewardedIdentifiers, bannerIdentifiers;
};

std::string FirstUnit(const AdUnitConfiguration::Names& units);  // empty if there is none

// Only phones have ads, and the game takes every machine for one. Elsewhere a line that is given is logged, with
// the platform.
bool PlatformHasAds(std::string_view otherwise = {});
