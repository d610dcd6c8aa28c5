/*
 * Describes the challenges dialog to the popup queue: the data that may come with it and the entry
 * that the queue handles. The entry keeps its own copy of the data and reads the close callback
 * from it when the popup is shown or closed.
 */
#pragma once

#include "challenges/screens/classic_goals_popup_controller.h"
#include "ui/dialogs/popup_manager.h"

struct ChallengesUIPopupData : BaseUIPopupData {
    using From = ClassicGoalsPopupController::Source;

    explicit ChallengesUIPopupData(From source = From::MainMenu, Callback onClose = {})
        : Source(source), OnCloseCallback(std::move(onClose)) {}
    static ChallengesUIPopupData MainMenu(Callback onClose) { return ChallengesUIPopupData(From::MainMenu, onClose); }
    static ChallengesUIPopupData InGame(Callback onClose) { return ChallengesUIPopupData(From::InGame, onClose); }

    From Source;
    Callback OnCloseCallback;  // twice, if the queue closes the popup
};

// The challenges dialog as an entry of the popup queue. It needs no data.
class ChallengesPopupController : public BaseUIPopup<ChallengesUIPopupData> {
public:
    using BaseUIPopup::SetPopupData;

    // Answers as of the last CheckIsCanBeShown, which refreshes the flag; before the first check
    // it is false.
    bool IsMainPriority() const override { return _isMainPriority; }
    int GetPriority() const override { return 6; }
    void SetPopupData(const ChallengesUIPopupData* data) override;
    void CheckIsCanBeShown(IUIPopupManager& popupManager) override;
    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;

private:
    // Returns a copy, so a dialog can hold on to the callback after other data has replaced
    // _popupData.
    Callback OnClose() const { return _popupData ? _popupData->OnCloseCallback : Callback(); }

    bool _isMainPriority = false;
    std::optional<ChallengesUIPopupData> _popupData;
};
