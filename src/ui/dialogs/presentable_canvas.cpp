#include "ui/dialogs/presentable_canvas.h"

#include "engine/motion/animator.h"
#include "engine/ui/canvas.h"
#include "foundation/core/notification_manager.h"
#include "ui/house/modal.h"
#include "ui/widgets/layer_order_tracker.h"

std::string DialogTemplatePath(const std::type_info& dialogClass) {
    for (const char* folder : {"Prefabs/", "Prefabs/Dialogs/"})
        if (std::string path = folder + TypeName(dialogClass); Templates::Has(path)) return path;
    return {};
}

void PresentableCanvas::OnCreated() {
    LayerOrderTracker::BringToFront(Object());
    Modal& modal = Modal::Of(Object());
    modal.onReopened.Add(this, [this] { _closing = false; });  // perhaps by its trigger alone
}

void PresentableCanvas::Dismiss() {
    _closing = true;
    if (const Callback handler = std::exchange(completionHandler, {})) Guard("a dialog's completion handler", handler);
    NotificationManager::RemoveObserver(this);
    Object().Destroy();
}

void PresentableCanvas::AnimateIn() {
    const bool wasClosed = std::exchange(_closing, false) || !Modal::Of(Object()).IsUp();
    const auto animator = Object().Get<Animator>();
    if (!animator) return;
    if (!wasClosed) return animator->SetTrigger(ShowTrigger);
    LayerOrderTracker::BringToFront(Object(), Object().Get<Canvas>()->camera);
    animator->ResetTrigger(DismissTrigger);
    animator->Play("Show");  // a closing that is under way must not reach its Dismiss
}

void PresentableCanvas::AnimateOut() {
    const auto animator = Object().Get<Animator>();
    if (animator && (animator->IsIn("Closed") || animator->IsIn("Dismissed"))) return;
    if (std::exchange(_closing, true)) return;
    if (!animator) return Dismiss();
    animator->SetTrigger(DismissTrigger);
    if (const auto content = Modal::Of(Object()).content) content->takesTouches = false;
}

void PresentableCanvas::TakeBackKey(Callback action) {
    Modal::Of(Object()).TakeBackKey([this, action = std::move(action)] {
        if (!_closing && action) action();
    });
}

void PresentableSceneObject::DestroyAfterDismiss() {
    NotificationManager::RemoveObserver(this);
    Object().Destroy();
}
