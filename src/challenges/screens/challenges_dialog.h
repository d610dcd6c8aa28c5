#pragma once

#include "challenges/screens/classic_goals_popup_controller.h"
#include "tutorial/ftue_object_selected.h"
#include "ui/dialogs/presentable_canvas.h"

// The player's challenge, in the lobby or over a game, which then waits. There is one such dialog at most.
class ChallengesDialog : public PresentableCanvas, public IFTUESelected {
public:
    using From = ClassicGoalsPopupController::Source;

    static constexpr const char* kTemplate = "Prefabs/Challenges/ChallengesDialog";
    static inline Global<int> displayCount;  // in this run

    // While one is open, no other opens: the result is none, and the handler runs at once.
    static Ref<ChallengesDialog> Show(From source, Callback completionHandler);
    static Ref<ChallengesDialog> Show(const std::string& path, From source, Callback completionHandler);
    static void ForceClose();
    // `handler` runs after the dialog's own; at once, if none is open.
    static void ForceDismiss(Callback handler);

    static bool IsShowing() { return bool(*sharedDialog); }
    static bool HasBeenDisplayed() { return *displayCount > 0; }
    static bool IsGameOver() { return IsFirstTimeGameOver(); }
    static bool IsFirstTimeGameOver();
    // By itself, when the player comes to the lobby.
    static bool ShouldShow();
    // What follows the dialog in the lobby: there, the first-time steps go on.
    static void ReturnToLobby();

    static void Build(SceneObject& root);

    From Source() const { return _classicGoalsPopupController->source; }
    void OnCreated() override;
    void Dismiss() override;
    void CloseDialog() override;
    // Adds to the completion handler, or takes its place.
    void Then(Callback action);
    void HardSetAction(Callback action);

    // First-time highlights: of what a card has put into the two fields below, and of the close button.
    void SetFtueStep(TypeFtueTextBlock type, Callback action) override;
    void SetFtueStepAfterFinish(TypeFtueTextBlock type, Callback action);
    Ref<SceneObject> GetObjectForSelected() const override { return rtForFTUESelected; }
    Ref<Button> GetBtnOnSelectedObj() const override { return btnForFTUESelected; }
    Ref<Button> GetBtnClose() const;
    void CheckForShowOnBoarding();

    bool CanDismiss = true;
    bool onBoardingState = false;
    Ref<SceneObject> rtForFTUESelected;
    Ref<Button> btnForFTUESelected;
    Ref<FtueObjectSelected> ftueObjectSelected1;

private:
    void SetAndroidBackBtn();
    Ref<FtueObjectSelected> NewHighlight();

    static inline Global<Ref<ChallengesDialog>> sharedDialog, lastChallengesDialog;

    Ref<ClassicGoalsPopupController> _classicGoalsPopupController;
    Ref<FtueObjectSelected> _closeHighlight;
};
