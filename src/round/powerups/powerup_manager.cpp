#include "round/powerups/powerup_manager.h"

#include "backend/account_keys.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/window_manager.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/event_names.h"
#include "round/powerups/unlock_power_up_popup.h"

std::string PowerupTypeExtension::ToNameString(PowerupType type) {
    if (type == PowerupType::PointBlocker) return PowerUpNames::PointBlocker;
    return type == PowerupType::ReDeal ? PowerUpNames::ReDeal : "";
}

UnlockType PowerupTypeExtension::AsUnlockType(PowerupType type) {
    if (type == PowerupType::PointBlocker) return UnlockType::PointBlocker;
    return type == PowerupType::ReDeal ? UnlockType::ReDeal : UnlockType::None;
}

PowerupType PowerupTypeExtension::AsPowerUpType(UnlockType type) {
    if (type == UnlockType::PointBlocker) return PowerupType::PointBlocker;
    return type == UnlockType::ReDeal ? PowerupType::ReDeal : PowerupType::None;
}

PowerupManager::PowerupManager(IWindowManager& windowManager, IUnlockManager& unlockManager)
    : _unlockManager(unlockManager), _windowManager(windowManager) {
    static const AccountKeys accountKeys({Format(UnlockedPowerUpKeyFormat, PowerupType::ReDeal),
                                          Format(UnlockedPowerUpKeyFormat, PowerupType::PointBlocker),
                                          Format(OnboardingPowerUpKeyFormat, PowerupType::ReDeal),
                                          Format(OnboardingPowerUpKeyFormat, PowerupType::PointBlocker)});
    AccountKeys::OnSwitched->Add(this, [this] { _powerUpsToUnlock.clear(); });
    unlockManager.Register(this);
    for (const char* name : {GamePlayEventsHolder::GameStarted, StatisticEventsHolder::GameEndedNotification})
        NotificationManager::AddObserver(name, this, [this](const Notification&) { CheckSavedKeys(); });
}

void PowerupManager::Initialize() {
    NotificationManager::AddObserver(PlayFabManager::InventoryUpdatedNotification, this,
                                     &PowerupManager::RefreshBalances);
    LogUtils::Log("Initialize PowerUp", "red");
}

bool PowerupManager::IsUnlocked(PowerupType type) const {
    return _unlockManager->IsUnlocked(PowerupTypeExtension::AsUnlockType(type));
}

bool PowerupManager::IsPendingUnlock(PowerupType type) const {
    return _unlockManager->IsPendingUnlock(PowerupTypeExtension::AsUnlockType(type));
}

bool PowerupManager::IsAvailable() const { return NetCheckerManager::InternetConnectonIsAvalible(); }

bool PowerupManager::IsOnboardingShown(PowerupType type) const {
    const std::string key = Format(OnboardingPowerUpKeyFormat, type);
    return Preferences::GetInt(key) == 1 || PlayFabManager::GetFlag(key);
}

void PowerupManager::OnboardingWasShown(PowerupType type) {
    const std::string key = Format(OnboardingPowerUpKeyFormat, type);
    if (Preferences::GetInt(key) != 0) return;
    Preferences::SetInt(key, 1);
    PlayFabManager::SetFlag(key, true);
}

bool PowerupManager::IsMarkedAsUnlockedOffline(PowerupType type) const {
    return Preferences::GetInt(Format(UnlockedPowerUpKeyFormat, type)) == 1;
}

void PowerupManager::UnlockPowerUp(PowerupType type) {
    if (std::erase(_powerUpsToUnlock, type) == 0) return;
    // Marked first: the unlock service may report its items again from inside the call.
    Preferences::SetInt(Format(UnlockedPowerUpKeyFormat, type), 1);
    _unlockManager->UnlockItemByUnlockType(PowerupTypeExtension::AsUnlockType(type));
    Preferences::Flush();
}

void PowerupManager::UnlockAllPowerUpsToUnlock() {
    while (!_powerUpsToUnlock.empty()) UnlockPowerUp(_powerUpsToUnlock.front());
}

std::vector<UnlockType> PowerupManager::GenerateListOfCheckedItemsIds() const {
    return {CheckablePowerUps.begin(), CheckablePowerUps.end()};
}

void PowerupManager::ItemIsReadyForUnlock(const UnlockableItem& item) {
    const PowerupType type = PowerupTypeExtension::AsPowerUpType(item.ID);
    if (type == PowerupType::None || std::ranges::count(_powerUpsToUnlock, type) > 0 || IsMarkedAsUnlockedOffline(type))
        return;
    _powerUpsToUnlock.push_back(type);
    if (AppController::State() == AppController::ApplicationState::MainMenu)
        _windowManager->ShowPopup(UnlockPowerUpUIPopupData(type));
}

void PowerupManager::ReloadBalances() {
    PlayFabManager::ReloadInventory([](const PlayFabManager::Items&, const PlayFabManager::Text& error) {
        if (error)
            NotificationManager::PostNotification(nullptr, PlayFabManager::InventoryUpdatedNotification,
                                                  PlayFabDataStore::inventory());
    });
}

void PowerupManager::RefreshBalances(const Notification& notification) {
    Log::Info("[PlayFab] inventory updated notification");
    const auto* inventory = std::any_cast<std::vector<ItemInstance>>(&notification.data);
    if (!inventory) return;
    for (auto& [type, item] : _items) {
        item.balance = 0;
        for (const ItemInstance& instance : *inventory)
            if (instance.ItemClass == "PowerUp" && instance.ItemId == item.playfabId)
                item.balance = instance.RemainingUses.value_or(0);
    }
    if (!std::exchange(_isInitialized, true)) CheckSavedKeys();
}

void PowerupManager::CheckSavedKeys() {
    for (const UnlockType unlockType : CheckablePowerUps) {
        const PowerupType type = PowerupTypeExtension::AsPowerUpType(unlockType);
        if (!IsUnlocked(type)) {
            UnlockPowerUp(type);
        } else if (!IsPendingUnlock(type)) {
            Preferences::DeleteKey(Format(UnlockedPowerUpKeyFormat, type));
            Preferences::Flush();
        }
    }
}

void PowerupManager::UsePowerUp(std::shared_ptr<IPowerUp> powerUp, UsageCallback callback) {
    if (!callback) callback = [](const PowerUpUsageInfo&) {};
    if (!powerUp->IsExecutable()) return callback(PowerUpUsageInfo::AsError(powerUp, "It can't be used now"));

    const auto onConsumed = [this, powerUp, callback](const std::optional<std::string>& error) {
        if (error) Log::Info("PowerUp item consuming by playfab is failed: " + *error);
        callback(error ? PowerUpUsageInfo::AsError(powerUp, *error) : Activate(powerUp));
    };
    PlayFabManager::ConsumeItem(_items.at(powerUp->PowerupType()).playfabId, Bind(this, onConsumed));
}

// The balance itself goes down with the inventory that is asked for here.
PowerUpUsageInfo PowerupManager::Activate(std::shared_ptr<IPowerUp> powerUp) const {
    const int left = GetBalance(powerUp->PowerupType()) - 1;
    NotificationManager::PostNotification(nullptr, BalanceUpdatedNotification(powerUp->PowerupType()), left);
    powerUp->Execute();
    ReloadBalances();
    return PowerUpUsageInfo::AsSuccess(std::move(powerUp), left);
}
