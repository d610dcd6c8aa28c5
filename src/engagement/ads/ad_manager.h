#pragma once

#include <string_view>

// The game's side of advertising. No ad is ever loaded or shown.
class AdManager {
public:
    static void InvokeBanner() {}
    static void DestroyBanner() {}
    static void PrepareInterstitialBetweenAds(std::string_view /*source*/) {}
};
