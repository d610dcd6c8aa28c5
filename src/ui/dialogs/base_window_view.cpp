#include "ui/dialogs/base_window_view.h"

#include "engine/ui/canvas.h"
#include "ui/house/modal.h"
#include "ui/house/pop.h"

namespace {

constexpr Vec3 kBelowTheScreen{0, -3000, 0};

// Inactive ones count: a panel is switched off for a moment as it opens.
CanvasGroup& PanelOf(SceneObject& view) { return *view.GetBelow<CanvasGroup>(Among::All); }

}  // namespace

void BaseWindowView::SetupBeforeShow(SceneObject& parent) {
    Object().SetActive(true);
    _parent = parent;
    HideToUp(Object(), parent);
}

void BaseWindowView::TakeBackKey(Callback action) { Modal::Of(Object()).TakeBackKey(std::move(action)); }

void BaseWindowView::HideToUp(SceneObject& view, SceneObject& parent) {
    view.SetParent(parent);
    view.SetLocalPosition({});
    view.SetScale(1);
    view.SetLocalRotation({});
    view.Stretch();
    PanelOf(view).Object().SetLocalPosition(kBelowTheScreen);
}

void BaseWindowView::OpenInCenter(SceneObject& view, SceneObject& parent) {
    HideToUp(view, parent);
    house::PopOpen(PanelOf(view));
}
