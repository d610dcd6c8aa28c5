/*
 * Opens and closes the one challenge dialog and points a new player to its buttons. Show loads the
 * template, OnCreated claims sharedDialog, and Show then hands over the handler and the source
 * before the dialog animates in. CloseDialog starts the animated way out, while Dismiss ends the
 * dialog and frees sharedDialog for the next. Callers who want to act after the dialog add to its
 * completion handler with Then.
 */
#include "challenges/screens/challenges_dialog.h"

#include "challenges/breadcrumb_controller.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/challenge_pieces.h"
#include "engagement/ads/rewarded_ads_attemptable_dialog.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/window_manager.h"
#include "foundation/util/extensions.h"
#include "lobby/lobby_presenter.h"
#include "table/game_hearts_manager.h"
#include "tutorial/ftue_manager.h"
#include "ui/house/house.h"

namespace {

const Template dialogTemplate(ChallengesDialog::kTemplate, ChallengesDialog::Build);

}  // namespace

void ChallengesDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<ChallengesDialog>();
    house::DialogPanel panel(root, challenge_card::kPanelSize);
    panel.Ribbon("CHALLENGE");
    dialog._classicGoalsPopupController = panel.Object().Add<ClassicGoalsPopupController>();
    dialog._classicGoalsPopupController->challengesPanel = house::AddBox(panel.Object(), "Challenges");
    panel.CloseButton().onClick.Add(&dialog, &ChallengesDialog::CloseDialog);
}

Ref<ChallengesDialog> ChallengesDialog::Show(From source, Callback completionHandler) {
    return Show(kTemplate, source, std::move(completionHandler));
}

Ref<ChallengesDialog> ChallengesDialog::Show(const std::string& path, From source, Callback completionHandler) {
    // Counts calls, also those that open nothing.
    ++*displayCount;
    // A dialog on its way out is ended at once to make room. Its handler may open another, or
    // CanDismiss may hold it back, so IsShowing is asked again below.
    if (IsShowing() && (*sharedDialog)->IsClosing()) ForceClose();
    const Ref<ChallengesDialog> dialog = IsShowing() ? nullptr : LoadTemplate<ChallengesDialog>(path);
    if (!dialog) {
        EventExtensions::SafeInvoke(completionHandler);
        return nullptr;
    }
    lastChallengesDialog = dialog;
    dialog->completionHandler = std::move(completionHandler);
    dialog->_classicGoalsPopupController->source = source;
    dialog->AnimateIn();
    dialog->SetAndroidBackBtn();
    SoundManager::PlaySound("DialogOpen");
    return dialog;
}

void ChallengesDialog::OnCreated() {
    // A second instance removes itself and leaves sharedDialog with the first.
    if (IsShowing()) return Object().Destroy();
    sharedDialog = this;
    if (const auto badges = BreadcrumbController::OfApplication()) badges->ClearTrackingAvailableBreadcrumbs();
    PresentableCanvas::OnCreated();
}

void ChallengesDialog::SetAndroidBackBtn() {
    // Off for as long as the dialog is up; Dismiss turns it on again.
    if (const auto table = GameHeartsManager::Instance()) table->SetActiveMenuBtn(false);
    TakeBackKey([this] {
        // In the first-time steps the key does nothing. Otherwise it goes straight to Dismiss,
        // without CloseDialog's sound and animation.
        if (FtueManager::IsFtueNow()) return;
        Log::Info("AndroidBackButton In challengdialog");
        Dismiss();
    });
}

bool ChallengesDialog::IsFirstTimeGameOver() { return FtueManager::IsFtueNow(); }

bool ChallengesDialog::ShouldShow() {
    const auto manager = ChallengeManager::Instance();
    // Shown for the first time in this run, for a challenge that waits to be collected, or in the
    // first-time steps. Without a manager, the other two reasons still count.
    return !HasBeenDisplayed() || (manager && manager->HasCollectableChallenges()) || FtueManager::IsFtueNow();
}

// Closing.

void ChallengesDialog::CloseDialog() {
    if (IsClosing()) return;
    SoundManager::PlaySound("DialogClose");
    RewardedAdsAttemptableDialog::Dispose();
    AnimateOut();
}

void ChallengesDialog::Dismiss() {
    if (!CanDismiss || !IsAlive()) return;
    // If the dialog is already closing, CloseDialog has done this.
    if (!IsClosing()) RewardedAdsAttemptableDialog::Dispose();
    sharedDialog = nullptr;  // the handler may open the next
    PresentableCanvas::Dismiss();
    const auto table = GameHeartsManager::Instance();
    // If the handler has opened another dialog, that one needs the button to stay off.
    if (table && !IsShowing()) table->SetActiveMenuBtn(true);
}

void ChallengesDialog::ForceClose() {
    if (IsShowing()) (*sharedDialog)->Dismiss();
}

void ChallengesDialog::ForceDismiss(Callback handler) {
    // Otherwise the handler is attached before closing, as closing is what runs it. If CanDismiss
    // is off, the dialog stays and the handler waits with it.
    if (!IsShowing()) return EventExtensions::SafeInvoke(handler);
    (*sharedDialog)->Then(std::move(handler));
    ForceClose();
}

void ChallengesDialog::Then(Callback action) {
    // Calls add up in order: after Then(a) and Then(b), the dialog's own handler runs first, then
    // a, then b.
    completionHandler = [before = std::move(completionHandler), action = std::move(action)] {
        EventExtensions::SafeInvoke(before);
        EventExtensions::SafeInvoke(action);
    };
}

void ChallengesDialog::HardSetAction(Callback action) {
    // Reaches the dialog that Show opened last, even when sharedDialog has been cleared. Whatever
    // Then had added is dropped.
    if (*lastChallengesDialog) (*lastChallengesDialog)->completionHandler = std::move(action);
}

void ChallengesDialog::ReturnToLobby() {
    if (const Ref<LobbyPresenter> lobby = *WindowManager::LobbyPresenter) lobby->FtueBlockAfterChallenges();
}

// The first-time steps.

// An earlier highlight may have lost its button with the view that it was on, and would never end.
Ref<FtueObjectSelected> ChallengesDialog::NewHighlight() {
    if (ftueObjectSelected1) ftueObjectSelected1->Object().Destroy();
    return TemplateRegistry::GetNewObjectByType<FtueObjectSelected>(FtueObjectSelected::TemplateId);
}

void ChallengesDialog::SetFtueStep(TypeFtueTextBlock type, Callback action) {
    // The caller must have filled btnForFTUESelected, which is dereferenced here.
    ftueObjectSelected1 = NewHighlight();
    ftueObjectSelected1->Setup(type, Object(), rtForFTUESelected, btnForFTUESelected, btnForFTUESelected->Object(),
                               {150, 0}, std::move(action), 1);
}

// The recharge that has ended and the challenge that has begun both ask for it.
void ChallengesDialog::SetFtueStepAfterFinish(TypeFtueTextBlock type, Callback action) {
    const Ref<Button> close = GetBtnClose();
    // The first request wins. The highlight has a field of its own, so a later NewHighlight
    // doesn't destroy it.
    if (_closeHighlight || !close) return;
    _closeHighlight = NewHighlight();
    _closeHighlight->Setup(type, Object(), nullptr, close, close->Object(), {}, std::move(action), 1);
}

Ref<Button> ChallengesDialog::GetBtnClose() const {
    // Found by name; if there is no such object, the highlight is left out.
    const Ref<SceneObject> object = Object().FindChild("CloseButton");
    return object ? object->Get<Button>() : nullptr;
}

void ChallengesDialog::CheckForShowOnBoarding() {
    Object().Get<Animator>()->SetBool("Trig-OnBoardingPlayerName", !onBoardingState);
}
