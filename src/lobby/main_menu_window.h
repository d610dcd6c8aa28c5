#pragma once

#include "lobby/window_models.h"
#include "ui/dialogs/base_window_view.h"
#include "ui/widgets/presenters.h"

namespace engine {
class Button;
class CanvasGroup;
class Image;
class Label;
}  // namespace engine

// The menu as the lobby has it: the sound level, and the way back. The back key closes it.
class MainMenuWindowView : public BaseWindowView {
public:
    static void Build(SceneObject& root);
    void OnFirstFrame() override { VirtualStart(); }

    virtual Ref<Button> GetBtnForfeit() const { return nullptr; }
    virtual Ref<Button> GetBtnLobby() const { return nullptr; }

    Ref<CanvasGroup> canvasGroup;
    Ref<Button> soundButton, closeButton;
    Ref<Image> soundImage;

protected:
    virtual void VirtualStart();
    // With the sound button as the first of that many rows. Returns the panel.
    SceneObject& BuildMenu(int rows, std::string closeText);
};

// At the table it also has the two ways out of the game.
class WindowMainMenuViewGame : public MainMenuWindowView {
public:
    static void Build(SceneObject& root);

    Ref<Button> GetBtnForfeit() const override { return btnForfeit; }
    Ref<Button> GetBtnLobby() const override { return btnLobby; }

private:
    void VirtualStart() override;

    Ref<Button> btnForfeit, btnLobby;
    Ref<SceneObject> scaleParent;
};

// A text and an OK button.
class WindowInfoView : public BaseWindowView {
public:
    static void Build(SceneObject& root);

    Ref<Label> bodyLabel;
    Ref<Button> okButton;
};

class WindowInfoPresenter : public BasePresenter<InfoWindowModel, WindowInfoView> {
public:
    void Close();

private:
    void DoSetView() override;
};

// The menu over the lobby or the table. The window manager opens and closes it.
class MainMenuWindowPresenter : public BasePresenter<MainMenuWindowModel, MainMenuWindowView> {
public:
    MainMenuWindowPresenter(std::string_view /*version*/, std::string_view /*playFabId*/) {}

    bool IsViewExist() const { return static_cast<bool>(_view); }
    void CloseMenu();
    void ShowInfoWindow(std::string_view text);  // in capitals

private:
    void DoSetView() override;
    void ShowSoundLevel() const;
    void AskToForfeit();
    void Leave(const Callback& action);

    WindowInfoPresenter _infoPresenter;
};
