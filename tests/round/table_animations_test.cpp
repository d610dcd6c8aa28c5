/*
 * Tries the animations of the table without a game, on an AnimationManager that the fixture
 * creates on a bare object. Most checks take a moment just before an animation should end and one
 * just after it, and ask HaveRunAnimation whether the game is still held.
 */
#include "round/animations/animation_manager.h"
#include "round/animations/hearts_2d_broken_animation.h"
#include "round/animations/perfect_round_animation.h"
#include "round/animations/spades_animation_on_card_2d.h"
#include "round/screens/player_stats_view.h"
#include "support/engine_test.h"

namespace {

class TableAnimations : public EngineTest {
protected:
    static AnimationManager& Hub() { return *AnimationManager::Instance(); }

    TableAnimations() { AnimationManager::Create(SceneObject::Create("Table")); }
};

TEST_F(TableAnimations, OfSeveralPanelsTheFirstIsLeftToTheCallback) {
    auto &first = Spawn<CanvasGroup>(), &second = Spawn<CanvasGroup>();
    int calls = 0;
    AnimationManager::CloseModalsInCenter([&] { ++calls; }, {first, second});
    Wait(0.5);
    // Once for the whole group, not once for each panel.
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(first.Object().ActiveSelf());
    EXPECT_EQ(first.alpha, 0);
    EXPECT_FALSE(second.Object().ActiveSelf());
}

TEST_F(TableAnimations, TheirHoldOnTheGameEndsWhateverHappens) {
    Ref<SceneObject> card;
    // The seconds for which each animation holds the game. The lambdas take the card by reference,
    // so they use the one made last.
    const std::pair<double, Callback> animations[] = {
        {2.9, [] { Hub().ShowHearts2DBrokenAnimation(); }},
        {1.055, [&] { Hub().GetSpadesAnimationOnCard2D()->ShowAnimation(*card); }}};
    const std::pair<const char*, Callback> mishaps[] = {{"none", [] {}},
                                                        {"the card is gone", [&] { card->Destroy(); }},
                                                        {"hidden", [] { Hub().Object().SetActive(false); }}};
    for (const auto& [seconds, show] : animations) {
        for (const auto& [name, mishap] : mishaps) {
            SCOPED_TRACE(name);
            // A new card and an active hub for each case, because the mishap before may have
            // destroyed the one or hidden the other.
            card = SceneObject::Create("Card");
            Hub().Object().SetActive(true);
            show();
            Wait(0.7);
            mishap();
            // Together with the 0.7 above this stops 0.1 before the end, and the next wait goes
            // 0.1 past it. For 2.9 the checks are at 2.8 and 3.0.
            Wait(seconds - 0.8);
            EXPECT_TRUE(Hub().HaveRunAnimation());
            Wait(0.2);
            EXPECT_FALSE(Hub().HaveRunAnimation());
        }
    }
}

TEST_F(TableAnimations, HeartsBrokenTwiceHoldTheGameUntilTheSecondHasEnded) {
    Hub().ShowHearts2DBrokenAnimation();
    Wait(2);
    Hub().ShowHearts2DBrokenAnimation();
    // Four seconds in, the first animation is over, having ended at 2.9, but the second runs until
    // 2 + 2.9 = 4.9.
    Wait(2);
    EXPECT_TRUE(Hub().HaveRunAnimation());
    Wait(1);
    EXPECT_FALSE(Hub().HaveRunAnimation());
}

TEST_F(TableAnimations, APerfectRoundCallsBackOnceAndHoldsNothing) {
    PerfectRoundAnimation& praise = *Hub().GetPerfectRoundAnimation();
    int calls = 0;
    for (const int round : {0, 1}) {
        praise.AnimationShow([&] { ++calls; });
        Wait(3.9);
        EXPECT_TRUE(praise.Object().ActiveSelf());
        EXPECT_FALSE(Hub().HaveRunAnimation());
        // Shortly before the end only the earlier showing has called back: none in the first turn,
        // one in the second.
        EXPECT_EQ(calls, round);
        Wait(0.2);
        EXPECT_EQ(calls, round + 1);
        EXPECT_FALSE(praise.Object().ActiveSelf());
    }
}

TEST_F(TableAnimations, RoundPointsAreCountedUnlessOneAwayOrInstant) {
    auto& stats = Spawn<PlayerStatsView>();
    stats.roundPointsLabel = stats.Object().Add<Label>("0");
    const auto shown = [&] { return std::stoi(stats.roundPointsLabel->Text()); };

    // From 0 to 1 is a single step, so it shows at once.
    stats.SetPlayerRoundScore(1, false);
    EXPECT_EQ(shown(), 1);

    stats.SetPlayerRoundScore(14, false);
    Wait(0.2);
    EXPECT_GT(shown(), 1);
    EXPECT_LT(shown(), 13);
    stats.SetPlayerRoundScore(18, false);  // aims anew, without starting over
    Wait(0.45);
    EXPECT_EQ(shown(), 18);

    stats.SetPlayerRoundScore(0, false);
    Wait(0.1);
    // The instant score also has to stop the count that is under way, or that would write over the
    // 7 during the next wait.
    stats.SetPlayerRoundScore(7, true);
    Wait(0.1);
    EXPECT_EQ(shown(), 7);
}

}  // namespace
