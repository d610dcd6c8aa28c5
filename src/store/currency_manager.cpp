#include "store/currency_manager.h"

#include "backend/play_fab_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/logging/log_utils.h"
#include "round/powerups/points_blocker.h"
#include "round/screens/round_end_state_view.h"
#include "store/check_purchase.h"
#include "store/purchase_manager.h"
#include "store/screens/store_canvas.h"
#include "store/ui_store_controler.h"
#include "table/game_hearts_manager.h"
#include "table/table_cameras.h"

namespace {

constexpr const char* kHasSpentCoins = "cm:hasSpentCoins";

// The camera on which the store lies above what the table shows now; null where any will do.
const char* NameOfCameraAtTable() {
    if (*PointsBlockerPowerUpView::IsActivePointBlockerButton || *RoundEndStateView::IsActive)
        return TableCameras::kRoundOver;
    const auto game = SceneObject::Find<GameHeartsManager>();
    return game && game->isPassActiveState() ? TableCameras::kOverlay : nullptr;
}

void OpenStoreAtTable(std::string_view source) {
    for (const Ref<PresentableCanvas>& dialog : SceneObject::FindAll<PresentableCanvas>())
        if (dialog) Guard("closing a dialog", [&] { dialog->CloseDialog(); });
    Ref<Camera> camera;
    if (const char* name = NameOfCameraAtTable()) {
        camera = TableCameras::Find(name);
        if (!camera) return;
    }
    StoreCanvas::Show({}, {}, false, camera, std::string(source));
}

}  // namespace

void CurrencyManager::Initialize() {
    NotificationManager::AddObserver(PlayFabManager::CurrencyUpdatedNotification, this, [](const Notification&) {
        NotificationManager::PostNotification(BalanceUpdatedNotification);
    });
    if (!HasSpentCoins())
        NotificationManager::AddObserver(PurchaseManager::PurchaseCompletedNotification, this,
                                         &CurrencyManager::OnPurchaseCompleted);
    LogUtils::Log("Initialize Currency Manager", "red");
}

void CurrencyManager::OnPurchaseCompleted(const Notification& notification) {
    const auto* item = std::any_cast<CatalogItem>(&notification.data);
    if (!item || !item->VirtualCurrencyPrices.contains(PurchaseManager::GemsCurrencyID)) return;
    SetHasSpentCoins(true);
    NotificationManager::RemoveObserver(this, PurchaseManager::PurchaseCompletedNotification);
}

std::int64_t CurrencyManager::CurrentBalance() {
    return std::max<std::int64_t>(0, std::int64_t{PlayFabManager::CoinBalance()} + *_s_tempModifier);
}

void CurrencyManager::ChangeTempModifier(int value) {
    _s_tempModifier = value;
    NotificationManager::PostNotification(BalanceUpdatedNotification);
}

int CurrencyManager::GetAdditionalCoinsRequired(const CatalogItem& item, int quantity) {
    return static_cast<int>(
        std::max<std::int64_t>(0, CheckPurchase::CostForQuantity(&item, quantity) - CurrentBalance()));
}

bool CurrencyManager::HasSpentCoins() { return StorageManager::LocalFlag(kHasSpentCoins); }
void CurrencyManager::SetHasSpentCoins(bool value) { StorageManager::SetLocalFlag(kHasSpentCoins, value); }

int CheckPurchase::CostForQuantity(const PriceMap* prices, int quantity) {
    const unsigned* price = prices ? prices->Find(PurchaseManager::GemsCurrencyID) : nullptr;
    if (!price) return -1;
    return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{*price} * quantity, -1, INT32_MAX));
}

PurchaseResult CheckPurchase::CheckFunds(int totalCost) {
    const bool enough = totalCost >= 0 && totalCost <= CurrencyManager::CurrentBalance();
    return enough ? PurchaseResult::Success() : PurchaseResult::InsufficientFunds();
}

void CheckPurchase::HandleError(std::string_view source) {
    if (AppController::State() == AppController::ApplicationState::GameInProgress) return OpenStoreAtTable(source);
    const auto store = std::make_shared<UIStoreControler>();
    store->SetupStore({}, std::string(source));
    _popupManager.ShowPopupWithClosePrevious(store);
}
