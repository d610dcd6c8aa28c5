/*
 * Puts a pause button over the table and ties it to the HUD, the safe area and the table's menu. A
 * HUD check only posts a request for the button's view group; entering and leaving are left to
 * whoever handles it. A press hides the button through the table before the main menu is toggled.
 * Initialize and Uninitialize must be paired, since they add and remove the same three handlers.
 */
#include "ui/views/pause_button_state_view.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "table/game_hearts_manager.h"
#include "table/hearts_game_events.h"
#include "ui/house/house.h"
#include "ui/views/view_template.h"

using namespace house;
using Bus = Hearts::NotificationManager;

namespace {

const ViewTemplate pauseButtonTemplate("PauseButtonStateView", PauseButtonStateView::Build);

}  // namespace

void PauseButtonStateView::Build(SceneObject& root) {
    auto& view = root.Add<PauseButtonStateView>();
    view.canvases = {MakeScreen(root)};
    view.DrawAtDepth(10);  // over the cards and the pass screen

    // The face keeps its place in the safe area; the touch area around it widens towards the screen's edge.
    SceneObject& area = AddBox(AddSafeArea(root), "PauseButton", {{140, 140}, {140, -70}, anchor::TopLeft});
    // With the pivot on the right, a new width moves only the left edge, so the face anchored
    // there stays put.
    area.SetPivot(anchor::Right);
    area.Add<Image>(nullptr, Color::Clear()).takesTouches = true;
    Button& button = area.Add<Button>();
    AddSymbolButton(area, ButtonKind::Night, "menu", {{96, 96}, {-64, -6}, anchor::Right})
        .Silent()
        .onClick.Add(&button, &Button::Click);
    view.pauseButton = button;
    view.AnimateWith(FadeIn(root), FadeOut(root));
}

void PauseButtonStateView::Initialize() {
    // ActionTypeSafeArea resizes this object, so it is set before that handler is added and
    // HardUpdate is called.
    rectButton = pauseButton->Object();
    if (const Ref<SafeAreaController> safeArea = *SafeAreaController::inst) {
        safeArea->actionTypeSafeArea.Add(this, &PauseButtonStateView::ActionTypeSafeArea);
        safeArea->HardUpdate();
    }
    UIView::Initialize();
    Bus::AddObserverToEvent(HeartsGameEvents::OnHUDCheck, this, &PauseButtonStateView::OnHUDCheck);
    pauseButton->onClick.Add(this, &PauseButtonStateView::OnPauseButtonClicked);
    if (const auto table = GameHeartsManager::Instance()) table->menuBtn = rectButton;
}

void PauseButtonStateView::Uninitialize() {
    if (const Ref<SafeAreaController> safeArea = *SafeAreaController::inst)
        safeArea->actionTypeSafeArea.RemoveOwner(this);
    UIView::Uninitialize();
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnHUDCheck, this, &PauseButtonStateView::OnHUDCheck);
    pauseButton->onClick.RemoveOwner(this);
}

void PauseButtonStateView::ActionTypeSafeArea(TypeSafeArea type) {
    // Stops the old resize so that two never work on one width. With none the width stays where it
    // got to; right leads to 280, other types to 165.
    _widening.Kill();
    if (type != TypeSafeArea::none)
        _widening = Tween::ResizeAxis(rectButton, Horizontal, type == TypeSafeArea::right ? 280 : 165, 1);
}

void PauseButtonStateView::OnHUDCheck(Sender, const HUDEventArgs& args) {
    auto& request =
        args.ShouldShowPauseButton ? UIEvents::OnUIViewGroupPushRequest : UIEvents::OnUIViewGroupRemoveRequest;
    Bus::PostGuarded(request, this, {View, CurrentViewGroup, eUIViewGroup::PauseButton});
}

void PauseButtonStateView::OnPauseButtonClicked() {
    const auto table = GameHeartsManager::Instance();
    if (!table) return;
    table->SetActiveMenuBtn(false);
    AudioManager::Play(pauseButtonClickedAudio);
    table->ToggleMainMenu();
}
