/*
 * Plays whole games between table and lobby to check how saved games, forfeits, scene loads and
 * popups fit together. A test writes its save into the preferences first and then starts at the
 * table, which takes the save up during that start. From there it drives the window manager or the
 * scene manager, often under a network condition of its own, and watches the running game and the
 * current scene.
 */
#include "foundation/core/window_manager.h"

#include "analytics/variable_manager.h"
#include "challenges/challenges_popup_controller.h"
#include "engagement/review_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/image.h"
#include "foundation/core/hearts_scene_manager.h"
#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "services/local_network.h"
#include "stage/stage.h"
#include "support/logged_events.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/splash_load_screen.h"
#include "ui/widgets/activity_overlay.h"

namespace {

using services::Condition;

class WindowManagerTest : public Stage {
protected:
    // A new game begins in round 1, so reading 3 back shows that the save was taken up.
    static constexpr int kSavedRound = 3;

    // Stores the record as JSON under the key of SaveManager, without playing. It has to run
    // before StartAtTable, because the save is picked up while the table starts.
    static void SaveGame(std::string mode = "QUICK GAME", std::string set = "quick_and_full_hearts") {
        HeartsGameState record;
        record.saveData.gameModeName = std::move(mode);
        record.saveData.gameModeCount = std::move(set);
        record.saveData.round = kSavedRound;
        Preferences::SetString(SaveManager::keyHeartsGameStateSaveData, Json::From(record).Dump());
    }
    static IWindowManager& Windows() { return *GameHeartsManager::Instance()->windowManager; }
    static HeartsGame& Game() { return *GameInstanceManager::RunningGame(); }
    // The old manager's reference turns false once that object is destroyed. Without waiting for
    // this, the game at the old table, already dealt, would satisfy the condition at once.
    // RunningGame is tested before Game, which dereferences it.
    bool ReachesAnotherTable() {
        const auto old = GameHeartsManager::Instance();
        return WaitUntil([&] { return !old && GameInstanceManager::RunningGame() && Game().HasDealt(); }, 15);
    }
};

// Both the mode and its set must fit the offer: FULL GAME resumes from its own set but not when
// saved under full_hearts_only. An unknown offer such as nonsense gives the same result as
// full_hearts_only.
TEST_F(WindowManagerTest, TheSavedGameGoesOnOnlyIfItsModeIsStillOffered) {
    const struct {
        const char *offered, *savedMode, *savedSet;
        bool resumes;
        int endScore;
    } cases[] = {
        {"full_hearts_only", "PLAY HEARTS", "full_hearts_only", true, 50},
        {"nonsense", "PLAY HEARTS", "full_hearts_only", true, 50},
        {"full_hearts_only", "QUICK GAME", "quick_and_full_hearts", false, 50},
        {"quick_and_full_hearts", "FULL GAME", "quick_and_full_hearts", true, 80},
        {"quick_and_full_hearts", "FULL GAME", "full_hearts_only", false, 25},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(Format("{0} of {1} under {2}", c.savedMode, c.savedSet, c.offered));
        Restart();
        SaveGame(c.savedMode, c.savedSet);
        VariableManager::Pin("gameModeCount", std::string(c.offered));
        // The fourth case shows the pinned 80 as its end score. The fifth starts a new game that
        // ends at 25, neither of the pinned numbers.
        VariableManager::Pin("gameEndScore_Quick", 0);
        VariableManager::Pin("gameEndScore_Full", 80);
        LoggedEvents events;
        StartAtTable();
        EXPECT_EQ(Game().CurrentRound(), c.resumes ? kSavedRound : 1);
        EXPECT_EQ(GameData::currentGameInfoForPlay->maxScore, c.endScore);
        EXPECT_EQ(events.Count("eng_gameCreated"), c.resumes ? 0 : 1);
    }
}

TEST_F(WindowManagerTest, AForfeitDiscardsTheGameWhateverTheNetworkDoes) {
    for (const Condition condition : {Condition::Working, Condition::Offline, Condition::Silent}) {
        Restart();
        SaveGame();
        StartAtTable();
        services::LocalNetwork::SetCondition(condition);
        int roundWhenTold = 0;
        // The handler runs while the save still exists: it reads round 3, and the 0 would remain
        // if it were not called. Once ForfeitGame returns, the save is gone.
        Windows().GameForfeited.Add(this, [&] { roundWhenTold = SaveManager::Current().GetRound(); });

        Windows().ForfeitGame();
        EXPECT_EQ(roundWhenTold, kSavedRound);
        EXPECT_FALSE(SaveManager::GetSaveGameShortInfo().haveSaveData);
        EXPECT_TRUE(SceneObject::Find<ActivityOverlay>());
        PlayFromLobby();
        ASSERT_TRUE(WaitUntil([] { return Game().HasDealt(); }));
        EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
        EXPECT_EQ(Game().CurrentRound(), 1);
    }
}

// After 5 seconds the forfeit is still waiting, with table and spinner in place; within 15 more it
// goes on without an answer.
TEST_F(WindowManagerTest, AForfeitKeepsItsSpinnerWhileTheCloudIsSilent) {
    StartAtTable();
    services::LocalNetwork::SetCondition("cloud", Condition::Silent);
    Windows().ForfeitGame();
    Wait(5);
    ASSERT_TRUE(GameHeartsManager::Instance());
    EXPECT_TRUE(SceneObject::Find<ActivityOverlay>());
    ASSERT_TRUE(WaitUntil([] { return !GameHeartsManager::Instance(); }, 15));
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
}

TEST_F(WindowManagerTest, TheWayToTheLobbyKeepsTheSavedGame) {
    SaveGame();
    StartAtTable();
    Windows().HardGoLobby();
    PlayFromLobby();
    ASSERT_TRUE(WaitUntil([] { return Game().HasDealt(); }));
    EXPECT_EQ(Game().CurrentRound(), kSavedRound);
}

// The silent cloud keeps the login from finishing, so the whole wait is measured, in game time.
// The callback notes the current scene, which shows that the lobby is already there when it runs.
TEST_F(WindowManagerTest, TheLobbyWaitsOneSecondForALogin) {
    services::LocalNetwork::SetCondition("cloud", services::Condition::Silent);
    StartAtTable();
    const double asked = Clock::GameTime();
    std::string calledIn;
    GameHeartsManager::Instance()->sceneManager.As<HeartsSceneManager>()->LoadLobby(
        [&] { calledIn = Scenes::CurrentName(); });
    ASSERT_TRUE(WaitUntil([&] { return !calledIn.empty(); }, 10));
    EXPECT_EQ(calledIn, "Lobby");
    EXPECT_NEAR(Clock::GameTime() - asked, 1, 0.05);
}

TEST_F(WindowManagerTest, OfOverlappingLoadsOnlyTheLastSetsItsSceneUp) {
    using Load = void (*)(HeartsSceneManager&, Callback);
    const Load table = [](HeartsSceneManager& scenes, Callback done) { scenes.LoadGameScene(done); };
    const Load lobby = [](HeartsSceneManager& scenes, Callback done) { scenes.LoadLobby(done); };
    const Load bare = [](HeartsSceneManager& scenes, Callback done) { scenes.LoadScene("Lobby", done); };
    for (const auto& [first, last, scene] : {std::tuple{table, table, "GameHearts"},
                                             {table, bare, "Lobby"},
                                             {bare, table, "GameHearts"},
                                             {lobby, table, "GameHearts"},
                                             {lobby, lobby, "Lobby"}}) {
        Restart();
        StartAtTable();
        HeartsSceneManager& scenes = *GameHeartsManager::Instance()->sceneManager.As<HeartsSceneManager>();
        // Both covers are put up by hand to show that the last load takes them down.
        SplashLoadScreen::Show();
        ActivityOverlay::Show();
        std::vector<std::string> calls;
        first(scenes, [&] { calls.push_back("overtaken"); });
        last(scenes, [&] { calls.push_back(Scenes::CurrentName()); });
        // Outlasts the second a lobby load may wait for a login, so that a late callback of the
        // overtaken load would still land in calls.
        Wait(1.2);
        EXPECT_TRUE(WaitUntil([&] { return !calls.empty() && !*SplashLoadScreen::inst; }, 10));
        EXPECT_THAT(calls, testing::ElementsAre(scene));
        EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    }
}

TEST_F(WindowManagerTest, ATableOvertakenByALobbyThatHasToWaitIsNeverBuilt) {
    services::LocalNetwork::SetCondition("cloud", services::Condition::Silent);
    StartAtTable();
    HeartsSceneManager& scenes = *GameHeartsManager::Instance()->sceneManager.As<HeartsSceneManager>();
    std::vector<std::string> built;
    // Added after the first table is up, so the list holds just the scenes loaded from here on.
    Scenes::OnLoaded().Add(this, [&](const std::string& scene) { built.push_back(scene); });
    scenes.LoadGameScene();
    scenes.LoadLobby();
    Wait(2);
    EXPECT_THAT(built, testing::ElementsAre("Lobby"));
}

TEST_F(WindowManagerTest, LobbyAndTableComeOutOfTheDarkHoweverSlowTheLoadAndTakeTouchesMeanwhile) {
    StartAtTable();
    HeartsSceneManager& scenes = *GameHeartsManager::Instance()->sceneManager.As<HeartsSceneManager>();
    for (const bool toLobby : {true, false}) {
        SCOPED_TRACE(toLobby ? "lobby" : "table");
        toLobby ? scenes.LoadLobby() : scenes.LoadGameScene();
        ASSERT_TRUE(WaitUntil([&] { return Scenes::CurrentName() == (toLobby ? "Lobby" : "GameHearts"); }));
        // The last graphic shown lies on top and must be the opaque cover. The reference turns
        // false when the image is destroyed, which the checks below rely on.
        const Ref<Image> dark = Ref(ShownGraphics().back().graphic).As<Image>();
        ASSERT_TRUE(dark);
        EXPECT_EQ(dark->color.a, 1) << "the scene's first frame is never seen bare";

        // After three frames the cover is still more than half opaque, so the time of a slow load
        // is not counted into the fade.
        Running().Step(3);
        ASSERT_TRUE(dark);
        EXPECT_GT(dark->color.a, 0.5f);
        EXPECT_NE(GraphicAt(Screen::Size() / 2).Get(), dark.Get());

        // With game time stopped the cover still goes away, so its fade must run on real time. The
        // scale is set back for the second pass.
        Clock::SetTimeScale(0);  // as some dialogs do
        Wait(0.5);
        EXPECT_FALSE(dark);
        Clock::SetTimeScale(1);
    }
}

TEST_F(WindowManagerTest, TheTutorialsTableIsDealtAndNotReportedAsANewGame) {
    StartAtTable();
    LoggedEvents events;
    SaveManager::ClearGameInfoStatic();
    GameHeartsManager::Instance()->sceneManager.As<HeartsSceneManager>()->LoadTutorialGameScene();
    ASSERT_TRUE(ReachesAnotherTable());
    EXPECT_TRUE(GameData::currentGameInfoForPlay->isTutorialGame);
    EXPECT_EQ(events.Count("eng_gameCreated"), 0);
}

TEST_F(WindowManagerTest, EnteringTheLobbyDropsThePopupsThatWereWaiting) {
    StartAtTable();
    // Two popups are needed: one can be shown at once and leave the queue, the other has to wait.
    Windows().ShowPopup(ReviewUIPopupData());
    Windows().ShowPopup(ChallengesUIPopupData());
    ASSERT_TRUE(PopupManager::IsAnyPopupInQueue());
    Windows().CheckAndStartShowPopupsAfterEnteredInLobby();
    EXPECT_FALSE(PopupManager::IsAnyPopupInQueue());
    EXPECT_FALSE(PopupManager::Instance()->CurrentPopup());
}

TEST_F(WindowManagerTest, PopupsAreFoundByTheClassOfTheirData) {
    struct UnknownData : BaseUIPopupData {};
    StartAtTable();
    EXPECT_THAT([] { Windows().ShowPopup(UnknownData()); },
                testing::ThrowsMessage<std::out_of_range>(
                    "Can't find IUIPopup for UnknownData. Please register popup in RegisterPopups method"));
    Windows().ShowPopup(ReviewUIPopupData());
    EXPECT_TRUE(PopupManager::Instance()->CurrentPopup().As<ReviewManager>());
}

}  // namespace
