/*
 * Shows a finished challenge on the card or at the table and turns a tap on its button into a
 * celebration. StartCollectChallenge checks the connection, and Celebrate picks one of three ways:
 * a gem, the medal in the lobby's popup queue, or the medal over the game. Each way uses the
 * callback from CollectAnimationCompleted, which is what hands the challenge in. Until that runs,
 * _beingCollected keeps further taps from starting another celebration.
 */
#include "challenges/screens/completed_challenge.h"

#include "analytics/analytics_data.h"
#include "analytics/ftue_analytics.h"
#include "challenges/challenge_manager.h"
#include "challenges/challenges_popup_controller.h"
#include "challenges/screens/challenge_pieces.h"
#include "challenges/screens/challenges_dialog.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/window_manager.h"
#include "foundation/util/event_names.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/window_difficulty_unlock.h"
#include "lobby/lobby_presenter.h"
#include "lobby/medals/medal_animations.h"
#include "store/collect_reward_popup_controller.h"
#include "tutorial/ftue_manager.h"

using namespace house;

namespace {

constexpr int kGemsInTopLeague = 1;

template <class Popup, class Data>
std::shared_ptr<IUIPopup> PopupWith(const Data& data) {
    const std::shared_ptr<IUIPopup> popup = std::make_shared<Popup>();
    popup->SetPopupData(data);
    return popup;
}

void SendFtueAnalyticsSourceCollectedMedal(Sender sender) {
    using Step = FtueStatisticEventNameHolder;
    NotificationManager::PostNotification(sender, StatisticEventsHolder::FtueStepNotification,
                                          FtueAnalyticData{0, Step::SourceCollectedMedal, Step::Common});
}

void Twinkle(SceneObject& parent, const Box& box, float seconds) {
    SceneObject& sparkle = AddPicture(parent, "sparkle", box, Color::Hex(0xFFF6D0)).Object();
    Tween::Scale(sparkle, 0.5f, seconds).With(Ease::InOutSine).Forever(Loop::ThereAndBack).InRealTime();
}

}  // namespace

void CompletedChallenge::BuildOnCard(SceneObject& root) {
    using namespace challenge_card;
    auto& view = root.Add<CompletedChallenge>();
    Begin(view);
    SceneObject& moon = AddRewardWindow(view, "window_noon");
    Twinkle(moon, {{64, 64}, {-132, 104}}, 0.7f);
    // The different pace keeps the sparkles out of step: there and back takes 1.4 and 1.8 seconds,
    // so they meet again only after 12.6.
    Twinkle(moon, {{44, 44}, {136, -52}}, 0.9f);
    AddProgressPage(view, "challenge_done");

    StockButton& collect = AddButton(AddButtonRow(view), ButtonKind::Go, "COLLECT", {{500, kButton}}).Sparkling();
    view._buttonRewardImage = collect.SetIcon("medal", {76, 88});
    view.btn = collect;
    collect.onClick.Add(&view, &CompletedChallenge::StartCollectChallenge);
}

void CompletedChallenge::BuildInWidget(SceneObject& root) {
    auto& view = root.Add<CompletedChallenge>();
    challenge_widget::AddProgress(view);
    view.btn = challenge_widget::AddAction(view, ButtonKind::Go, "COLLECT").Sparkling();
    view.btn->onClick.Add(&view, &CompletedChallenge::StartCollectChallenge);
}

void CompletedChallenge::LoadChallenge() { ShowProgress(); }

void CompletedChallenge::OnFirstFrame() {
    ChallengeController::OnFirstFrame();
    // The highlight belongs to the dialog, so the widget at the table does without it.
    if (Dialog() && FtueManager::NeedSelectedTakeReward()) PointAtCollectButton();
}

void CompletedChallenge::PointAtCollectButton() {
    if (const Ref<LobbyPresenter> lobby = *WindowManager::LobbyPresenter) lobby->SetInteractableView(false);
    const Ref<ChallengesDialog> dialog = Dialog();
    // SetFtueStep reads both fields, so they are set before the call.
    dialog->btnForFTUESelected = btn;
    dialog->rtForFTUESelected = Object();
    dialog->SetFtueStep(TypeFtueTextBlock::getMedal, FtueAnalytics::Send_lobby_medal_collect);
}

void CompletedChallenge::StartCollectChallenge() {
    // The highlight would hear of the tap next, but by then it has gone with the dialog.
    if (Dialog() && Dialog()->ftueObjectSelected1) Dialog()->ftueObjectSelected1->OnClick();
    if (FtueManager::IsFtueNow()) return Celebrate();  // a new player is led on, online or not
    // The answer may come later, when the challenge has changed or another tap has got ahead;
    // Celebrate therefore checks the state itself.
    CheckNet([this](bool isOnline) {
        if (RequireBackEnd(isOnline, "StartCollectChallenge")) Celebrate();
    });
}

void CompletedChallenge::Celebrate() {
    // Two taps can both pass the connection check. The second finds _beingCollected set and ends
    // here.
    if (!activeChallenge || activeChallenge->state != ChallengeState::Completed || _beingCollected) return;
    _beingCollected = activeChallenge;
    // The top league comes first, wherever the view is. After that, only a dialog opened with
    // From::MainMenu uses the lobby's queue; one from MainMenuButton or GameOver, like the widget,
    // takes the last branch.
    if (!LeagueManager::IsNextLeagueAvailable()) {
        OfferGem();
    } else if (Dialog() && Dialog()->Source() == ChallengesDialog::From::MainMenu) {
        OpenCollectMedalAnimation();
    } else {
        OpenMedalAnimationInGame();
    }
}

// Queued from the last to the first: the medal, the league that it opens, the next challenge.
void CompletedChallenge::OpenCollectMedalAnimation() {
    const auto medal = std::make_shared<AddAnimationDialogUIController>();
    // The callback is made before the dialog closes, while Dialog() can still be asked for it.
    medal->SetupAnimation(CollectAnimationCompleted());
    Dialog()->CloseDialog();

    PopupManager& popups = *PopupManager::Instance();
    popups.SetPopupAtFirst(std::make_shared<ChallengesPopupController>());
    // The medal being celebrated isn't handed in until its animation ends, so it is passed as the
    // 1 still to come.
    if (LeagueManager::WillBeNextLeagueOpen(1)) {
        // Celebrate has made sure that there is a next league, so the pointer is used without a
        // test.
        const League* next = LeagueManager::GetNextLeagueById(LeagueManager::Info().currentId);
        popups.SetPopupAtFirst(
            PopupWith<WindowDifficultyUnlockPopupController>(WindowDifficultyUnlockPopupData(*next)));
    }
    popups.ShowPopupWithClosePrevious(medal);
}

void CompletedChallenge::OpenMedalAnimationInGame() {
    const Callback collect = CollectAnimationCompleted();
    if (const auto dialog = Dialog()) dialog->CloseDialog();
    AddMedalAnimationInGameDialog::Show(collect);
}

void CompletedChallenge::OfferGem() {
    const Ref<PopupManager> popups = PopupManager::Instance();
    popups->SetPopupAtFirst(std::make_shared<ChallengesPopupController>());
    // Put in front of the popup queued above, so the reward is shown before the next challenge.
    popups->SetPopupAtFirst(PopupWith<CollectRewardPopupController>(
        CollectRewardPopupData(std::make_shared<CoinReward>(kGemsInTopLeague))));
    const Ref<ChallengesDialog> dialog = Dialog();
    // There is no medal to wait for, so the callback is made and run at once. It also turns
    // CanDismiss on, which the closing below depends on.
    CollectAnimationCompleted()();

    // Over a game the queue may be standing still.
    const Callback showGem = [popups] {
        // By the time this runs the manager may have gone, or a popup may be up already; in both
        // cases nothing is started.
        if (popups && !popups->CurrentPopup()) popups->StartQueuePopup();
    };
    if (!dialog) return showGem();
    // Attached before closing, so the queue starts once the dialog's own handler has run.
    dialog->Then(showGem);
    dialog->CloseDialog();
}

Callback CompletedChallenge::CollectAnimationCompleted() {
    // Challenge and dialog are copied now, so the callback hands in the challenge that was
    // celebrated even if the view has since been given another.
    return [sender = Sender(this), challenge = activeChallenge, dialog = Dialog()] {
        ChallengeManager::Instance()->Collect(challenge);
        if (dialog) dialog->CanDismiss = true;
        SendFtueAnalyticsSourceCollectedMedal(sender);
    };
}
