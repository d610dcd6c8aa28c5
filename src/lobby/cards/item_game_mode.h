/*
 * Declares a game mode's lobby tile in three parts: a model with the data and the state, a view
 * with two prebuilt faces, and a presenter that matches the face to the state. Whoever owns the
 * model changes its fields first and fires actionUpdateModel after that, because the presenter
 * reads the model at that moment.
 */
#pragma once

#include "lobby/leagues/league_emblem.h"
#include "lobby/resources_helper.h"
#include "ui/widgets/presenters.h"

namespace engine {
class Button;
}

// Only open and canContinue have a face of their own.
enum class StateItemGameModeView { none, open, canContinue, closed };

// The card of one game mode.
struct ItemGameModeModel : IChildModel {
    std::string GetType() const override { return typeView; }

    std::string typeView;
    std::string gameModeName, shortGameModeName;
    int maxScore = 0;
    CardInfoGameMode cardInfoGameMode;
    bool haveSaveProgress = false;  // the saved game is of this mode; the two below are from it
    int currentPlayerScore = 0;
    std::string leagueId;

    StateItemGameModeView stateItemGameModeView = StateItemGameModeView::none;
    std::function<void(const ItemGameModeModel&)> onClickCard;
    Event<> actionUpdateModel;  // after a change of state
};

class ItemGameModeView : public ComponentView, public IChildView {
public:
    static constexpr const char* TemplateId = "idItemGameModeView";
    static void Build(SceneObject& root);

    float GetWidth() const override { return Object().Size().x; }
    void DestroyView() override { Object().Destroy(); }

    // Each of the two fills its own face, then switches the other one off, so one face is up at a
    // time.
    void ShowOpen(const ItemGameModeModel& model) const;
    void ShowCanContinue(const ItemGameModeModel& model) const;

    Ref<Button> btn;

private:
    void BuildOpenFace();
    void BuildContinueFace();

    Ref<SceneObject> goOpen, goCanContinue;
    Ref<Image> _window, iconCardImg, upBorderOpen, downBorderOpen, upBorderContinue, downBorderContinue;
    Ref<Image> _scoreHeart;
    Ref<Label> gameNameText, limitText, typeShortGameText, scoreText, diffText;
    LeagueEmblem _emblem;
};

class ItemGameModePresenter : public BasePresenter<ItemGameModeModel, ItemGameModeView> {
public:
    void SetStateCard(StateItemGameModeView newState);

private:
    void DoSetView() override;

    // The state last applied; a repeat of it is skipped.
    StateItemGameModeView currentStateItemGameModeView = StateItemGameModeView::none;
};

class GameModeParentView : public ListView {};
