#include "store/currency_manager.h"

#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/logging/log_utils.h"
#include "store/check_purchase.h"
#include "store/purchase_manager.h"

namespace {

constexpr const char* kHasSpentCoins = "cm:hasSpentCoins";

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
