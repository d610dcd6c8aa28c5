#include "store/club/subscription_interstitial_show_manager.h"

#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "engagement/ads/ad_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "store/club/club_popups.h"
#include "store/club/subscription_manager_auxiliary_getters.h"
#include "store/club/subscription_manual_controller.h"

using Club = SubscriptionManualController;

SubscriptionInterstitialShowManager::SubscriptionInterstitialShowManager() {
    Instance = this;
    try {
        InitializeConfig();
    } catch (const std::exception& error) {
        Log::Error(Format("SubscriptionInterstitialShowManager ERROR. Text = {0}", error.what()));
    }
}

void SubscriptionInterstitialShowManager::InitializeConfig() {
    popupTypeId = VariableManager::GetVariable(ABTestPredefinedVariable::HeartsClubPromoDialogType, "");
    if (popupTypeId.empty()) popupTypeId = Club::FULLSCREEN_TYPE_ID;
    const std::string intervals = VariableManager::GetVariable(ABTestPredefinedVariable::Club_IntPromoFreq, "");
    if (!intervals.empty()) frequencyArray = Json::Parse(intervals).As<std::vector<int>>();
    if (!CheckForCorrectAbTestData(popupTypeId) || frequencyArray.empty()) return;
    if (!Preferences::HasKey(NEXT_INTERSTITIAL_COUNT_KEY)) SetupDelayData();
    RegisterNotifications();
}

bool SubscriptionInterstitialShowManager::CheckForCorrectAbTestData(std::string_view popupType) {
    return popupType == Club::POPUP_TYPE_ID || popupType == Club::FULLSCREEN_TYPE_ID;
}

void SubscriptionInterstitialShowManager::RegisterNotifications() {
    NotificationManager::AddObserver(AdManager::InterstitialAdCompleted, this,
                                     [this](const Notification&) { InterstitialAdCompleted(); });
    NotificationManager::AddObserver(Club::SubscriptionWasBuyed, this, [](const Notification&) { SetDisabledFlag(); });
}

int SubscriptionInterstitialShowManager::NextCountForShow() { return Preferences::GetInt(NEXT_INTERSTITIAL_COUNT_KEY); }

int SubscriptionInterstitialShowManager::SubscriptionAfterAdTotalShowedCount() {
    return Preferences::GetInt(TOTAL_SUBPOPUP_SHOWED_KEY);
}

bool SubscriptionInterstitialShowManager::IsDisabled() { return PlayFabManager::GetFlag(SUB_PROMO_AFTER_AD_FLAG); }

void SubscriptionInterstitialShowManager::SetDisabledFlag() { PlayFabManager::SetFlag(SUB_PROMO_AFTER_AD_FLAG, true); }

void SubscriptionInterstitialShowManager::SetupDelayData() const {
    const int last = static_cast<int>(frequencyArray.size()) - 1;
    const int interval = frequencyArray[std::clamp(SubscriptionAfterAdTotalShowedCount(), 0, last)];
    Preferences::SetInt(NEXT_INTERSTITIAL_COUNT_KEY, Preferences::GetInt(INTERSTITIAL_WATCHED) + interval);
}

bool SubscriptionInterstitialShowManager::CanShowSubscriptionPopup() {
    return !IsDisabled() && Preferences::GetInt(INTERSTITIAL_WATCHED) >= NextCountForShow() &&
           SubscriptionManagerAuxiliaryGetters::IsSubscriptionReadyAndNotActivated();
}

void SubscriptionInterstitialShowManager::InterstitialAdCompleted() {
    IncrementInterstitialsWatched();
    ShowSubscriprionAdPopup();
}

void SubscriptionInterstitialShowManager::IncrementInterstitialsWatched() {
    Preferences::SetInt(INTERSTITIAL_WATCHED, Preferences::GetInt(INTERSTITIAL_WATCHED) + 1);
}

void SubscriptionInterstitialShowManager::ShowSubscriprionAdPopup() {
    if (!CanShowSubscriptionPopup() || AppController::State() != AppController::ApplicationState::GameInProgress)
        return;
    SubscriptionInterstitialShowPopupController(*this, Bind(this, &SubscriptionInterstitialShowManager::UpdateShowData))
        .ShowPopup();
}

void SubscriptionInterstitialShowManager::UpdateShowData() const {
    Preferences::SetInt(TOTAL_SUBPOPUP_SHOWED_KEY, SubscriptionAfterAdTotalShowedCount() + 1);
    SetupDelayData();
}
