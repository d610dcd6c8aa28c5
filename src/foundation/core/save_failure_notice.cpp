/*
 * Checks in each frame how long data has gone unsaved, shows one error, and then destroys its own
 * object.
 */
#include "foundation/core/save_failure_notice.h"

#include "engine/system/data_folder.h"
#include "table/splash_load_screen.h"
#include "ui/dialogs/stock_dialogs.h"

namespace {

constexpr double kPatience = 5;

}  // namespace

void SaveFailureNotice::AddTo(SceneObject& scene) { scene.AddChild("SaveFailureNotice").Add<SaveFailureNotice>(); }

void SaveFailureNotice::OnFrame() {
    const std::optional<double> since = UnsavedData::Since();
    // With data unsaved since 100, nothing shows before 105. While a splash screen exists the
    // notice holds back and tries again next frame.
    if (!since || Clock::RealTime() < *since + kPatience || *SplashLoadScreen::inst) return;
    ErrorCanvas::Show("Your game can’t be saved. Is the disk full, or write-protected? We’ll keep trying.");
    Object().Destroy();
}
