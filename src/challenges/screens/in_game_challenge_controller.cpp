/*
 * Shows the current challenge in the table's top right corner as one of four views, one for each
 * state it handles. Build makes all four and hides them. Notifications and a check in each frame
 * lead to LoadChallenge, which picks the view by state, and ShowChallengeObject swaps it in. Apart
 * from that, the table's HUD event fades the whole widget in and out through SetShown.
 */
#include "challenges/screens/in_game_challenge_controller.h"

#include "challenges/challenge_manager.h"
#include "challenges/screens/challenge_pieces.h"
#include "challenges/screens/challenges_dialog.h"
#include "challenges/screens/completed_challenge.h"
#include "challenges/screens/in_progress_challenge.h"
#include "challenges/screens/recharging_challenge.h"
#include "engagement/ads/banner_invoker.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/notification_manager.h"
#include "table/hearts_game_events.h"

using namespace house;

namespace {

constexpr float kMargin = 28, kFadeSeconds = 0.2f;

}  // namespace

InGameChallengeController& InGameChallengeController::AddTo(SceneObject& screen) {
    SceneObject& area = AddBox(AddSafeArea(screen), "UnderBanner");
    area.Add<BannerInvoker>().useCustomSpacing = false;
    return *SceneObject::Build("Challenge", area, Build).Get<InGameChallengeController>();
}

void InGameChallengeController::Build(SceneObject& root) {
    using challenge_widget::kSize;
    // Placed by its centre: with a size of 520 by 128 and a margin of 28, that is 288 left of the
    // corner and 92 below it, so both outer edges keep the margin.
    auto& widget =
        root.Place(kSize, -kSize / 2 - Vec2(kMargin, kMargin), anchor::TopRight).Add<InGameChallengeController>();
    widget._group = root.Add<CanvasGroup>();
    widget._group->alpha = 0;
    // This flag also records whether the widget is shown: SetShown compares with it, so it has to
    // start out matching the alpha of 0.
    widget._group->takesTouches = false;
    widget.fadePanelRect = AddNightPanel(root, {kSize}).Object();

    const auto addView = [&](std::string name, const SceneObject::Builder& build) {
        SceneObject& view = AddBox(*widget.fadePanelRect, std::move(name));
        build(view);
        // Hidden only after it is built; ShowChallengeObject later turns on the one that fits.
        view.SetActive(false);
        return view.Get<ChallengeController>();
    };
    widget.rechargingChallenge = addView("Charging", RechargingChallenge::BuildInWidget);
    widget.availableChallenge = addView("Available", AvailableChallenge::BuildInWidget);
    widget.inProgressChallenge = addView("Started", InProgressChallenge::BuildInWidget);
    widget.completedChallenge = addView("Completed", CompletedChallenge::BuildInWidget);
}

void InGameChallengeController::OnCreated() {
    if (const auto manager = ChallengeManager::Instance()) challenge = manager->ActiveChallenge();
    LoadChallenge();

    NotificationManager::AddObserver(ChallengeManager::ChallengeCreatedNotification, this, [this](const auto& created) {
        challenge = created.template Data<ActiveChallenge*>();
        LoadChallenge();
    });
    NotificationManager::AddObserver(ChallengeManager::ChallengeUpdatedNotification, this, [this](const auto& updated) {
        // Updates of challenges other than the one on display are ignored.
        if (updated.sender == challenge.Get()) LoadChallenge();
    });
    NotificationManager::AddObserver(ChallengeManager::ChallengeChargeCompletedNotification, this, [](const auto&) {
        if (!ChallengesDialog::IsShowing()) SoundManager::PlaySound("ChallengeReplenish");  // else its card does
    });
    Hearts::NotificationManager::AddObserverToEvent(HeartsGameEvents::OnHUDCheck, this,
                                                    &InGameChallengeController::OnHUDCheck);
}

// A start isn't announced.
void InGameChallengeController::OnFrame() {
    // No challenge counts as no state, so one that disappears is noticed too. LoadChallenge brings
    // both sides into line, which keeps this from loading again in each frame.
    if (_shownState != (challenge ? std::optional(challenge->state) : std::nullopt)) LoadChallenge();
}

void InGameChallengeController::LoadChallenge() {
    _shownState.reset();
    if (!challenge) return ShowChallengeObject(nullptr);
    // Comes before the state is read, so that a change it makes shows at once.
    challenge->StartCharging();
    _shownState = challenge->state;
    switch (challenge->state) {
        case ChallengeState::Charging: return ShowChallengeObject(rechargingChallenge);
        case ChallengeState::Available: return ShowChallengeObject(availableChallenge);
        case ChallengeState::Started: return ShowChallengeObject(inProgressChallenge);
        case ChallengeState::Completed: return ShowChallengeObject(completedChallenge);
        // The state has been noted above, so OnFrame doesn't try again until it changes.
        default: return ShowChallengeObject(nullptr);
    }
}

void InGameChallengeController::ShowChallengeObject(Ref<ChallengeController> view) {
    // Decided before the loop below changes which view is active. A view that was already up, or a
    // widget that is hidden, gets no pop.
    const bool isNews = view && !view->Object().ActiveSelf() && _group->takesTouches;
    fadePanelRect->SetActive(bool(view));
    for (const auto& each : {inProgressChallenge, completedChallenge, rechargingChallenge, availableChallenge})
        each->Object().SetActive(each == view);
    if (view) view->SetChallenge(challenge);
    if (!isNews) return;
    fadePanelRect->SetScale(0.86f);
    Tween::Scale(fadePanelRect, 1, 0.28f).With(Ease::OutBack);
}

void InGameChallengeController::OnHUDCheck(Sender, const HUDEventArgs& args) { SetShown(args.ShouldShowHUDUI); }

void InGameChallengeController::SetShown(bool shown) {
    // Stores the new value and compares the old one, so a repeated HUD event doesn't restart the
    // fade.
    if (std::exchange(_group->takesTouches, shown) == shown) return;
    // A fade still under way would pull the alpha the other way.
    _fading.Kill();
    _fading = Tween::Fade(_group, shown ? 1 : 0, kFadeSeconds);
}
