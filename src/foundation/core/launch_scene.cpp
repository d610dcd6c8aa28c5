/*
 * Defines the two scenes that bring the application up, and loads the first. "Launch" sets up the
 * back end, the sound and the splash screen, together with a PreLaunchController that is told to
 * go on to "Main". "Main" adds the remaining managers and the AppController. The scenes are found
 * by name, so the strings in the definitions and in the loads must agree.
 */
#include "foundation/core/launch_scene.h"

#include "analytics/providers/apps_flyer_manager.h"
#include "analytics/providers/ombrix_analytics_manager.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/toasts/toaster_messages_controller.h"
#include "debug/debug_on_prelauch_scene.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/new_version_popup.h"
#include "foundation/core/pre_launch_controller.h"
#include "foundation/core/save_failure_notice.h"
#include "lobby/leagues/league_manager.h"
#include "store/offers/perk_manager.h"
#include "store/offers/special_offer_manager_v2.h"
#include "table/splash_load_screen.h"

namespace {

const Scene launchScene("Launch", [](SceneObject& scene) {
    scene.AddChild("PlayFabManager").Add<PlayFabManager>();
    FacebookManager::sharedManager();
    // Keeps itself across loads, so it also serves the scenes after this one.
    scene.AddChild("SoundManager").Add<SoundManager>();
    Templates::Instantiate(SplashLoadScreen::kTemplateId);
    auto& controller = scene.AddChild("PreLaunchController").Add<PreLaunchController>();
    controller.launchScene = "Main";
    controller.newVersionPopup = NewVersionPopup::AddTo(scene);
    controller.debugOnPrelauchScene = scene.AddChild("Debug").Add<DebugOnPrelauchScene>();
    AppsFlyerManager::AddTo(scene);
    OmbrixAnalyticsManager::AddTo(scene);
});

const Scene mainScene("Main", [](SceneObject& scene) {
    scene.AddChild("LeagueManager").Add<LeagueManager>();
    scene.AddChild("SpecialOfferManager").Add<SpecialOfferManagerV2>();
    scene.AddChild("PerkManager").Add<PerkManager>();
    // Added after the three managers above, so they are already in the scene when its OnCreated
    // starts the rest.
    scene.AddChild("AppController").Add<AppController>();
    SaveFailureNotice::AddTo(scene);
    Templates::Instantiate(ToasterMessagesController::kTemplate);
});

}  // namespace

void StartApplication() { Scenes::Load("Launch"); }
