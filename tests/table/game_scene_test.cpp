/*
 * Drives the table scene from seating to the end of a game and checks what it announces and leaves
 * behind: a new deal, a resumed round, seat names, power-up lookup, the clock over a pause,
 * replay, restart and fades. Tests usually seat a game with SitDown, let it run to a state with
 * Await and then compare results. Observers append a label to one shared list, so both the set and
 * the order of notifications can be checked, and only those posted after registration count.
 */
#include "challenges/game_result.h"
#include "engine/ui/image.h"
#include "foundation/core/notification_manager.h"
#include "lobby/experience/earned_experience.h"
#include "stage/table_stage.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/so_controller.h"

namespace {

using Names = std::vector<std::string>;
using testing::AnyOf;
using testing::ElementsAre;

class GameSceneTest : public TableStage {
protected:
    // The lambda keeps the bare pointer and no copy of the text, so the name must outlive the
    // observer. String literals do.
    void Listen(const char* name) {
        NotificationManager::AddObserver(name, this, [this, name](const Notification&) { heard.push_back(name); });
    }
    // For typed events the label is free to choose; sender and payload are dropped, as only the
    // order matters here.
    template <class T>
    void Listen(INotificationEvent<T>& event, const char* name) {
        Hearts::NotificationManager::AddObserverToEvent(event, this,
                                                        [this, name](Sender, const T&) { heard.push_back(name); });
    }

    Names heard;
};

TEST_F(GameSceneTest, DealsANewGameAndWaitsForThePass) {
    Listen("GameStarted");
    SitDown({.endScore = 25});
    Await("the pass", [] { return Game().IsPassActiveState(); });
    // Three more seconds must neither end the pass nor announce the game a second time.
    Wait(3);
    EXPECT_TRUE(Root().isPassActiveState());
    for (int seat = 0; seat < 4; ++seat) EXPECT_EQ(HandOf(seat).size(), 13u);
    EXPECT_EQ(Game().Model().GameEndScore(), 25);
    EXPECT_THAT(heard, ElementsAre("GameStarted"));
}

TEST_F(GameSceneTest, ASavedRoundGoesOnAndIsNoNewGame) {
    Listen("GameStarted");
    // Seat 3 leads its 5C, so the human at seat 0 must follow clubs and 2C is the only legal card;
    // 5H is not.
    SitDown({.hands = {"2C 5H", "3C 6H", "4C 7H", "5C 8H"}, .leader = 3, .gameScores = {1, 2, 3, 4}, .round = 2});
    Await("my turn", IsTimeToPlay);
    EXPECT_THAT(LegalCards(), ElementsAre("2C"));
    EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(1, 2, 3, 4));
    EXPECT_EQ(Game().CurrentRound(), 2);
    EXPECT_THAT(heard, ElementsAre());
}

TEST_F(GameSceneTest, WithoutAnEndScoreOrAKnownLeagueAGameStillStartsAndEnds) {
    *GameData::currentGameInfoForPlay = {.leagueId = "nowhere"};
    Scenes::Load("GameHearts");
    Frames();
    EXPECT_EQ(Game().Model().GameEndScore(), 50);
    for (const auto& player : Game().Model().Players()) EXPECT_EQ(player.DifficultyLevel(), 1);
    Root().HardVeryBadEndGame();
    EXPECT_TRUE(GameData::currentGameInfoEndGame->haveInfoEndGame);
}

TEST_F(GameSceneTest, NamelessSeatsGetNamesThatNobodyHas) {
    const auto drawn = AnyOf("First", "Third", "Four", "Five", "Six", "Dude", "Nope");
    // The names are drawn at random, so one draw proves little. If two seats drew independently
    // from seven names, 40 rounds would miss a clash with a chance of about 0.2 percent.
    for (int i = 0; i < 40; ++i) {
        const Names names = GameInstanceManager::GetPlayerNames({"Ann", "", "Second", ""});
        // Seat 0 is called Player although Ann was given; only the flag set below lets its own
        // name through and names blank seats by their position.
        ASSERT_THAT(names, ElementsAre("Player", drawn, "Second", drawn));
        ASSERT_NE(names[1], names[3]);
    }
    SOController::inst().globalGameValue.useCustomNamePlayer = true;
    EXPECT_THAT(GameInstanceManager::GetPlayerNames({"Ann", "", "Bo", ""}),
                ElementsAre("Ann", "Left", "Across", "Right"));
}

TEST_F(GameSceneTest, PowerUpsAreFoundByEitherName) {
    const auto& manager = Spawn<GameInstanceManager>();
    // Compares addresses, so the lookup has to return the manager's own entry and not an equal
    // copy.
    EXPECT_EQ(manager.GetPowerupData(manager.UndoPowerUpData().PowerupID()), &manager.UndoPowerUpData());
    EXPECT_EQ(manager.GetPowerupData(manager.GoldenHandPowerUpData().PlayfabItemID()),
              &manager.GoldenHandPowerUpData());
    // An unknown name gives null and logs exactly one error, which has to be taken here.
    EXPECT_EQ(manager.GetPowerupData("joker"), nullptr);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(GameSceneTest, TheClockStandsInTheBackgroundAndTheHandIsRedrawnAfterwards) {
    SitDown();
    // Registered after seating, so redraws during the deal are not counted.
    Listen("UpdateHandVisualKey");
    Root().roundAndGameTimer.SetGameTime(59);
    Running().SetPaused(true);
    Wait(2);
    Running().SetPaused(false);
    EXPECT_EQ(Root().roundAndGameTimer.GetGameTime(), 59);
    Running().Step(0.6);  // in a window, the first frame is as long as the break
    Wait(0.45);
    EXPECT_EQ(heard.size(), 0u);
    Wait(8);
    EXPECT_EQ(heard.size(), 10u);
    // The two paused seconds do not count, but the long frame does: 0.6 + 0.45 + 8 = 9.05 seconds,
    // which takes the clock from 59 to 68.
    EXPECT_EQ(Root().roundAndGameTimer.GetGameTime(), 68);
}

TEST_F(GameSceneTest, AReplayBuildsAFreshGameAfterAMoment) {
    SitDown();
    Await("the pass", [] { return Game().IsPassActiveState(); });
    Listen("GameStarted");
    Listen(HeartsGameEvents::OnGameInitialized, "OnGameInitialized");
    GameInstanceManager::Instance()->ReplayGame();
    Frames(3);
    // The old game is already gone and the new one not yet built, so for a moment there is no
    // running game.
    EXPECT_EQ(GameInstanceManager::RunningGame(), nullptr);
    Wait(0.1);
    Await("the pass", [] { return Game().IsPassActiveState(); });
    EXPECT_THAT(heard, ElementsAre("OnGameInitialized"));
    // More than 52 would mean that cards of the old game were left beside the new ones.
    EXPECT_EQ(Root().GetAllCard2D().size(), 52u);
}

TEST_F(GameSceneTest, AForcedEndTellsEverybodyInOrderAndKeepsThePlaceForTheLobby) {
    SitDown({.hands = {"2C 5H", "3C 6H", "4C 7H", "5C 8H"}, .gameScores = {12, 30, 3, 14}, .round = 3});
    Await("my turn", IsTimeToPlay);
    Listen("GameEndedNotification");
    Listen("GameEnded");
    Listen(HeartsGameEvents::GameEndEvent, "end");
    Listen(HeartsGameEvents::OnTutorialMessage, "message");
    Listen(HeartsGameEvents::GameEndScoresSetEvent, "scores");
    Listen(HeartsGameEvents::OnHUDCheck, "hud");
    Listen(HeartsGameEvents::OnRoundOverCheck, "round");
    Listen(HeartsGameEvents::OnGameOverCheck, "game");
    HUDEventArgs hud;
    // A second observer for the same event and owner joins the first one; "hud" is still heard
    // below.
    Hearts::NotificationManager::AddObserverToEvent(HeartsGameEvents::OnHUDCheck, this,
                                                    [&](Sender, const HUDEventArgs& args) { hud = args; });
    Root().HardVeryBadEndGame();
    EXPECT_TRUE(hud.ShouldShowHUDUI);  // as the game has it in the middle of a trick
    EXPECT_THAT(heard,
                ElementsAre("GameEndedNotification", "end", "GameEnded", "message", "scores", "hud", "round", "game"));
    // The lowest score leads: 3 is first, 12 second, 14 third and 30 last, which puts seat 0 in
    // place 2.
    EXPECT_EQ(GameData::currentGameInfoEndGame->place, 2);
    EXPECT_EQ(EarnedExperience::Owed(), 0);
}

TEST_F(GameSceneTest, ARestartBindsTheNewSceneAsTheOldOneWas) {
    SitDown({.round = 2});
    const Ref<GameHeartsManager> old = Root();
    // Set by hand so that the restart has something to clear.
    GameData::currentGameInfoEndGame->haveInfoEndGame = true;
    Root().RestartGame();
    // The old reference turns false once its object is destroyed. Checking windowManager alone
    // could succeed in the old scene.
    Await("the new scene", [&] { return !old && Root().windowManager; });
    EXPECT_TRUE(GameData::currentGameInfoForPlay->isNewGame);
    EXPECT_FALSE(GameData::currentGameInfoEndGame->haveInfoEndGame);
    EXPECT_TRUE(Root().userInfo && Root().statisticsManager && Root().tutorialManager && Root().sceneManager);
}

TEST_F(GameSceneTest, ALaterFadeTakesOverFromAnEarlierOne) {
    SitDown({.hands = {"2C 5H", "3C 6H", "4C 7H", "5C 8H"}});
    Await("my turn", IsTimeToPlay);
    Root().SetFadeBackImage(true, false);
    Wait(0.25);
    EXPECT_GT(Root().hardBlackScreen->color.a, 0.2f);
    // Starts while the screen is partly dark. If the earlier fade kept writing its alpha, the
    // value would not rest at exactly 0.
    Root().SetFadeBackImage(false, true);
    Wait(0.5);
    EXPECT_EQ(Root().hardBlackScreen->color.a, 0);
}

}  // namespace
