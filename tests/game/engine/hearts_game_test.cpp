/*
 * Checks a running Hearts game as a whole: the order of its events, passing, scoring, what holds
 * the command queue, undo, saving and replay. The tests set up a model, call Start and drive the
 * game with PlayUntil and its relatives, while listeners write what they hear into one list.
 * Commands are taken from a queue frame by frame, so a test that blocks the queue first allows a
 * frame for the command already taken. Now gives a position in the game that can be compared
 * before and after.
 */
#include "challenges/game_result.h"
#include "debug/svh_debug.h"
#include "engine/system/files.h"
#include "engine/system/json.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "game/engine/flow_commands.h"
#include "support/game_test.h"
#include "support/unlocked_powerups.h"
#include "table/cards/golden_hand_container.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/so_controller.h"
#include "table/transitions/transition_factory.h"
#include "tutorial/tips_manager.h"
#include "tutorial/tutorial_on_game_scene.h"
#include "ui/house/dialog.h"

namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;
using Events = HeartsGameEvents;

// Collects event and notification names in heard, in the order of their arrival. The two waiting
// helpers frame a human turn: one stops when seat and queue are both ready for a card, the other
// plays a card and returns once the turn has moved on.
class RunningGame : public GameTest {
protected:
    template <class T>
    void Note(INotificationEvent<T>& event, const char* name) {
        On(event, [this, name](const T&) { heard.emplace_back(name); });
    }
    void Note(const char* notification) {
        NotificationManager::AddObserver(notification, this,
                                         [this](const Notification& posted) { heard.emplace_back(posted.name); });
    }
    void WaitForHumansTurn() {
        // The turn alone isn't enough: commands may still be ready to run, and a test that acted
        // now would mix with them.
        PlayUntil([] { return Game().IsPlayersTurn() && !Game().CanRunNextAction(); });
    }
    void PlayHumansCard() {
        PlayLegalCard();
        PlayUntil([] { return !Game().IsPlayersTurn(); });
    }

    std::vector<std::string> heard;
};

TEST(Placements, EqualScoresShareAPlace) {
    using Row = std::pair<std::vector<int>, std::vector<int>>;
    // A place is the number of seats with a lower score, so 10, 20, 20, 30 gives 0, 1, 1, 3 and no
    // one is placed 2. Scores below zero are ranked the same way.
    for (const auto& [scores, places] : {Row{{10, 20, 20, 30}, {0, 1, 1, 3}}, Row{{0, 0, 0, 0}, {0, 0, 0, 0}},
                                         Row{{26, 0, 0, 0}, {3, 0, 0, 0}}, Row{{9, -2, 51, 9}, {1, 0, 3, 1}}}) {
        std::vector<int> found;
        for (const PlacementInfo& seat : HeartsGame::GetPlacements(scores)) found.push_back(seat.Placement);
        EXPECT_EQ(found, places);
    }
}

TEST_F(RunningGame, ListenersThatThrowChangeNothingForTheGameOrForOtherListeners) {
    // Plays the same seeded game to the same point, with or without failing listeners. Clearing
    // the saved game and seeding again are needed for the two runs to be comparable.
    const auto playIntoRoundTwo = [this](bool failing) {
        Restart();
        SaveManager::ClearGameInfoStatic();
        Random::Seed(7);
        const auto listen = [&](auto&... events) {
            // The failing listener is added before the noting one on each event, so the second is
            // heard only if the throw of the first is contained.
            if (failing) (On(events, [](const auto&) { throw std::runtime_error("torn"); }), ...);
            (Note(events, "heard"), ...);
        };
        listen(Events::OnGameInitialized, Events::OnHeartsBroken, Events::OnPlayerGameScoreAdded,
               Events::OnPlayerRoundScoreAdded, Events::OnPlayerRoundScoreSet, Events::OnPlayerRoundScoreReset,
               Events::OnPlayStart, Events::OnCardsDealt, Events::OnCardsPassed, Events::OnCardPlayed,
               Events::OnShootTheMoon, Events::OnTutorialMessage, Events::OnPlayerSwitchToPlay, Events::RoundEndEvent,
               Events::TrickEndEvent, Events::OnHUDCheck, Events::OnPassStateCheck, Events::OnPlayStateCheck,
               Events::OnRoundOverCheck, Events::OnGameOverCheck, Events::OnTutorialStartCheck,
               Events::OnRoundStartCheck, Events::SpadeQueenTakeEvent, Events::BrokenSpadeQueenEvent,
               Events::TrickEndFullInfoEventArgs, Events::HumanTakeCardsOnPassEventArgs);
        Start();
        PlayUntilTrick(2, 1);
        // Emptying the list here keeps the first run out of the second run's count.
        return std::pair(Now(), std::exchange(heard, {}).size());
    };
    const auto undisturbed = playIntoRoundTwo(false), disturbed = playIntoRoundTwo(true);
    EXPECT_EQ(disturbed, undisturbed);
    // One error for each event heard: no throw was lost and none was logged twice.
    EXPECT_THAT(TakeErrors(), AllOf(testing::SizeIs(disturbed.second), Each(testing::HasSubstr("torn"))));
}

TEST_F(RunningGame, ItsDiagnosticsSayWhatHoldsIt) {
    Start();
    const auto splash = Templates::Instantiate("idSpalashLoadingScreen");
    Frames(5);
    // Kept as a reference on purpose; the last check reads the same record after the screen has
    // gone.
    const HeartsGame::Diagnostics& seen = Game().LastDiagnostics();
    EXPECT_TRUE(seen.boolActionQueue && seen.showLoadingScreen);
    EXPECT_FALSE(seen.showFTUE || seen.waitShowTips || seen.boolIsPlayingAnimation);
    splash->Destroy();
    Frames();
    EXPECT_FALSE(seen.showLoadingScreen);
}

TEST_F(RunningGame, TheEventsOfATrickComeInTheirOrder) {
    DealTheMoon();
    TakeHumanSeat();
    Start();
    WaitForHumansTurn();
    Select({"AC"});
    // The listeners are added only now, so the first trick leaves nothing in the list.
    PlayUntil([] { return Game().CurrentTrick() == 1 && Game().IsRoundActiveState(); });

    Note(Events::OnPlayStart, "start");
    Note(Events::OnHUDCheck, "hud");
    Note(Events::BrokenSpadeQueenEvent, "queen played");
    Note(Events::TrickEndFullInfoEventArgs, "full");
    Note(Events::SpadeQueenTakeEvent, "queen taken");
    Note("PlayCardNotification");
    Note("TrickCollected");
    On(Events::OnPlayStateCheck, [&](const auto& args) { heard.push_back(Format("ask {0}", args.PlayerID)); });
    // The turn is read inside the listener: it has already moved to the next seat when the card is
    // announced, hence turn 1 after seat 0.
    On(Events::OnCardPlayed, [&](const auto& args) {
        heard.push_back(Format("played {0}, turn {1}", args.PlayCardCommand.PlayerID, Game().CurrentPlayerIndex()));
    });
    On(Events::OnPlayerRoundScoreAdded, [&](const auto& args) { heard.push_back(Format("+{0}", args.AddAmount)); });
    On(Events::TrickEndEvent, [&](const auto& args) { heard.push_back("end " + args.TrickCards[0]->CardID()); });
    WaitForHumansTurn();
    Select({"QS"});
    PlayUntil([] { return Game().CurrentTrick() == 2 && Game().IsRoundActiveState(); });

    // clang-format off
    EXPECT_THAT(heard, ElementsAreArray({
        "start", "hud", "ask 0", "queen played", "played 0, turn 1", "PlayCardNotification",
        "start", "hud", "ask 1", "played 1, turn 2",
        "start", "hud", "ask 2", "played 2, turn 3",
        "start", "hud", "ask 3", "played 3, turn 0",
        "full", "+13", "+0", "+0", "+0", "queen taken", "end QS", "TrickCollected"}));
    // clang-format on
    EXPECT_FALSE(Game().IsHeartsBroken());
}

TEST_F(RunningGame, AMoonShotCostsTheOthersAndEndsTheGameInOrder) {
    DealTheMoon();
    model.SetGameEndScore(26);
    Start();
    Note(Events::OnHeartsBroken, "broken");
    Note("ShootTheMoonNotification");
    On(Events::OnShootTheMoon, [&](const auto& args) {
        heard.push_back(Format("moon {0}", args.TrickWinner));
        // The points are already turned round when the moon is announced: the shooter has 0 and
        // the others 26 each.
        EXPECT_THAT(Game().GetPlayerRoundPoints(), ElementsAre(0, 26, 26, 26));
    });
    Note("RoundCompletedNotification");
    Note("RoundAndGameOverAnalyticsNotification");
    Note("GameEndedNotification");
    Note(Events::RoundEndEvent, "round end");
    On(Events::GameEndEvent, [&](const auto& args) {
        // Three seats tie at 26 behind the shooter, so seats 1 and 3 both have place 1.
        heard.push_back(Format("places {0} {1}", args.Placements[1].Placement, args.Placements[3].Placement));
    });
    NotificationManager::AddObserver("GameEnded", this, [&](const Notification& posted) {
        heard.push_back(Format("human {0}", posted.Data<GameResult>().Placement.Placement));
    });
    Note(Events::GameEndScoresSetEvent, "scores");
    Note(Events::OnGameOverCheck, "check");
    PlayUntil([&] { return gameOver; });
    // Gives late events time to arrive; the exact list below would fail on any extra one.
    Frames(20);

    EXPECT_THAT(heard, ElementsAre("broken", "ShootTheMoonNotification", "moon 0", "RoundCompletedNotification",
                                   "RoundAndGameOverAnalyticsNotification", "GameEndedNotification", "places 1 1",
                                   "human 0", "scores", "check"));
    EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(0, 26, 26, 26));
    // The last round leads straight to the end of the game, without the stop between rounds.
    EXPECT_FALSE(roundOver);
}

TEST_F(RunningGame, PassesGoLeftRightAcrossAndNowhere) {
    Start();
    On(Events::OnCardsPassed, [&](const auto& args) {
        // The position stands for the giver and the digit for the receiver, so 1230 means that
        // seat 0 gives to 1 and seat 3 to 0. Dashes remain in a round without a pass.
        std::string receivers = "----";
        for (const PassCardCommand& pass : args.PassCommand.PassCardCommands) {
            receivers[pass.FromPlayerID] = static_cast<char>('0' + pass.ToPlayerID);
            // The receiver must already hold the cards when the event comes.
            EXPECT_THAT(HandOf(pass.ToPlayerID), testing::IsSupersetOf(pass.CardIDs));
        }
        heard.push_back(receivers);
    });
    PlayUntilTrick(5, 0);
    EXPECT_THAT(heard, ElementsAre("1230", "3012", "2301", "----", "1230"));
}

TEST_F(RunningGame, ARoundWithoutPassingWaitsForAPlayerWhoMayReDeal) {
    UnlockedPowerups powerups;
    ProviderManager::RegisterManager<IPowerupManager>(powerups.manager);
    Start();

    // In round 4 the screen is quicker than the deal.
    PlayUntil([] { return Game().CurrentRound() == 4 && Game().IsDealActiveState(); });
    // Comes before the game has begun to wait for it and has to be remembered, or the round would
    // hang.
    Post(Events::OnContinueNonPassingRound);
    PlayUntilTrick(4, 0);

    // A stray one changes nothing, neither in a round with a pass nor later.
    PlayUntil([] { return Game().CurrentRound() == 7 && Game().IsPassActiveState(); });
    Post(Events::OnContinueNonPassingRound);
    PlayUntil([] { return Game().CurrentRound() == 8 && Game().IsPassActiveState(); });
    // Nothing has been posted in round 8 yet, so the game must still be waiting. If the stray one
    // from round 7 had been kept, play would have begun by now.
    Frames(30);
    ASSERT_TRUE(Game().IsPassActiveState());
    Post(Events::OnContinueNonPassingRound);
    // A second one must do no harm to the round that the first has started.
    Post(Events::OnContinueNonPassingRound);
    PlayUntilTrick(8, 2);
}

TEST_F(RunningGame, ContinuingTwiceBeginsOneRound) {
    Start();
    PlayUntil([&] { return roundOver; });
    // Elsewhere PlayUntilTrick gets past the end of a round without this post, so here the signal
    // comes on top. The game must still arrive in round 2 rather than skip it.
    Post(Events::OnRoundEndContinue);
    PlayUntilTrick(2, 1);
}

TEST_F(RunningGame, TheQueueWaitsForTheMenuAndAnimationsButNotForACommandAlreadyTaken) {
    Start();
    PlayUntil([&] { return roundOver; });
    // With transitions skipped, the delay of the first command would not be put to the test.
    Game().TransitionFactory().skipTransitions = false;
    // The score is stored when the lambda is made. Blocking lowers the points of seat 0, so the
    // difference grows by the amount blocked.
    const auto blocked = [before = Game().GetPlayerGamePoints()[0]] {
        return before - Game().GetPlayerGamePoints()[0];
    };
    Game().AddCommandGroup(BlockPointsCommand(1, 0.5f), BlockPointsCommand(2));
    ASSERT_TRUE(WaitUntil([] { return Game().CanRunNextAction(); }));
    // Lets the queue take the first command, whose delay of 0.5 seconds then runs on.
    Frames();

    Game().AddAnimation("banner");
    GameHeartsManager::Instance()->SetActiveMenuBtn(false);
    // After 0.4 seconds the delay isn't over. At 0.7 the first command has run in spite of both
    // obstacles, but the second may not start.
    Wait(0.4);
    EXPECT_EQ(blocked(), 0);
    Wait(0.3);
    EXPECT_EQ(blocked(), 1);

    // From here one obstacle is lifted at a time: first the banner alone holds the queue, then the
    // menu alone. With both gone the second command brings the total to 1 + 2 = 3.
    GameHeartsManager::Instance()->SetActiveMenuBtn(true);
    Frames(5);
    EXPECT_EQ(blocked(), 1);
    GameHeartsManager::Instance()->SetActiveMenuBtn(false);
    Game().RemoveAnimation("banner");
    Frames(5);
    EXPECT_EQ(blocked(), 1);
    GameHeartsManager::Instance()->SetActiveMenuBtn(true);
    Frames(2);
    EXPECT_EQ(blocked(), 3);
}

TEST_F(RunningGame, ATipOrTheRulesHoldTheGame) {
    Start();
    PlayUntilTrick(1, 1);
    // Points at the two flags in turn, so the same steps are run for slides and for tips.
    for (bool* shown : {&Spawn<TutorialOnGameScene>().isPlayerSeeNowSlides, &Spawn<TipsManager>().needWaitTips}) {
        *shown = true;
        Frames();  // for a command already taken
        const Position held = Now();
        Frames(50);
        EXPECT_EQ(Now(), held);
        *shown = false;
        PlayUntilTrick(1, held.trick + 1);
    }
}

TEST_F(RunningGame, AnyWindowHoldsTheGameUntilTheLastOneHasClosed) {
    const auto open = [](const char* name, house::ModalStyle style) {
        SceneObject& root = SceneObject::Create(name);
        house::ModalScreen(root, {800, 600}, std::move(style));
        return Ref(root);
    };
    Start();
    // Neither a window that starts closed nor a bare Modal may count as open; otherwise the first
    // trick would not be reached.
    open("KeptClosed", {.startsClosed = true});
    Modal::Of(SceneObject::Create("RaisedCard"));
    PlayUntilTrick(1, 1);

    const Ref<SceneObject> store = open("Store", {});
    Frames();  // for a command already taken
    const Position held = Now();
    Frames(50);
    store->Destroy();
    // Nine frames pass with no window open, and the game must still not move. That gap lets a
    // following window take over before a command slips through.
    Frames(9);
    const Ref<SceneObject> reward = open("Reward", {house::ModalKind::Plain});
    Frames(50);
    EXPECT_EQ(Now(), held);
    reward->Destroy();
    PlayUntilTrick(1, 2);
}

TEST_F(RunningGame, LeavingItDeletesTheCommandLogAndNoOtherFile) {
    Start();
    const auto log = Files::PathOf(Folder::Persistent, "hearts_save.txt");
    // Begins with the full name of the log, so deleting by prefix would take it too.
    const auto copy = Files::PathOf(Folder::Persistent, "hearts_save.txt.kept");
    for (const auto& file : {log, copy}) Files::Write(file, "{}");
    GameInstanceManager::Instance()->ExitGame();
    EXPECT_FALSE(Files::Exists(log));
    EXPECT_TRUE(Files::Exists(copy));
}

TEST_F(RunningGame, OfAGroupOnlyWhatHasRunIsUndoneAndRedoneAtOnce) {
    Start();
    PlayUntil([&] { return roundOver; });
    // The round is over, so the game adds no points of its own to the list.
    Frames(5);
    On(Events::OnPlayerGameScoreAdded, [&](const auto& args) { heard.push_back(ToText(args.AddAmount)); });
    std::vector<std::shared_ptr<GameCommand>> commands;
    for (const int points : {1, 2, 3}) commands.push_back(std::make_shared<BlockPointsCommand>(points));

    CommandStack stack;
    // Undoing with an empty stack must do nothing.
    stack.Undo(Game());
    stack.Do(std::make_shared<CommandGroup>(commands, Ids()), Game());
    Frames(4);  // two for each
    // Drops the third command before its turn. From now on the group counts as the two commands
    // that ran.
    Game().ClearActions();
    stack.Undo(Game());
    stack.Redo(Game());
    stack.Redo(Game());
    // Undo runs backwards, giving 2 and then 1, and redo runs forwards again. The second redo
    // finds nothing, and the 3 does not appear at all.
    EXPECT_THAT(heard, ElementsAre("-1", "-2", "2", "1", "-1", "-2"));
}

TEST_F(RunningGame, TheDebugConsoleCanForceTheHumansPlace) {
    GameData::SetupDefaultValue();
    model.SetGameEndScore(50);
    SVHDebug& debug = Spawn<SVHDebug>();
    for (int place = 0; place < 4; ++place) {
        debug.SetPlace(place);
        // Each pass must begin a new game, not go on from what the last one saved.
        SaveManager::ClearGameInfoStatic();
        Start();
        PlayUntil([&] { return gameOver; });
        EXPECT_EQ(HeartsGame::GetPlacements(Game().GetPlayerGamePoints())[0].Placement, place);
    }
}

TEST_F(RunningGame, ARoundIsPlayedWithMovingCardsToo) {
    Start();
    Game().TransitionFactory().skipTransitions = false;
    // Makes sure that cards really move; if they didn't, the round below would prove nothing new.
    ASSERT_TRUE(WaitUntil([] { return Game().IsInTransition(); }));
    ASSERT_TRUE(WaitUntil([&] { return roundOver; }, 120));
}

TEST_F(RunningGame, EveryTurnCanBeUndoneAlsoAMoonShotAndTheEndOfARound) {
    DealTheMoon();
    TakeHumanSeat();
    Start();
    // The human seat is played by the test, so it has to pass too, in the first round and whenever
    // a pass is asked for again. It gives the first three cards of the hand.
    On(Events::OnPassStateCheck, [&](const auto& args) {
        if (!args.ShouldShowPassUI) return;
        const Ids hand = HandOf(0);
        Select({hand.begin(), hand.begin() + 3});
        Post(Events::OnPlayerPassConfirmed);
    });
    WaitForHumansTurn();
    // Before the human's first card there is no point to return to.
    EXPECT_FALSE(Game().UndoToLastUndoPoint());

    // The saved game as text, for comparison. The two times run on while turns are repeated and
    // would differ. The flag for broken hearts is left out as well, so this check says nothing
    // about it.
    const auto savedGame = [] {
        Json saved = Json::Parse(SaveManager::GetJson())["saveData"];
        for (const char* time : {"gameTime", "roundTime"}) saved.Members().erase(time);
        saved.Members().erase("isHeartsBroken");
        return saved.Dump();
    };
    while (Game().CurrentRound() == 1 || Game().CurrentTrick() < 3) {
        const Position before = Now();
        const std::string savedBefore = savedGame();
        PlayHumansCard();
        // Right after the card, with the others still to play, undo is refused. It works again
        // once the turn has come back.
        EXPECT_FALSE(Game().UndoToLastUndoPoint());
        WaitForHumansTurn();

        ASSERT_TRUE(Game().UndoToLastUndoPoint());
        WaitForHumansTurn();
        ASSERT_EQ(Now(), before);
        EXPECT_EQ(savedGame(), savedBefore);
        EXPECT_TRUE(Game().CommandStack().RedoStack().empty());
        // Plays again after the undo, so the loop moves on by one turn and the next undo starts
        // from a game that has been undone before.
        PlayHumansCard();
        WaitForHumansTurn();
    }
    EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(0, 26, 26, 26));
    EXPECT_EQ(Game().CurrentPassDirection(), PassDirection::Left);
    // The shot was undone and played again, yet it may be counted just once.
    EXPECT_EQ(SaveManager::Current().GetShootTheMoonCount(), 1);
}

TEST_F(RunningGame, TheCommandLogIsWrittenAfterTheHumansCardAndReplaysTheGame) {
    SOController::inst().globalGameValue.fakeOptimization = false;
    Start();
    const auto file = Files::PathOf(Folder::Persistent, "hearts_save.txt");
    PlayUntil([] { return Game().IsPlayersTurn(); });
    // Reaching the turn is not enough to write the log; the human's card is.
    EXPECT_FALSE(Files::Exists(file));
    PlayUntil([&] { return Files::Exists(file); });

    const Json log = Json::Parse(*Files::Read(file));
    EXPECT_EQ(log["gameType"], Json("Local"));
    const auto hasRun = [](const Json& group) { return group["Commands"][0]["HasExecuted"].As<bool>(); };
    // The search passes over groups that have not run and stops at the first whose leading command
    // has.
    const Json& group = *std::ranges::find_if(log["commands"].Items(), hasRun);
    EXPECT_EQ(group["Tags"][0], Json("save"));
    EXPECT_EQ(group["Commands"][0]["PlayCardCommand"]["CardID"], Json(*Now().played[0].begin()));
    // Compared as text, which fixes the order of the fields and the spelling of numbers in the
    // file.
    EXPECT_EQ(group["Commands"][1].Dump(),
              R"({"$type":"PopStateCommand","PopState":4,"HasExecuted":true,"Delay":0.0})");

    SOController::inst().globalGameValue.fakeOptimization = true;
    PlayUntil([] { return Game().CurrentRound() == 2 && Game().CurrentTrick() == 9 && Game().IsTrickActiveState(); });
    const Position position = Now();
    // This refers to the stack of the running game, so the groups must be put into the model, in
    // reverse order, before Start begins another game.
    const CommandGroups& history = Game().CommandStack().UndoStack();
    model.commands.assign(history.rbegin(), history.rend());
    SaveManager::ClearGameInfoStatic();
    Start();
    // No frames are run in between: the replay has to be complete when Start returns.
    EXPECT_EQ(Now(), position);
    PlayUntil([&] { return roundOver; });
}

TEST_F(RunningGame, AGoldenHandDealsAnewAndEverybodyPassesAgain) {
    TakeHumanSeat();
    Start();
    PlayUntil([] { return Game().IsPassActiveState(); });
    const Position dealt = Now();
    CardContainer& fan = Game().LevelInfo().GoldenHandContainer();
    fan.AddCards(nullptr, Game().CardsOf(HandOf(0)), nullptr);
    const PlayerHands before = Game().GetExistingPlayerHandStrings(fan);
    // Working out the new hands already counts as using a power-up, before the command itself is
    // run.
    EXPECT_FALSE(Game().HasUsedAnyPowerUp());
    const PlayerHands after = Game().GetPlayerHandStringsAfterGoldenHand();
    EXPECT_TRUE(Game().HasUsedAnyPowerUp());
    GoldenHandCommand golden(before, after);

    golden.Do(Game(), false);
    EXPECT_THAT(fan.CardsId(), testing::UnorderedElementsAreArray(after.at(0)));
    for (int seat = 1; seat < 4; ++seat) EXPECT_EQ(HandOf(seat).size(), 13u);
    EXPECT_EQ(fan.Cards().size(), 13u);
    // The old passes name cards from the old hands, so they must be gone.
    EXPECT_TRUE(Game().PassCardCommands().empty());

    // Moves the new cards from the fan into the hand, so undo has to take them back from there.
    Game().Pawn(0).HandContainer().AddCards(fan, fan.Cards(), nullptr);
    golden.Undo(Game());
    EXPECT_EQ(Now(), dealt);
    // The three computer seats had passed before the new deal, and their passes return with the
    // old hands.
    EXPECT_EQ(Game().PassCardCommands().size(), 3u);
}

TEST_F(RunningGame, TheFirstScriptedGameWaitsForItsIntroductionAndLastsOneRound) {
    const auto players = model.players;
    model = GameInstanceManager::HeartsLocalGameOneData().Model();
    // Keeps the seats of the fixture, since the scripted model brings its own players.
    model.players = players;
    On(Events::OnTutorialMessage, [&](const auto& args) { heard.push_back(args.TutorialMessageData.TutorialMessage); });
    Start();
    Frames(30);
    // Without the signal the game stays before its first round, however long it runs.
    EXPECT_EQ(Game().CurrentRound(), 0);

    Post(Events::OnStartNewRound);
    PlayUntil([&] { return gameOver; });
    EXPECT_EQ(Game().CurrentRound(), 1);
    ASSERT_GT(heard.size(), 2u);
    EXPECT_EQ(heard[0], "Play a card, and make sure to match the suit.");
    EXPECT_EQ(heard[1], "Great job! The highest club card took the pile.");
    // The last message is empty, which leaves no text standing at the end of the game.
    EXPECT_EQ(heard.back(), "");
}

}  // namespace
