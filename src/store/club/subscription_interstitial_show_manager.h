#pragma once

#include "engine/core.h"

// Offers the club right after an ad at the table, ever more rarely, until it has been bought once.
class SubscriptionInterstitialShowManager : public Trackable {
public:
    static constexpr const char* AFTER_ADS_SOURCE = "AfterAD";
    static constexpr const char* INTERSTITIAL_WATCHED = "InterstitialsWatchedStatistic";
    static constexpr const char* NEXT_INTERSTITIAL_COUNT_KEY = "svd:nextInterstitialCountKey";
    static constexpr const char* TOTAL_SUBPOPUP_SHOWED_KEY = "svd:totalSubscriptionAfterAdshoedCountKey";
    static constexpr const char* SUB_PROMO_AFTER_AD_FLAG = "SubPromoADDisabled";

    static inline Global<Ref<SubscriptionInterstitialShowManager>> Instance;  // the one made last

    // Does nothing from then on unless the remote variables name a style and intervals.
    SubscriptionInterstitialShowManager();

    static int NextCountForShow();  // of ads watched
    static int SubscriptionAfterAdTotalShowedCount();
    static bool IsDisabled();
    static bool CanShowSubscriptionPopup();
    static bool CheckForCorrectAbTestData(std::string_view popupType);
    const std::string& PopupTypeID() const { return popupTypeId; }

private:
    void InitializeConfig();
    void RegisterNotifications();
    void SetupDelayData() const;
    void InterstitialAdCompleted();
    static void IncrementInterstitialsWatched();
    void ShowSubscriprionAdPopup();
    void UpdateShowData() const;
    static void SetDisabledFlag();

    std::string popupTypeId;
    std::vector<int> frequencyArray;  // ads before each offer; the last number repeats
};
