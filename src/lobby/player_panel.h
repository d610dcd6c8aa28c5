/*
 * Declares the lobby's player tile and a presenter for it. The view fetches its own data, while
 * the presenter pushes the name from its model through SetPlayerName.
 */
#pragma once

#include "ui/house/pieces.h"
#include "ui/widgets/presenters.h"

namespace engine {
class Button;
}

// DoSetView passes on only the name; the level and the bar on the panel come from LevelManager.
struct PlayerPanelModel {
    std::string PlayerName;
    int CurrentLevel = 1, CurrentExp = 0, MaxExp = 0;
};

// Portrait, name, level and experience. It keeps the last three up to date by itself.
class PlayerPanelView : public ComponentView {
public:
    static PlayerPanelView& AddTo(SceneObject& parent, const house::Box& box);

    void OnCreated() override;
    void OnActivated() override;
    void OnDeactivated() override;
    void OnFirstFrame() override;
    void SetPlayerName(std::string_view value) const;
    // Can be const because it changes the widgets behind the Refs, not the Refs.
    void UpdateView() const;

    Ref<Image> AvatarIcon, AvatarBorder;
    Ref<Button> WidgetButton;  // the whole panel

private:
    void ShowProfile();

    Ref<Label> PlayerNameText, LevelText;
    Ref<Image> LevelProgressBar;
};

class PlayerPanelPresenter : public BasePresenter<PlayerPanelModel, PlayerPanelView> {
public:
    void OpenProfileWindow() {}

private:
    void DoSetView() override { _view->SetPlayerName(_model->PlayerName); }
};
