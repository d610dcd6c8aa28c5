#include "lobby/main_menu_window.h"

#include "engine/system/unicode.h"
#include "foundation/core/constants.h"
#include "table/game_hearts_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"
#include "ui/widgets/android_back_button.h"
#include "ui/widgets/layer_order_tracker.h"

using namespace house;

namespace {

constexpr float kMenuWidth = 760, kFirstRow = 168, kRowPitch = kButton + 24;

const Template lobbyMenu("idWindowMainMenuViewLobbyPrefab", MainMenuWindowView::Build);
const Template gameMenu("idWindowMainMenuViewGamePrefab", WindowMainMenuViewGame::Build);
const Template infoWindow("idWindowInfo", WindowInfoView::Build);

// A fade over all that is on screen, and the panel that OpenInCenter pops in.
SceneObject& AddWindowPanel(SceneObject& root, Vec2 size, std::string title) {
    Canvas& canvas = root.Add<Canvas>(Canvas::Nested);
    canvas.overrideSorting = true;
    canvas.sortingOrder = LayerOrderTracker::NextOrderInLayer();
    Image& fade = AddFade(root);
    Tween::Fade(fade, std::exchange(fade.color.a, 0), 0.2f);

    SceneObject& panel = AddLacePanel(AddBox(root, "ScaleParent"), {size}).Object();
    panel.Add<CanvasGroup>();
    AddRibbon(panel, std::move(title), {{520, 128}, {0, -10}, anchor::Top});
    return panel;
}

StockButton& AddMenuRow(SceneObject& panel, int row, ButtonKind kind, std::string text) {
    return AddButton(panel, kind, std::move(text), {{560, kButton}, {0, -kFirstRow - row * kRowPitch}, anchor::Top});
}

Sample MenuSample(const Template& menu) {
    return {menu.Names().front(), [&menu](SceneObject& screen) {
                auto model = std::make_shared<MainMenuWindowModel>();
                model->parent = screen;
                MainMenuWindowPresenter("", "").Setup(model,
                                                      Templates::Instantiate<MainMenuWindowView>(menu.Names().front()));
            }};
}

const Sample lobbyMenuSample = MenuSample(lobbyMenu), gameMenuSample = MenuSample(gameMenu);
const Sample infoSample("idWindowInfo", [](SceneObject& screen) {
    auto model = std::make_shared<InfoWindowModel>();
    model->parent = screen;
    model->bodyStr = "THE LOWEST SCORE WINS THE GAME";
    WindowInfoPresenter().Setup(model, Templates::Instantiate<WindowInfoView>("idWindowInfo"));
});

}  // namespace

SceneObject& MainMenuWindowView::BuildMenu(int rows, std::string closeText) {
    SceneObject& panel = AddWindowPanel(Object(), {kMenuWidth, kFirstRow + rows * kRowPitch + 30}, "MENU");
    canvasGroup = panel.Get<CanvasGroup>();
    StockButton& sound = AddMenuRow(panel, 0, ButtonKind::Paper, "SOUND");
    soundImage = sound.SetSymbol("sound_2");
    soundButton = sound.Silent();
    closeButton = ButtonRow(panel).Primary(std::move(closeText));
    return panel;
}

void MainMenuWindowView::Build(SceneObject& root) { root.Add<MainMenuWindowView>().BuildMenu(1, "CLOSE"); }

void MainMenuWindowView::VirtualStart() {
    AndroidBackButton::Instance().Claim(*this, Bind(this, [this] {
        if (canvasGroup->interactable) closeButton->onClick.Invoke();
    }));
}

void WindowMainMenuViewGame::Build(SceneObject& root) {
    auto& view = root.Add<WindowMainMenuViewGame>();
    SceneObject& panel = view.BuildMenu(3, "RESUME");
    view.scaleParent = panel.Parent();
    StockButton& lobby = AddMenuRow(panel, 1, ButtonKind::Paper, "LOBBY");
    lobby.SetSymbol("home");
    view.btnLobby = lobby;
    StockButton& forfeit = AddMenuRow(panel, 2, ButtonKind::Danger, "FORFEIT");
    forfeit.SetSymbol("flag_forfeit");
    view.btnForfeit = forfeit;
}

void WindowMainMenuViewGame::VirtualStart() {
    MainMenuWindowView::VirtualStart();
    if (Constants::isLowAspectRatio()) scaleParent->SetScale(0.9f);
}

void WindowInfoView::Build(SceneObject& root) {
    auto& view = root.Add<WindowInfoView>();
    SceneObject& panel = AddWindowPanel(root, {920, 400}, "INFO");
    view.bodyLabel = AddText(panel, "", type::Body(), Box::Band(200, 196, 70));
    view.okButton = ButtonRow(panel).Primary("OK");
}

void WindowInfoPresenter::DoSetView() {
    _view->okButton->onClick.Add(this, [this] {
        Close();
        if (_model->action) _model->action();
    });
    _view->bodyLabel->SetText(_model->bodyStr);
    BaseWindowView::OpenInCenter(_view->Object(), *_model->parent);
}

void WindowInfoPresenter::Close() {
    if (_view) _view->Object().Destroy();
}

void MainMenuWindowPresenter::DoSetView() {
    ShowSoundLevel();
    _view->soundButton->onClick.Add(this, [this] {
        _model->soundData.SetNextSoundValue();
        ShowSoundLevel();
        SoundManager::PlaySound("GeneralUiClick");  // at the new level
    });
    if (const Ref<Button> forfeit = _view->GetBtnForfeit())
        forfeit->onClick.Add(this, &MainMenuWindowPresenter::AskToForfeit);
    if (const Ref<Button> lobby = _view->GetBtnLobby())
        lobby->onClick.Add(this, [this] { Leave(_model->actionGoLobby); });
    _view->closeButton->onClick.Add(this, &MainMenuWindowPresenter::CloseMenu);
    BaseWindowView::OpenInCenter(_view->Object(), *_model->parent);
}

void MainMenuWindowPresenter::ShowSoundLevel() const { _view->soundImage->sprite = _model->soundData.GetSprite(); }

void MainMenuWindowPresenter::AskToForfeit() {
    ConfirmationCanvas::ShowConfirmationForfeitDialog(Bind(this, [this] { Leave(_model->actionForfeit); }),
                                                      Bind(this, &MainMenuWindowPresenter::CloseMenu), {});
}

// The menu stays, and holds the game, until the scene changes.
void MainMenuWindowPresenter::Leave(const Callback& action) {
    if (!_view || !action) return;
    _view->canvasGroup->interactable = false;
    action();
}

void MainMenuWindowPresenter::CloseMenu() {
    if (!_view) return;
    _view->Object().Destroy();
    if (const auto table = GameHeartsManager::Instance()) table->SetActiveMenuBtn(true);
    if (_model->CloseCallback) _model->CloseCallback();
}

void MainMenuWindowPresenter::ShowInfoWindow(std::string_view text) {
    auto model = std::make_shared<InfoWindowModel>();
    model->parent = _model->parent;
    model->bodyStr = Unicode::ToUpper(text);
    _infoPresenter.Close();
    _infoPresenter.Setup(model, TemplateRegistry::GetNewObjectByType<WindowInfoView>(_model->typeWindowInfoModel));
}
