// The gallery's pages. Each plays a weekend in the cloud first, so that the screens show what a player would see.

#include "analytics/variable_manager.h"
#include "backend/authorization_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "lobby/leagues/league_manager.h"
#include "services/cloud/cloud_session.h"
#include "tournament/crowns/crown_season_dialogs.h"
#include "tournament/screens/htp_leaderbord_dialog.h"
#include "tournament/screens/leader_board_popper.h"
#include "tournament/screens/leaderboard_info_dialog.h"
#include "tournament/screens/leaderboard_table_dialog.h"
#include "tournament/screens/lobby_entry_points.h"
#include "tournament/screens/reward_leaderboard_dialog.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "ui/house/house.h"

using namespace house;
using namespace std::chrono_literals;
using InfoType = LeaderboardInfoDialog::LeaderboardInfoType;

namespace {

constexpr UtcTime kStart = std::chrono::sys_days(2026y / 12 / 18) + 12h;
constexpr auto kSunday = 48h + 19min, kMonday = 80h + 0min, kThursday = 162h + 48min;
constexpr float kSeconds = 2;

class Weekend : public Component {
public:
    // `show` comes when a player with that score is that far into the week.
    static SceneObject::Builder Showing(int score, Duration sinceStart, SceneObject::Builder show) {
        return [=](SceneObject& screen) {
            auto& weekend = SceneObject::Create("Weekend").Add<Weekend>();
            weekend.StartRoutine(weekend.Play(score, sinceStart, screen, show));
        };
    }

private:
    Routine Ask(std::string request, Json body) {
        _answered = false;
        _cloud.Send(request, body, Bind(this, [this](const auto&) { _answered = true; }));
        while (!_answered) co_await NextFrame{};
    }

    Routine Join(int score) {
        AuthorizationManager::Instance().CheckOnGenerateCustomID();
        const Json login = Json::Object{{"TitleId", services::CloudSession::TitleId(false)},
                                        {"CustomId", AuthorizationManager::CustomID()},
                                        {"CreateAccount", true}};
        co_await Ask("LoginWithCustomID", login);
        const Json entry = Json::Object{{"ab", "Weekend"},
                                        {"score", ToText(score)},
                                        {"info", Json::Object{{"name", "Rowan"}, {"league", 2}, {"crownPoints", 590}}},
                                        {"id", "weekend-2026-12-18"},
                                        {"rewardsConfigId", "Standard"}};
        const Json join = Json::Object{{"FunctionName", "onJoinTournament"}, {"FunctionParameter", entry}};
        co_await Ask("ExecuteCloudScript", join);
    }

    Routine Play(int score, Duration sinceStart, Ref<SceneObject> screen, SceneObject::Builder show) {
        Clock::SetUtcNow(kStart + 1h);
        co_await Join(score);
        Clock::SetUtcNow(kStart + sinceStart);
        VariableManager::Pin("tournamentCrownConfigId", "Garden");
        VariableManager::Pin("tournamentRewardsConfigId", "Standard");
        Object().Add<LeagueManager>();
        TournamentManager& tournaments = TournamentManager::CreateSingleton(_statistics);
        PlayFabManager::Signin();
        while (tournaments.ParticipantsInPlayerTournament() == 0) co_await NextFrame{};
        PlayFabDataStore::statistics()[Tournament::TournamentCrownsGlossary::CROWN_POINTS] = 590;
        tournaments.PassFTUE();
        show(*screen);
    }

    services::CloudSession _cloud;
    StatisticsManager _statistics;
    bool _answered = false;
};

SceneObject::Builder OnSunday(SceneObject::Builder show) { return Weekend::Showing(805, kSunday, std::move(show)); }

void ShowTable(SceneObject&) {
    LeaderboardTableDialog::Show({}, !TournamentManager::Instance().IsInFinishedTournament());
}

void ShowPage(int turns) {
    HTPLeaderbordDialog::Show();
    const auto pager = SceneObject::Find<HTPLeaderbordDialog>();
    for (int turn = 0; turn < turns; ++turn) Timers::After(pager.Get(), 0.4f * turn, [pager] { pager->OpenNext(); });
}

LeaderBoardPopper& AddPopper(SceneObject& screen, float x) {
    LeaderBoardPopper& popper = *Templates::Instantiate<LeaderBoardPopper>(LeaderBoardPopper::Path, screen);
    popper.Object().SetAnchoredPosition({x, 0});
    popper.UpdateData();
    return popper;
}

void ShowPoppers(SceneObject& screen) {
    LeaderBoardPopper& locked = AddPopper(screen, -480);
    locked.SetLockData();
    locked.ShowLockView();
    LeaderBoardPopper& waiting = AddPopper(screen, -160);
    waiting.SetTimer();
    waiting.SetupWaitView();
    AddPopper(screen, 160).SetOfflineData();
    SceneObject::Build("Season", screen, [](SceneObject& holder) {
        UISeasonMenuButton::AddTo(holder.Place({}, {480, 0}));
    });
}

const Sample samples[] = {
    {"idCrownLeaderboardTableDialogLarge", OnSunday(ShowTable), kSeconds},
    {"idCrownLeaderboardTableDialogLarge/first", Weekend::Showing(12480, kSunday, ShowTable), kSeconds},
    {"idCrownLeaderboardTableDialogLarge/last", Weekend::Showing(8, kSunday, ShowTable), kSeconds},
    {"idCrownRewardDialog", Weekend::Showing(1610, kMonday, ShowTable), kSeconds},
    {"idCrownRewardDialog/gift", OnSunday([](SceneObject&) {
         RewardLeaderboardDialog::Show(RewardLeaderboardDialog::LeaderboardRewardType::Gift);
     }),
     kSeconds},
    {"idCrownNoRewardDialog", Weekend::Showing(8, kMonday, ShowTable), kSeconds},
    {"idTournamentInfoDialog", OnSunday([](SceneObject&) { LeaderboardInfoDialog::Show(InfoType::Intro, {}); }),
     kSeconds},
    {"idTournamentInfoDialog/announce",
     Weekend::Showing(805, kThursday, [](SceneObject&) { LeaderboardInfoDialog::Show(InfoType::Announce, {}); }),
     kSeconds},
    {"idCrownHowToPlayDialog", [](SceneObject&) { ShowPage(0); }},
    {"idCrownHowToPlayDialog/2", [](SceneObject&) { ShowPage(1); }},
    {"idCrownHowToPlayDialog/3", [](SceneObject&) { ShowPage(2); }},
    {"idCrownSeasonDialog", OnSunday([](SceneObject&) { UICrownSeasonDialog::Show(); }), kSeconds},
    {"idCrownSeasonEndDialog", [](SceneObject&) { CrownSeasonEndDialog::Show({}, 10); }},
    {LeaderBoardPopper::Path, OnSunday(ShowPoppers), kSeconds},
    {"idCrownTournamentHintPanel", OnSunday([](SceneObject& screen) {
         TournamentTutorialHighlighted::CreateHintObject(1, AddPopper(screen, 0).Object(), {});
     }),
     kSeconds},
    {"idCrownTournamentPromoCard", OnSunday([](SceneObject& screen) {
         Templates::Instantiate<TournamentPromoCardView>("idCrownTournamentPromoCard", screen)
             ->InitPromoData(TournamentManager::Instance().TournamentData());
     }),
     kSeconds},
};

}  // namespace
