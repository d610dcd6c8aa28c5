#pragma once

#include "backend/catalog_records.h"

class IAbTestSubscriptions;
struct Notification;
class PresentableCanvas;
struct PurchaseResult;
class SubscriptionStoreButton;

NAMED_ENUM(SubscriptionType, Nope, Basic, Intermediate);

// The club as a timed item: finds it in the catalog and the inventory, watches it run out, offers and sells it.
class SubscriptionManualController : public Trackable {
public:
    static constexpr std::string_view SubscriptionWasBuyed = "DovraneClubWasBuyed";
    static constexpr std::string_view SUBSCRIPTION_ITEM_LOADED = "SubscriptionItemLoaded";
    static constexpr const char* WAS_SUBSCRIBED_KEY = "DovraneClubWasActivated";
    static constexpr const char* WAS_SALE_SUBSCRIBED_KEY = "DovraneClubWasSaleSubscribed";
    static constexpr const char* POPUP_TYPE_ID = "SubscriptionPopup";
    static constexpr const char* FULLSCREEN_TYPE_ID = "SubscriptionFullscreen";

    static constexpr const char* kFullScreenOffer = "idFullScreenSubscriptionV2";
    static constexpr const char* kDialogOffer = "idDialogSubscriptionPromoV2";
    static constexpr const char* kResubscriptionOffer = "idFullScreenResubscriptionV2";
    static constexpr const char* kStatusDialog = "idFullScreenSubscriptionStatusV2";

    static Ref<SubscriptionManualController> Current();  // the club manager's, if there is one

    // Initialises itself once the login and the remote variables are there.
    explicit SubscriptionManualController(const IAbTestSubscriptions& abTestSubscriptions);
    void Initialize();
    bool IsInitialized() const { return _isInitialized; }  // the catalog has answered

    std::string CatalogItemId() const;
    const std::optional<::CatalogItem>& CatalogItem() const { return _catalogItem; }
    bool SubscriptionsAvailable() const { return playerSubscrType != SubscriptionType::Nope; }
    std::chrono::seconds UsagePeriod() const;
    int UsagePeriodInDays() const;  // at least 1

    const std::optional<::ItemInstance>& ItemInstance() const { return _itemInstance; }
    bool IsSubscribed() const { return SubscribeTimeLeft() > Duration(); }
    UtcTime SubscribeExpiredTime() const;
    Duration SubscribeTimeLeft() const { return SubscribeExpiredTime() - Clock::UtcNow(); }
    std::string SubscribeTimeLeftAsString() const;  // "30d", and on the last day "05:12:09"
    bool IsSubscriptionExpired() const;             // was bought on this device, and has run out
    bool ShouldWeShowSubscriptionCardInMainMenu() const { return SubscriptionsAvailable() && !IsSubscribed(); }

    static bool WasSubscribed();
    static void SetWasSubscribed(bool value);
    static bool WasResubscribeSale();
    static void SetWasResubscribeSale(bool value);

    // Each gives the dialog. None opens, and no callback comes, for a member, without a club, or while it is being
    // bought. `onComplete` is called when the dialog has closed, which a purchase outlasts.
    Ref<PresentableCanvas> ShowOffer(Callback onPurchase, Callback onComplete, std::string source,
                                     std::string templateId = kFullScreenOffer);
    Ref<PresentableCanvas> ShowResubscribeOffer(Callback onPurchase, Callback onComplete);
    void CloseDialog();
    void ShowSubsriptionStatus();
    const std::string& Location() const { return _location; }  // the source of the last offer
    bool IsOfferShowed() const { return _isOfferShowed; }
    static std::string GetTemplatePathByType(std::string_view popupType);
    Ref<SubscriptionStoreButton> TryGetOfferButton() const;

    void PurchaseSubscribe(Callback onSuccess);
    void LoadItemInstance(bool isThisPurchase);

private:
    Routine InitializeAfterLogin();
    void OnCatalogItem(const ::CatalogItem* item);
    void OnPurchaseResult(const PurchaseResult& result, const Callback& onSuccess);
    void OnPurchaseCompleted(const Notification& notification);
    void FollowInventory();
    void SetItemInstance(const ::ItemInstance* instance);
    void ScheduleLocalNotification() const;
    void FireNotificationWhenExpired();
    Routine WatchExpiry();
    void ShowResubscribeOfferAfterSale(const Notification& notification);

    const IAbTestSubscriptions& abTestSubscriptions;
    std::optional<::CatalogItem> _catalogItem;
    std::optional<::ItemInstance> _itemInstance;
    SubscriptionType playerSubscrType = SubscriptionType::Nope;
    Ref<PresentableCanvas> subscriptionManualOffer;
    RoutineHandle _expiryWatch;
    std::string _location;
    bool _isInitialized = false, _isOfferShowed = false, _isBuying = false;
};
