/*
 * Builds and shows a dialog with a single button for another attempt at a video. Show loads the
 * template, which Build fills, and then hands the callbacks to the new dialog.
 */
#include "engagement/dormant/ad_unavailable_dialog.h"

#include "ui/house/house.h"

namespace {

constexpr const char* kTemplatePath = "Prefabs/AdUnavailable";

// Ties the path to Build, so that LoadTemplate in Show can make the dialog from code.
const Template dialogTemplate(kTemplatePath, AdUnavailableDialog::Build);

}  // namespace

void AdUnavailableDialog::Show(Callback handler, Callback tryAgainHandler) {
    const auto dialog = LoadTemplate<AdUnavailableDialog>(kTemplatePath);
    dialog->completionHandler = std::move(handler);
    dialog->_tryAgainHandler = std::move(tryAgainHandler);
}

void AdUnavailableDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<AdUnavailableDialog>();
    house::DialogPanel panel(root, {920, 370});
    panel.Emblem("video_watch");
    panel.Text("There is no video right now.");
    panel.Buttons().Primary("TRY AGAIN").onClick.Add(&dialog, &AdUnavailableDialog::TryAgainButtonPress);
}

void AdUnavailableDialog::TryAgainButtonPress() {
    // The attempt runs before the dialog is dismissed. Show may have been given an empty handler.
    if (_tryAgainHandler) Guard("another attempt at a video", _tryAgainHandler);
    Dismiss();
}
