/*
 * Fits canvases, panels and scroll views to the screen they find. Most of the work is done once,
 * at creation or at the first frame, and is not repeated if the screen changes. The safe area's
 * anchors and the locked position are looked after in every frame.
 */
#include "ui/widgets/canvas_helpers.h"

#include "engine/ui/canvas.h"
#include "ui/widgets/layer_order_tracker.h"

void AdjustSafeAreaWidth::OnCreated() {
    Object().SetSize(Horizontal, SafeAreaStatic::Get().min.x > 0 ? adjustedWidth : normalWidth);
}

void SetCanvasBounds::OnFrame() {
    const Rect area = SafeAreaStatic::Get();
    if (area != lastSafeArea) ApplySafeArea(area);
}

void SetCanvasBounds::ApplySafeArea(Rect area) {
    // Anchors are shares of the screen: on one 2000 wide, an area from 100 to 2000 gives 0.05 and
    // 1.
    const auto share = [](Vec2 point) { return Vec2(point.x / Screen::Width(), point.y / Screen::Height()); };
    panel->SetAnchors(share(area.min), share(area.max));
    lastSafeArea = area;
}

void CanvasScalerModifier::OnFirstFrame() {
    CheckForIpad();
    CheckForWide();
}

void CanvasScalerModifier::CheckForIpad() {
    // A 4:3 screen has 1.33 and passes; 16:9 has 1.78 and fails both this check and the wide one,
    // so its match stays as it was.
    if (isCheckIpad && Screen::Aspect() < 1.4f) SetMatch(matchWidthOrHeightIPAD);
}

void CanvasScalerModifier::CheckForWide() {
    if (isChecWide && Screen::Aspect() > 1.8f) SetMatch(matchWidthOrHeightWide);
}

void CanvasScalerModifier::SetMatch(float match) {
    Canvas& canvas = *Object().Get<Canvas>();
    canvas.SetScaler(canvas.ReferenceSize(), match);
}

void CanvasSetWorldCamera::OnCreated() {
    Canvas& canvas = *Object().Get<Canvas>();
    if (isSetOrder) canvas.sortingOrder = LayerOrderTracker::NextOrderInLayer();
    canvas.camera = Camera::Main();
    Object().SetAsLastSibling();
}

void CanvasSetWorldCameraManual::OnCreated() { Object().Get<Canvas>()->camera = Camera::Main(); }

Routine SetInitialScrollPosition::ScrollWhenSettled() {
    co_await EndOfFrame{};
    co_await EndOfFrame{};
    // A value outside the nine points leaves the view where it is.
    if (position < Position::TopLeft || position > Position::BottomRight) co_return;
    Object().Get<ScrollView>()->SetNormalizedPosition(FlowLayout::PointOf(position));
}

void PositionLocker::OnLateFrame() {
    const Vec2 now = Object().AnchoredPosition();
    Object().SetAnchoredPosition({_lockX ? _pos.x : now.x, _lockY ? _pos.y : now.y});
}
