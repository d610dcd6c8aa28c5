#include "engagement/ads/ad_session.h"

#include "analytics/variable_manager.h"
#include "engine/system/preferences.h"
#include "foundation/logging/log_channels.h"
#include "lobby/levels/level_manager.h"

using Variable = ABTestPredefinedVariable;

namespace {

const LogChannel& AdLog() { return AdLogCommand::Instance(); }

float SecondsSince(UtcTime time) { return std::chrono::duration<float>(Clock::UtcNow() - time).count(); }

std::size_t GetIndexByLevel(std::size_t length) {
    return std::min<std::size_t>(std::max(LevelManager::level(), 2) - 2, length - 1);
}

float CurrentAdInterstitialParameters(Variable variable, float defaultValue) {
    const std::string text = VariableManager::GetVariable(variable, "");
    if (text.empty()) return defaultValue;
    try {
        const auto secondsByLevel = Json::Parse(text).As<std::vector<int>>();
        if (!secondsByLevel.empty()) return static_cast<float>(secondsByLevel[GetIndexByLevel(secondsByLevel.size())]);
    } catch (const JsonError& error) {
        Log::Error(Format("{0} is ignored: {1}", ABTestPredefinedVariableExtensions::Name(variable), error.what()));
    }
    return defaultValue;
}

}  // namespace

void AdSession::OnServiceStarted() {
    mediationInitializationComplete = true;
    InitializeAdSettings();
}

void AdSession::InitializeAdSettings() {
    _hasSettings = !_adManager.AdsDisable();
    if (!_hasSettings) return;
    AdLog().AddLog("[AD] InitializeAdSettings");
    adSettings.activeInterstitialPlacements = GetActiveInterstitialPlacements();
    UpdateParametresByLevel();
    CheckNewSession();
}

void AdSession::CatchUpOnSettings() {
    if (mediationInitializationComplete && !_hasSettings) InitializeAdSettings();
}

InterstitialPlacements AdSession::GetActiveInterstitialPlacements() const {
    const auto bit = [this](Variable variable, InterstitialPlacements placement) {
        const bool isOn = InterstitialPlacementExtensions::Contains(adSettings.activeInterstitialPlacements, placement);
        return VariableManager::GetVariable(variable, isOn) ? static_cast<int>(placement) : 0;
    };
    const auto placements =
        InterstitialPlacements(bit(Variable::Ads_ShowPreRollAds, InterstitialPlacements::PreRoll) |
                               bit(Variable::Ads_ShowRoundOverAds, InterstitialPlacements::RoundOver));
    AdLog().AddLog(Format("[AD] GetActiveInterstitialPlacements:  {0}", placements));
    return placements;
}

void AdSession::UpdateParametresByLevel() {
    float &first = adSettings.firstShowInterstitialTime, &recurring = adSettings.recurringInterstitialTimer;
    adSettings.timeOffline =
        VariableManager::GetVariable(Variable::Ads_NewSessionInactivityDelayInSeconds, adSettings.timeOffline);
    first = CurrentAdInterstitialParameters(Variable::Ads_FirstShowDelayListInSeconds, first);
    recurring = CurrentAdInterstitialParameters(Variable::Ads_NextShowDelayListInSeconds, recurring);
    adInterstitialTimer = firstInterstitialShown ? recurring : first;
    AdLog().AddLog("[AD] UpdateParametresByLevel");
    AdLog().AddLog("[AD] adInterstitialTimer", adInterstitialTimer);
}

void AdSession::CheckNewSession() {
    RestartWait();
    const std::optional<UtcTime> exitTime = ParseIsoTime(Preferences::GetString(keyEndAppTime));
    SetAdInterstitialTime(!exitTime || SecondsSince(*exitTime) >= adSettings.timeOffline);
}

void AdSession::SetAdInterstitialTime(bool isNewSession) {
    _sessionState = isNewSession;
    adInterstitialTimer = isNewSession
                              ? adSettings.firstShowInterstitialTime
                              : Preferences::GetFloat(keyTimeBeforeLastInt, adSettings.recurringInterstitialTimer);
}

void AdSession::SaveExitAdData() const {
    Preferences::SetString(keyEndAppTime, IsoText(Clock::UtcNow()));
    if (!_hasSettings) return;  // the wait that an earlier run left is still the one to go by
    const float remaining = adInterstitialTimer - GetTimeBeforeLastInterShow();
    Preferences::SetFloat(keyTimeBeforeLastInt, remaining > 0 && remaining <= adInterstitialTimer ? remaining : 0);
}

float AdSession::GetTimeBeforeLastInterShow() const { return SecondsSince(lastDisplayTime); }

bool AdSession::IsTimeForInterstitial() {
    if (adSettings.useSwitchViewCountAdShow)
        return ++adViewSwitchCount <= static_cast<float>(adSettings.switchViewCountForShow);
    return GetTimeBeforeLastInterShow() >= adInterstitialTimer;
}

void AdSession::OnInterstitialDisplayed() {
    AdManager::Log("Setting lastDisplayTime");
    firstInterstitialShown = true;
    adInterstitialTimer = adSettings.recurringInterstitialTimer;
    RestartWait();
    SaveExitAdData();  // a kill won't
}
