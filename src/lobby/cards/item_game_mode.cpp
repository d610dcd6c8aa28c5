/*
 * Builds and drives the lobby tile of a game mode, which has two faces over one shared window
 * picture: one offers a new game, the other a saved game to continue. Build makes both faces once,
 * and the Show methods fill one from the model and hide the other. The presenter picks the face
 * from the model's state, when the view is set and whenever the model reports a change.
 */
#include "lobby/cards/item_game_mode.h"

#include "engine/system/unicode.h"
#include "engine/ui/layout.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/lobby_pieces.h"
#include "ui/house/buttons.h"

using namespace house;

namespace {

// Used by both the score label's style and OutOf, so that the two work from the same size.
constexpr float kScoreSize = 60;

const Template card(ItemGameModeView::TemplateId, ItemGameModeView::Build);

// Takes the distance below the parent's top edge as a positive number and negates it, since y
// grows upwards: a `down` of 165 becomes y = -165.
constexpr Box At(Vec2 size, float down, float x = 0) { return {size, {x, -down}, anchor::Top}; }

// It grows away from the middle.
Image& AddSprig(SceneObject& parent, const Box& box, bool right) {
    Image& sprig = AddPicture(parent, "sprig", box);
    // The right sprig is the same picture mirrored by a negative x scale.
    if (right) sprig.Object().SetScale(-1, 1);
    return sprig;
}

SceneObject& AddCentredRow(SceneObject& parent, float down, float gap) {
    SceneObject& row = AddBox(parent, "Row", Box::Band(64, down));
    row.Add<HorizontalLayout>(gap);
    return row;
}

// The box starts with no width; the text may overflow it and the SizeFitter widens it to the text,
// so the row can set the sprigs close to either end.
Label& AddFittedText(SceneObject& row, const TextStyle& style) {
    Label& label = AddText(row, "", style.Fitted(TextFit::Overflow), {{0, 64}});
    label.Object().Add<SizeFitter>(SizeFitter::Fit::Width);
    return label;
}

}  // namespace

void ItemGameModeView::Build(SceneObject& root) {
    auto& view = root.Place(kLobbyTile).Add<ItemGameModeView>();
    AddPaperPanel(root, Box::Fill()).shadow = Surface::kHighShadow;
    // Added before the faces so that it lies behind them; both Show methods change its sprite.
    view._window = AddPicture(root, "mode_window_dusk", At({404, 334}, 189));
    view.BuildOpenFace();
    view.BuildContinueFace();
    view.btn = MakeTappable(root);
}

void ItemGameModeView::BuildOpenFace() {
    goOpen = AddBox(Object(), "Open");
    iconCardImg = AddPicture(*goOpen, "mode_cards_five", At({480, 330}, 165));
    gameNameText = AddText(*goOpen, "", type::Title(60), At({368, 72}, 418));
    SceneObject& limit = AddCentredRow(*goOpen, 484, 10);
    upBorderOpen = AddSprig(limit, {{72, 30}}, false);
    limitText = AddFittedText(limit, type::Body(32).Colored(color::OnPaperSoft));
    downBorderOpen = AddSprig(limit, {{72, 30}}, true);
}

void ItemGameModeView::BuildContinueFace() {
    goCanContinue = AddBox(Object(), "Continue");
    SceneObject& face = *goCanContinue;
    AddPicture(face, "laurel_left", At({118, 220}, 162, -88));
    AddPicture(face, "laurel_right", At({118, 220}, 162, 88));
    _emblem = LeagueEmblem::AddTo(face, At({200, 200}, 146));
    diffText = AddText(face, "", LeagueNameStyle(44), At({340, 56}, 298));
    AddPlaque(face, "CONTINUE", At({224, 60}, 358)).format.size = 34;

    SceneObject& title = AddCentredRow(face, 426, 8);
    upBorderContinue = AddSprig(title, {{72, 30}}, false);
    typeShortGameText = AddFittedText(title, type::Title(60));
    downBorderContinue = AddSprig(title, {{72, 30}}, true);

    SceneObject& score = AddCentredRow(face, 490, 6);
    _scoreHeart = AddPicture(score, "heart_token", {{58, 58}});
    scoreText = AddFittedText(score, type::Number(kScoreSize));
    // Starts hidden, so a new tile has its open face up until the presenter decides.
    face.SetActive(false);
}

void ItemGameModeView::ShowOpen(const ItemGameModeModel& model) const {
    gameNameText->SetText(model.gameModeName);
    limitText->SetText(Format("To {0} points", model.maxScore));
    _window->sprite = model.cardInfoGameMode.window;
    iconCardImg->sprite = model.cardInfoGameMode.icon;
    upBorderOpen->color = downBorderOpen->color = model.cardInfoGameMode.backColor;
    goOpen->SetActive(true);
    goCanContinue->SetActive(false);
}

void ItemGameModeView::ShowCanContinue(const ItemGameModeModel& model) const {
    // Going by its name and use, this yields a league even when the saved game's id gives none, so
    // the emblem and name below have one to show.
    const League& league = LeagueManager::LeagueOrCurrent(model.leagueId);
    typeShortGameText->SetText(model.shortGameModeName);
    // No points yet is the best score in Hearts, so 0 gets its own heart and the plain paper
    // colour instead of red.
    const bool spotless = model.currentPlayerScore == 0;
    _scoreHeart->sprite = spotless ? "heart_token_zero" : "heart_token";
    scoreText->color = spotless ? color::OnPaper : color::RedOnPaper;
    scoreText->SetText(type::OutOf(model.currentPlayerScore, model.maxScore, kScoreSize));
    _window->sprite = model.cardInfoGameMode.window;
    upBorderContinue->color = downBorderContinue->color = model.cardInfoGameMode.backColor;
    diffText->SetText(Unicode::ToUpper(league.Name()));
    _emblem.Show(league);
    goOpen->SetActive(false);
    goCanContinue->SetActive(true);
}

// The first SetStateCard draws the state the model already has; later ones come through
// actionUpdateModel.
void ItemGameModePresenter::DoSetView() {
    SetStateCard(_model->stateItemGameModeView);
    _view->btn->onClick.Add(this, [this] {
        if (_model->onClickCard) _model->onClickCard(*_model);
    });
    _model->actionUpdateModel.Add(this, [this] { SetStateCard(_model->stateItemGameModeView); });
}

void ItemGameModePresenter::SetStateCard(StateItemGameModeView newState) {
    // Stores the new state and stops if it equals the old one, so new scores or names under an
    // unchanged state are not drawn. The states none and closed are stored but leave both faces as
    // they were.
    if (std::exchange(currentStateItemGameModeView, newState) == newState) return;
    if (newState == StateItemGameModeView::open) _view->ShowOpen(*_model);
    if (newState == StateItemGameModeView::canContinue) _view->ShowCanContinue(*_model);
}
