#pragma once

#include "tutorial/ftue_object_selected.h"
#include "ui/widgets/presenters.h"

struct ItemGameModeModel;
struct ItemPromoModel;
struct LobbyModel;
class LobbyView;
struct Notification;
class OneMedalInProgress;
class TutorialManager;

// The screen between games. The latest one is WindowManager::LobbyPresenter; it outlives its view, and all that is
// public here may still be called then.
class LobbyPresenter : public BasePresenter<LobbyModel, LobbyView>, public IFTUESelected {
public:
    LobbyPresenter();
    ~LobbyPresenter() override;

    void HidePlayButton();
    // Not over the leagues, nor while a new player is being guided. The menu and the popups ask again at their end.
    void ShowPlayButton();
    void SetAndroidBackBtn();
    void SetInteractableView(bool on);
    Ref<OneMedalInProgress> GetNextMedalInProgress() const;
    TutorialManager& GetTutorialManager() const;

    // The challenges have closed: the guided steps go on, if it is the lobby's turn.
    void FtueBlockAfterChallenges();
    void SetFtueStep(TypeFtueTextBlock typeFtueTextBlock, Callback actionComplete) override;
    Ref<SceneObject> GetObjectForSelected() const override;
    Ref<Button> GetBtnOnSelectedObj() const override;

private:
    struct Children;

    void DoSetView() override;
    void OnSetup() override;
    void OnViewDestroy() override;
    void WireButtons();
    void CreateGameModeBlock();
    void CreatePromoBlock();
    void CreatePlayerWidget();
    void SetBackground();
    void UpdateSubscriptionCard();
    void UpdateGameModeBlock();
    void CheckOpenPopaps();
    void RunFtueStep();

    void OpenGameAndPromoBlock();
    void OpenDifficultyStatusBlock();
    void OnClickCard(const ItemGameModeModel& card);
    static void OnClickCard(const ItemPromoModel& card);
    void OnClickPlayBtn();
    bool HaveOtherSaveGame(const ItemGameModeModel& card) const;
    void StartGame(bool needOpenConfirmWindow, bool isNewGame, const ItemGameModeModel& card, bool playFromBtnPlay);
    void AskToDiscardSavedGame();
    void LoadGameScene();

    void OnClickMainMenuBtn();
    void OnClickChallengesBtn();
    void OnClickFreeStoreButton();
    void OpenIAPStore();
    void ShowInfoWindow(std::string_view text);
    static void DoAndroidBackBtn();

    static void LeagueProgressUpdated(const Notification& notification);
    void OpenWindowWhenLeagueUp(const Notification& notification);
    void ShowIntroPopup();

    std::unique_ptr<Children> _children;
    bool _leaving = false;  // for the table
};
