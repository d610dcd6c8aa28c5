/*
 * Builds a game from a requested definition, updates it each frame and takes it down again.
 * RequestGame fills in the end score, difficulty and names, StartGame stores the request and
 * raises the template events, and WhenSceneLoaded ends the previous game and builds the next.
 * ReplayGame goes straight to that last step with the stored request. Initialize has to run before
 * the first request, because building a game needs the level info that its subscription delivers.
 * Apart from this, league progress is kept until the medal animation ends, and then decides which
 * window opens.
 */
#include "table/game_instance_manager.h"

#include "analytics/analytics_manager.h"
#include "challenges/screens/challenges_dialog.h"
#include "engagement/ads/ad_manager.h"
#include "engine/system/files.h"
#include "engine/system/unicode.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "game/dormant/tutorial_hearts_rules.h"
#include "game/engine/auto_hearts_game.h"
#include "game/model/game_data.h"
#include "game/model/local_hearts_game.h"
#include "game/rules/deck.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/window_difficulty_unlock.h"
#include "lobby/resources_helper.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/hearts_game_events.h"
#include "table/so_controller.h"
#include "table/template_manager.h"
#include "table/transitions/transition_factory.h"
#include "tutorial/tutorial_manager.h"
#include "ui/statemachine/ui_events.h"

namespace {

// Gives all seats, the human's included, the same difficulty. The names are collected in seat
// order, completed together so that they can be kept distinct, and written back by the same index;
// the list must cover every seat, or at() throws.
void SeatPlayers(HeartsDataModel& model, int difficulty) {
    std::vector<std::string> names;
    for (const HeartsPlayerDataModel& player : model.Players()) names.push_back(player.DisplayName());
    names = GameInstanceManager::GetPlayerNames(std::move(names));
    for (int seat = 0; seat < std::ssize(model.Players()); ++seat) {
        model.SetPlayerDifficultyLevel(seat, difficulty);
        model.SetPlayerDisplayName(seat, names.at(seat));
    }
}

// The tutorial game is never asked for as a new one, and counts only the first time.
bool CountsAsStarted(const GameInfoForPlay& info) {
    // A new game returns here and leaves the tutorial's mark untouched. Otherwise the call has a
    // side effect: the first one sets the mark and returns true, and later ones find it set, so
    // ask once for each start.
    if (info.isNewGame) return true;
    if (!TutorialManager::NeedIncrementTutorial()) return false;
    TutorialManager::SetDontIncrementTutorial();
    return true;
}

}  // namespace

// Members are destroyed in reverse order, so the game, declared last, goes before the rules and
// the transition factory that it was given by reference. Keep it last.
struct GameInstanceManager::Match {
    HeartsRulesAsset heartsRules;
    TutorialHeartsRulesAsset tutorialHeartsRules;
    TransitionFactory transitionFactory;
    std::unique_ptr<HeartsGame> game;
};

// Constructor and destructor are defined here because Match is complete only in this file, and a
// unique_ptr needs the complete type to delete it.
GameInstanceManager::GameInstanceManager() = default;
GameInstanceManager::~GameInstanceManager() = default;

HeartsGame* GameInstanceManager::RunningGame() {
    const auto manager = Instance();
    return manager ? manager->CurrentGame() : nullptr;
}

HeartsGame* GameInstanceManager::CurrentGame() const { return currentGame ? currentGame->game.get() : nullptr; }

// Compares IDs, since RequestGame changes the end score, difficulty and names of the model it
// plays and the rest need not match the asset.
bool GameInstanceManager::IsActiveGameFirstGame() {
    const HeartsGame* game = RunningGame();
    return game && game->Model().CompareID(HeartsLocalGameOneData().Model());
}

bool GameInstanceManager::IsActiveGameSecondGame() {
    const HeartsGame* game = RunningGame();
    return game && game->Model().CompareID(HeartsLocalGameTwoData().Model());
}

const HeartsDataModelAsset& GameInstanceManager::HeartsLocalGameData() {
    return HeartsDataModelAsset::Load("HeartsLocalGame");
}

const HeartsDataModelAsset& GameInstanceManager::HeartsLocalGameOneData() {
    return HeartsDataModelAsset::Load("HeartsLocalGameOne");
}

const HeartsDataModelAsset& GameInstanceManager::HeartsLocalGameTwoData() {
    return HeartsDataModelAsset::Load("HeartsLocalGameTwo");
}

void GameInstanceManager::DeleteSaveGame() {
    Files::Delete(Files::PathOf(Folder::Persistent, HeartsGame::gameSaveFilename));
}

// With custom names, only the first name is kept and the other three are fixed. Otherwise the
// empty names are drawn from a pool, and the first seat is renamed in the end whatever it held.
// The list must have at least one entry.
std::vector<std::string> GameInstanceManager::GetPlayerNames(std::vector<std::string> currentNames) {
    if (SOController::inst().globalGameValue.useCustomNamePlayer)
        return {currentNames.at(0), "Left", "Across", "Right"};

    std::vector<std::string> pool{"First", "Second", "Third", "Four", "Five", "Six", "Dude", "Nope"};
    // Names already at the table leave the pool, so a drawn one can't repeat them. For "", "Six",
    // "", "Nope" the pool shrinks from eight to six; the first seat draws one, the third draws
    // from the remaining five, and then the first becomes "Player". Eight names are enough for a
    // table of up to eight seats.
    for (const std::string& name : currentNames) std::erase(pool, name);
    for (std::string& name : currentNames) {
        if (!name.empty()) continue;
        name = pool.at(Random::Range(0, static_cast<int>(pool.size())));
        std::erase(pool, name);
    }
    currentNames.at(0) = HumanPlayerDisplayName;
    return currentNames;
}

// The result points at a member of this manager, so it must not be kept longer than the manager
// lives.
const PowerupData* GameInstanceManager::GetPowerupData(std::string_view powerupOrItemID) const {
    for (const PowerupData* data : {&goldenHandPowerUpData, &pointsBlockerPowerUpData, &undoPowerUpData})
        if (data->PowerupID() == powerupOrItemID || data->PlayfabItemID() == powerupOrItemID) return data;
    Log::Error(Format("poweridOrItemid passed in is not valid: {0}", powerupOrItemID));
    return nullptr;
}

void GameInstanceManager::Initialize() {
    Hearts::NotificationManager::AddObserverToEvent(UIEvents::AddMedalAnimationFinished, this,
                                                    [this](Sender, const auto&) { AddMedalNotificationFinished(); });
    NotificationManager::AddObserver(LeagueManager::LeagueProgressUpdated, this,
                                     &GameInstanceManager::LeagueProgressUpdated);
    // Has to be in place before the level info is initialized, or its announcement would be missed
    // and loadedLevelInfo would stay empty.
    LevelInfo::OnLevelInfoLoaded->Add(this, &GameInstanceManager::OnLevelInfoLoaded);
}

// Copies the progress, since it is needed later, when the medal animation ends. Data of another
// type is ignored, and newer progress replaces what is waiting.
void GameInstanceManager::LeagueProgressUpdated(const Notification& notification) {
    if (const auto* progress = std::any_cast<LeagueProgressNotification>(&notification.data))
        _lastLeagueProgressNotification = std::make_unique<LeagueProgressNotification>(*progress);
}

// Opens the challenges, either at once or by way of the unlock window if the player has just
// earned the next league.
void GameInstanceManager::AddMedalNotificationFinished() {
    const auto openChallenges = [] { ChallengesDialog::Show(ClassicGoalsPopupController::Source::InGame, {}); };
    // Moving it out empties the member, so one piece of progress can unlock a league once. The
    // next animation without new progress goes straight to the challenges.
    const auto progress = std::move(_lastLeagueProgressNotification);
    // Promotion needs both no medals remaining and a further league: with 0 remaining in the last
    // league, the challenges open directly.
    const bool promoted = progress && progress->medalsRemaining == 0 && LeagueManager::IsNextLeagueAvailable();
    const League* next = promoted ? LeagueManager::GetNextLeagueById(EnumName(progress->leagueType)) : nullptr;
    if (!next) return openChallenges();

    // Hiding the button also counts as opening the menu, which holds the game behind the window.
    if (const auto root = GameHeartsManager::Instance()) root->SetActiveMenuBtn(false);
    if (const auto window = WindowDifficultyUnlock::Show(openChallenges))
        window->SetTier(ResourcesHelper::GetSpriteInfoByName(next->IconDif()), Unicode::ToUpper(next->Name()),
                        next->Power());
    AnalyticsManager::SendAnalyticsDifficultyUnlocked(next->id);
}

void GameInstanceManager::InitDebug() {
    // Generic, because the events carry different argument types. The handler keeps the name as a
    // bare pointer, so pass a string literal.
    const auto trace = [this](auto& event, const char* name) {
        Hearts::NotificationManager::AddObserverToEvent(event, this, [name](Sender, const auto&) {
            Log::Info(Format("||| t={0} HeartsGameEvents.{1}", Clock::RealTime(), name));
        });
    };
    using Events = HeartsGameEvents;
    trace(Events::OnPlayerPassConfirmed, "OnPlayerPassConfirmed");
    trace(Events::OnPlayStart, "OnPlayStart");
    trace(Events::OnStartNewRound, "OnStartNewRound");
    trace(Events::OnCardsDealt, "OnCardsDealt");
    trace(Events::OnCardsPassed, "OnCardsPassed");
    trace(Events::OnContinueNonPassingRound, "OnContinueNonPassingRound");
    trace(Events::OnPlayerSwitchToPlay, "OnPlayerSwitchToPlay");
    trace(Events::RoundEndEvent, "RoundEndEvent");
    trace(Events::OnGameInitialized, "OnGameInitialized");
    trace(Events::OnRoundStartContinue, "OnRoundStartContinue");
    trace(Events::OnRoundEndContinue, "OnRoundEndContinue");
}

// Takes the first level info announced and then drops its subscription, so later ones don't
// replace it.
void GameInstanceManager::OnLevelInfoLoaded(LevelInfo& levelInfo) {
    loadedLevelInfo = levelInfo;
    LevelInfo::OnLevelInfoLoaded->RemoveOwner(this);
}

void GameInstanceManager::OnFrame() {
    // Frees the game that ended before this frame, now that none of its calls is running. One that
    // ends during the Update below is moved here, and the pointer used for that call stays valid
    // until it returns.
    _endedGame = nullptr;
    if (HeartsGame* game = CurrentGame()) game->Update(Clock::DeltaTime());
}

void GameInstanceManager::OnPauseChanged(bool paused) {
    if (!paused) StartRoutine(DelayedEventAfterReturnToApp());
}

// Asks for the hand to be redrawn ten times, half a second apart, so for about five seconds after
// the return. Real seconds are used, so the game's clock has no influence.
Routine GameInstanceManager::DelayedEventAfterReturnToApp() {
    co_await NextFrame{};  // the first one is as long as the break
    for (int i = 0; i < 10; ++i) {
        co_await RealSeconds{0.5f};
        NotificationManager::PostNotification(UPDATE_HAND_VISUAL_KEY);
    }
}

// Works on its own copy of the definition, so the caller's request keeps its score and names.
// Without a known league the difficulty is 1.
void GameInstanceManager::RequestGame(const GameRequest& request) {
    if (const auto app = AppController::SharedController())
        app->UpdateCurrentState(AppController::ApplicationState::GameInProgress);
    const GameInfoForPlay& info = *GameData::currentGameInfoForPlay;
    const League* league = LeagueManager::GetLeagueById(info.leagueId);
    const int difficulty = league ? league->difficulty : 1;
    if (const auto root = GameHeartsManager::Instance()) root->AIDifficultyInfo = difficulty;

    HeartsDataModel model = request.HeartsDataModel();
    // Any score below 1 counts as not set: 0 gives 50, while 100 stays 100.
    model.SetGameEndScore(info.maxScore < 1 ? 50 : info.maxScore);
    SeatPlayers(model, difficulty);
    StartGame(GameRequest(std::move(model)));

    // Comes after StartGame, which builds the game before it returns, so listeners can already
    // find it through RunningGame.
    if (CountsAsStarted(info)) NotificationManager::PostNotification(GamePlayEventsHolder::GameStarted);
    AdManager::InvokeBanner();
}

void GameInstanceManager::StartGame(GameRequest request) {
    // Stored first, because WhenSceneLoaded takes the definition from here, now and again on a
    // replay.
    lastRequestedGame = std::move(request);
    OnUnloadTemplates.Invoke();
    OnLoadTemplates.Invoke();
    if (const auto templates = TemplateManager::Instance()) templates->ServeRequests();
    OnSceneLoaded.Invoke();
    WhenSceneLoaded();
}

// Ends the old game before it looks at the new definition, so an unsupported type leaves no game
// at all. The save file is kept. Relies on a stored request and on loaded level info.
void GameInstanceManager::WhenSceneLoaded() {
    EndGame(false);
    const HeartsDataModel& model = lastRequestedGame->HeartsDataModel();
    if (model.GameType() != GameType::Local && model.GameType() != GameType::Auto)
        return Log::Error(Format("Game type {0} not supported.", static_cast<int>(model.GameType())));
    // RunningGame returns null until the game object is made below, and from then on returns it
    // although it isn't initialized yet. Code called by the steps in between must allow for that.
    currentGame = std::make_unique<Match>();
    Match& match = *currentGame;
    if (model.GameType() == GameType::Auto) {
        match.game = std::make_unique<AutoHeartsGame>();
    } else {
        match.game = std::make_unique<LocalHeartsGame>();
    }
    match.transitionFactory.Initialize();
    // The cards belong to the manager and not to the match, so they outlive each game and are
    // handed to the next. They come from the ordinary rules' deck even if the first game is a
    // scripted one.
    if (_persistentCards.empty())
        _persistentCards = CardFactory::CreateCards(match.heartsRules.HeartsRules().DeckData().Cards());

    const bool scripted = model.CompareID(HeartsLocalGameOneData().Model(), HeartsLocalGameTwoData().Model());
    HeartsRules& rules = scripted ? match.tutorialHeartsRules.TutorialHeartsRules() : match.heartsRules.HeartsRules();
    // The rules are set up first because the game receives them in its own Initialize. The event
    // comes last, so its listeners get a finished game.
    rules.Initialize(*match.game, model, _persistentCards);
    match.game->Initialize(model, *loadedLevelInfo, _persistentCards, match.transitionFactory, rules);
    AudioManager::SetCurrentSnapshot(AudioManager::Settings().gamePlayingSnapshot);
    Hearts::NotificationManager::PostGuarded(HeartsGameEvents::OnGameInitialized, this, {*match.game});
}

// The game is shut down at once but destroyed later, so a handler called by it can return into it.
// RunningGame is null as soon as it has been moved, and a second call finds nothing to end, though
// it can still delete the save file.
void GameInstanceManager::EndGame(bool deleteSaveFile) {
    if (currentGame) {
        currentGame->game->Uninitialize();
        _endedGame = std::move(currentGame);
    }
    if (deleteSaveFile) DeleteSaveGame();
}

// Plays the stored definition again, with the same names and end score. The template events are
// not raised and no start is announced, and there is no running game until the delay is over.
void GameInstanceManager::ReplayGame() {
    EndGame(true);
    Timers::After(this, 0.1f, Bind(this, &GameInstanceManager::WhenSceneLoaded), TimeBase::Game);
}
