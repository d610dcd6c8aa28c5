#include "engagement/rvoffer/bonus_reward_offer_controller.h"

#include "analytics/analytics_manager.h"
#include "analytics/variable_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "backend/script_records.h"
#include "challenges/statistics/statistic_extension.h"
#include "engagement/ads/rewarded_ads_attemptable_dialog.h"
#include "engagement/rvoffer/bonus_reward_offer_view.h"
#include "engagement/rvoffer/rv_offer_controller.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_utils.h"
#include "round/powerups/powerup_manager.h"
#include "store/collect_reward_popup_controller.h"

using Controller = BonusRewardOfferController;
using Frequency = ABTestReturnToLobbyOfferFrequency;

namespace {

constexpr auto kPlacement = AdManager::RewardedAdLocation::OFFER_XP_BONUS;
constexpr int kVideoAttempts = 3, kGamesBeforeFirstOffer = 2;
constexpr float kSecondsBetweenAttempts = 2;

std::string WithAmount(const Reward& reward) { return Format("{0}_{1}", reward.type, reward.amount()); }

}  // namespace

Controller::BonusRewardOfferController(IWindowManager&, IStatisticsManager& statisticsManager,
                                       IPowerupManager& powerupManager)
    : _statisticsManager(statisticsManager), _powerupManager(powerupManager) {
    Instance = this;
}

Controller::~BonusRewardOfferController() = default;

void Controller::Initialize() {
    RoutineHost::Instance().StartRoutine(InitializeWhenOnline());
    LogUtils::Log("Initialize BonusRewardController", "red");
}

Routine Controller::InitializeWhenOnline() {
    while (!NetCheckerManager::InternetConnectonIsAvalible()) co_await NextFrame{};
    _frequency = std::make_unique<Frequency>();
    _frequency->Initialize();
    AccountKeys::OnSwitchLoaded->Add(this, &Controller::GetNextBonusType);  // its power-ups may be others
    if (PlayFabManager::IsLoggedIn()) {
        GetNextBonusType();
    } else {
        PlayFabManager::onLogin->Add(this, &Controller::GetNextBonusType);
    }
}

// Drawing the reward

void Controller::GetNextBonusType() {
    if (_powerupManager.IsUnlocked(PowerupType::ReDeal)) {
        tableId = _powerupManager.IsUnlocked(PowerupType::PointBlocker)
                      ? VariableManager::GetVariable(ABTestPredefinedVariable::BonusRewardDropTableId,
                                                     "BonusRewardDropTableDefault")
                      : "BonusRewardDropTableDefaultRedeal";
    }
    const auto onItem = Bind(this, [this](const CatalogItem* item) {
        if (!item) return Log::Error("The catalog lacks the bonus that was drawn");
        Guard("reading a bonus", [&] { OnRewardDrawn(*item); });
    });
    try {
        PlayFabManager::EvaluateRandomResultTable(
            tableId, [onItem](const DropTableResult* result, const PlayFabError*) {
                if (!result) return Log::Error("Error: Table result was null. ");
                PlayFabManager::GetDefaultCatalogItem(result->ResultItemId, onItem);
            });
    } catch (const std::exception& error) {
        Log::Error(Format("Unable evaluate random reward from the table {0}\n{1}", tableId, error.what()));
    }
}

void Controller::OnRewardDrawn(const CatalogItem& item) {
    _firstLoadRequestDone = true;
    const std::shared_ptr<Reward> reward = Reward::FromCatalogItem(item).at(0);
    if (reward->type != RewardType::Coins && !IsRewardUnlocked(*reward) && item.ItemId != DefaultReward) {
        return PlayFabManager::GetDefaultCatalogItem(DefaultReward, Bind(this, [this](const CatalogItem* gems) {
                                                         if (gems) OnRewardDrawn(*gems);
                                                     }));
    }
    _reward = reward;
    _rewardItemId = item.ItemId;
    Log::Info(Format("BonusRewardOfferController.RewardEvaluated {0}-{1}", reward->type, reward->amount()));
}

bool Controller::IsRewardUnlocked(const Reward& reward) const {
    if (reward.type == RewardType::PointBlocker) return _powerupManager.IsUnlocked(PowerupType::PointBlocker);
    return reward.type == RewardType::ReDeal && _powerupManager.IsUnlocked(PowerupType::ReDeal);
}

// The offer

bool Controller::ShouldWeShowOffer() const {
    if (StatisticExtension::TotalCompletedGameCounter(_statisticsManager) < kGamesBeforeFirstOffer) return false;
    const std::string prefix = "[ShouldWeShowOfferUsingNewRVConfig] RV: ";
    Log::Info(prefix + "check for bonus reward");
    Log::Info(prefix + (_reward ? "use new RV variable for testing" : "bonus reward is null"));
    return _reward && Frequency::CanShowOffer();
}

void Controller::ShowPopup(Callback completionHandler) {
    const std::shared_ptr<Reward> reward = _reward;  // a later draw must not change what was promised
    const RewardItemAssetData* look =
        reward ? BonusRewardOfferConfig::Get().For(reward->type, reward->amount()) : nullptr;
    if (!look || _view) return completionHandler();

    Frequency::ShowOffer();
    _rewardedAdsAttemptableDialog = RewardedAdsAttemptableDialog::Init(
        kPlacement, kVideoAttempts, kSecondsBetweenAttempts,
        Bind(this, [this, reward](bool watched, int) { HandleAdShown(reward, watched); }),
        [reward] { HandleAdsError(*reward); }, true);
    _view = TemplateRegistry::GetNewObjectByType<BonusRewardOfferView>(BonusRewardOfferView::TemplateId);
    _view->WatchAdClicked.Add(this, [this] {
        if (_rewardedAdsAttemptableDialog) _rewardedAdsAttemptableDialog->TryShowAds();
    });
    _view->DismissClicked.Add(this, &Controller::OnDismissClicked);
    _view->CollectClicked.Add(this, &Controller::CollectRewardItem);
    _view->Show(look->iconSprite, look->rewardItemName, reward->amount(), std::move(completionHandler));
}

void Controller::HandleAdShown(const std::shared_ptr<Reward>& reward, bool watched) {
    if (watched) {
        OnVideoWatchedSuccessfully(reward);
    } else {
        AdManager::LoadRewardedVideo(kPlacement);
    }
    AnalyticsManager::RewardedVideoOfferWatched(
        reward->type == RewardType::Coins ? WithAmount(*reward) : EnumName(reward->type),
        GetConvertedAdState(watched ? VideoAdResult::Accepted : VideoAdResult::Failed));
    AnalyticsManager::LogVideoWatched(*reward, watched);
    CloseView();
}

void Controller::OnVideoWatchedSuccessfully(const std::shared_ptr<Reward>& reward) {
    Frequency::AcceptSuccess();
    CollectRewardPopupController::QueueAfterVideo(reward, bool(_view));
}

void Controller::HandleAdsError(const Reward& reward) {
    Log::Error("Error while showing ads for " + WithAmount(reward));
    AnalyticsManager::RewardedVideoOfferResult(WithAmount(reward), "Error");
}

const char* Controller::GetConvertedAdState(VideoAdResult result) {
    switch (result) {
        case VideoAdResult::Accepted: return "Watched";
        case VideoAdResult::Rejected: return "Dismissed";
        default: return "Unknown";
    }
}

void Controller::OnDismissClicked() {
    if (!_view) return;
    CloseView();
    Frequency::AcceptDecline();
}

void Controller::CollectRewardItem() {
    AnalyticsManager::RewardedVideoOfferResult(WithAmount(*_reward), "Accept");
    PlayFabManager::GrantItem(_rewardItemId, [](const std::string& id, const PlayFabError* error) {
        if (error) return Log::Error("Item id= " + id + " not granted");
        PlayFabManager::ReloadInventory();
    });
    CloseView();
}

void Controller::CloseView() {
    const Ref<BonusRewardOfferView> view = std::exchange(_view, nullptr);
    if (!view) return;
    _reward = nullptr;
    _rewardItemId.clear();
    GetNextBonusType();
    for (Event<>* click : {&view->WatchAdClicked, &view->DismissClicked, &view->CollectClicked})
        click->RemoveOwner(this);
    if (_rewardedAdsAttemptableDialog) _rewardedAdsAttemptableDialog->Release();
    view->CloseDialog();
}
