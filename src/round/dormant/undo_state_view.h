#pragma once

#include "round/screens/offer_texts.h"
#include "round/screens/round_screen_view.h"

// A button whose fly-out takes the game back to the human's previous turn. It closes itself; nothing opens it.
class UndoStateView : public RoundScreenView {
public:
    static void Build(SceneObject& root);

    void OnCreated() override;
    void Initialize() override;
    void SetSortOrder(int sortOrder) override;
    Routine OnExit(StateMachineCommandArgs args) override;

    void UpdateUndoButtonTexts(int currentAmount) const { _texts.Show(currentAmount); }

private:
    void OnPlayerSwitchToPlay(Sender, const EventArgs&) { SetUndoUIActive(); }
    void OnCardPlayed(Sender, const CardPlayedEventArgs& args);

    static int GetTouchCount();
    bool TakesTap() const;
    void OnUndoButtonClicked();
    void OnUndoBackgroundClicked();
    void OnUndoFlyoutClicked();
    void OnExitUndoActivated();
    void EnableUndoBackground();
    void DisableUndoBackground();
    void SetUndoUIActive() { RemoveGroup(eUIViewGroup::Undo); }
    Routine SetUndoUIActiveFunc();

    Ref<Button> undoButton, undoFlyout, undoBackground;
    OfferTexts _texts;
    bool _isRewinding = false;
};
