#pragma once

#include "engine/system/json.h"
#include "services/ads/max_sdk.h"

namespace services {

// data/house_ads.json
struct HouseAds {
    struct Tip {
        std::string title, text, picture;
        JSON_FIELDS(title, text, picture)
    };

    static const HouseAds& Get();
    void OnLoaded() const;

    ConsentDialogState consentState = ConsentDialogState::Unknown;
    float interstitialSeconds = 0, rewardedSeconds = 0;
    std::string rewardLabel;
    int rewardAmount = 0;
    std::string background, bannerBackground, heading;
    std::vector<Tip> tips;
    JSON_FIELDS(consentState, interstitialSeconds, rewardedSeconds, rewardLabel, rewardAmount, background,
                bannerBackground, heading, tips)
};

// Registers whoever draws the ad service's cards. They lie over the game, and outlast its scenes.
struct AdWindows {
    // `closed` hears whether the card ran to its end; only a video can be broken off.
    using ShowCard = void (*)(const HouseAds::Tip& tip, bool isVideo, std::function<void(bool)> closed);
    using SetBanner = void (*)(const HouseAds::Tip* tip);  // none hides it

    AdWindows(ShowCard card, SetBanner banner);

    static inline ShowCard showCard = nullptr;
    static inline SetBanner setBanner = nullptr;
};

}  // namespace services
