#pragma once

#include "engagement/ads/ad_loads.h"
#include "engagement/ads/ad_session.h"

// Loads the ads that come between games and rounds, and shows them when the ad session allows it.
class InterstitialAds : public Trackable {
public:
    static constexpr const char* keyFirstAdShown = "firstAdShown";

    InterstitialAds(const AdManager& adManager, const AdUnitConfiguration& units, AdLoads& loads, AdSession& session)
        : _adManager(adManager), _units(units), _loads(loads), _session(session) {}

    void ListenToInterstitials();
    void PrepareInterstitial(bool force);
    void RequestInterstitialAd();  // at once, or some time after a failure
    bool HasInterstitial() const;
    void ShowInterstitialAd(AdManager::InterstitialHandler handler, InterstitialPlacements placement, bool force);

    static bool FirstAdShown();
    static void SetFirstAdShown(bool value);
    int InterstitialsShownInSession() const { return _interstitialsShownInSession; }
    bool GetInterStitialState() const { return _loads.IsLoaded(InterstitialUnit()); }
    bool Test_LoadInterstitial(const std::string& id);
    void Test_ShowInterstitial();

private:
    using Unit = AdLoads::Unit;

    Unit InterstitialUnit() const;
    Routine _requestInterstitialAd();
    bool CanShowNewInterstitial(bool force);
    void _ShowInterstitialAd(AdManager::InterstitialHandler handler);
    void SignalInterstitialComplete(bool success);

    const AdManager& _adManager;
    const AdUnitConfiguration& _units;
    AdLoads& _loads;
    AdSession& _session;
    int _interstitialsShownInSession = 0;
    RoutineHandle _interstitialRequest;
    AdManager::InterstitialHandler interstitialCompletionHandler;
};
