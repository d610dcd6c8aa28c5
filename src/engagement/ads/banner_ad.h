#pragma once

#include "engagement/ads/ad_settings.h"

// The banner over a game. It is created once, and then shown and hidden.
class BannerAd : public Trackable {
public:
    explicit BannerAd(const AdUnitConfiguration& units) : _units(units) {}

    std::string BannerUnit() const;
    void CreateBanner(services::BannerPosition position);
    void InvokeBanner();
    void DestroyBanner();
    static bool IsBannerAllowedOnDevice();
    bool CheckBannersActivated() const { return bannersActivated; }

private:
    const AdUnitConfiguration& _units;
    bool bannersActivated = false;
};
