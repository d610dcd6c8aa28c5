#include "tournament/screens/ui_tournament_manager.h"

#include "analytics/variable_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "tournament/screens/htp_leaderbord_dialog.h"
#include "tournament/screens/leader_board_popper.h"
#include "tournament/screens/leaderboard_info_dialog.h"
#include "tournament/screens/leaderboard_table_dialog.h"

using Tournament::EnumTournamentState;
using News = Tournament::TournamentNotifications;
using InfoType = LeaderboardInfoDialog::LeaderboardInfoType;

EnumTournamentState UITournamentManager::TournamentState() {
    return TurnamentEnabled() ? TournamentManager().TournamentData()->State() : EnumTournamentState::isNew;
}

bool UITournamentManager::ShowTournamentIntro() {
    return TournamentManager().ShowTournamentIntro() && TournamentState() == EnumTournamentState::activate &&
           !TournamentManager().IsJoinedToTournament();
}

bool UITournamentManager::IsTurnamentStateInnactive() {
    return TournamentLockAndNotJoined() ||
           (TournamentState() == EnumTournamentState::finished && !TournamentManager().IsJoinedToTournament());
}

bool UITournamentManager::TournamentLockAndNotJoined() {
    return TournamentState() == EnumTournamentState::locked && !TournamentManager().IsJoinedToTournament();
}

int UITournamentManager::CrownPointsOfFinalPlace() {
    const auto crowns = TournamentManager().CrownsData();
    return crowns ? crowns->CrownPointsReward(TournamentManager().PlayerTournamentPlace() - 1) : 0;
}

int UITournamentManager::CrownLevel(int crownPoints) {
    const auto crowns = TournamentManager().CrownsData();
    return crowns ? crowns->CrownLevel(crownPoints) : -1;
}

bool UITournamentManager::Flag(const char* key) { return Preferences::GetInt(key) == 1; }
void UITournamentManager::SetFlag(const char* key, bool set) { Preferences::SetInt(key, set); }

void UITournamentManager::PlayerRecieveReward() { NotificationManager::PostNotification(PLAYER_RECIEVE_REWARD); }

void UITournamentManager::ShowHint(Callback callback) {
    if (TournamentManager().IsJoinedToTournament() && !IsTutorialHintTwoShown()) {
        LeaderboardPopperController::CreateHint(1, std::move(callback));
    } else if (callback) {
        callback();
    }
}

void UITournamentManager::TutorialShow(Callback callback) {
    IsTutorialShown() ? ShowHint({}) : HTPLeaderbordDialog::Show(std::move(callback));
}

void UITournamentManager::PopperButtonPress(Callback callback) {
    if (TournamentManager().IsInFinishedTournament()) {
        SetGiftPopupShown(false);
        LeaderboardTableDialog::Show(std::move(callback), false);
    } else if (TournamentState() == EnumTournamentState::announce) {
        LeaderboardInfoDialog::Show(InfoType::Announce, std::move(callback));
    } else if (TournamentManager().IsJoinedToTournament()) {
        LeaderboardTableDialog::Show(std::move(callback), true);
    } else if (TournamentState() == EnumTournamentState::activate) {
        LeaderboardInfoDialog::Show(InfoType::Condition, std::move(callback));
    } else if (callback) {
        callback();
    }
}

void UITournamentManager::Follow(Trackable* observer, const Callback& refresh) {
    for (const char* news : {News::TOURNAMENT_STATE_WAS_CHANGED, News::PLAYER_CAN_BE_OUT, News::TOURNAMENT_JOIN,
                             News::TOURNAMENT_LOCK, News::CONFIGURATION_LOADED, PLAYER_RECIEVE_REWARD})
        NotificationManager::AddObserver(news, observer, [refresh](const Notification&) { refresh(); });
    // This one comes before the tournament counts as running, and nothing follows it when a new level has opened it.
    NotificationManager::AddObserver(
        News::TOURNAMENT_DATA_WAS_UPDATED, observer,
        [observer, refresh](const Notification&) { Timers::After(observer, 0.001f, refresh); });
}

std::string TournamentTemplateContainer::GetTemplatePathByType(TournamentPopupType type) {
    const bool crowns = TournamentManager::Instance().CrownsData() != nullptr;
    const std::string folder = "Prefabs/Leaderboard/Popups/";
    switch (type) {
        case TournamentPopupType::HowToPlay: return folder + GetHowToPlayPath(crowns);
        case TournamentPopupType::InfoDialog: return folder + GetInfoPath(crowns);
        case TournamentPopupType::LeaderboardTable: return folder + GetLeaderboardPath(crowns);
        case TournamentPopupType::Reward: return folder + GetRewardPath(crowns);
        case TournamentPopupType::NoReward: return folder + GetNoRewardPath(crowns);
        case TournamentPopupType::CoomingSoon: return folder + GetComingSoonPath();
        case TournamentPopupType::SeasonDialog: return folder + GetSeasonDialogPath();
    }
    return folder;
}

std::string TournamentTemplateContainer::GetHowToPlayPath(bool withCrowns) {
    return withCrowns ? "Crown/UICrownHowToPlay" : "WithOutCrown/UILeaderbordHowToPlay";
}

std::string TournamentTemplateContainer::GetInfoPath(bool withCrowns) {
    return withCrowns ? "Crown/UICrownInfoDialog" : "WithOutCrown/LeaderBoardInfoDialog";
}

std::string TournamentTemplateContainer::GetLeaderboardPath(bool withCrowns) {
    if (!withCrowns) return "WithOutCrown/UILeaderboardTableDialog";
    return "Crown/UICrownLeaderboardTableDialog" + VariableManager::GetVariable("alternativeLeaderboardScreenID", "");
}

std::string TournamentTemplateContainer::GetRewardPath(bool withCrowns) {
    return withCrowns ? "Crown/UICrownRewardDialog" : "WithOutCrown/LeaderBoardRewardDialog";
}

std::string TournamentTemplateContainer::GetNoRewardPath(bool withCrowns) {
    return withCrowns ? "Crown/UICrownNoRewardDialog" : "WithOutCrown/LeaderBoardNoRewardDialog";
}
