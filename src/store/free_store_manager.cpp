#include "store/free_store_manager.h"

#include "analytics/analytics_manager.h"
#include "analytics/variable_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "engagement/ads/rewarded_ads_attemptable_dialog.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/session_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"
#include "store/collect_reward_popup_controller.h"
#include "store/free_store_data.h"
#include "store/offers/perk_manager.h"
#include "store/screens/free_store_view.h"
#include "tutorial/ftue_manager.h"

namespace {

const AccountKeys accountKeys({FreeStoreManager::LastSessionKey});  // counted in the account's sessions

constexpr int kAttempts = 3, kQuietSessions = 2;
constexpr float kSecondsBetweenAttempts = 2;

}  // namespace

void FreeStoreManager::Initialize() {
    _instance = this;
    SetupFreeStoreData();
    PlayFabManager::onLogin->Add(this, &FreeStoreManager::SetupFreeStoreData);
    LogUtils::Log("Initialize FreeStoreManager", "red");
}

void FreeStoreManager::SetupFreeStoreData() {
    const auto& variants = PlayFabManager::TitleData().freeStoreData;
    const FreeStoreData* data = variants && FreeStoreAbTestEnabled() ? variants->Find(FreeStoreVariant()) : nullptr;
    IsInitialize = data != nullptr;
    if (!data) return;
    if (!_gemReward)
        NotificationManager::AddObserver(AdManager::RewardedVideoDisplayed, this,
                                         [this](const Notification&) { ++_viewCount; });
    _doubleExpReward = std::make_shared<XPBonusReward>(data->DoubleExpTime);
    _gemReward = std::make_shared<CoinReward>(data->HardCurrency);
}

std::string FreeStoreManager::FreeStoreVariant() {
    return VariableManager::GetVariable(ABTestPredefinedVariable::FreeStoreVariant, "");
}

bool FreeStoreManager::FreeStoreAbTestEnabled() {
    return !FreeStoreVariant().empty() && TemplateRegistry::Contains(GetViewName());
}

std::shared_ptr<ActivePerk> FreeStoreManager::XpBonusPerk() {
    return PerkManager::ActivePerkWithId(XPBonusReward::PerkId);
}

int FreeStoreManager::LastSessionDisplayed() { return StorageManager::LocalValue<int>(LastSessionKey); }
void FreeStoreManager::SetLastSessionDisplayed(int session) { StorageManager::SetLocalValue(LastSessionKey, session); }

bool FreeStoreManager::ShouldUnobtrusivelyShowPopup() {
    if (XpBonusPerk()) return false;
    const std::int64_t last = LastSessionDisplayed(), now = SessionManager::SessionCount();
    ServiceLogCommand::Instance().AddLog(
        Format("FreeStore Session LastSessionDisplayed = {0} SessionCount = {1}", last, now));
    return last == 0 || now - last > kQuietSessions;
}

void FreeStoreManager::Show(Callback onClose) {
    if (!FreeStoreEnabled() || _view) {
        if (onClose) onClose();
        return;
    }
    _onClose = std::move(onClose);
    _currentDialogResult = 0;
    _rewardedAdsAttemptableDialog =
        RewardedAdsAttemptableDialog::Init(Location::OFFER_XP_BONUS, kAttempts, kSecondsBetweenAttempts,
                                           Bind(this, &FreeStoreManager::HandleAdShown), {}, false);
    _view = TemplateRegistry::GetNewObjectByType<FreeStoreView>(GetViewName());
    _view->WatchForGemsClicked.Add(this, &FreeStoreManager::WatchForGems);
    _view->WatchForExpClicked.Add(this, &FreeStoreManager::WatchForExp);
    _view->DialogClosed.Add(this, &FreeStoreManager::OnDialogClosed);
    _view->Init(_gemReward->amount(), XpBonusPerk());
    if (XpBonusPerk()) _checkRoutine = _view->StartRoutine(StartExpireChecker());
}

void FreeStoreManager::ForceClose() {
    if (_view) _view->CloseDialog();
}

void FreeStoreManager::Watch(Location location, FreeStuffDialogResult action) {
    RegisterAction(action);
    if (!_rewardedAdsAttemptableDialog || _rewardedAdsAttemptableDialog->IsTrying()) return;
    rewardLocation = location;
    _rewardedAdsAttemptableDialog->TryShowAds();
}

void FreeStoreManager::HandleAdShown(bool success, int) {
    const std::shared_ptr<Reward> reward = rewardLocation == Location::OFFER_XP_BONUS ? _doubleExpReward : _gemReward;
    if (success) {
        Log::Info("Free store Ad shown Successfully");
        CollectRewardPopupController::QueueAfterVideo(reward, bool(_view));
        AdManager::LoadRewardedVideo(rewardLocation);
    } else {
        Log::Error("Something failed presenting Free store Video Ad");
    }
    AnalyticsManager::LogVideoWatched(*reward, success);
    ForceClose();
}

void FreeStoreManager::OnDialogClosed() {
    SetLastSessionDisplayed(static_cast<int>(SessionManager::SessionCount()));
    SendAnalytics();
    if (_rewardedAdsAttemptableDialog) _rewardedAdsAttemptableDialog->Release();
    for (Event<>* event : {&_view->WatchForGemsClicked, &_view->WatchForExpClicked, &_view->DialogClosed})
        event->RemoveOwner(this);
    std::exchange(_checkRoutine, {}).Stop();
    _view = nullptr;
    if (const Callback onClose = std::exchange(_onClose, {})) onClose();
}

void FreeStoreManager::SendAnalytics() {
    using enum FreeStuffDialogResult;
    AnalyticsManager::LogFreeStoreDismissed(_viewCount);
    RegisterAction(Dismissed);
    for (const FreeStuffDialogResult result : {Coins, XP, OfferWall, Dismissed})
        if (_currentDialogResult & static_cast<int>(result))
            AnalyticsManager::LogFreeStuffView(FreeStuffStuffDialogType::NoOfferWall, result);
    _currentDialogResult = 0;
}

// By the perk and not by a stopwatch: the calendar goes on while the game is paused.
Routine FreeStoreManager::StartExpireChecker() {
    while (XpBonusPerk()) co_await NextFrame{};
    _view->SetBonusExpState(nullptr);
}

bool FreeStorePopupController::CanShowPopup() {
    return FreeStoreManager::FreeStoreEnabled() && FreeStoreManager::ShouldUnobtrusivelyShowPopup();
}

void FreeStorePopupController::CheckIsCanBeShown(IUIPopupManager& popupManager) {
    if (CanShowPopup() && !FtueManager::IsFtueNow()) popupManager.SetPopupWaitList(this);
}

std::shared_ptr<WaitObject> FreeStorePopupController::ShowPopup() {
    const auto wait = std::make_shared<WaitForDialogResult>();
    FreeStoreManager::Instance()->Show([wait] { wait->Complete(); });
    return wait;
}

void FreeStorePopupController::ClosePopup() { FreeStoreManager::Instance()->ForceClose(); }
