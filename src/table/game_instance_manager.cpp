#include "table/game_instance_manager.h"

#include "engine/system/files.h"
#include "foundation/core/notification_manager.h"
#include "game/engine/auto_hearts_game.h"
#include "game/model/game_data.h"
#include "game/model/local_hearts_game.h"
#include "game/rules/deck.h"
#include "game/rules/golden_hand_data.h"
#include "game/rules/tutorial_hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/hearts_game_events.h"
#include "table/so_controller.h"
#include "table/template_manager.h"
#include "table/transitions/transition_factory.h"

struct GameInstanceManager::Match {
    HeartsRulesAsset heartsRules;
    TutorialHeartsRulesAsset tutorialHeartsRules;
    TransitionFactory transitionFactory;
    std::unique_ptr<HeartsGame> game;
};

GameInstanceManager::GameInstanceManager()
    : GoldenHandData(std::make_shared<::GoldenHandData>(::GoldenHandData::Load())) {}
GameInstanceManager::~GameInstanceManager() = default;

HeartsGame* GameInstanceManager::RunningGame() {
    const auto manager = Instance();
    return manager ? manager->CurrentGame() : nullptr;
}

HeartsGame* GameInstanceManager::CurrentGame() const { return currentGame ? currentGame->game.get() : nullptr; }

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

std::vector<std::string> GameInstanceManager::GetPlayerNames(std::vector<std::string> currentNames) {
    if (SOController::inst().globalGameValue.useCustomNamePlayer)
        return {currentNames.at(0), "Left", "Across", "Right"};

    std::vector<std::string> pool{"First", "Second", "Third", "Four", "Five", "Six", "Dude", "Nope"};
    for (const std::string& name : currentNames) std::erase(pool, name);
    for (std::string& name : currentNames) {
        if (!name.empty()) continue;
        name = pool.at(Random::Range(0, static_cast<int>(pool.size())));
        std::erase(pool, name);
    }
    currentNames.at(0) = HumanPlayerDisplayName;
    return currentNames;
}

const PowerupData* GameInstanceManager::GetPowerupData(std::string_view powerupOrItemID) const {
    for (const PowerupData* data : {&goldenHandPowerUpData, &pointsBlockerPowerUpData, &undoPowerUpData})
        if (data->PowerupID() == powerupOrItemID || data->PlayfabItemID() == powerupOrItemID) return data;
    Log::Error(Format("poweridOrItemid passed in is not valid: {0}", powerupOrItemID));
    return nullptr;
}

void GameInstanceManager::Initialize() {
    LevelInfo::OnLevelInfoLoaded->Add(this, &GameInstanceManager::OnLevelInfoLoaded);
}

void GameInstanceManager::OnLevelInfoLoaded(LevelInfo& levelInfo) {
    loadedLevelInfo = levelInfo;
    LevelInfo::OnLevelInfoLoaded->RemoveOwner(this);
}

void GameInstanceManager::OnFrame() {
    _endedGame = nullptr;
    if (HeartsGame* game = CurrentGame()) game->Update(Clock::DeltaTime());
}

void GameInstanceManager::OnPauseChanged(bool paused) {
    if (!paused) StartRoutine(DelayedEventAfterReturnToApp());
}

Routine GameInstanceManager::DelayedEventAfterReturnToApp() {
    for (int i = 0; i < 10; ++i) {
        co_await RealSeconds{0.5f};
        NotificationManager::PostNotification(UPDATE_HAND_VISUAL_KEY);
    }
}

void GameInstanceManager::RequestGame(const GameRequest& request) {
    HeartsDataModel model = request.HeartsDataModel();
    const int maxScore = GameData::currentGameInfoForPlay->maxScore;
    model.SetGameEndScore(maxScore < 1 ? 50 : maxScore);
    StartGame(GameRequest(std::move(model)));
}

void GameInstanceManager::StartGame(GameRequest request) {
    lastRequestedGame = std::move(request);
    OnUnloadTemplates.Invoke();
    OnLoadTemplates.Invoke();
    if (const auto templates = TemplateManager::Instance()) templates->ServeRequests();
    OnSceneLoaded.Invoke();
    WhenSceneLoaded();
}

void GameInstanceManager::WhenSceneLoaded() {
    EndGame(false);
    const HeartsDataModel& model = lastRequestedGame->HeartsDataModel();
    currentGame = std::make_unique<Match>();
    Match& match = *currentGame;
    if (model.GameType() == GameType::Auto) {
        match.game = std::make_unique<AutoHeartsGame>();
    } else {
        match.game = std::make_unique<LocalHeartsGame>();
    }
    match.transitionFactory.Initialize();
    if (_persistentCards.empty())
        _persistentCards = CardFactory::CreateCards(match.heartsRules.HeartsRules().DeckData().Cards());

    const bool scripted = model.CompareID(HeartsLocalGameOneData().Model(), HeartsLocalGameTwoData().Model());
    HeartsRules& rules = scripted ? match.tutorialHeartsRules.TutorialHeartsRules() : match.heartsRules.HeartsRules();
    rules.Initialize(*match.game, model, _persistentCards);
    match.game->Initialize(model, *loadedLevelInfo, _persistentCards, match.transitionFactory, rules);
    Hearts::NotificationManager::PostEventNotification(HeartsGameEvents::OnGameInitialized, this, {*match.game});
}

void GameInstanceManager::EndGame(bool deleteSaveFile) {
    if (currentGame) {
        currentGame->game->Uninitialize();
        _endedGame = std::move(currentGame);
    }
    if (deleteSaveFile) DeleteSaveGame();
}

void GameInstanceManager::ReplayGame() {
    EndGame(true);
    Timers::After(this, 0.1f, Bind(this, &GameInstanceManager::WhenSceneLoaded), TimeBase::Game);
}
