/*
 * Builds the update prompt and decides whether to show it, comparing the installed version with a
 * minimal and a recommended one from the remote variables. If nothing needs showing, the caller's
 * callback runs inside the call; otherwise it is kept for when the prompt closes. Continuing
 * remembers the recommended version, so the same recommendation isn't made twice.
 */
#include "foundation/core/new_version_popup.h"

#include "analytics/system_info_manager.h"
#include "analytics/variable_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/canvas.h"
#include "foundation/core/app_controller.h"
#include "table/splash_load_screen.h"
#include "ui/house/house.h"
#include "ui/platform/local_page.h"

using Ombrix::BundleVersionUtils;
using Ombrix::SystemInfoManager;

namespace {

// Holds the version that the player declined, not a yes or no.
constexpr std::string_view kDontRemind = "DontRemind";

void OpenStorePage() { OpenLink("market://details?id=" + SystemInfoManager::BundleIdentifier()); }

const house::Sample sample(
    "NewVersionPopup",
    [](SceneObject& page) {
        SplashLoadScreen::Show();
        // High enough that an ordinary version falls short and the prompt opens. After CONTINUE,
        // "999" is remembered, and the sample then skips the prompt as long as the minimal version
        // is met.
        VariableManager::Pin("versionRecommended", std::string("999"));
        NewVersionPopup::AddTo(page).CheckVersions([] {});
    },
    2);

}  // namespace

NewVersionPopup& NewVersionPopup::AddTo(SceneObject& scene) {
    SceneObject& root = scene.AddChild("NewVersionPopup");
    // Must come before the component is added: OnCreated uses the three buttons, which are
    // assigned only further down.
    root.SetActive(false);
    auto& popup = root.Add<NewVersionPopup>();
    popup.window = root;
    house::DialogPanel panel(root, {960, 450});
    // One above the splash screen, which would otherwise cover the prompt.
    root.Get<Canvas>()->sortingOrder = SplashLoadScreen::kSortingOrder + 1;
    panel.Emblem("logo");
    panel.Title("NEW VERSION");
    panel.Text("A newer version of Hearts is waiting for you in the store.");
    house::ButtonRow buttons = panel.Buttons();
    popup.continueBtn = buttons.Secondary("CONTINUE");
    popup.upgradeBtn = buttons.Primary("UPDATE");
    popup.closeBtn = panel.CloseButton();
    return popup;
}

void NewVersionPopup::OnCreated() {
    continueBtn->onClick.Add(this, &NewVersionPopup::Continue);
    // Opens the store but doesn't close the prompt, so a player who comes back without updating
    // still finds it.
    upgradeBtn->onClick.Add(this, OpenStorePage);
    closeBtn->onClick.Add(this, &NewVersionPopup::CloseDialog);
    // Only debug builds can close the prompt without remembering the version, even below the
    // minimal one.
    closeBtn->Object().SetActive(AppController::IsDebug());
}

void NewVersionPopup::CheckVersions(Callback onPopupClosed) {
    completionHandler = std::move(onPopupClosed);
    // Stays false if the check fails before it returns, so the callback still runs and the launch
    // goes on.
    bool opened = false;
    Guard("checking the version", [&] { opened = OpenIfOutdated(); });
    if (opened) return;
    Log::Info("[Hearts] Version Check Skip2");
    // Emptied before the call, so the same callback can't be run a second time.
    std::exchange(completionHandler, nullptr)();
}

bool NewVersionPopup::OpenIfOutdated() {
    currVersion = SystemInfoManager::BundleVersion();
    // The installed version is the default, so a variable that hasn't arrived asks for nothing
    // newer.
    const std::string minimal = VariableManager::GetVariable(ABTestPredefinedVariable::VersionMinimal, currVersion);
    recommendVersion = VariableManager::GetVariable(ABTestPredefinedVariable::VersionRecommended, currVersion);
    Log::Info(Format("Current version = {0}; MinimalVersion = {1}; RecommendVersion = {2}", currVersion, minimal,
                     recommendVersion));
    const bool isRecommended = BundleVersionUtils::DoesVersionMeetMinimum(currVersion, recommendVersion);
    // With 2.1 installed, 2.0 minimal and 2.3 recommended, the prompt opens with CONTINUE unless
    // "2.3" was declined before. With 2.2 minimal it opens without CONTINUE, whatever was
    // declined.
    const bool isOverMinimal = BundleVersionUtils::DoesVersionMeetMinimum(currVersion, minimal);
    Log::Info(Format("[Hearts] Version is recomended : {0}", isRecommended));
    Log::Info(Format("[Hearts] Version is isOverMinimal : {0}", isOverMinimal));

    if (isRecommended) return false;
    // Compared as text with the one version declined, so the next recommendation asks again.
    if (isOverMinimal && Preferences::GetString(kDontRemind) == recommendVersion) {
        Log::Info("[Hearts] Version Check SKIP");
        return false;
    }
    Log::Info("[Hearts] Version Check OpenPopup");
    continueBtn->Object().SetActive(isOverMinimal);
    window->SetActive(true);
    AnimateIn();
    return true;
}

void NewVersionPopup::Continue() {
    Preferences::SetString(kDontRemind, recommendVersion);
    CloseDialog();
}

void NewVersionPopup::Dismiss() {
    window->SetActive(false);
    PresentableCanvas::Dismiss();
}
