#pragma once

#include <typeindex>

#include "engine/core.h"

struct BaseUIPopupData;
class GoalsSystemManager;
class IPowerupManager;
class ISceneManager;
class IStatisticsManager;
class IUIPopup;
class IUIPopupManager;
class IUserInfo;
struct LobbyModel;
class LobbyPresenter;
class LoginScreenDialog;
struct MainMenuWindowModel;
class MainMenuWindowPresenter;
class NetCheckerManager;
class TutorialManager;

// The way to the screens that lie outside the table's screen machine.
class IWindowManager {
public:
    virtual ~IWindowManager() = default;

    virtual bool IsMainMenuOpened() const = 0;
    // The caller gives the template, the parent and the close callback. Does nothing while the menu is open.
    virtual void ShowMainMenu(std::shared_ptr<MainMenuWindowModel> model) = 0;
    virtual void CloseMainMenu() = 0;
    // Once the lobby's scene has loaded.
    virtual void ShowLobby() = 0;
    // Queues the popup that is registered for the data's class. Throws std::out_of_range if there is none.
    virtual void ShowPopup(const BaseUIPopupData& data) = 0;
    virtual void HideSplashScreen() = 0;
    // Both lead to the lobby; a forfeit discards the saved game.
    virtual void ForfeitGame() = 0;
    virtual void HardGoLobby() = 0;
    virtual void CheckAndStartShowPopupsAfterEnteredInLobby() = 0;
    virtual TutorialManager& GetTutorialManager() const = 0;

    // While the game and its saved form are still there.
    Event<> GameForfeited;
};

class WindowManager : public IWindowManager, public Trackable {
public:
    static inline Global<Ref<::LobbyPresenter>> LobbyPresenter;

    WindowManager();
    ~WindowManager() override;

    void Initialize(ISceneManager& sceneManager, IUIPopupManager& popupManager, IPowerupManager& powerupManager,
                    IUserInfo& userInfo, GoalsSystemManager& goalsSystemManager, TutorialManager& tutorialManager,
                    NetCheckerManager& netCheckerManager, IStatisticsManager& statisticsManager);

    bool IsMainMenuOpened() const override;
    void ShowMainMenu(std::shared_ptr<MainMenuWindowModel> model) override;
    void CloseMainMenu() override;

    void ShowLobby() override;
    void ForfeitGame() override;
    void HardGoLobby() override;

    void ShowPopup(const BaseUIPopupData& data) override;
    // The popup for the data's class, with the data handed to it.
    IUIPopup& PreparePopup(const BaseUIPopupData& data);
    void CheckAndStartShowPopupsAfterEnteredInLobby() override;

    void ShowSplashScreen();
    void HideSplashScreen() override;
    void ShowLoginScreenDialog(Callback guestLogin, Callback appleLogin, Callback facebookLogin);
    void HideLoginScreenDialog();
    void ShowLoadProfileDialog();

    TutorialManager& GetTutorialManager() const override { return *_tutorialManager; }

    bool havePlayFabManagerData = false;  // since the first login

private:
    void RegisterPopups(IPowerupManager& powerupManager);
    template <class Data, class Popup, class... Args>
    void RegisterPopup(Args&... args);
    std::shared_ptr<LobbyModel> GetLobbyModel();
    void GoToLobby();

    std::shared_ptr<::LobbyPresenter> _lobbyPresenter;
    std::shared_ptr<MainMenuWindowPresenter> _mainMenuWindowPresenter;
    Ref<ISceneManager> _sceneManager;
    Ref<IUIPopupManager> _popupManager;
    Ref<IUserInfo> _userInfo;
    Ref<TutorialManager> _tutorialManager;
    Ref<GoalsSystemManager> _goalsSystemManager;
    Ref<IStatisticsManager> _statisticsManager;
    Ref<NetCheckerManager> _netCheckerManager;
    Ref<LoginScreenDialog> _loginScreenDialog;
    std::vector<std::pair<std::type_index, Ref<IUIPopup>>> _popupsByUIPopupData;  // in the order of asking
    std::vector<std::shared_ptr<IUIPopup>> _ownPopups;
};
