/*
 * Tests a single view with a fade in and a fade out on its animator. The fixture's members are
 * made before its constructor body runs, so the animator is in place when the view is initialized.
 * The tests start routines and animations and then read the view's state or the notes that
 * callbacks leave.
 */
#include "ui/views/ui_view.h"

#include "engine/motion/stock_motion.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "support/engine_test.h"

namespace {

class UIViewTest : public EngineTest {
protected:
    UIViewTest() { view.Initialize(); }

    UIView& view = Spawn<UIView>();
    Animator& animator = view.AnimateWith(FadeIn(view.Object()), FadeOut(view.Object()));
    std::string notes;
};

TEST_F(UIViewTest, EnteringCancelsAMoveOutThatHasNotBegun) {
    const RoutineHandle entering = view.StartRoutine(view.OnEnter({}));
    Wait(0.1);
    EXPECT_TRUE(entering && view.IsAnimating());
    Wait(0.3);
    EXPECT_FALSE(entering);

    // The exit is stopped before its move out has begun, so entering again has nothing to wait for
    // and its routine is over at once.
    view.StartRoutine(view.OnExit({})).Stop();
    EXPECT_FALSE(view.StartRoutine(view.OnEnter({})));
    Frames(2);
    EXPECT_TRUE(animator.IsIn("Shown"));
}

TEST_F(UIViewTest, OnlyABlockingStateWithARecordIsWaitedFor) {
    // Only "Free" gets false here. "Unknown" is blocking too but has no callback registered, which
    // is why it isn't waited for.
    for (const char* name : {"Blocking", "Free", "Unknown"})
        animator.AddState(name, Clip().Lasting(1)).Add<EnterExitStateBehaviour>(name[0] != 'F');
    view.AddCustomAnimationEventCallback("Blocking", AnimationUpdateType::Exit, [this] { notes += "first "; });
    view.AddCustomAnimationEventCallback("Blocking", AnimationUpdateType::Exit, [this] { notes += "second "; });
    view.AddCustomAnimationEventCallback("Free", AnimationUpdateType::Enter, [this] { notes += "free"; });

    for (const std::string name : {"Blocking", "Free", "Unknown"}) {
        view.PlayAnimation(name);
        EXPECT_EQ(view.IsAnimating(), name == "Blocking");
    }
    // "Blocking" exits when "Free" starts. Of its two callbacks for that same moment only the
    // first runs.
    EXPECT_EQ(notes, "first free");
}

TEST_F(UIViewTest, FrameEventsCountInTheClipsFrames) {
    view.Expose("Now", [this] { notes += "now "; });
    view.Expose("Later", [this] { notes += "later"; });
    // At 24 frames a second, frame 12 falls at 0.5 seconds, between the checks at 0.45 and 0.55.
    animator.AddState("Wave", Clip().AtFrameRate(24))
        .Add<CustomFrameStateBehaviour>(std::vector<CustomFrameEvent>{{"Now", 0}, {"Later", 12}});
    view.PlayAnimation("Wave");
    Wait(0.45);
    EXPECT_EQ(notes, "now ");
    Wait(0.1);
    EXPECT_EQ(notes, "now later");
}

TEST_F(UIViewTest, ItsParticlesLieJustBelowIt) {
    view.uiCamera = Spawn<Camera>();
    view.particleCamera = Spawn<Camera>();
    view.SetSortOrder(7);
    view.SetCameraDepht(0);  // the depth that it believes to have
    EXPECT_EQ(view.uiCamera->depth, 7);
    // Half a step below the view's own 7, and so still above a camera at 6.
    EXPECT_EQ(view.particleCamera->depth, 6.5f);
}

TEST_F(UIViewTest, ANewFadeStopsTheOneUnderWay) {
    view.backFadeImg = Spawn<Image>(Sprite(), Color::Clear());
    view.SetFadeBackImage(true, false);
    Wait(0.2);
    EXPECT_GT(view.backFadeImg->color.a, 0);
    view.SetFadeBackImage(false, true);
    Wait(1);
    // The match is exact, so a first fade that still ran and wrote some alpha would fail it.
    EXPECT_EQ(view.backFadeImg->color, Color::Clear());
}

TEST_F(UIViewTest, AViewButtonFollowsTheInputLockUntilUninitialised) {
    const auto lock = [this](bool locked) {
        Hearts::NotificationManager::PostEventNotification(UIEvents::OnLockInput, this, {locked});
    };
    auto& button = Spawn<UIViewButton>(Spawn<Button>());
    button.Initialize();
    lock(true);
    EXPECT_FALSE(button.Button()->Enabled());
    lock(false);
    button.Uninitialize();
    lock(true);
    EXPECT_TRUE(button.Button()->Enabled());
}

}  // namespace
