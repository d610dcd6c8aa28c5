/*
 * Builds the application's managers in two passes. The constructor creates them, passing along
 * only what their own constructors need; InitializeAsync then hands out the rest, which lets
 * managers refer to each other in both directions, as the window and scene managers do. The login
 * starts last, when everything it may reach has been initialised.
 */
#include "foundation/core/provider_manager.h"

#include "ai/datadriven/ai_profile_data_container.h"
#include "analytics/analytics_manager.h"
#include "backend/authorization_service.h"
#include "challenges/breadcrumb_controller.h"
#include "challenges/goals_system_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "engagement/ads/ad_manager.h"
#include "engagement/attribution_manager.h"
#include "engagement/consent_service_manager.h"
#include "engagement/daily_launch_statistics_manager.h"
#include "engagement/local_notification_manager.h"
#include "engagement/one_signal_manager.h"
#include "engagement/rvoffer/bonus_reward_offer_controller.h"
#include "foundation/audio/sound_saver.h"
#include "foundation/core/hearts_scene_manager.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/core/session_manager.h"
#include "foundation/core/window_manager.h"
#include "foundation/localisation/localization_manager.h"
#include "foundation/logging/log_utils.h"
#include "lobby/levels/player_progression_manager.h"
#include "lobby/levels/unlock_manager.h"
#include "lobby/levels/user_info.h"
#include "lobby/resources_helper.h"
#include "profile/player_profile_manager.h"
#include "round/powerups/powerup_manager.h"
#include "round/powerups/powerup_store_manager.h"
#include "store/club/club_subscription_manager.h"
#include "store/currency_manager.h"
#include "store/free_store_manager.h"
#include "store/purchase_manager.h"
#include "tournament/tournament_manager.h"
#include "tutorial/ftue_manager.h"
#include "tutorial/tutorial_manager.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/dialogs/template_registry.h"

using std::make_unique;

// In both functions the order matters: it is the order in which the managers hear of the login.

ProviderManager::ProviderManager() {
    // Inside this class the bare name means the member, so the type needs the leading colons.
    FreeStoreManager = make_unique<::FreeStoreManager>();
    _unlockManager = make_unique<UnlockManager>();
    // Registered at once, so that managers created from here on can already find it through
    // GetManager, although it is initialised only at the very end.
    RegisterManager<IUnlockManager>(*_unlockManager);
    BreadcrumbController = make_unique<::BreadcrumbController>();
    // Created before the powerup and bonus offer managers, whose constructors take a reference to
    // it.
    _windowManager = make_unique<WindowManager>();
    // Likewise needed early: the bonus offer and club subscription managers take it in their
    // constructors.
    _statisticsManager = make_unique<StatisticsManager>();
    _analyticsManager = make_unique<AnalyticsManager>();
    _adManager = make_unique<AdManager>();
    _heartsSceneManager = make_unique<HeartsSceneManager>();
    _playerProgressionManager = make_unique<PlayerProgressionManager>();
    _authorizationService = make_unique<AuthorizationService>();
    _goalsSystemManager = make_unique<GoalsSystemManager>();
    _consentServiceManager = make_unique<ConsentServiceManager>();
    // Needs the progression manager, so it can't move above that one.
    _userInfo = make_unique<HeartsUserInfo::UserInfo>(*_playerProgressionManager);
    _powerupManager = make_unique<PowerupManager>(*_windowManager, *_unlockManager);
    BonusRewardOfferController =
        make_unique<::BonusRewardOfferController>(*_windowManager, *_statisticsManager, *_powerupManager);
    PowerupStoreManager = make_unique<::PowerupStoreManager>(*_powerupManager);
    // Constructors that ran before this line can't count on GetManager for the powerups; the two
    // just above get the manager as an argument instead.
    RegisterManager<IPowerupManager>(*_powerupManager);
    _purchaseManager = make_unique<PurchaseManager>();
    _currencyManager = make_unique<CurrencyManager>();
    TutorialManager = make_unique<::TutorialManager>();
    _attributionManager = make_unique<AttributionManager>();
    _oneSignalManager = make_unique<OneSignalManager>();
    _sessionManager = make_unique<SessionManager>();
    // Gets the statistics here because InitializeAsync has no call for it.
    _clubSubscriptionManager = make_unique<ClubSubscriptionManager>(*_statisticsManager);
    _ftueManager = make_unique<FtueManager>();
}

// Defined here, where the managers' headers are included, because deleting through a unique_ptr
// needs the complete type.
ProviderManager::~ProviderManager() = default;

void ProviderManager::InitializeAsync() {
    StatisticsManager& statistics = *_statisticsManager;
    // A scene singleton that is only passed on; the container doesn't own it.
    NetCheckerManager& netChecker = NetCheckerManager::Instance();

    LogUtils::Log("AppController Init providerManager", "red");
    SoundSaver::Initialize(ResourcesHelper::soundList());
    TemplateRegistry::ValidateTemplates();
    BreadcrumbController->Initialize();
    // Comes before the managers below that receive the statistics, so they get them already
    // initialised.
    statistics.Initialize();
    _analyticsManager->Initialize(statistics);
    _adManager->Initialize(statistics);
    _goalsSystemManager->Initialize(statistics);
    TutorialManager->Initialize();
    _sessionManager->Initialize();
    _attributionManager->Initialize();
    _oneSignalManager->Initialize();
    // Created only now, unlike the other owned managers. It must exist before the window and
    // purchase managers are initialised, since both calls dereference the pointer.
    _popupManager = make_unique<PopupManager>();
    _tournamentManager = TournamentManager::CreateSingleton(statistics);
    // The scene, powerup and user info managers passed here exist but are initialised further
    // down, so this call may keep the references but can't rely on their state.
    _windowManager->Initialize(*_heartsSceneManager, *_popupManager, *_powerupManager, *_userInfo, *_goalsSystemManager,
                               *TutorialManager, netChecker, statistics);
    _heartsSceneManager->Initialize(*_heartsSceneManager, *_windowManager, *_userInfo, *TutorialManager, statistics);
    // Before the user info, which was constructed with this manager.
    _playerProgressionManager->Initialize();
    _userInfo->Initialize(statistics);
    _authorizationService->Initialization(*TutorialManager, *_windowManager, *_heartsSceneManager, netChecker,
                                          statistics);
    _powerupManager->Initialize();
    // Placed after the authorization service's initialisation, since it receives that service.
    _purchaseManager->Initialize(*_authorizationService, statistics, *_popupManager);
    _currencyManager->Initialize();
    _ftueManager->Initialize(*_windowManager, *TutorialManager, statistics);
    // This and the next singleton are created for their own work; no reference to them is kept
    // here.
    DailyLaunchStatisticsManager::CreateSingleton();
    LocalNotificationManager::CreateSingleton();
    LocalizationManager::WorkAroundInitialization();
    PlayerProfileManager::WorkAroundInitialization();
    AIProfileDataContainer::LoadStatic();
    BonusRewardOfferController->Initialize();
    FreeStoreManager->Initialize();
    // Works on the powerup manager, which has been initialised above.
    PowerupStoreManager->Initialize();
    // The first manager registered is among the last initialised. Whoever gets it through
    // GetManager during this function has one that isn't initialised yet.
    _unlockManager->Initialize(statistics);

    LogUtils::Log("InitializeAsync _authorizationService.Start", "red");
    // Runs on the routine host, as this class is no component with routines of its own. It goes on
    // after the return and uses managers owned here, so the container has to outlive it.
    RoutineHost::Instance().StartRoutine(_authorizationService->Start());
}
