/*
 * Tests small widgets for buttons and labels. The free button simply switches faces, while the
 * others act after a delay, so their tests let time pass and check before and after the moment of
 * change.
 */
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "support/engine_test.h"
#include "ui/widgets/button_behaviours.h"
#include "ui/widgets/labels.h"

namespace {

using namespace std::chrono_literals;
using SmallBehaviourTest = EngineTest;

TEST_F(SmallBehaviourTest, ACountdownChoosesItsFormAndEndsOnReady) {
    auto& timer = Spawn<CountdownTimer>();
    timer.countLabelPro = timer.Object().Add<Label>();
    // The text is read a frame after the time is set, so exactly 1 hour already shows as 59M:59S
    // and 24 hours as 23:59:59. Fractions of a second are dropped. From a day on only days and
    // hours are shown, so 76 hours give 3D:4H, and the less-hour form applies only below an hour.
    for (const auto& [remaining, lessHour, text] :
         {std::tuple<Duration, bool, const char*>{2h + 5min + 9500ms, true, "2:05:09"},
          {1h, true, "59M:59S"},
          {45min + 3500ms, false, "0:45:03"},
          {24h, false, "23:59:59"},
          {24h + 30s, false, "1D:0H"},
          {0s, false, "Ready"},
          {76h + 1s, true, "3D:4H"},
          {900ms, true, "00M:00S"}}) {
        timer.isLessHourPattern = lessHour;
        timer.SetTimeRemaining(remaining);
        Frames();
        EXPECT_EQ(timer.countLabelPro->Text(), text);
    }
    // The last row left 900 ms, which run out here.
    Wait(1);
    EXPECT_EQ(timer.countLabelPro->Text(), "Ready");
    EXPECT_TRUE(timer.DisableUpdate());
}

TEST_F(SmallBehaviourTest, ADelayedClickComesOnceAndNotAfterItsButtonHasGone) {
    auto& button = Spawn<Button>();
    int clicks = 0;
    button.Object().Add<DelayedOnClicked>().m_OnClick.Add(this, [&] { ++clicks; });
    Frames();
    button.Click();
    Wait(0.2);
    // Falls within the delay of the first click and must not add a second.
    button.Click();
    Wait(0.7);
    EXPECT_EQ(clicks, 0);
    Wait(1);
    EXPECT_EQ(clicks, 1);
    button.Click();
    Wait(1.1);
    button.Click();
    button.Object().Destroy();
    Wait(2);
    // The third click counts, while the fourth is lost with its button.
    EXPECT_EQ(clicks, 2);
}

TEST_F(SmallBehaviourTest, AClickDisablesForAWhileOrUntilTheNextActivation) {
    for (const float seconds : {1.0f, 0.0f}) {
        auto& button = Spawn<Button>();
        // With 0 no timer brings the button back, only the next activation.
        button.Object().Add<DisableButtonOnClick>().reEnableAfterSeconds = seconds;
        Frames();
        button.Click();
        Wait(0.9);
        EXPECT_FALSE(button.Interactable());
        Wait(0.2);
        EXPECT_EQ(button.Interactable(), seconds > 0);
        button.Object().SetActive(false);
        button.Object().SetActive(true);
        EXPECT_TRUE(button.Interactable());
    }
}

TEST_F(SmallBehaviourTest, ADismissButtonShowsLateUnlessForced) {
    for (const bool forced : {false, true}) {
        auto& button = Spawn<Button>();
        auto& dismiss = Spawn<DismissButton>(button, button.Object(), 2.0f);
        Wait(1);
        if (forced) dismiss.ForceShow();
        EXPECT_EQ(button.Object().ActiveSelf(), forced);
        // Hidden by hand so that a late showing can be told: 2.2 seconds in, the unforced button
        // is back and the forced one stays hidden.
        button.Object().SetActive(false);
        Wait(1.2);
        EXPECT_EQ(button.Object().ActiveSelf(), !forced);
    }
}

TEST_F(SmallBehaviourTest, AFreeButtonShowsOneFace) {
    auto& button = Spawn<FreeButton>();
    button.available = button.Object().AddChild("Available");
    button.notAvailable = button.Object().AddChild("Not");
    button.SetState(FreeButton::State::Unavailable);
    EXPECT_FALSE(button.available->ActiveSelf());
    EXPECT_TRUE(button.notAvailable->ActiveSelf());
    button.SetState(FreeButton::State::Initialized);
    EXPECT_FALSE(button.notAvailable->ActiveSelf());
}

}  // namespace
