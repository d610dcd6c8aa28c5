/*
 * Checks the splash screen with its loading bar and its beating heart. The screen leaves only
 * after it has been asked to hide and the bar is full, in whichever order these happen, and it
 * then runs the callback given with the request. The heart and the bar are also driven directly,
 * to pin down their timing, their takeover of a running movement and the numbers shown.
 */
#include "engine/ui/image.h"
#include "round/animations/loading_heart.h"
#include "stage/stage.h"
#include "table/splash_load_screen.h"
#include "ui/views/splash_loading_bar.h"

namespace {

class SplashTest : public Stage {
protected:
    SplashTest() {
        SplashLoadScreen::Show();
        Frames();
    }

    static SplashLoadScreen& Splash() { return **SplashLoadScreen::inst; }
    static SplashLoadingBar& Bar() { return *Splash().splashLoadingBar; }
};

TEST_F(SplashTest, LeavesOnlyWhenAskedAndFull) {
    // Runs both orders. One condition alone must hold the screen for three seconds; the second one
    // releases it.
    for (const bool askFirst : {true, false}) {
        int left = 0;
        const Callback ask = [&] { Splash().HideSplashScreen([&] { ++left; }); };
        const Callback fill = [] { Bar().UpdateView(1, 0); };
        (askFirst ? ask : fill)();
        Wait(3);
        EXPECT_TRUE(Splash().heartOnScreen);
        EXPECT_FALSE(Splash().canStartGame);

        (askFirst ? fill : ask)();
        ASSERT_TRUE(WaitUntil([] { return Splash().canStartGame; }, 0.3));
        // Permission to start comes first, the callback only later, once the screen has had time
        // to leave.
        EXPECT_EQ(left, 0);
        Wait(0.6);
        EXPECT_EQ(left, 1);
        EXPECT_FALSE(*SplashLoadScreen::inst);
        // Nothing may be left in the middle of the screen to catch a tap.
        EXPECT_FALSE(GraphicAt(Screen::Size() / 2));

        Restart();
        SplashLoadScreen::Show();
        Frames();
    }
}

TEST_F(SplashTest, ASecondOneRemovesItself) {
    const auto first = *SplashLoadScreen::inst;
    SplashLoadScreen::Show();
    Frames();
    EXPECT_THAT(SceneObject::FindAll<SplashLoadScreen>(), testing::ElementsAre(first));
}

TEST_F(SplashTest, TheBarGoesOnFromWhereItIs) {
    // The bar's full width is its frame less 12 units.
    const float full = Bar().Object().Size().x - 12;
    const auto fraction = [&] { return Bar().bar->Size().x / full; };
    EXPECT_FLOAT_EQ(fraction(), 0.05f);
    EXPECT_TRUE(WaitFor("0/3", 0.3));

    Bar().UpdateView(0.8f, 8);
    Wait(1);
    const float reached = fraction();
    Bar().UpdateView(1, 2);
    Frames();
    // Two frames after the new target the bar may be at most 0.04 further on, so it neither jumps
    // nor starts again.
    EXPECT_NEAR(fraction(), reached + 0.02f, 0.02f);
    ASSERT_TRUE(WaitUntil([] { return *SplashLoadScreen::barLoadEnd; }, 2));
    // The end of loading is reported shortly before the bar is full, at about 98 percent.
    EXPECT_NEAR(fraction(), 0.982f, 0.002f);
    Wait(2);
    EXPECT_FLOAT_EQ(fraction(), 1);
    EXPECT_TRUE(Shows("3/3"));

    Bar().maxNumber = 5;
    Bar().UpdateView(0.5f, 0);
    Frames();
    // Half of 5 is 2.5, which is shown as 2.
    EXPECT_TRUE(Shows("2/5"));
}

TEST_F(SplashTest, TheHeartReportsEveryWaveUntilItIsCalledAway) {
    LoadingHeart& heart = *SceneObject::Find<LoadingHeart>();
    // Stops the splash's own routines so that only the calls below move the heart.
    Splash().StopAllRoutines();
    EXPECT_LT(heart.imgMainHeart->Object().WorldBounds().max.y, -kReferenceSize.y / 2);
    heart.timeMove = 1;
    int waves = 0;
    heart.StartMove(false, [&] { ++waves; });
    ASSERT_TRUE(WaitUntil([&] { return waves == 1; }));
    EXPECT_NEAR(Clock::GameTime(), 2.5 + 2 * heart.timePauseBetween + heart.timeHeartScale, 0.07);
    Wait(3);
    // Without looping, StartMove reports one wave and then rests.
    EXPECT_EQ(waves, 1);
    EXPECT_EQ(heart.Object().AnchoredPosition(), Vec2(0, -120));

    heart.HeartsPlaceLoop(true, [&] { ++waves; });
    ASSERT_TRUE(WaitUntil([&] { return waves == 3; }));
    // Calling the heart away must also end the loop, so the count stays at 3.
    heart.MoveDown({});
    Wait(3);
    EXPECT_EQ(waves, 3);
    EXPECT_LT(heart.imgMainHeart->Object().WorldBounds().max.y, -kReferenceSize.y / 2);
}

// The launch waits for the first wave.
TEST_F(SplashTest, TheHeartKeepsItsTimeWithoutItsPictures) {
    LoadingHeart& heart = *SceneObject::Find<LoadingHeart>();
    Splash().StopAllRoutines();
    for (const auto& picture : {heart.imgMainHeart, heart.imgHearts1}) picture->Object().Destroy();
    Frames();
    std::vector<double> waves;
    heart.StartMove(true, [&] { waves.push_back(Clock::GameTime()); });
    ASSERT_TRUE(WaitUntil([&] { return waves.size() == 2; }, 5));
    // The spacing of the waves must not depend on the pictures, two of which are destroyed above.
    EXPECT_NEAR(waves[1] - waves[0], 0.35 + heart.timePause, 0.04);
}

}  // namespace
