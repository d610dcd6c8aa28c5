#pragma once

#include "engine/draw/sprite.h"
#include "engine/motion/tween.h"
#include "foundation/core/sender.h"
#include "foundation/core/singletons.h"
#include "table/card_2d_registry.h"
#include "table/round_and_game_timer.h"

class CardContainer2D;
class UserHand2D;
class CardData;
struct CardPlayedEventArgs;
struct EventArgs;
struct GameEndEventArgs;
class ISceneManager;
class IStatisticsManager;
class IUserInfo;
class IWindowManager;
class TutorialManager;
namespace engine {
class Camera;
class Canvas;
class Image;
}  // namespace engine

// The root of the game scene. A game also runs without one, and with any of its references empty.
class GameHeartsManager : public Singleton<GameHeartsManager> {
public:
    // Null without a root, and until the scene is bound to the application.
    static TutorialManager* Tutorial();
    static bool IsTutorialGame();

    // Binds the scene to the application. The game has been built by then.
    void Initialize(IWindowManager& windowManager, ISceneManager& sceneManager, IUserInfo& userInfo,
                    TutorialManager& tutorialManager, IStatisticsManager& statisticsManager);

    void OnActivated() override;
    void OnDeactivated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnPauseChanged(bool paused) override { isPaused = paused; }
    void OnFocusChanged(bool focused) override { isPaused = !focused; }

    // Hiding the button counts as opening the menu, except in the tutorial, which has neither. It isn't shown
    // while the menu is open.
    void SetActiveMenuBtn(bool show);
    // A second from now, the back key opens and closes the menu.
    void SetAndroidBackButton();
    void ToggleMainMenu();
    // Dismisses every dialog, and closes the menu.
    void ClosePopUpsModals();
    // Darkens the table, or lights it again; the hand lies under the shade unless it is lifted.
    void SetFadeBackImage(bool isFade, bool isFast);

    // Ways out of the scene. Like the menu, they do nothing until it is bound.
    void ShowLobby();
    void RestartGame();
    void ForfeitGame();
    void HardGoLobby();
    // For developers: ends the game as it stands.
    void HardVeryBadEndGame();
    void TestModalExp();  // the experience window, also on the key U in debug mode

    // The picture for a new card; none where the cards are not shown.
    Ref<Card2D> GetCard2D() { return allCard2D.Make(card2DTemplate, Object()); }
    Ref<Card2D> GetCard2dByCardData(const CardData& cardData) const;
    Ref<Card2D> GetCard2dByID(std::string_view id) const { return allCard2D.Find(id); }
    const std::vector<Ref<Card2D>>& GetAllCard2D() const { return allCard2D.All(); }

    int GetExpRewardByPlace(int place) const;       // 0 until the scene is bound
    std::vector<int> GetGameplayExpReward() const;  // by place; empty until then

    Ref<Camera> GetMainCamera() const { return mainCamera; }
    Ref<SceneObject> GetParentForDragCard2d() const { return parentForDragCard2d; }
    Ref<TutorialManager> GetTutorialManager() const { return tutorialManager; }
    bool IsGameStartedAsTutorial() const { return _isGameStartedAsTutorial; }
    bool isPassActiveState() const { return _isPassActiveState; }

    // Set by the scene.
    Ref<Camera> mainCamera;
    Ref<Canvas> canvas2D;
    Ref<CanvasGroup> canvasGroupAll2d;
    Ref<UserHand2D> userHand2D;
    Ref<CardContainer2D> defaultCardContainer2D;  // where a new card starts
    Ref<SceneObject> parentForDragCard2d;
    std::string card2DTemplate;
    Ref<Image> hardBlackScreen;
    Ref<SceneObject> menuBtn;
    std::vector<Sprite> avatars, backFrame;  // by seat
    Sprite backScoreHearts, backScoreSpades;

    // Set by Initialize.
    Ref<IUserInfo> userInfo;
    Ref<IWindowManager> windowManager;
    Ref<ISceneManager> sceneManager;
    Ref<TutorialManager> tutorialManager;
    Ref<IStatisticsManager> statisticsManager;

    // The game's state on top, as of this frame.
    bool isGameActiveState = false, isRoundActiveState = false, isDealActiveState = false;
    bool isTrickActiveState = false, isPlayActiveState = false;
    Event<bool> ActiveIsPassActiveState;
    bool isUserStepMove = false;  // a seat has been asked for a card, and none has been played since

    Event<> actionUpdate;  // at the start of every frame
    RoundAndGameTimer roundAndGameTimer;
    int AIDifficultyInfo = 1;
    bool mainMenuIsOpen = false;  // holds the game

private:
    void MirrorGameState();
    void OnCardPlayed(Sender, const CardPlayedEventArgs&);
    void OnPlayerSwitchToPlay(Sender, const EventArgs&);
    void OnGameEndScoresSet(Sender, const GameEndEventArgs& args);
    void MarkTutorialPass(bool isPassing) const;
    void SendForfeitStatistic();

    Card2DRegistry allCard2D;
    Tween fadeTween;
    bool _isPassActiveState = false, _isGameStartedAsTutorial = false;
    bool isPaused = false;
};
