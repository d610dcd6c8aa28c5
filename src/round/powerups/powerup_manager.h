#pragma once

#include "lobby/levels/unlock_manager.h"

class IWindowManager;
struct Notification;

NAMED_ENUM(PowerupType, None, PointBlocker, ReDeal);

struct PowerUpNames {
    static constexpr const char* PointBlocker = "Point Blocker";
    static constexpr const char* ReDeal = "New Hand";
};

// The two enumerations number the power-ups differently. What has no counterpart is None.
struct PowerupTypeExtension {
    static std::string ToNameString(PowerupType type);  // empty for None
    static UnlockType AsUnlockType(PowerupType type);
    static PowerupType AsPowerUpType(UnlockType type);
};

// One use of a power-up.
class IPowerUp {
public:
    virtual ~IPowerUp() = default;
    virtual ::PowerupType PowerupType() const = 0;
    virtual bool IsExecutable() const = 0;
    virtual void Execute() = 0;
};

struct PowerUpUsageInfo {
    static PowerUpUsageInfo AsSuccess(std::shared_ptr<IPowerUp> powerUp, int amount) {
        return {std::move(powerUp), amount, std::nullopt};
    }
    static PowerUpUsageInfo AsError(std::shared_ptr<IPowerUp> powerUp, std::string error) {
        return {std::move(powerUp), std::nullopt, std::move(error)};
    }
    bool IsActivated() const { return PowerUp && Amount && !Error; }

    std::shared_ptr<IPowerUp> PowerUp;
    std::optional<int> Amount;  // uses left
    std::optional<std::string> Error;
};

// The power-ups in the player's inventory. Found through ProviderManager::GetManager; without one, all are locked.
class IPowerupManager {
public:
    using UsageCallback = std::function<void(const PowerUpUsageInfo&)>;

    virtual ~IPowerupManager() = default;

    // Those that the player has earned and not yet collected, in that order.
    virtual const std::vector<PowerupType>& PowerUpsToUnlock() const = 0;
    virtual bool IsUnlocked(PowerupType type) const = 0;
    virtual bool IsAvailable() const = 0;  // they need the network
    virtual bool IsOnboardingShown(PowerupType type) const = 0;
    virtual void OnboardingWasShown(PowerupType type) = 0;
    virtual int GetBalance(PowerupType type) const = 0;  // as of the last inventory; None throws
    virtual void ValidatePowerUpsToUnlock() = 0;
    // Does nothing unless it waits to be collected.
    virtual void UnlockPowerUp(PowerupType type) = 0;
    virtual void UnlockAllPowerUpsToUnlock() = 0;
    template <std::derived_from<IPowerUp> T>
    std::shared_ptr<T> GetPowerUp() const {
        return std::make_shared<T>();
    }
    // The effect comes only once the back end has taken one use. The callback may be empty.
    virtual void UsePowerUp(std::shared_ptr<IPowerUp> powerUp, UsageCallback callback) = 0;
    // Collected on this device, and not yet confirmed by the back end.
    virtual bool IsMarkedAsUnlockedOffline(PowerupType type) const = 0;
};

class PowerupManager : public SimpleUnlockController, public IPowerupManager {
public:
    // Posted on the string bus after a use, with the number left as an int.
    static std::string BalanceUpdatedNotification(PowerupType type) { return Format("{0}BalanceUpdated", type); }

    // After a use or a purchase. If no inventory comes, the mirror's is announced: their answer has gone into it.
    static void ReloadBalances();

    PowerupManager(IWindowManager& windowManager, IUnlockManager& unlockManager);
    void Initialize();

    const std::vector<PowerupType>& PowerUpsToUnlock() const override { return _powerUpsToUnlock; }
    bool IsUnlocked(PowerupType type) const override;
    bool IsPendingUnlock(PowerupType type) const;
    bool IsAvailable() const override;
    bool IsOnboardingShown(PowerupType type) const override;
    void OnboardingWasShown(PowerupType type) override;
    int GetBalance(PowerupType type) const override { return _items.at(type).balance; }
    void ValidatePowerUpsToUnlock() override { std::erase(_powerUpsToUnlock, PowerupType::None); }
    void UnlockPowerUp(PowerupType type) override;
    void UnlockAllPowerUpsToUnlock() override;
    void UsePowerUp(std::shared_ptr<IPowerUp> powerUp, UsageCallback callback) override;
    bool IsMarkedAsUnlockedOffline(PowerupType type) const override;

private:
    struct PowerupItem {
        std::string playfabId;
        int balance = 0;
    };

    static constexpr const char* UnlockedPowerUpKeyFormat = "PowerupManager:{0}";
    static constexpr const char* OnboardingPowerUpKeyFormat = "PU_Onboard_{0}";
    static constexpr std::array CheckablePowerUps{UnlockType::PointBlocker, UnlockType::ReDeal};

    std::vector<UnlockType> GenerateListOfCheckedItemsIds() const override;
    void ItemIsReadyForUnlock(const UnlockableItem& item) override;
    void RefreshBalances(const Notification& notification);
    void CheckSavedKeys();
    PowerUpUsageInfo Activate(std::shared_ptr<IPowerUp> powerUp) const;

    bool _isInitialized = false;  // an inventory has arrived
    Ref<IUnlockManager> _unlockManager;
    Ref<IWindowManager> _windowManager;
    std::vector<PowerupType> _powerUpsToUnlock;
    std::map<PowerupType, PowerupItem> _items{{PowerupType::PointBlocker, {"powerup.PointBlocker"}},
                                              {PowerupType::ReDeal, {"powerup.Redeal"}}};
};
