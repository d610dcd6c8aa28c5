#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// The title data's records for the whole application.

struct AdConfiguration {
    float InterstitialAdValue = 0.017f;
    float RewardedVideoValue = 0.01f;
    float BannerValue = 0.01f;
    JSON_FIELDS(InterstitialAdValue, RewardedVideoValue, BannerValue)
};

struct AppSettings {
    unsigned DisableAdsSpendThreshold = 0;
    float LoadingAdWaitTime = 5;  // seconds
    unsigned SpenderDefinition = 0;
    JSON_FIELDS(DisableAdsSpendThreshold, LoadingAdWaitTime, SpenderDefinition)
};

struct AccountChooseSettings {
    int DiffLevelMargin = 3;
    int CoinsMargin = 500;
    JSON_FIELDS(DiffLevelMargin, CoinsMargin)
};

struct Configuration {
    OrderedMap<std::string, AdConfiguration> adImpressionRevenues;  // by platform identifier
    std::optional<AppSettings> settings;
    std::optional<AccountChooseSettings> accountChooseSettings;
    JSON_FIELDS(adImpressionRevenues, settings, accountChooseSettings)

    // This platform's entry, or else "default". Throws std::out_of_range if there is neither.
    const AdConfiguration& ResolvedImpressionRev() const;
    float InterstitialAdValue() const { return ResolvedImpressionRev().InterstitialAdValue; }
    float RewardedVideoValue() const { return ResolvedImpressionRev().RewardedVideoValue; }
    float BannerValue() const { return ResolvedImpressionRev().BannerValue; }
};

struct ContactUsInfo {
    std::string url, tags, categoryFilter;
    JSON_FIELDS(url, tags, categoryFilter)
};

struct DefaultSettings {
    Json clientConfig;  // of the goals, as the back end sent it
    JSON_FIELDS(clientConfig)
};
