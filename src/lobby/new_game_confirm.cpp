/*
 * Asks whether an unfinished game may be dropped for a new one. Build lays out the dialog, and
 * DoSetView attaches the handlers: START leads to actionStart, while CANCEL, the close button and
 * the back key share the path to actionCancel. Either way the window closes.
 */
#include "lobby/new_game_confirm.h"

#include "lobby/lobby_pieces.h"
#include "ui/house/house.h"

using namespace house;

namespace {

constexpr const char* kTemplateId = "idNewGameConfirmPrefab";

const Template window(kTemplateId, WindowNewGameConfirmView::Build);
const Sample windowSample(kTemplateId, [](SceneObject& screen) {
    BaseWindowView::OpenInCenter(*Templates::Instantiate(kTemplateId), screen);
});

}  // namespace

void WindowNewGameConfirmView::Build(SceneObject& root) {
    auto& view = root.Add<WindowNewGameConfirmView>();
    DialogPanel panel(root, {960, 450}, {ModalKind::Window});
    Image& emblem = panel.Emblem(nullptr);
    // Only the emblem's own image is off; its object still carries the card fan.
    emblem.SetEnabled(false);
    AddCardFan(emblem.Object(), 180, {0, 16});
    panel.Title("NEW GAME?", color::RedOnPaper);
    panel.Text("Your unfinished game will be lost.");
    auto buttons = panel.Buttons();
    view.cancelBtn = buttons.Secondary("CANCEL");
    view.startBtn = buttons.Danger("START");
    view.closeBtn = panel.CloseButton();
    view.canvasGroup = panel.Object().Get<CanvasGroup>();
    view.TakeBackKey([&view] { view.cancelBtn->Click(); });
}

void WindowNewGameConfirmPresenter::DoSetView() {
    _view->startBtn->onClick.Add(this, [this] {
        // Comes first, so that a second press cannot start another game while the window is still
        // up.
        _view->canvasGroup->interactable = false;
        if (_model->actionStart) _model->actionStart();
        Close();
    });
    for (const Ref<Button>& button : {_view->cancelBtn, _view->closeBtn})
        button->onClick.Add(this, [this] {
            // Unlike START, this closes before its action runs.
            Close();
            if (_model->actionCancel) _model->actionCancel();
        });
    BaseWindowView::OpenInCenter(_view->Object(), *_model->parent);
}

void WindowNewGameConfirmPresenter::Close() {
    if (_view) _view->Object().Destroy();
}
