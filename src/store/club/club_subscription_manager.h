#pragma once

#include "store/club/benefit_queries.h"
#include "store/club/subscription_manager_auxiliary_getters.h"

class BenefitsController;
struct CatalogItem;
class DovraneClubBannerPeriodController;
class IAbTestSubscriptions;
class IStatisticsManager;
struct ItemInstance;
struct StoreItem;
class SubscriptionInterstitialShowManager;
class SubscriptionManualController;
class SubscriptionPromoDurationController;
namespace services {
struct Product;
}

// A date that does not exist is kZeroDate.
class ISubscriptionInfo {
public:
    virtual ~ISubscriptionInfo() = default;

    virtual bool IsSubscribed() const = 0;
    virtual bool IsTrial() const = 0;
    virtual bool IsExpired() const = 0;
    virtual bool IsCancelled() const = 0;
    virtual bool IsAutoRenewing() const = 0;
    virtual UtcTime ExpireDate() const = 0;
    virtual Duration FreeTrialPeriod() const = 0;
    virtual Duration SubscriptionPeriod() const = 0;
    virtual std::string SubscriptionItem() const = 0;  // its id in the catalog
    virtual bool WithSubscription() const = 0;         // the club is offered to this player
    virtual bool CouldHaveTrialSubscription() const = 0;
    virtual bool Activated() const = 0;  // offered, and past the first ad or a member
};

// The club is bought for a period at a time: nothing renews by itself, and there is no trial.
class SubscriptionInfoController : public ISubscriptionInfo {
public:
    bool IsSubscribed() const override;
    bool IsTrial() const override { return false; }
    bool IsExpired() const override { return !IsSubscribed(); }
    bool IsCancelled() const override { return false; }
    bool IsAutoRenewing() const override { return false; }
    UtcTime ExpireDate() const override;
    UtcTime PurchaseDate() const;
    Duration FreeTrialPeriod() const override { return {}; }
    Duration SubscriptionPeriod() const override;
    std::string SubscriptionItem() const override;
    bool WithSubscription() const override;
    bool CouldHaveTrialSubscription() const override { return false; }
    bool Activated() const override;
};

struct SubscriptionTriggerController {
    static bool IsSubscriptionsActivated();
    // The lobby introduces the club once on a device.
    static bool IsDialogueAlreadyShown();
    static void SetDialogueShown();
};

struct SubscriptionUtils {
    static bool IsTrueSubscriptionItem(const CatalogItem& item);    // the platform renews it
    static bool IsManualSubscriptionItem(const CatalogItem& item);  // a timed item, bought like any other
    static bool IsSubscriptionItem(const CatalogItem& item);
    static bool IsSale(std::string_view offerId) { return Contains(offerId, "dovraneclub"); }
    static bool CheckOnSubscriptionProductType(const services::Product& product);
};

// The Dovrane Club: a paid membership that lasts as long as its item in the inventory. It sets itself up once the login
// and the remote variables are there; until then it isn't offered, and nobody is a member.
class ClubSubscriptionManager : public Trackable {
public:
    // Anything about the club may have changed.
    static constexpr std::string_view SubscriptionUpdateEvent = "subscriptionUpdateEvent";
    static constexpr std::string_view ShowSubscriptionOfferNotification = "ShowSubscriptionOfferNotification";

    static Ref<ClubSubscriptionManager> Instance() { return *_instance; }  // the first one made, if any

    explicit ClubSubscriptionManager(IStatisticsManager& statisticsManager);
    ~ClubSubscriptionManager() override;

    ::SubscriptionInfoController SubscriptionInfoController() const { return {}; }
    ::SubscriptionTriggerController SubscriptionTriggerController() const { return {}; }
    SubscriptionManagerAuxiliaryGetters& AuxiliaryGetters() { return _auxiliaryGetters; }
    ::SubscriptionManualController& SubscriptionManualController() const;
    const IAbTestSubscriptions& AbTestSubscriptions() const;
    IStatisticsManager& StatisticsManager() const { return _statisticsManager; }
    // These four are null until the club is set up.
    ::BenefitsController* BenefitsController() const;
    ::DovraneClubBannerPeriodController* DovraneClubBannerPeriodController() const;
    ::SubscriptionPromoDurationController* SubscriptionPromoDurationController() const;
    ::SubscriptionInterstitialShowManager* SubscriptionInterstitialShowManager() const;

    void CheckBenefitModifier(BenefitModifyData& modifyData) const;
    bool CheckNoAdsBenefitsModifier() const;  // ads are removed

    // For the store. The first is true for what it may list.
    bool CheckCatalogItemOnSubscription(const CatalogItem& catalogItem) const;
    bool NeedHideSubscriptionStoreItem(const StoreItem& storeItem) const;
    void CheckItemOnPurchasedSubscriptionItem(const services::Product& product) const;

    // A timed offer of the club at a lower price.
    bool CheckForActiveSale() const;
    std::optional<ItemInstance> GetActiveSaleInstance() const;
    void ForceConsumeSaleOffer() const;
    std::string GetGrantedSubscriptionOfferID(const std::string& offerMain) const;

    void ActivateSubscriptions();
    void OnManualSubscriptionsControllerInitialized(::SubscriptionManualController& controller);

private:
    struct Controllers;

    static inline Global<Ref<ClubSubscriptionManager>> _instance;

    IStatisticsManager& _statisticsManager;
    SubscriptionManagerAuxiliaryGetters _auxiliaryGetters;
    std::unique_ptr<::SubscriptionManualController> _manualController;
    std::unique_ptr<Controllers> _controllers;
};
