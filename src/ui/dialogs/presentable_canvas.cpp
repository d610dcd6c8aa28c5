#include "ui/dialogs/presentable_canvas.h"

#include "engine/motion/animator.h"
#include "engine/ui/canvas.h"
#include "foundation/core/notification_manager.h"
#include "ui/widgets/android_back_button.h"
#include "ui/widgets/layer_order_tracker.h"

std::string DialogTemplatePath(const std::type_info& dialogClass) {
    for (const char* folder : {"Prefabs/", "Prefabs/Dialogs/"})
        if (std::string path = folder + TypeName(dialogClass); Templates::Has(path)) return path;
    return {};
}

void PresentableCanvas::OnCreated() { LayerOrderTracker::BringToFront(Object()); }

void PresentableCanvas::Dismiss() {
    _closing = true;
    if (const Callback handler = std::exchange(completionHandler, {})) Guard("a dialog's completion handler", handler);
    NotificationManager::RemoveObserver(this);
    Object().Destroy();
}

void PresentableCanvas::AnimateIn() {
    if (const auto animator = Object().Get<Animator>()) animator->SetTrigger(ShowTrigger);
}

void PresentableCanvas::AnimateOut() {
    if (std::exchange(_closing, true)) return;
    const auto animator = Object().Get<Animator>();
    if (!animator) return Dismiss();
    animator->SetTrigger(DismissTrigger);
    if (const auto panel = Object().GetBelow<CanvasGroup>()) panel->takesTouches = false;
}

void PresentableCanvas::TakeBackKey(Callback action) {
    AndroidBackButton::Instance().Claim(*this, [this, action = std::move(action)] {
        if (!_closing) action();
    });
}

void PresentableSceneObject::DestroyAfterDismiss() {
    NotificationManager::RemoveObserver(this);
    Object().Destroy();
}
