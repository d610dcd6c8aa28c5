#pragma once

#include "engine/draw/sprite.h"
#include "engine/motion/tween.h"
#include "ui/widgets/component_view.h"

class GameModeParentView;
class GamePromoParentView;
class ItemDifficultyStatusBlock;
class ItemUnlockProgressBlock;
class PlayerPanelView;
class ScrollRectSnapCs;
namespace engine {
class Button;
class Canvas;
class CanvasGroup;
class Image;
class ScrollView;
}  // namespace engine

// The garden at dusk: a bar along the top, the cards or the leagues in the middle, the buttons along the bottom.
class LobbyView : public ComponentView {
public:
    static constexpr const char* TemplateId = "idLobbyView";
    static void Build(SceneObject& root);
    static void PreparePictures();

    void OnCreated() override;
    void OnLateFrame() override;

    void SetBackgroundSprite(Sprite sprite) const;  // unless it is none
    void SetActiveLeaderBoardPopper(bool active) const;
    // Slide the play button in and out.
    void ShowPlayBtn(bool hideBackButton);
    void ShowBackGameModsBtn(bool showBackButton);
    // One or the other, with the buttons that belong to it.
    void ShowGameModes();
    void ShowDifficulties();
    // With sound, as soon as the splash screen lets it be seen.
    void Enter();

    GameModeParentView& GetGameModeParentView() const { return *_gameModeParentView; }
    GamePromoParentView& GetGamePromoParentView() const { return *_gamePromoParentView; }
    PlayerPanelView& GetPlayerPanelView() const { return *_playerPanelView; }

    Ref<Canvas> canvas;
    Ref<SceneObject> parentForLobby;
    Ref<CanvasGroup> canvasGroup;  // of all that, and of the windows opened in it
    Ref<SceneObject> gameAndPromoBlock, difficultyStatusBlock;
    Ref<::ScrollRectSnapCs> ScrollRectSnapCs;
    Ref<ItemUnlockProgressBlock> _itemUnlockProgressBlock;
    Ref<ItemDifficultyStatusBlock> _itemDifficultyStatusBlock;
    Ref<Button> playBtn, coinBtn, ticketBtn, mainMenuBtn, challengesBtn, widgetBtn, backToGameModsBtn, _freeStoreButton;
    Ref<SceneObject> seasonsButtonHolder, leaderBoardPopperObject, subscriptionStatusHolder;

private:
    void BuildBackground();
    void BuildCardRow();
    void BuildTopBar();
    void BuildGemCounter(SceneObject& bar);
    void BuildButtons();
    void Arrange();
    void ShowButtonsOfGameModes(bool shown);
    void PopUpCards() const;
    void SlidePlayPanel(float y);
    Routine EnterRoutine();

    Ref<Image> _backgoundImage;
    Ref<SceneObject> _sides;  // for what keeps its distance to the screen's sides
    Ref<SceneObject> _topBar, _promoTile, backPlayBtn;
    Ref<ScrollView> scrollRect;
    Ref<GameModeParentView> _gameModeParentView;
    Ref<GamePromoParentView> _gamePromoParentView;
    Ref<PlayerPanelView> _playerPanelView;
    Tween tMove;
    float _arrangedFor = 0;  // that width
};
