/*
 * Builds the waiting overlay and hands out ways to end it. The template holds the delayed fades,
 * Show fetches an instance and has Initialize bring it to the front and turn its ring, and
 * ShowActivity wraps the dismissal in a callback. The tweens run in real time, so stopped game
 * time does not hold them.
 */
#include "ui/widgets/activity_overlay.h"

#include "ui/dialogs/template_registry.h"
#include "ui/house/house.h"
#include "ui/widgets/layer_order_tracker.h"

namespace {

constexpr const char* kTemplateId = "idActivityOverlay";
// Most answers come at once. The overlay takes the touches meanwhile, but shown for so short it would be a flicker.
constexpr float kUnseenSeconds = 0.35f, kFadeSeconds = 0.2f;

const Template overlayTemplate(kTemplateId, [](SceneObject& root) {
    const house::ModalScreen modal(root, {house::ModalKind::Plain});
    SceneObject& screen = modal.Object();
    const auto content = screen.Get<CanvasGroup>();
    content->alpha = 0;
    Tween::Fade(content, 1, kFadeSeconds).Delay(kUnseenSeconds).InRealTime();
    // The exchange reads the backdrop's own alpha as the target and clears it in one step. Both
    // fades start at 0.35 s and are complete at 0.55 s.
    Tween::Fade(modal.Fade(), std::exchange(modal.Fade().color.a, 0), kFadeSeconds).Delay(kUnseenSeconds).InRealTime();
    house::AddPicture(screen, "glow", {{520, 520}}, house::color::Gold.WithAlpha(0.3f));
    root.Add<ActivityOverlay>().spinnerRectTransform =
        house::AddPicture(screen, "splash_ring_3", {{300, 300}}).Object();
    house::AddSpinner(screen, {{140, 140}});
});

const house::Sample overlaySample(kTemplateId, [](SceneObject&) { ActivityOverlay::Show(); });

}  // namespace

Ref<ActivityOverlay> ActivityOverlay::Show(Ref<Camera> camera) {
    const auto overlay = TemplateRegistry::GetNewObjectByType<ActivityOverlay>(kTemplateId);
    overlay->Initialize(std::move(camera));
    return overlay;
}

void ActivityOverlay::Initialize(Ref<Camera> camera) {
    LayerOrderTracker::BringToFront(Object(), std::move(camera));
    // Full turns at an even speed repeat without a visible jump.
    Tween::Spin(spinnerRectTransform, -360, 3).With(Ease::Linear).Forever().InRealTime();
}

Callback ShowActivity(Ref<Camera> camera) {
    return [overlay = ActivityOverlay::Show(std::move(camera))] {
        // Tested at call time, since the overlay may have gone with its scene.
        if (overlay) overlay->Dismiss();
    };
}
