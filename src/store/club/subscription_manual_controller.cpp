#include "store/club/subscription_manual_controller.h"

#include "analytics/ombrix_analytics.h"
#include "analytics/variable_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "engagement/local_notification_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/util/date_utils.h"
#include "store/club/club_dialogs.h"
#include "store/club/club_promo.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/club_widgets.h"
#include "store/club/subscription_analytics_controller.h"
#include "store/club/subscription_expired_notification.h"
#include "store/offers/special_offer_manager_v2.h"
#include "store/purchase_manager.h"
#include "store/purchase_outcome.h"
#include "store/purchase_success_dialog.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/activity_overlay.h"

using namespace std::chrono;

namespace {

constexpr float kCatalogRetrySeconds = 20;
constexpr const char* kTemplateFolder = "LocalOffer/Subscription/";

const AccountKeys accountKeys({SubscriptionManualController::WAS_SUBSCRIBED_KEY,
                               SubscriptionManualController::WAS_SALE_SUBSCRIBED_KEY});

void PostUpdate() { NotificationManager::PostNotification(ClubSubscriptionManager::SubscriptionUpdateEvent); }

SubscriptionType TypeOf(const CatalogItem& item) {
    for (const SubscriptionType type : {SubscriptionType::Basic, SubscriptionType::Intermediate})
        if (item.HasTag(EnumName(type))) return type;
    Log::Warning("Not found subscription type. Item id: " + item.ItemId);
    return SubscriptionType::Basic;
}

}  // namespace

Ref<SubscriptionManualController> SubscriptionManualController::Current() {
    const auto club = ClubSubscriptionManager::Instance();
    return club ? &club->SubscriptionManualController() : nullptr;
}

// Setting up.

SubscriptionManualController::SubscriptionManualController(const IAbTestSubscriptions& abTestSubscriptions)
    : abTestSubscriptions(abTestSubscriptions) {
    NotificationManager::AddObserver(PurchaseManager::PurchaseCompletedNotification, this,
                                     &SubscriptionManualController::OnPurchaseCompleted);
    NotificationManager::AddObserver(PlayFabManager::InventoryUpdatedNotification, this,
                                     [this](const Notification&) { FollowInventory(); });
    AccountKeys::OnSwitched->Add(this, &SubscriptionManualController::FollowInventory);
    RoutineHost::Instance().StartRoutine(InitializeAfterLogin());
}

Routine SubscriptionManualController::InitializeAfterLogin() {
    do co_await NextFrame{};
    while (!PlayFabManager::IsLoggedIn() || !*Ombrix::Analytics::isReady);
    Initialize();
}

void SubscriptionManualController::Initialize() {
    PlayFabManager::GetDefaultCatalogItem(CatalogItemId(), Bind(this, &SubscriptionManualController::OnCatalogItem));
}

void SubscriptionManualController::OnCatalogItem(const ::CatalogItem* item) {
    if (!PlayFabDataStore::DefaultCatalogTableLoaded()) {
        Timers::After(this, kCatalogRetrySeconds, [this] { Initialize(); });
        return;
    }
    _catalogItem = item ? std::optional(*item) : std::nullopt;
    playerSubscrType = item ? TypeOf(*item) : SubscriptionType::Nope;
    NotificationManager::RemoveObserver(this, OfferNotifications::OfferTimeExpiredNotificationByID);
    if (item) {
        // A member must not pass for a lapsed one while the cloud is being asked, nor when it fails to answer.
        if (const ::ItemInstance* held = PlayFabDataStore::InventoryItemForId(item->ItemId)) SetItemInstance(held);
        NotificationManager::PostNotification(SUBSCRIPTION_ITEM_LOADED);
        LoadItemInstance(false);
    }
    _isInitialized = true;
    NotificationManager::AddObserver(OfferNotifications::OfferTimeExpiredNotificationByID, this,
                                     &SubscriptionManualController::ShowResubscribeOfferAfterSale);
    ClubSubscriptionManager::Instance()->OnManualSubscriptionsControllerInitialized(*this);
}

std::string SubscriptionManualController::CatalogItemId() const {
    return abTestSubscriptions.GetAbTestVariable(AbSubscriptionVariables::DovraneClubSubscriptionBasicID);
}

seconds SubscriptionManualController::UsagePeriod() const {
    return seconds(_catalogItem && _catalogItem->Consumable ? _catalogItem->Consumable->UsagePeriod.value_or(0) : 0);
}

int SubscriptionManualController::UsagePeriodInDays() const {
    return std::max(1, static_cast<int>(UsagePeriod() / days(1)));
}

// Membership.

UtcTime SubscriptionManualController::SubscribeExpiredTime() const {
    return _itemInstance ? _itemInstance->Expiration.value_or(kZeroDate) : kZeroDate;
}

std::string SubscriptionManualController::SubscribeTimeLeftAsString() const {
    const Duration left = SubscribeTimeLeft();
    return left >= days(1) ? Format("{0}d", left / days(1) + 1) : FormatDate(UtcTime(abs(left)), "HH:mm:ss");
}

bool SubscriptionManualController::IsSubscriptionExpired() const {
    // After a change of account the inventory is empty until it has been loaded.
    return WasSubscribed() && SubscriptionsAvailable() && !IsSubscribed() && !AccountKeys::AwaitsLoad();
}

bool SubscriptionManualController::WasSubscribed() { return Preferences::GetInt(WAS_SUBSCRIBED_KEY) != 0; }

void SubscriptionManualController::SetWasSubscribed(bool value) {
    Preferences::SetInt(WAS_SUBSCRIBED_KEY, value);
    if (value) SetWasResubscribeSale(false);
}

bool SubscriptionManualController::WasResubscribeSale() { return Preferences::GetInt(WAS_SALE_SUBSCRIBED_KEY) != 0; }

void SubscriptionManualController::SetWasResubscribeSale(bool value) {
    Preferences::SetInt(WAS_SALE_SUBSCRIBED_KEY, value);
}

void SubscriptionManualController::LoadItemInstance(bool isThisPurchase) {
    const auto onAnswer = [this, isThisPurchase](const ::ItemInstance* instance) {
        if (instance) {
            if (isThisPurchase) ClubSubscriptionManager::Instance()->ForceConsumeSaleOffer();
            SetItemInstance(instance);
        }
        if (instance || !WasResubscribeSale()) PostUpdate();
    };
    PlayFabManager::GetItemFromUserInventory(CatalogItemId(), Bind(this, onAnswer));
}

// A purchase may be delivered late, and another account may take this one's place.
void SubscriptionManualController::FollowInventory() {
    if (!_catalogItem) return;
    const ::ItemInstance* held = PlayFabDataStore::InventoryItemForId(_catalogItem->ItemId);
    if ((held ? held->Expiration.value_or(kZeroDate) : kZeroDate) == SubscribeExpiredTime()) return;
    SetItemInstance(held);
    PostUpdate();
}

void SubscriptionManualController::SetItemInstance(const ::ItemInstance* instance) {
    _itemInstance = instance ? std::optional(*instance) : std::nullopt;
    ScheduleLocalNotification();
    FireNotificationWhenExpired();
}

void SubscriptionManualController::ScheduleLocalNotification() const {
    if (!IsSubscribed()) return LocalNotificationManager::RemoveNotificationObject(SubscriptionExpiredNotification());
    LocalNotificationManager::AddNotificationObject(
        std::make_shared<SubscriptionExpiredNotification>(Clock::ToLocal(SubscribeExpiredTime() - hours(1))));
}

void SubscriptionManualController::FireNotificationWhenExpired() {
    _expiryWatch.Stop();
    if (IsSubscribed()) _expiryWatch = RoutineHost::Instance().StartRoutine(WatchExpiry());
}

Routine SubscriptionManualController::WatchExpiry() {
    while (IsSubscribed()) co_await Seconds{1};
    PostUpdate();
}

// Dialogs.

Ref<PresentableCanvas> SubscriptionManualController::ShowOffer(Callback onPurchase, Callback onComplete,
                                                               std::string source, std::string templateId) {
    if (!SubscriptionsAvailable() || IsSubscribed()) {
        Log::Info("ERROR: Subscription is not ready or already subscribed");
        return nullptr;
    }
    if (_isBuying) return nullptr;
    _location = std::move(source);
    if (templateId != kResubscriptionOffer &&
        VariableManager::GetVariable(ABTestPredefinedVariable::HeartsClubPromoDialogType, "") == POPUP_TYPE_ID)
        templateId = kDialogOffer;
    const auto offer = TemplateRegistry::GetNewObjectByType<SubscriptionManualOffer>(templateId);
    if (!offer) return nullptr;
    subscriptionManualOffer = offer;
    offer->Initialize(playerSubscrType, Bind(this, [this, onPurchase] { PurchaseSubscribe(onPurchase); }),
                      std::move(onComplete));
    NotificationManager::PostNotification(ClubSubscriptionManager::ShowSubscriptionOfferNotification);
    _isOfferShowed = true;
    return offer;
}

Ref<PresentableCanvas> SubscriptionManualController::ShowResubscribeOffer(Callback onPurchase, Callback onComplete) {
    return ShowOffer(std::move(onPurchase), std::move(onComplete), "Resubscription", kResubscriptionOffer);
}

void SubscriptionManualController::ShowResubscribeOfferAfterSale(const Notification& notification) {
    if (!WasResubscribeSale()) return;
    const auto onAnswer = [this](const ::CatalogItem* sale) {
        if (sale && sale->HasTag("SubscriptionSale")) ShowResubscribeOffer({}, {});
    };
    PlayFabManager::GetCatalogItem("Offers", notification.Data<std::string>(), Bind(this, onAnswer));
}

void SubscriptionManualController::CloseDialog() {
    if (subscriptionManualOffer) subscriptionManualOffer->CloseDialog();
}

void SubscriptionManualController::ShowSubsriptionStatus() {
    TemplateRegistry::GetNewObjectByType<SubscriptionManualStatusDialog>(kStatusDialog)->Initialize(playerSubscrType);
}

std::string SubscriptionManualController::GetTemplatePathByType(std::string_view popupType) {
    return std::string(kTemplateFolder) +
           (popupType == POPUP_TYPE_ID ? "DialogSubscriptionPromoV2" : "FullScreenSubscriptionV2");
}

Ref<SubscriptionStoreButton> SubscriptionManualController::TryGetOfferButton() const {
    if (!ShouldWeShowSubscriptionCardInMainMenu()) return nullptr;
    return Templates::Instantiate<SubscriptionStoreButton>(kTemplateFolder + EnumName(playerSubscrType));
}

// Buying.

void SubscriptionManualController::PurchaseSubscribe(Callback onSuccess) {
    if (!_catalogItem) return ErrorCanvas::Show("Please, try again later.");
    if (std::exchange(_isBuying, true)) return;
    Log::Info("[SubscriptionManualController][OnSubscribeButtonClickHandler] - Try to Subscribe");
    const auto onResult = [this, onSuccess, overlay = ActivityOverlay::Show()](const PurchaseResult& result) {
        _isBuying = false;
        if (overlay) overlay->Dismiss();
        OnPurchaseResult(result, onSuccess);
    };
    PurchaseManager::MakeInAppPurchase(_catalogItem->ItemId, "Undetermined", "SubscriptionManual",
                                       Bind(this, onResult));
}

void SubscriptionManualController::OnPurchaseResult(const PurchaseResult& result, const Callback& onSuccess) {
    const auto celebrate = [&] {
        if (onSuccess) onSuccess();
        SubscriptionAnalyticsController::SubscriptionAfterADPurchase(_location);
        PurchaseSuccessDialog::Show({}, QuickStoreType::Empty, 1, {});
    };
    ShowPurchaseOutcome(result, celebrate);
}

// Comes for every purchase, also one that is paid later or was cut off by the end of a run.
void SubscriptionManualController::OnPurchaseCompleted(const Notification& notification) {
    const auto* item = std::any_cast<::CatalogItem>(&notification.data);
    if (!item || item->ItemId != CatalogItemId()) return;
    SetWasSubscribed(true);
    LoadItemInstance(true);
    NotificationManager::PostNotification(SubscriptionWasBuyed);
}
