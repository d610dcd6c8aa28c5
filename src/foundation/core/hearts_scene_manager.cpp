/*
 * Takes the player to the lobby or the table, and lets only the newest of overlapping loads
 * finish. A load gets its number from BeginLoad and compares it with _lastLoad after its waits; if
 * a newer one exists, it ends without calling back. LoadLobby takes its number before its own
 * waits and hands it on to IEnumLoadScene, while LoadGameScene goes through the ISceneManager that
 * Initialize was given. The lobby and the table also wait for the splash bar, and come out from
 * under a veil if no splash screen covers them.
 */
#include "foundation/core/hearts_scene_manager.h"

#include "analytics/analytics_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "engine/ui/image.h"
#include "foundation/core/constants.h"
#include "foundation/core/routine_host.h"
#include "foundation/core/window_manager.h"
#include "foundation/logging/log_utils.h"
#include "game/model/game_data.h"
#include "lobby/levels/user_info.h"
#include "table/game_hearts_manager.h"
#include "table/splash_load_screen.h"
#include "tournament/tournament_manager.h"
#include "tutorial/tutorial_manager.h"
#include "ui/house/house.h"
#include "ui/views/splash_loading_bar.h"

namespace {

constexpr float kLoginWaitTime = 1, kUnveilSeconds = 0.35f, kLongestVeilStep = 0.05f;

// Without a splash screen this is false, so a later change of scene doesn't wait for a bar.
bool IsSplashBarFilling() { return *SplashLoadScreen::inst && !*SplashLoadScreen::barLoadEnd; }

Routine FillSplashBar() {
    if (IsSplashBarFilling()) (*SplashLoadScreen::inst)->splashLoadingBar->UpdateView(1, 2);
    while (IsSplashBarFilling()) co_await NextFrame{};
}

// A new scene comes out of the dark, and takes touches meanwhile.
class Veil : public Component {
public:
    static void Lift() {
        // A splash screen that is still up hides the change itself.
        if (*SplashLoadScreen::inst) return;
        SceneObject& root = SceneObject::Create("Veil");
        house::MakeScreen(root, SplashLoadScreen::kSortingOrder);
        root.Add<Veil>()._dark = house::AddBox(root, "Dark").Add<Image>(nullptr, house::color::Ink);
    }

    // No tween: a scene's first frames are long, and would use it up unseen.
    void OnFrame() override {
        // Real time keeps the fade going whatever the game clock does. A frame of 0.2 seconds
        // counts as 0.05, which takes off a seventh of the full alpha, so a fade from 1 needs
        // about seven frames or more.
        _dark->SetAlpha(_dark->color.a - std::min(Clock::DeltaTime(TimeBase::Real), kLongestVeilStep) / kUnveilSeconds);
        if (_dark->color.a <= 0) Object().Destroy();
    }

private:
    Ref<Image> _dark;
};

bool AreTournamentsSettled() {
    if (!PlayFabManager::IsLoggedIn()) return true;  // nothing will come
    const EnumInitializationState state = TournamentManager::Instance().InitializationState();
    return state == EnumInitializationState::locked || state == EnumInitializationState::runned;
}

// The condition is tested before the first wait, so one that already holds costs no frame.
Routine WaitAtMost(float seconds, bool (*isDone)()) {
    const double deadline = Clock::GameTime() + seconds;
    while (!isDone() && !Clock::HasReached(deadline, TimeBase::Game)) co_await NextFrame{};
}

}  // namespace

// Has to run before LoadLobby and LoadGameScene, which use these references without a check.
void HeartsSceneManager::Initialize(ISceneManager& sceneManager, IWindowManager& windowManager, IUserInfo& userInfo,
                                    TutorialManager& tutorialManager, IStatisticsManager& statisticsManager) {
    _sceneManager = sceneManager;
    _windowManager = windowManager;
    _userInfo = userInfo;
    _tutorialManager = tutorialManager;
    _statisticsManager = statisticsManager;
    LogUtils::Log("Initialize HeartsSceneManager", "red");
}

void HeartsSceneManager::LoadScene(const std::string& nameScene, Callback onCompletedLoad) {
    Log::Info("[Hearts] LoadScene");
    RoutineHost::Instance().StartRoutine(IEnumLoadScene(BeginLoad(), nameScene, std::move(onCompletedLoad)));
}

unsigned HeartsSceneManager::BeginLoad() {
    // _loading is cleared only by a load that gets through, so it stays true along a chain of
    // overtaken loads. If load 2 starts while load 1 waits, _overtaking becomes true, and load 1
    // finds _lastLoad at 2 and stops.
    _overtaking = std::exchange(_loading, true);
    if (_overtaking) Scenes::CancelLoad();  // the new load may wait before it asks for its own scene
    return ++_lastLoad;
}

Routine HeartsSceneManager::IEnumLoadScene(unsigned load, std::string nameScene, Callback onCompletedLoad) {
    const bool forPlayer = nameScene == Constants::nameLobbyScene || nameScene == Constants::nameGameHeartsScene;
    // A lobby load has awaited the bar by now; a table load does its waiting here.
    if (forPlayer) co_await FillSplashBar();
    if (load != _lastLoad) co_return;
    Scenes::Load(nameScene, forPlayer ? Callback(Veil::Lift) : Callback());
    Log::Info("[Hearts] LoadScene IEnumLoadScene");
    co_await NextFrame{};
    // Another load may have begun during that frame. Then _loading must stay true, as it now
    // belongs to the newer load.
    if (load != _lastLoad) co_return;
    _loading = false;
    // An overtaken load may have been the one to take the splash screen away.
    if (_overtaking && forPlayer && _windowManager) _windowManager->HideSplashScreen();
    if (onCompletedLoad) onCompletedLoad();
}

void HeartsSceneManager::LoadLobby(Callback callback) {
    RoutineHost::Instance().StartRoutine(IEnumLoadLobby(std::move(callback)));
}

Routine HeartsSceneManager::IEnumLoadLobby(Callback callback) {
    // Taken before the waits, so that a load requested during them overtakes this one.
    const unsigned load = BeginLoad();
    // The login and the tournaments come while the bar fills.
    const RoutineHandle bar = RoutineHost::Instance().StartRoutine(FillSplashBar());
    // The two limits add up: 1 second for the login, then by default 5 for the tournaments. If the
    // login is still missing after the first, the second wait ends at once, because
    // AreTournamentsSettled is true without a login.
    co_await WaitAtMost(kLoginWaitTime, PlayFabManager::IsLoggedIn);
    co_await WaitAtMost(tournamentWaitTime, AreTournamentsSettled);
    // The bar has been filling since before the waits, so only the rest of its time is spent here.
    co_await bar;
    if (load != _lastLoad) co_return;
    TournamentLog::Instance().AddLog("TOURNAMENT STATE", TournamentManager::Instance().InitializationState());
    const Callback show = Bind(this, [this, callback] {
        _windowManager->ShowLobby();
        if (callback) callback();
    });
    co_await IEnumLoadScene(load, Constants::nameLobbyScene, show);
}

void HeartsSceneManager::LoadGameScene(Callback callback) {
    const GameInfoForPlay& game = *GameData::currentGameInfoForPlay;
    // Only a new game is reported; one that is continued is not.
    if (game.isNewGame) AnalyticsManager::SendAnalyticsGameMode(game.leagueId, game.gameModeName);
    _sceneManager->LoadScene(Constants::nameGameHeartsScene, Bind(this, [this, callback] {
                                 Log::Info("[Hearts] LoadGameScene callback");
                                 if (const auto table = GameHeartsManager::Instance())
                                     table->Initialize(*_windowManager, *_sceneManager, *_userInfo, *_tutorialManager,
                                                       *_statisticsManager);
                                 // Comes after the table's Initialize, so the splash screen still
                                 // covers the table while it is being set up.
                                 _windowManager->HideSplashScreen();
                                 if (callback) callback();
                             }));
}

void HeartsSceneManager::LoadTutorialGameScene(Callback callback) {
    // Must come first, because LoadGameScene reads the current game's data right away.
    GameData::SetupTutorialGameValue();
    LoadGameScene(std::move(callback));
}
