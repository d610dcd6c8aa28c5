#include "tournament/screens/leaderboard_table_dialog.h"

#include "backend/play_fab_manager.h"
#include "engine/motion/stock_motion.h"
#include "foundation/core/notification_manager.h"
#include "profile/player_profile_manager.h"
#include "profile/screens/name_dialogs.h"
#include "tournament/crowns/crown_scroll.h"
#include "tournament/crowns/crown_season_dialogs.h"
#include "tournament/screens/htp_leaderbord_dialog.h"
#include "tournament/screens/leaderboard_items.h"
#include "tournament/screens/reward_leaderboard_dialog.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "ui/widgets/activity_overlay.h"
#include "ui/widgets/labels.h"

using namespace house;
using News = Tournament::TournamentNotifications;
using Tournament::EnumTournamentState;
using Row = UILeaderboardItem;

namespace {

constexpr const char *kTableId = "idCrownLeaderboardTableDialogLarge", *kShowDismiss = "ShowDissmiss";
constexpr float kListBottom = 860;

const Template tableTemplate(kTableId, LeaderboardTableDialog::Build);

bool AsksForName() {
    return PlayerProfileManager::CanShowNameOnBoarding(PlayerProfileManager::OnBoardingPlace::tournamentUnlock);
}

void AddColumnHeads(SceneObject& paper, float down, bool withCrowns) {
    SceneObject& heads = AddBox(paper, "Heads", {{Row::kSize.x, 32}, {0, -down}, anchor::Top});
    const auto add = [&](const char* text, float x, Vec2 alignment = anchor::Centre) {
        AddText(heads, text, type::Caption().Aligned(alignment), {{160, 32}, {x, 0}, anchor::Left});
    };
    add("PLAYER", Row::kNameLeft + 80, anchor::Left);
    if (withCrowns) add("CROWN", Row::kCrownX);
    add("LEAGUE", Row::kLeagueX);
    add("SCORE", Row::kScoreX);
    add("PRIZES", Row::kPrizesX - (withCrowns ? 0 : 66));
}

}  // namespace

void LeaderboardTableDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<LeaderboardTableDialog>();
    DialogPanel panel = BuildPanel(root, kTournamentBoard, 0.8f);
    SceneObject& paper = panel.Object();
    panel.Ribbon("TOURNAMENT", 690);
    dialog.countdownTimer = AddCountdown(paper, {142, -8}, anchor::TopLeft);
    AddHelpButton(paper, -8).onClick.Add(&dialog, &LeaderboardTableDialog::ShowHowToPlayDialog);

    const bool withCrowns = TournamentManager::Instance().CrownsData() != nullptr;
    if (withCrowns) dialog.crownScrollBuilder = CrownScrollBuilder::AddTo(paper, false);
    const float height = Row::kSize.y * (withCrowns ? 5 : 7);
    AddColumnHeads(paper, kListBottom - height - 14, withCrowns);
    dialog._list =
        AddBox(paper, "List", {{Row::kSize.x, height}, {0, height / 2 - kListBottom}, anchor::Top}).Add<PooledList>();
    dialog._list->buildRow = UICrownLeaderboardItem::Build;
    dialog._list->rowHeight = Row::kSize.y;
    dialog.playerDataPanel = UICrownPlayerLeaderboardItem::AddOver(*dialog._list);

    SceneObject& dismiss = *(dialog.dissmisTextObject = dialog.CloseByTapOutside(panel));
    dialog.dismissTextAnimator = dismiss.Add<Animator>();
    dialog.dismissTextAnimator->timeBase = TimeBase::Real;
    dialog.dismissTextAnimator->AddState(kShowDismiss, FadeIn(dismiss));
}

Ref<LeaderboardTableDialog> LeaderboardTableDialog::Show(Callback callback, bool isShowDismiss) {
    const auto dialog = LoadTemplate<LeaderboardTableDialog>(kTableId);
    dialog->completionHandler = std::move(callback);
    dialog->InitLeaderbordTable(isShowDismiss);
    return dialog;
}

void LeaderboardTableDialog::OnCreated() {
    main = this;
    CrownProgressBar::OnCrownTaked->Add(this, [this](int) { ShowSeasonEndPopup(); });
    NotificationManager::AddObserver(News::TOURNAMENT_STATE_WAS_CHANGED, this, [this](const Notification&) {
        if (isPopupActive && UITournamentManager::TournamentState() != EnumTournamentState::activate) CloseDialog();
    });
    TournamentDialog::OnCreated();
}

void LeaderboardTableDialog::OnDestroyed() {
    if (activityOverlay) activityOverlay->Dismiss();
}

void LeaderboardTableDialog::InitLeaderbordTable(bool isShowDismiss) {
    dissmisTextObject->SetActive(isShowDismiss);
    if (AsksForName()) UITournamentManager::SetHowToPlayShownState(true);
    CheckForShowHowToPlay(Bind(this, &LeaderboardTableDialog::LoadParticipants));
}

void LeaderboardTableDialog::CheckForShowHowToPlay(Callback then) {
    if (UITournamentManager::TournamentState() != EnumTournamentState::activate ||
        UITournamentManager::IsHowToPlayShownState() || TournamentManager::Instance().CrownsData())
        return then();
    UITournamentManager::SetHowToPlayShownState(true);
    HTPLeaderbordDialog::Show(std::move(then));
}

void LeaderboardTableDialog::LoadParticipants() {
    activityOverlay = ActivityOverlay::Show();
    TournamentManager::Instance().GetTournamentParticipants(Bind(this, &LeaderboardTableDialog::InitTable));
}

void LeaderboardTableDialog::InitTable(const Participants& participants) {
    activityOverlay->Dismiss();
    tournamentParticipantDatas = participants;
    SetupTable();
    if (TournamentManager::Instance().IsInFinishedTournament()) ShowResult();
    if (AsksForName()) CreateRandomNameDialog::Show({});
}

void LeaderboardTableDialog::SetupTable() {
    InitPlayerDataPanel();
    _list->Show(this);
    InitTableTimer();
    Open();
    dismissTextAnimator->Play(kShowDismiss);
    if (crownScrollBuilder) crownScrollBuilder->SetupCrownPanel();
    isPopupActive = true;
}

void LeaderboardTableDialog::InitPlayerDataPanel() {
    for (int index = 0; index < GetItemCount(); ++index) {
        const auto& participant = tournamentParticipantDatas[index];
        if (participant.id != PlayFabManager::PlayFabId()) continue;
        playerIndex = index;
        playerDataPanel->Object().SetActive(true);
        return SetCell(*playerDataPanel, index);
    }
}

void LeaderboardTableDialog::InitTableTimer() {
    const auto tournament = TournamentManager::Instance().TournamentData();
    const bool runs = tournament && !TournamentManager::Instance().IsInFinishedTournament();
    countdownTimer->Object().SetActive(runs);
    if (runs) CountDownTo(*countdownTimer, tournament->FinishDate());
}

void LeaderboardTableDialog::SetCell(UILeaderboardItem& cell, int index) const {
    cell.SetBoardData(tournamentParticipantDatas.at(index), index);
}

void LeaderboardTableDialog::BindRow(SceneObject& row, int index) { SetCell(*row.Get<UILeaderboardItem>(), index); }

void LeaderboardTableDialog::ShowResult() {
    UITournamentManager::SetGiftPopupShown(false);
    const std::string gems = TournamentManager::Instance().PlayerTournmanetReward();
    if ((gems.empty() || gems == "0") && UITournamentManager::CrownPointsOfFinalPlace() < 1) {
        NoRewardLeaderboardDialog::Show(Bind(this, &LeaderboardTableDialog::ShowSeasonEndPopup));
    } else {
        RewardLeaderboardDialog::Show(RewardLeaderboardDialog::LeaderboardRewardType::Reward);
    }
    _finalCrown = TournamentManager::Instance().FinalCrownLevel();
}

void LeaderboardTableDialog::ShowSeasonEndPopup() { ShowSeasonEndDialog(std::exchange(_finalCrown, -1)); }

void LeaderboardTableDialog::ShowSeasonEndDialog(int crownLevel) {
    if (crownLevel != -1) CrownSeasonEndDialog::Show({}, crownLevel);
}

void LeaderboardTableDialog::SetDismissActive() {
    const auto table = *main;
    if (!table) return;
    table->dissmisTextObject->SetActive(true);
    table->dismissTextAnimator->Play(kShowDismiss);
}

void LeaderboardTableDialog::CloseDialog() {
    isPopupActive = false;
    // Whoever doesn't wait for the crowns to arrive sees the season's end now, and what waits for the table waits on.
    if (_finalCrown != -1)
        CrownSeasonEndDialog::Show(std::exchange(completionHandler, {}), std::exchange(_finalCrown, -1));
    TournamentDialog::CloseDialog();
}

void LeaderboardTableDialog::ShowHowToPlayDialog() { HTPLeaderbordDialog::Show(); }

void LeaderboardTableDialog::AddCrowns() { CrownScrollBuilder::AddCrownRewardPointsTest(crownPointsTest); }
