/*
 * Offers the challenges dialog to the popup queue and opens it when the queue asks. The check sets
 * the priority and joins the wait list; ShowPopup runs later and looks at the tutorial and the
 * application's state afresh, because both may have changed while the popup waited.
 */
#include "challenges/challenges_popup_controller.h"

#include "challenges/screens/challenges_dialog.h"
#include "foundation/core/app_controller.h"
#include "foundation/util/extensions.h"
#include "tutorial/ftue_manager.h"

using Source = ClassicGoalsPopupController::Source;

void ChallengesPopupController::SetPopupData(const ChallengesUIPopupData* data) {
    // Null drops the former data, and with it the former close callback.
    _popupData = data ? std::optional(*data) : std::nullopt;
}

void ChallengesPopupController::CheckIsCanBeShown(IUIPopupManager& popupManager) {
    _isMainPriority = FtueManager::IsFtueNow();
    if (ChallengesDialog::ShouldShow()) popupManager.SetPopupWaitList(this);
}

std::shared_ptr<WaitObject> ChallengesPopupController::ShowPopup() {
    const Callback onClose = OnClose();
    const bool lobbyLeadsOn =
        FtueManager::IsFtueNow() && !FtueManager::NeedEnterName() && FtueManager::NeedShowStepNewGame();
    Ref<ChallengesDialog> dialog;
    // The lobby goes on with the tutorial, so no dialog opens: the close callback runs at once and
    // the wait object is made for a null dialog.
    if (lobbyLeadsOn) {
        EventExtensions::SafeInvoke(onClose);
    } else if (AppController::State() == AppController::ApplicationState::GameInProgress) {
        dialog = ChallengesDialog::Show(Source::InGame, onClose);
    } else {
        dialog = ChallengesDialog::Show(Source::MainMenu, [onClose] {
            ChallengesDialog::ReturnToLobby();
            EventExtensions::SafeInvoke(onClose);
        });
    }
    return WaitForDialogResult::For(dialog);
}

void ChallengesPopupController::ClosePopup() {
    ChallengesDialog::ForceClose();
    EventExtensions::SafeInvoke(OnClose());
}
