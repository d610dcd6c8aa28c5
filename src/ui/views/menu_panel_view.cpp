/*
 * Frames menu panels with a ribbon and box, and screens their button presses. BuildPanel hands
 * back the inner panel for a screen to fill, while the pop clips play sound through the names
 * given to Expose.
 */
#include "ui/views/menu_panel_view.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "table/user_action_manager.h"
#include "ui/house/house.h"

void MenuPanelView::OnAnimationPlayIntroAudio() const { AudioManager::Play(introAudio); }
void MenuPanelView::OnAnimationPlayOutroAudio() const { AudioManager::Play(outroAudio); }

SceneObject& MenuPanelView::BuildPanel(std::string title, Vec2 size) {
    SceneObject& root = Object();
    canvases = {house::MakeScreen(root)};
    house::AddFade(root);
    SceneObject& panel = house::AddLacePanel(house::AddShrinkingBox(root, size + Vec2(60, 120)), {size}).Object();
    house::AddRibbon(panel, std::move(title), {{660, 128}, {0, -10}, anchor::Top});

    Expose("Intro", [this] { OnAnimationPlayIntroAudio(); });
    Expose("Outro", [this] { OnAnimationPlayOutroAudio(); });
    // The pop moves the panel while the root fades, and the event names must match the exposed
    // ones.
    AnimateWith(PopIn(panel).Alpha(root, {{0, 0}, {0.2f, 1}}).Event(0, "Intro"),
                PopOut(panel).Alpha(root, {{0, 1}, {0.16f, 0}}).Event(0, "Outro"));
    return panel;
}

bool AcceptPress(const AudioClipData& click) {
    // A refused press stays silent, and the caller must drop it.
    if (!UserActionManager::IsUIInputAllowed()) return false;
    AudioManager::Play(click);
    return true;
}
