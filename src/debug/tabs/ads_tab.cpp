/*
 * Loads and shows test ads, posts the notification of a finished interstitial and sets flags
 * through PlayFabManager, above a list of the ad manager's pacing figures. Build makes the labels
 * without text, and RefreshData fills them in the first frame and again at each press of Refresh.
 * While tracking is on, OnFrame also rewrites the two interstitial times in every frame.
 */
#include "backend/play_fab_manager.h"
#include "debug/tab_panel.h"
#include "engagement/ads/ad_manager.h"
#include "engagement/ads/ad_settings.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/notification_manager.h"
#include "services/ads/max_sdk.h"
#include "ui/dialogs/stock_dialogs.h"

using console::Form;

namespace {

// The labels of the pacing list. The exception is buttonTrackingText, the caption of the button
// that starts and stops tracking.
struct AdStateData {
    Ref<Label> newSession, banerState, isValidSession, activePlacementsText, firstADShowTimer, reccuringAdShowTimer,
        offlineTimer, timeToShowAD, interstiitialStateText, interstitialTime, buttonTrackingText;
};

class DebugConsoleAdsTab : public TabPanel {
public:
    void Build(Form form) {
        form.Button("Test banner", ShowTestBanner);
        form.Button("Test interstitial", [] { ShowTestInterstitial("INTERSTITIAL_GAME"); });
        form.Button("Test video", [] { ShowTestRewardedAd("OFFER_COINS"); });
        form.Button("Mediation debugger", ShowMaxMediationDebugger);
        form.Wide(2).Button("Pretend an interstitial ended", PostRemoveAdsSaleEvent);
        bannerToggle = form.Wide(2).Switch("Make room for a banner");
        _flag = form.Wide(2).Field("Flag");
        form.Button("Set flag", [this] { SetFlag(true); });
        form.Button("Clear flag", [this] { SetFlag(false); });

        form.Heading("PACING");
        AdStateData& data = adStateData;
        form.Button("Refresh", [this] { RefreshData(); });
        data.buttonTrackingText = console::CaptionOf(form.Button("StartTracking", [this] { StartADTracking(); }));
        form.EndRow();
        // The order here is the order on the screen. A new label needs a place in this list, or
        // its Ref stays unset, and a line in RefreshData, or it stays blank.
        for (Ref<Label>* label : {&data.interstitialTime, &data.timeToShowAD, &data.firstADShowTimer,
                                  &data.reccuringAdShowTimer, &data.newSession, &data.offlineTimer, &data.banerState,
                                  &data.interstiitialStateText, &data.activePlacementsText, &data.isValidSession})
            *label = form.Wide(2).Text();
    }

    void OnFirstFrame() override {
        // The switch is set before its handler is added, so showing the stored setting doesn't
        // write it back.
        bannerToggle->SetOn(LocalUserSettings::forceDisplayBanners());
        bannerToggle->onValueChanged.Add(nullptr, &LocalUserSettings::SetForceDisplayBanners);
        RefreshData();
    }

    void OnFrame() override {
        // Without tracking, the figures stay as the last refresh left them.
        if (!_isTracking) return;
        adStateData.interstitialTime->SetText("InterTimeBetweenShow : " + ToText(AdManager::GetInterstitialTime()));
        adStateData.timeToShowAD->SetText("TimeToShoeAD : " + ToText(AdManager::GetTimeToShoeAD()));
    }

private:
    static void ShowMaxMediationDebugger() { services::MaxSdk::ShowMediationDebugger(); }
    static void ShowTestBanner() { Log::Error("ShowTestBanner is not implemented"); }

    // The first press of these two loads the ad, a later one shows it.
    static void ShowTestInterstitial(const std::string& adLocation) {
        Log::Info(Format("ShowTestInterstitial: {0}", adLocation));
        if (AdManager::Test_LoadInterstitial(adLocation)) AdManager::Test_ShowInterstitial(adLocation);
    }

    static void ShowTestRewardedAd(const std::string& adLocation) {
        Log::Info(Format("ShowTestRewardedAd: {0}", adLocation));
        if (!AdManager::Test_LoadRewardedVideo(adLocation)) return;
        AdManager::Test_ShowRewardedVideo(adLocation, [](bool success, int amount) {
            Log::Info(Format("ShowTestRewardedAd: {0}; {1}", success, amount));
            // A failure says "Reward not given" whatever the amount is. A success with an amount
            // of 0 gets a message of its own, since the player would then have watched for
            // nothing.
            ErrorCanvas::Show(!success      ? "Reward not given"
                              : amount != 0 ? "Reward given"
                                            : "Unexpected reward of 0. This may cause problems.");
        });
    }

    static void PostRemoveAdsSaleEvent() {
        Log::Info("PostRemoveAdsSaleEvent");
        // No ad is shown; whatever listens for this notification reacts as it would after a real
        // one.
        NotificationManager::PostNotification(AdManager::InterstitialAdCompleted);
    }

    void SetFlag(bool value) const {
        // Trimming makes a name of spaces alone count as empty, which is refused with a line in
        // the log.
        const std::string_view flag = Trim(_flag->Text());
        flag.empty() ? Log::Error("Flag: it needs a name") : PlayFabManager::SetFlag(flag, value);
    }

    void RefreshData() const {
        // Default settings for the time when the ad manager has no implementation yet. The offline
        // time, both interstitial timers and the active placements are then read from here. It is
        // static because the reference below may be bound to it.
        static const AdSettings kBeforeStart;
        const AdSettings& settings = AdManager::Impl() ? AdManager::AdSettingsData() : kBeforeStart;
        const AdStateData& data = adStateData;
        data.newSession->SetText(Format("New Session : {0}", AdManager::SessionState()));
        data.offlineTimer->SetText(Format("OfflineTimer : {0:F2}", settings.timeOffline));
        data.firstADShowTimer->SetText(Format("FirstAdTimer : {0:F2}", settings.firstShowInterstitialTime));
        data.reccuringAdShowTimer->SetText(Format("ReccuringAdTimer : {0:F2}", settings.recurringInterstitialTimer));
        data.banerState->SetText(Format("BannerState : {0}", AdManager::GetBanerState()));
        data.interstiitialStateText->SetText(Format("Inter Ready : {0}", AdManager::GetInterStitialState()));
        data.interstitialTime->SetText(Format("InterTimeBetweenShow : {0:F2}", AdManager::GetInterstitialTime()));
        data.timeToShowAD->SetText(Format("Time To Shoe AD: {0:F2}", AdManager::GetTimeToShoeAD()));
        data.activePlacementsText->SetText(Format("Active placements : {0}", settings.activeInterstitialPlacements));
        data.isValidSession->SetText("IsValidSessionForAds: Currently not work");
    }

    // One button does both, and its caption names what the next press will do. Stopping leaves the
    // last figures on the screen.
    void StartADTracking() {
        _isTracking = !_isTracking;
        adStateData.buttonTrackingText->SetText(_isTracking ? "StopTracking" : "StartTracking");
    }

    Ref<Toggle> bannerToggle;
    Ref<TextField> _flag;
    AdStateData adStateData;
    // Has to start as false, to agree with the caption "StartTracking" given in Build.
    bool _isTracking = false;
};

const ConsoleTab adsTab("Ads", ScrollingTab<DebugConsoleAdsTab>);

}  // namespace
