#pragma once

#include "engagement/ads/ad_manager.h"
#include "store/free_store_types.h"
#include "ui/dialogs/popup_manager.h"

struct ActivePerk;
class FreeStoreView;
class Reward;
class RewardedAdsAttemptableDialog;

// Gems or double experience for watching a video. A remote variable names the variant: its look, and its amounts in
// the title data. Without one, or without a manager, the free store is off.
class FreeStoreManager : public Trackable {
public:
    static constexpr const char* LastSessionKey = "fsc:lastSessionDisplayed";

    static Ref<FreeStoreManager> Instance() { return *_instance; }  // the one initialised last
    void Initialize();

    static bool FreeStoreEnabled() { return Instance() && Instance()->IsInitialize && FreeStoreAbTestEnabled(); }
    static bool FreeStoreAbTestEnabled();
    static std::string FreeStoreVariant();
    static std::string GetViewName() { return "idFreeStoreView_" + FreeStoreVariant(); }
    static std::shared_ptr<ActivePerk> XpBonusPerk();

    // The first time, and then in every third session; never while experience is doubled.
    static bool ShouldUnobtrusivelyShowPopup();
    static int LastSessionDisplayed();
    static void SetLastSessionDisplayed(int session);

    // `onClose` is called as the dialog begins to close, or at once if none opens. One opening gives at most one
    // reward, which goes to the front of the popup queue.
    void Show(Callback onClose);
    void ForceClose();
    void RegisterAction(FreeStuffDialogResult action) { _currentDialogResult |= static_cast<int>(action); }

private:
    using Location = AdManager::RewardedAdLocation;

    void SetupFreeStoreData();
    void WatchForGems() { Watch(Location::OFFER_COINS, FreeStuffDialogResult::Coins); }
    void WatchForExp() { Watch(Location::OFFER_XP_BONUS, FreeStuffDialogResult::XP); }
    void Watch(Location location, FreeStuffDialogResult action);
    void HandleAdShown(bool success, int);
    void OnDialogClosed();
    void SendAnalytics();
    Routine StartExpireChecker();

    static inline Global<Ref<FreeStoreManager>> _instance;

    bool IsInitialize = false;
    int _currentDialogResult = 0;  // FreeStuffDialogResult flags
    int _viewCount = 0;            // of all videos in this run
    Ref<FreeStoreView> _view;
    std::shared_ptr<Reward> _doubleExpReward, _gemReward;
    RoutineHandle _checkRoutine;
    Callback _onClose;
    Ref<RewardedAdsAttemptableDialog> _rewardedAdsAttemptableDialog;
    Location rewardLocation = Location::Unknown;
};

struct FreeStoreUIPopupData : BaseUIPopupData {};

class FreeStorePopupController : public BaseUIPopup<FreeStoreUIPopupData> {
public:
    static bool CanShowPopup();

    int GetPriority() const override { return 8; }
    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;
    void CheckIsCanBeShown(IUIPopupManager& popupManager) override;
};
