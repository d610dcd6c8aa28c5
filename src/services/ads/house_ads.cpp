#include "services/ads/house_ads.h"

#include "engine/system/assets.h"

namespace services {

const HouseAds& HouseAds::Get() { return Assets::Load<HouseAds>("house_ads"); }

void HouseAds::OnLoaded() const {
    if (tips.empty()) throw JsonError("tips: expected at least one");
}

AdWindows::AdWindows(ShowCard card, SetBanner banner) {
    showCard = card;
    setBanner = banner;
}

}  // namespace services
