#pragma once

#include "engine/core.h"

class ABTestReturnToLobbyOfferFrequency;
class BonusRewardOfferView;
struct CatalogItem;
class IPowerupManager;
class IStatisticsManager;
class IWindowManager;
class Reward;
class RewardedAdsAttemptableDialog;

// Offers gems or a power-up for watching a video. The reward is drawn ahead, so that the offer can name it.
class BonusRewardOfferController : public Trackable {
public:
    static constexpr const char* DefaultReward = "svh.gems.offer.1";  // in place of a locked power-up
    static inline Global<Ref<BonusRewardOfferController>> Instance;

    BonusRewardOfferController(IWindowManager& windowManager, IStatisticsManager& statisticsManager,
                               IPowerupManager& powerupManager);
    ~BonusRewardOfferController() override;
    void Initialize();

    bool FirstLoadRequestDone() const { return _firstLoadRequestDone; }
    bool ShouldWeShowOffer() const;
    // The handler runs as the dialog begins to close; at once if there is nothing to show.
    void ShowPopup(Callback completionHandler);
    void OnDismissClicked();  // a refusal; nothing without an open offer
    void CloseView();         // and draws the next reward
    void GetNextBonusType();

private:
    enum class VideoAdResult { NotOffered, Accepted, Rejected, Failed };

    Routine InitializeWhenOnline();
    void OnRewardDrawn(const CatalogItem& item);
    bool IsRewardUnlocked(const Reward& reward) const;
    void HandleAdShown(const std::shared_ptr<Reward>& reward, bool watched);
    void OnVideoWatchedSuccessfully(const std::shared_ptr<Reward>& reward);
    static void HandleAdsError(const Reward& reward);
    static const char* GetConvertedAdState(VideoAdResult result);
    void CollectRewardItem();

    IStatisticsManager& _statisticsManager;
    IPowerupManager& _powerupManager;
    std::unique_ptr<ABTestReturnToLobbyOfferFrequency> _frequency;
    std::string tableId = "BonusRewardDropTableDefaultGems";
    std::shared_ptr<Reward> _reward;
    std::string _rewardItemId;
    bool _firstLoadRequestDone = false;
    Ref<BonusRewardOfferView> _view;
    Ref<RewardedAdsAttemptableDialog> _rewardedAdsAttemptableDialog;
};
