#include "tournament/tournament_popup_manager.h"

#include "tournament/screens/leaderboard_info_dialog.h"
#include "tournament/screens/leaderboard_table_dialog.h"
#include "tournament/screens/reward_leaderboard_dialog.h"
#include "tournament/screens/ui_tournament_manager.h"

namespace {

bool IsPlayingInTournament() {
    const auto& tournaments = TournamentManager::Instance();
    return tournaments.TournamentIsActivated() && tournaments.IsJoinedToTournament();
}

}  // namespace

std::shared_ptr<WaitObject> TournamentPopupManager::ShowPopup() {
    const auto wait = std::make_shared<WaitForDialogResult>();
    ShowPopup([wait] { wait->Complete(); });
    return wait;
}

void TournamentPopupManager::ShowPopup(Callback callback) {
    if (!UITournamentManager::TurnamentEnabled()) return callback();
    if (_isPopperPress) return UITournamentManager::PopperButtonPress(std::move(callback));

    const auto& log = TournamentLog::Instance();
    const bool finished = TournamentManager::Instance().IsInFinishedTournament();
    log.AddLog("Can Show Tournament Reward = " + ToText(finished));
    if (finished) {
        UITournamentManager::SetGiftPopupShown(false);
        popupDialog = LeaderboardTableDialog::Show(std::move(callback), false);
        return;
    }

    log.AddLog("Can be Show Gift = " + ToText(IsPlayingInTournament()));
    log.AddLog("Can be Show Info Dialog  = " + ToText(UITournamentManager::ShowTournamentIntro()));
    if (CheckForShowGiftPopup()) {
        UITournamentManager::SetGiftPopupShown(true);
        popupDialog =
            RewardLeaderboardDialog::Show(RewardLeaderboardDialog::LeaderboardRewardType::Gift, std::move(callback));
    } else if (UITournamentManager::ShowTournamentIntro()) {
        popupDialog =
            LeaderboardInfoDialog::Show(LeaderboardInfoDialog::LeaderboardInfoType::Intro, std::move(callback));
    } else {
        callback();
    }
}

// After the game that joined, the last game's points are the whole score.
bool TournamentPopupManager::CheckForShowGiftPopup() {
    const auto& tournaments = TournamentManager::Instance();
    return IsPlayingInTournament() &&
           tournaments.PlayerScoreInTournmanet() == tournaments.LastAddedScoreInTournmanet() &&
           !UITournamentManager::IsGiftPopupShown();
}

void TournamentPopupManager::ClosePopup() {
    if (popupDialog) popupDialog->CloseDialog();
}

void TournamentPopupManager::CheckIsCanBeShown(IUIPopupManager& manager) {
    _isMainPriority = CheckForShowGiftPopup();  // for this visit only: it keeps all other popups out
    if (!_isMainPriority) TournamentManager::Instance().FetchGift();
    if (UITournamentManager::TurnamentEnabled()) manager.SetPopupWaitList(this);
}

TournamentPopupManager& TournamentPopupManager::PopperButtonPress() {
    _isPopperPress = true;
    return *this;
}
