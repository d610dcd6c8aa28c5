#pragma once

#include "engagement/ads/ad_settings.h"

// Knows how long the next interstitial has to wait. A long absence starts a new ad session and a new wait; after a
// short one the old wait goes on.
class AdSession {
public:
    static constexpr const char* keyEndAppTime = "adManager:exitTime";
    static constexpr const char* keyTimeBeforeLastInt = "adManager:timeBeforeLastInter";

    explicit AdSession(const AdManager& adManager) : _adManager(adManager) {}

    void OnServiceStarted();
    bool IsServiceStarted() const { return mediationInitializationComplete; }
    void InitializeAdSettings();  // from the remote variables
    void CatchUpOnSettings();     // if a membership that has lapsed since kept them from being read
    void CheckNewSession();       // when the player comes back
    void SaveExitAdData() const;  // when the player leaves

    AdSettings& AdSettingsData() { return adSettings; }
    bool sessionState() const { return _sessionState; }
    float GetInterstitialTime() const { return adInterstitialTimer; }
    float GetTimeBeforeLastInterShow() const;

    bool IsActive(InterstitialPlacements placement) const {
        return InterstitialPlacementExtensions::Contains(placement, adSettings.activeInterstitialPlacements);
    }
    bool IsTimeForInterstitial();
    void RestartWait() { lastDisplayTime = Clock::UtcNow(); }
    void OnInterstitialDisplayed();

private:
    InterstitialPlacements GetActiveInterstitialPlacements() const;
    void UpdateParametresByLevel();
    void SetAdInterstitialTime(bool isNewSession);

    const AdManager& _adManager;
    AdSettings adSettings;
    bool mediationInitializationComplete = false;
    bool _hasSettings = false;  // the remote variables have been read, and the wait has begun
    bool _sessionState = true;
    bool firstInterstitialShown = false;  // in this run
    UtcTime lastDisplayTime;              // from which the wait counts
    float adInterstitialTimer = 0;        // the seconds that it lasts
    float adViewSwitchCount = 0;
};
