/*
 * Plays the last trick of a rigged game and follows what comes after it: the banner, the
 * experience, the podium and the buttons that lead to another game. Scores are chosen so that the
 * trick ends the game with known places, which are then read from the podium's columns, its
 * effects and the sounds heard. Other tests press the buttons twice, use the back key, remove an
 * object the sequence might wait for, or enter the sequence part way.
 */
#include "engine/ui/button.h"
#include "foundation/core/notification_manager.h"
#include "round/animations/animation_manager.h"
#include "round/animations/final_score_diagram_animation.h"
#include "round/animations/one_column.h"
#include "round/screens/game_end_screen_state_view.h"
#include "stage/table_stage.h"
#include "support/heard.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_animation.h"
#include "ui/statemachine/ui_events.h"

namespace {

using Scores = std::array<int, 4>;

class GameEnd : public TableStage {
protected:
    // Seat 3 takes the last trick, of four hearts, and with it ends the game at these scores.
    void EndWith(Scores scores) {
        // The four hearts are taken off first and come back with the trick. For scores of 20, 20,
        // 35 and 60, seat 3 starts at 56 and reaches the limit of 60 exactly. Seat 3 must have the
        // highest score, or the limit would already be reached by another seat.
        const int endScore = scores[3];
        scores[3] -= 4;
        SitDown({.endScore = endScore, .hands = {"2H", "3H", "4H", "5H"}, .gameScores = scores, .round = 3});
        // Created after the table is set up, so that the sounds checked are those from the last
        // trick on.
        heard.emplace();
        PlayCard();
        Await("the game's end", [] { return Game().IsGameOver(); });
    }
    void AwaitPodium() {
        GoOnToPodium();
        Wait(4);
    }

    static FinalScoreDiagramAnimation& Diagram() {
        return *AnimationManager::Instance()->GetFinalScoreDiagramAnimation();
    }
    // "Name score", from the first place down.
    static std::vector<std::string> Podium() {
        std::vector<std::string> places;
        for (const auto& column : Diagram().listOneColumn)
            places.push_back(column->namePlayerText->Text() + " " + column->scorePlayerText->Text());
        return places;
    }
    // The places whose hearts swell in the next seconds.
    std::set<int> BeatingColumns() {
        // A beat is a passing change of scale that a single look could miss, so this samples
        // twenty times, 0.1 seconds apart. One child above 1.5 is enough to count its column.
        std::set<int> beating;
        for (int moment = 0; moment < 20; ++moment, Wait(0.1))
            for (int place = 0; place < 4; ++place)
                for (const auto& part : Diagram().listOneColumn[place]->Object().Children())
                    if (part->LocalScale().x > 1.5f) beating.insert(place);
        return beating;
    }
    // Matches any part of a path, so tests can name a sound without its folder.
    bool WasHeard(std::string_view sound) const {
        return std::ranges::any_of(heard->Paths(), [&](const std::string& path) { return Contains(path, sound); });
    }

    // Empty until a test starts listening; WasHeard must not be called before that.
    std::optional<Heard> heard;
};

// One way for a game to end, seen from the human at seat 0. The scores are final ones by seat,
// while seatsByPlace lists the seats from first place to last.
struct Outcome {
    std::string name;
    Scores scores;
    std::array<int, 4> seatsByPlace;
    std::string banner, fanfare;
    Vec2 window;
};

// Found by GoogleTest through its name, so a failure prints the outcome's name and not its raw
// bytes.
void PrintTo(const Outcome& outcome, std::ostream* out) { *out << outcome.name; }

class GameEndPlaces : public GameEnd, public testing::WithParamInterface<Outcome> {};

TEST_P(GameEndPlaces, TheBannerLeadsToAPodiumWithEverybodyInTheirPlace) {
    const Outcome& outcome = GetParam();
    // The human's place, counted from 0. For the order 2, 0, 1, 3 it is 1, which is second place.
    const int place = std::ranges::find(outcome.seatsByPlace, 0) - outcome.seatsByPlace.begin();
    SetWindow(outcome.window);
    EndWith(outcome.scores);
    // The wait is meant to fail: the buttons must stay hidden for the whole two seconds in which
    // the banner has the screen.
    EXPECT_FALSE(WaitUntil([this] { return bool(Shows("PLAY AGAIN")); }, 2)) << "not for a single frame";
    EXPECT_TRUE(Shows(outcome.banner));
    SavePicture("game_end_banner_" + outcome.name);

    AwaitPodium();
    SavePicture("game_end_podium_" + outcome.name);
    std::vector<std::string> expected;
    for (const int seat : outcome.seatsByPlace)
        expected.push_back(Format("{0} {1}", Game().Model().Players()[seat].DisplayName(), outcome.scores[seat]));
    EXPECT_EQ(Podium(), expected);
    // Only the human's own column may beat.
    EXPECT_EQ(BeatingColumns(), std::set{place});
    // Particles, applause and the rising sound belong to the first two places, fireworks to the
    // first alone.
    EXPECT_EQ(Diagram().particles->ActiveSelf(), place <= 1);
    EXPECT_TRUE(CanTap("LOBBY"));

    EXPECT_TRUE(WasHeard(outcome.fanfare));
    EXPECT_EQ(WasHeard("firework"), place == 0);
    EXPECT_EQ(WasHeard("applause"), place <= 1);
    EXPECT_EQ(WasHeard("rank_up"), place <= 1);
    EXPECT_EQ(WasHeard("rank_down"), place == 3);
}

// The lowest score wins, and a tie is listed by seat: 20 against 20 puts seat 0 first, and the two
// scores of 12 push the human's 44 down to third. The windows cover the ratios 16:9, 4:3 and 20:9.
INSTANTIATE_TEST_SUITE_P(
    , GameEndPlaces,
    testing::Values(Outcome{"shared_first", {20, 20, 35, 60}, {0, 1, 2, 3}, "YOU WIN!", "place_first", {1920, 1080}},
                    Outcome{"second", {31, 97, 0, 104}, {2, 0, 1, 3}, "2ND PLACE", "place_second", {1440, 1080}},
                    Outcome{"third", {44, 12, 12, 50}, {1, 2, 0, 3}, "3RD PLACE", "place_third", {2400, 1080}}),
    [](const auto& test) { return test.param.name; });

TEST_F(GameEnd, TheLastPlaceGetsNoApplause) {
    // EndWith always leaves seat 3 last, so this table is dealt by hand: the human's ace takes
    // four hearts and 48 becomes 52, the highest score.
    SitDown({.hands = {"AH", "3H", "4H", "5H"}, .gameScores = {48, 30, 10, 20}, .round = 3});
    heard.emplace();
    PlayCard();
    ASSERT_TRUE(WaitFor("4TH PLACE"));
    AwaitPodium();
    EXPECT_TRUE(Podium()[3].ends_with(" 52"));
    EXPECT_TRUE(WasHeard("place_last") && WasHeard("rank_down"));
    EXPECT_FALSE(WasHeard("applause") || Diagram().particles->ActiveSelf());
}

// Tied rows come in with the same place and must leave with places of their own. In 2, 0, 2, 0 the
// seats 1 and 3 share place 0 and become 0 and 1, while seats 0 and 2 become 2 and 3.
TEST(GameEndRows, SharedPlacesAreOrderedBySeat) {
    const std::pair<Scores, Scores> cases[] = {{{0, 0, 0, 3}, {0, 1, 2, 3}},
                                               {{0, 0, 0, 0}, {0, 1, 2, 3}},
                                               {{2, 0, 2, 0}, {2, 0, 3, 1}},
                                               {{1, 1, 0, 1}, {1, 2, 0, 3}}};
    for (const auto& [shared, distinct] : cases) {
        std::vector<PlayerScoreInfo> rows(4);
        for (int seat = 0; seat < 4; ++seat) rows[seat].place = shared[seat];
        GameEndScreenStateView::CheckForEqualPlaces(rows);
        EXPECT_EQ((Scores{rows[0].place, rows[1].place, rows[2].place, rows[3].place}), distinct);
    }
}

TEST_F(GameEnd, EitherButtonLeadsToAFreshGameAndOnlyTheFirstPressCounts) {
    for (const auto& [first, second] : {std::pair("PLAY AGAIN", "LOBBY"), std::pair("LOBBY", "PLAY AGAIN")}) {
        SCOPED_TRACE(first);
        Restart();
        EndWith({10, 20, 30, 50});
        AwaitPodium();
        int leftForLobby = 0;
        // Counts how often the lobby is chosen, to show that neither a repeated press nor the
        // other button adds anything.
        NotificationManager::AddObserver("FtueStepNotification", &Diagram(), [&](const auto&) { ++leftForLobby; });
        // Turns empty once the old table is destroyed, which is how the wait below tells a new
        // game from the finished one.
        const Ref<GameHeartsManager> oldTable = Root();
        // Invokes the handlers directly, so the later presses arrive even if the first one has
        // already blocked input.
        for (const char* text : {first, first, second}) ObjectWith(text)->GetAbove<Button>()->onClick.Invoke();
        EXPECT_EQ(leftForLobby, first == std::string("LOBBY") ? 1 : 0);

        if (first == std::string("LOBBY")) PlayFromLobby();
        Await("another table", [&] { return !oldTable && GameInstanceManager::RunningGame(); });
        // A round that begins with passing, at round 1 and with no points, shows that nothing of
        // the old game was carried over.
        PassThreeCards();
        EXPECT_EQ(Game().CurrentRound(), 1);
        EXPECT_EQ(Game().GetPlayerGamePoints(), std::vector(4, 0));
        EXPECT_FALSE(Shows("PLAY AGAIN"));
    }
}

TEST_F(GameEnd, AWholeGameEndsAndTheNextOneToo) {
    // Every round hands out points, so a limit of 1 ends this game after its first round.
    SitDown({.endScore = 1});
    for (int game = 0; game < 2; ++game) {
        PassThreeCards();
        PlayToGameEnd();
        AwaitPodium();
        const Ref<GameHeartsManager> oldTable = Root();
        Tap("PLAY AGAIN");
        Await("another table", [&] { return !oldTable && GameInstanceManager::RunningGame(); });
    }
}

TEST_F(GameEnd, AFinishedGameCannotBeForfeited) {
    EndWith({10, 20, 30, 50});
    AwaitPodium();
    // Compares all texts on screen, so any dialog opened by the back key would be noticed.
    const auto before = Texts();
    GoBack();
    Wait(1);
    EXPECT_EQ(Texts(), before);
}

TEST_F(GameEnd, TheBackKeyCannotLeadPastTheExperience) {
    EndWith({10, 20, 30, 50});
    // Ten presses over three seconds cover the stretch from the banner on. None may jump ahead to
    // the buttons, and the experience must still appear afterwards.
    for (int press = 0; press < 10; ++press, Wait(0.3)) {
        GoBack();
        ASSERT_FALSE(Shows("LOBBY"));
    }
    EXPECT_TRUE(WaitFor("EXPERIENCE"));
}

TEST_F(GameEnd, ItDoesNotWaitForCardSpotsThatAreNotThere) {
    SitDown({.hands = {"2H", "3H", "4H", "5H"}, .gameScores = {0, 10, 20, 49}, .round = 3});
    heard.emplace();
    // Removed before the last card is played, so the end of the game has to get by without this
    // animation. The applause shows that the podium was reached.
    SceneObject::Find<CardSpotsAnimation>()->Object().Destroy();
    PlayCard();
    AwaitPodium();
    EXPECT_TRUE(WasHeard("applause"));
}

TEST_F(GameEnd, ADeveloperCanCallUpThePodiumAlone) {
    SitDown();
    // No round has been finished here, so the podium has to work from a fresh table. It puts the
    // human third, which is column 2.
    AnimationManager::Instance()->DebugSetWin3Place(true);
    Await("the buttons", [this] { return CanTap("PLAY AGAIN"); });
    Wait(4);
    EXPECT_TRUE(Podium()[2].starts_with(Game().Model().Players()[0].DisplayName() + " "));
    EXPECT_EQ(BeatingColumns(), std::set{2});
}

TEST_F(GameEnd, TheRewardScreenOffersOnlyToContinue) {
    EndWith({10, 20, 30, 50});
    AwaitPodium();
    // Clears the podium away, then asks for the reward view directly, as no button leads there in
    // this test.
    Diagram().Object().SetActive(false);
    Hearts::NotificationManager::PostEventNotification(
        UIEvents::OnUIViewGroupPushRequest, this,
        {eUIView::Root, eUIViewGroup::None, eUIViewGroup::GameEndRewardSelection});
    std::vector<bool> watched;
    NotificationManager::AddObserver("RvDoubleXpNotification",
                                     [&](const Notification& video) { watched.push_back(video.Data<bool>()); });
    ASSERT_TRUE(WaitFor("CONTINUE"));
    EXPECT_FALSE(Shows("COLLECT YOUR REWARD"));

    const Ref<GameHeartsManager> table = Root();
    Tap("CONTINUE");
    Await("the table to go", [&] { return !table; });
    // Continuing reports exactly once, with false, before the table is gone.
    EXPECT_EQ(watched, std::vector{false});
}

}  // namespace
