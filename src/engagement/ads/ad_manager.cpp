#include "engagement/ads/ad_manager.h"

#include "analytics/variable_manager.h"
#include "engagement/ads/ad_manager_applovin.h"
#include "engagement/ads/first_time_ads_ab_controller.h"
#include "engine/system/preferences.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"
#include "store/club/club_subscription_manager.h"

namespace {

Routine CallInNextFrame(AdManager::InterstitialHandler handler, bool success) {
    co_await NextFrame{};
    handler(success);
}

}  // namespace

AdManager::AdManager() = default;
AdManager::~AdManager() = default;

void AdManager::Initialize(IStatisticsManager& statisticsManager) {
    if (!*sharedManager) sharedManager = this;
    _statisticsManager = &statisticsManager;
    _firstTimeAdsAbController = std::make_unique<FirstTimeAdsABController>();
    _firstTimeAdsAbController->Initialize(statisticsManager);
    _firstTimeAdsAbController->CheckVariable();
    LoadMediation();
    LogUtils::Log("Initialize AdManager", "red");
}

void AdManager::LoadMediation() {
    if (_impl) return engine::Log::Warning("AdManager impl already initialized");
    _impl = std::make_unique<AdManagerApplovin>(*this);
    _impl->Initialize();
}

AdManagerImpl* AdManager::Impl() { return *sharedManager ? (*sharedManager)->_impl.get() : nullptr; }

bool AdManager::IsAdSdkInitialized() { return Impl() && Impl()->IsAdSdkInitialized(); }
bool AdManager::SessionState() { return Impl() && Impl()->sessionState(); }
bool AdManager::FirstAdShown() { return Impl() && Impl()->FirstAdShown(); }
int AdManager::InterstitialsShownInSession() { return Impl() ? Impl()->InterstitialsShownInSession() : 0; }
int AdManager::RewardedShownInSession() { return Impl() ? Impl()->RewardedShownInSession() : 0; }

bool AdManager::IsValidSessionForAds() const {
    return _firstTimeAdsAbController && _firstTimeAdsAbController->IsFirstShowRoundValid();
}

bool AdManager::AdsDisable() const {
    const Ref<ClubSubscriptionManager> club = ClubSubscriptionManager::Instance();
    return club && club->CheckNoAdsBenefitsModifier();
}

// Interstitials

void AdManager::PrepareInterstitial(bool force) {
    if (Impl()) Impl()->PrepareInterstitial(force);
}

void AdManager::PrepareInterstitialBetweenAds(std::string_view source) {
    const bool isAvailable = HasInterstitial();
    AdLogCommand::Instance().AddLog(Format("Source = {0},  Interstitial Is Available", source), isAvailable);
    if (!isAvailable) PrepareInterstitial(true);
}

bool AdManager::HasInterstitial() { return Impl() && Impl()->HasInterstitial(); }

void AdManager::ShowInterstitialAd(InterstitialHandler handler, InterstitialPlacements placement, bool force) {
    if (Impl()) return Impl()->ShowInterstitialAd(std::move(handler), placement, force);
    if (*sharedManager) return SignalInterstitialComplete(std::move(handler), false);
    if (handler) handler(true);
}

void AdManager::SignalInterstitialComplete(InterstitialHandler handler, bool success) {
    if (handler) RoutineHost::Instance().StartRoutine(CallInNextFrame(std::move(handler), success));
}

// Rewarded videos

void AdManager::LoadRewardedVideo(RewardedAdLocation location) {
    if (Impl()) Impl()->LoadRewardedVideo(location);
}

void AdManager::LoadRewardedVideos(const std::vector<RewardedAdLocation>& locations) {
    if (Impl()) Impl()->LoadRewardedVideos(locations);
}

bool AdManager::HasIncentivizedAd(RewardedAdLocation location) { return Impl() && Impl()->HasIncentivizedAd(location); }

void AdManager::ShowIncentivizedAd(RewardedAdLocation location, RewardedHandler handler) {
    if (Impl()) return Impl()->ShowIncentivizedAd(location, std::move(handler));
    if (handler) handler(false, 0);
}

// The banner

bool AdManager::BannersEnabled() {
    return VariableManager::GetVariable(ABTestPredefinedVariable::Ads_BannerAdsEnabled, false);
}

bool AdManager::IsValidSessionForBannerAds() {
    return *sharedManager && (*sharedManager)->_firstTimeAdsAbController->IsBannerFirstShowRoundValid();
}

bool AdManager::IsBannerAllowedOnDevice() { return Impl() && Impl()->IsBannerAllowedOnDevice(); }

void AdManager::InvokeBanner() {
    if (Impl()) Impl()->InvokeBanner();
}

void AdManager::DestroyBanner() {
    if (Impl()) Impl()->DestroyBanner();
}

bool AdManager::CheckBannersActivated() { return Impl() && Impl()->CheckBannersActivated(); }
float AdManager::GetBannerHeight() { return Impl() ? Impl()->GetBannerHeight() : 0; }

std::string AdManager::LastMediationPlatform() const { return Preferences::GetString(MediationPlatformKey); }

void AdManager::SetLastMediationPlatform(std::string platform) {
    Preferences::SetString(MediationPlatformKey, std::move(platform));
}

void AdManager::UpdateMediationPlatform() {
    Log("UpdateMediationPlatform: {0}", AppLovinMediationId);
    SetLastMediationPlatform(AppLovinMediationId);
}

// For the debug console

AdSettings& AdManager::AdSettingsData() { return (*sharedManager)->_impl->AdSettingsData(); }
bool AdManager::GetInterStitialState() { return Impl() && Impl()->GetInterStitialState(); }
bool AdManager::GetBanerState() { return Impl() && Impl()->GetBanerState(); }
float AdManager::GetInterstitialTime() { return Impl() ? Impl()->GetInterstitialTime() : 0; }
float AdManager::GetTimeToShoeAD() { return Impl() ? Impl()->GetTimeToShoeAD() : 0; }

void AdManager::SetDebugAdState(bool state) {
    if (Impl()) Impl()->SetDebugAdState(state);
}

bool AdManager::Test_LoadInterstitial(const std::string& id) { return Impl() && Impl()->Test_LoadInterstitial(id); }
bool AdManager::Test_LoadRewardedVideo(const std::string& id) { return Impl() && Impl()->Test_LoadRewardedVideo(id); }

void AdManager::Test_ShowInterstitial(const std::string& id) {
    if (Impl()) Impl()->Test_ShowInterstitial(id);
}

void AdManager::Test_ShowRewardedVideo(const std::string& id, RewardedHandler handler) {
    if (Impl()) Impl()->Test_ShowRewardedVideo(id, std::move(handler));
}

void AdManager::WriteLog(std::string_view text, std::initializer_list<FormatArgument> arguments) {
    if (Impl() && !AdSettingsData().DebugMode()) return;
    engine::Log::Info("[AdManager] " + (arguments.size() == 0 ? std::string(text) : FormatList(text, arguments)));
}
