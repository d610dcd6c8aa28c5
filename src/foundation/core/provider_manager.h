/*
 * Declares a container whose managers are known here by name only, so that including it doesn't
 * pull in all their headers. Five managers are open to callers as members; the others are private,
 * and two of those can be fetched by interface through a static registry. Construction and
 * initialisation are separate steps, and some members are empty between them.
 */
#pragma once

#include "engine/core.h"

class AdManager;
class AnalyticsManager;
class AttributionManager;
class AuthorizationService;
class BonusRewardOfferController;
class ClubSubscriptionManager;
class ConsentServiceManager;
class CurrencyManager;
class FreeStoreManager;
class FtueManager;
class GoalsSystemManager;
class HeartsSceneManager;
class IBreadcrumbController;
class IUserInfo;
class OneSignalManager;
class PlayerProgressionManager;
class PopupManager;
class PowerupManager;
class PowerupStoreManager;
class PurchaseManager;
class SessionManager;
class StatisticsManager;
class TournamentManager;
class TutorialManager;
class UnlockManager;
class WindowManager;

// The service container. It owns the application's managers, and hands each one the others that it works with.
class ProviderManager {
public:
    ProviderManager();
    // Has to be defined in the source file: the types are incomplete here, and a unique_ptr can't
    // delete such an object.
    ~ProviderManager();

    // Once, right after construction. All is initialised when it returns; only the login goes on.
    void InitializeAsync();

    // Replaces what was registered for the same T. The object remains owned by its unique_ptr.
    template <class T>
    static void RegisterManager(Ref<T> manager) {
        _registeredManagers<T> = std::move(manager);
    }
    // For IUnlockManager and IPowerupManager. None for any other, and before there is a container.
    template <class T>
    static Ref<T> GetManager() {
        // Any T compiles, so asking for a type that was never registered shows only as an empty
        // reference at run time.
        return *_registeredManagers<T>;
    }

    // Held and deleted through its interface, which therefore needs a virtual destructor; the same
    // goes for the user info.
    std::unique_ptr<IBreadcrumbController> BreadcrumbController;
    std::unique_ptr<::BonusRewardOfferController> BonusRewardOfferController;
    std::unique_ptr<::FreeStoreManager> FreeStoreManager;
    std::unique_ptr<::PowerupStoreManager> PowerupStoreManager;
    std::unique_ptr<::TutorialManager> TutorialManager;

private:
    // One variable for each T, shared by the whole program and not tied to a container.
    template <class T>
    static inline Global<Ref<T>> _registeredManagers;

    // Members are destroyed from the last declared to the first, whatever order the constructor
    // created them in. The public ones above go last, so a manager's destructor can't count on the
    // managers it was given.
    std::unique_ptr<UnlockManager> _unlockManager;
    std::unique_ptr<StatisticsManager> _statisticsManager;
    std::unique_ptr<AnalyticsManager> _analyticsManager;
    std::unique_ptr<AdManager> _adManager;
    std::unique_ptr<WindowManager> _windowManager;
    std::unique_ptr<HeartsSceneManager> _heartsSceneManager;
    std::unique_ptr<IUserInfo> _userInfo;
    std::unique_ptr<PlayerProgressionManager> _playerProgressionManager;
    std::unique_ptr<ConsentServiceManager> _consentServiceManager;
    std::unique_ptr<GoalsSystemManager> _goalsSystemManager;
    std::unique_ptr<PurchaseManager> _purchaseManager;
    std::unique_ptr<CurrencyManager> _currencyManager;
    std::unique_ptr<AttributionManager> _attributionManager;
    std::unique_ptr<ClubSubscriptionManager> _clubSubscriptionManager;
    std::unique_ptr<AuthorizationService> _authorizationService;
    std::unique_ptr<OneSignalManager> _oneSignalManager;
    std::unique_ptr<FtueManager> _ftueManager;
    // Empty until InitializeAsync creates it.
    std::unique_ptr<PopupManager> _popupManager;
    // A reference only, since the tournament manager is created as a singleton.
    Ref<TournamentManager> _tournamentManager;
    std::unique_ptr<PowerupManager> _powerupManager;
    std::unique_ptr<SessionManager> _sessionManager;
};
