/*
 * Builds the shared modal panel with its entry and exit motions, whose events at time 0 sound the
 * clips, and gates menu presses.
 */
#include "ui/dormant/menu_panel_view.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "table/user_action_manager.h"
#include "ui/house/house.h"

void MenuPanelView::OnAnimationPlayIntroAudio() const { AudioManager::Play(introAudio); }
void MenuPanelView::OnAnimationPlayOutroAudio() const { AudioManager::Play(outroAudio); }

SceneObject& MenuPanelView::BuildPanel(std::string title, Vec2 size) {
    SceneObject& root = Object();
    house::DialogPanel dialog(root, size, {house::ModalKind::Plain});
    dialog.Ribbon(std::move(title));
    canvases = {root.Get<Canvas>()};
    SceneObject& panel = dialog.Object();

    Expose("Intro", [this] { OnAnimationPlayIntroAudio(); });
    Expose("Outro", [this] { OnAnimationPlayOutroAudio(); });
    AnimateWith(PopIn(panel).Alpha(root, {{0, 0}, {0.2f, 1}}).Event(0, "Intro"),
                PopOut(panel).Alpha(root, {{0, 1}, {0.16f, 0}}).Event(0, "Outro"));
    // The states are looked up by name on the animator, so this follows AnimateWith.
    for (const char* move : {"MoveIn", "MoveOut"}) Modal::Of(root).DeafDuring(animator->State(move));
    return panel;
}

bool AcceptPress(const AudioClipData& click) {
    // A refused press makes no sound, and an accepted one is sounded here, so callers act on true
    // without playing the click again.
    if (!UserActionManager::IsUIInputAllowed()) return false;
    AudioManager::Play(click);
    return true;
}
