#pragma once

#include "lobby/item_menu.h"
#include "lobby/window_models.h"
#include "ui/dialogs/base_window_view.h"
#include "ui/widgets/presenters.h"

namespace engine {
class CanvasGroup;
class Image;
class Label;
}  // namespace engine

// The menu as the lobby has it: the sound level, the accounts, and the way back. The back key closes it.
class MainMenuWindowView : public BaseWindowView {
public:
    static void Build(SceneObject& root);
    void OnCreated() override;
    void OnFirstFrame() override { VirtualStart(); }

    void SetFbLogoutButtonInteractable(bool state);
    virtual Ref<Button> GetBtnChallenges() const { return nullptr; }
    virtual Ref<Button> GetBtnForfeit() const { return nullptr; }
    virtual Ref<Button> GetBtnLobby() const { return nullptr; }

    Ref<CanvasGroup> canvasGroup;
    Ref<Button> soundButton, closeButton, fbLoginButton, fbLogoutButton, appleLoginButton, appleLogoutButton;
    Ref<Image> soundImage;

protected:
    virtual void VirtualStart();
    // Returns the column of rows: the sound button, then the two account panels.
    SceneObject& BuildMenu(std::string closeText);

private:
    void ShowAccounts();
    void ArrangeRows();

    Ref<SceneObject> _rows, facebookPanel, applePanel;
};

// At the table it also has the challenges, and the two ways out of the game.
class WindowMainMenuViewGame : public MainMenuWindowView {
public:
    static void Build(SceneObject& root);

    Ref<Button> GetBtnChallenges() const override { return btnChallenges; }
    Ref<Button> GetBtnForfeit() const override { return btnForfeit; }
    Ref<Button> GetBtnLobby() const override { return btnLobby; }

private:
    void VirtualStart() override;

    Ref<Button> btnChallenges, btnForfeit, btnLobby;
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
    MainMenuWindowPresenter(std::string version, std::string playFabId)
        : _version(std::move(version)), _playFabId(std::move(playFabId)) {}

    bool IsViewExist() const { return static_cast<bool>(_view); }
    void CloseMenu();
    void ShowInfoWindow(std::string_view text);  // in capitals
    void ShowChallengeWindow();
    void FbLoginPress();
    void FbLogoutPress();
    void SiwaPress();

private:
    void DoSetView() override;
    void ShowSoundLevel() const;
    void AskToForfeit();
    void Leave(const Callback& action);
    void AfterProbe(Callback action);

    std::string _version, _playFabId;
    ListElementsPresenter<ItemMenuPresenter, ItemMenuModel, ItemMenuView> _itemsPresenter;  // there are none
    WindowInfoPresenter _infoPresenter;
};
