#include "engine/draw/renderer.h"
#include "engine/input/input.h"
#include "engine/motion/idle.h"
#include "engine/motion/particles.h"
#include "engine/motion/stock_motion.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "support/engine_test.h"

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, std::size_t),
                                                         void (*)(const volatile void*));

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class AnimatorTest : public EngineTest {
protected:
    AnimatorTest() {
        animator.AddState("Idle", Clip().X(box, Curve::Constant(0)));
        animator
            .AddState("Fly", Clip().X(box, {{0, 0}, {1, 100}}).Event(1, "Land").Event(0, "Leave").Event(0.5f, "Top"))
            .Then("Rest")
            .OnEnter(Note("enter"))
            .OnExit(Note("exit"));
        animator.AddState("Rest");
        animator.Go("Idle", "Fly").On("Go");
        for (const char* event : {"Leave", "Top", "Land", "Dismiss"}) animator.Expose(event, Note(event));
        Frames();
    }
    Callback Note(std::string what) {
        return [this, what] {
            notes.push_back(Format("{0} {1}", what, std::lround(box.AnchoredPosition().x)));
            if (what == "Top" && atTop) atTop();
        };
    }
    std::vector<std::string> Taken() { return std::exchange(notes, {}); }

    SceneObject& box = SceneObject::Create("Box");
    Animator& animator = box.Add<Animator>();
    std::vector<std::string> notes;
    Callback atTop;
};

TEST_F(AnimatorTest, ALongFrameSkipsNeitherAStateNorAnEvent) {
    animator.SetTrigger("Go");
    Running().Step(60);
    EXPECT_THAT(Taken(), ElementsAre("enter 0", "Leave 0"));
    EXPECT_FALSE(animator.GetBool("Go"));
    Running().Step(60);
    EXPECT_THAT(Taken(), ElementsAre("Top 50", "Land 100", "exit 100"));
    EXPECT_TRUE(animator.IsIn("Rest"));
}

TEST_F(AnimatorTest, AnEventCanFreezeItAndAJumpPassesEventsOver) {
    atTop = [this] { animator.SetEnabled(false); };
    animator.Play("Fly");
    for (int i = 0; i < 3; ++i) Running().Step(60);
    EXPECT_THAT(Taken(), ElementsAre("enter 0", "Leave 0", "Top 50"));
    animator.SetEnabled(true);
    Wait(1);
    EXPECT_THAT(Taken(), ElementsAre("Land 100", "exit 100"));

    animator.Play("Fly");
    animator.JumpTo(0.75f);
    Wait(0.3);
    EXPECT_THAT(Taken(), ElementsAre("enter 0", "Land 100", "exit 100"));
}

TEST_F(AnimatorTest, HiddenItPlaysOutWhatItBeganAndStartsOverWhenShown) {
    animator.Play("Fly");
    box.SetActive(false);
    animator.SetTrigger("Go");
    Wait(2);
    EXPECT_THAT(Taken(), ElementsAre("enter 0", "Leave 0", "Top 50", "Land 100", "exit 100"));
    box.SetActive(true);
    EXPECT_EQ(box.AnchoredPosition().x, 0);
    Frames(2);
    EXPECT_TRUE(animator.IsIn("Fly"));
}

TEST_F(AnimatorTest, SurvivesAThrowAndEndsWithItsObject) {
    animator.State("Fly").OnEnter([] { throw std::runtime_error("torn"); });
    atTop = [this] { box.Destroy(); };
    animator.Play("Nowhere");
    animator.Play("Fly");
    Running().Step(60);
    Frames();
    EXPECT_THAT(Taken(), ElementsAre("enter 0", "Leave 0", "Top 50"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Nowhere"), HasSubstr("torn")));
}

TEST_F(AnimatorTest, ParametersChooseALoopItsSpeedAndItsEnd) {
    animator.AddState("Circle", Clip().Event(0.5f, "Top").Lasting(1).Looping()).SpeedFrom("Pace");
    animator.Go(Animator::AnyState, "Circle").If("Place", 2);
    animator.Go("Circle", "Rest").If("Tired").AfterClip();
    animator.SetInteger("Place", 1);
    Frames(2);
    EXPECT_TRUE(animator.IsIn("Idle"));

    animator.SetInteger("Place", 2);
    animator.SetFloat("Pace", 2);
    animator.SetBool("Tired", true);
    Frames(2);
    EXPECT_TRUE(animator.IsIn("Circle"));
    Running().Step(1.5);
    EXPECT_EQ(notes.size(), 3u);
    EXPECT_TRUE(animator.IsIn("Rest"));
}

TEST_F(AnimatorTest, AStockDialogClosesOnceAndCanReopenWhileTimeStandsStill) {
    Clock::SetTimeScale(0);
    SceneObject& root = SceneObject::Create("Dialog");
    auto& backdrop = root.AddChild("Fade").Add<Image>(Sprite(), Color::Hex(0, 0.62f));
    SceneObject& panel = root.AddChild("Panel");
    Animator& dialog = AddDialogAnimator(root, panel, backdrop);
    dialog.Expose("Dismiss", Note("Dismiss"));

    for (const char* trigger : {"trig-dissmis", "Trig-Dismiss"}) {
        dialog.SetTrigger("trig-show");
        Wait(1);
        EXPECT_THAT(Taken(), IsEmpty());
        EXPECT_EQ(panel.LocalScale().x, 1);
        EXPECT_TRUE(panel.Get<CanvasGroup>()->takesTouches && backdrop.Enabled());
        EXPECT_FLOAT_EQ(backdrop.color.a, 0.62f);

        dialog.SetTrigger(trigger);
        Frames(3);
        EXPECT_FALSE(panel.Get<CanvasGroup>()->takesTouches);
        dialog.SetTrigger(trigger);
        Wait(1);
        EXPECT_THAT(Taken(), ElementsAre("Dismiss 0"));
        EXPECT_EQ(panel.Get<CanvasGroup>()->alpha, 0);
        EXPECT_FALSE(backdrop.Enabled());
    }
}

TEST_F(AnimatorTest, FramesFullOfMotionAllocateNothing) {
    static thread_local int allocations;
    [[maybe_unused]] static const int hooked = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});

    animator.AddState("Beat", Heartbeat(box));
    animator.Play("Beat");
    Tween::Sequence(this).Append(Tween::MoveY(box, 500, 0.3f)).Join(Tween::TurnBy(box, 90, 0.2f)).Forever();
    box.Add<Trail>();
    auto& sparks = box.Add<ParticleSystem>();
    sparks.looping = true;
    sparks.rate = 1000;
    sparks.Play();
    Wait(2);
    EXPECT_GT(std::exchange(allocations, 0), 0);
    Wait(2);
    EXPECT_EQ(allocations, 0);
}

TEST_F(AnimatorTest, LoopsSettleAfterTenSecondsAndWakeWithTheNextInputWhileTimersGoOn) {
    SceneObject &swing = SceneObject::Create("Swing"), &wheel = SceneObject::Create("Wheel");
    animator.AddState("Beat", Heartbeat(box));
    animator.Play("Beat");
    Tween::MoveX(swing, 100, 0.7f).Forever(Loop::ThereAndBack);
    Tween::MoveX(wheel, 6000, 60).With(Ease::Linear).Forever();
    auto& sparks = Spawn<ParticleSystem>();
    sparks.looping = true;
    sparks.rate = 50;
    sparks.Play();
    Timers::After(this, 20, [this] { Idle::WhenAwake(this, Note("woken")); });
    bool rang = false;
    Timers::After(
        this, 25, [&] { rang = true; }, TimeBase::Game);
    const auto pose = [&] {
        return std::vector<double>{box.LocalScale().x, swing.AnchoredPosition().x, wheel.AnchoredPosition().x,
                                   Idle::Time(), static_cast<double>(sparks.Particles().size())};
    };

    Wait(9.9);
    EXPECT_FALSE(Idle::IsResting());
    Wait(5);
    const std::vector<double> settled = pose();
    EXPECT_THAT(settled, testing::Pointwise(testing::DoubleNear(0.001), {1., 0., settled[2], settled[3], 0.}));
    Wait(11.3);
    EXPECT_EQ(pose(), settled);
    EXPECT_TRUE(rang);
    EXPECT_THAT(notes, IsEmpty());

    Input::PointerMove({5, 5});
    Wait(0.3);
    EXPECT_THAT(pose(), testing::Pointwise(testing::Gt(), settled));
    EXPECT_NEAR(wheel.AnchoredPosition().x, settled[2] + 30, 2) << "it goes on from where it stood";
    EXPECT_THAT(notes, ElementsAre("woken 0"));

    Spawn<KeepAwake>();
    Wait(11);
    EXPECT_FALSE(Idle::IsResting());
}

using ParticlesTest = EngineTest;

TEST_F(ParticlesTest, ARunGivesItsBurstAndItsRateAndLeavesTheSharedDiceAlone) {
    RandomSource dice = Random::Shared();
    auto& parent = Spawn<ParticleSystem>();
    auto& sparks = parent.Object().AddChild("Sparks").Add<ParticleSystem>();
    sparks.burst = 5;
    sparks.rate = 10.5f;
    sparks.lifetime = {2, 2};
    sparks.speed = {100, 100};
    sparks.direction = {90, 90};

    parent.Play();
    EXPECT_EQ(sparks.Particles().size(), 5u);
    Wait(1.5);
    ASSERT_EQ(sparks.Particles().size(), 15u);
    EXPECT_NEAR(sparks.Particles()[0].position.y, 150, 0.1);
    Wait(2);
    EXPECT_FALSE(sparks.IsPlaying());

    sparks.Emit(100000);
    EXPECT_EQ(std::ssize(sparks.Particles()), sparks.maxParticles);
    parent.Object().SetActive(false);
    EXPECT_FALSE(sparks.IsPlaying());
    EXPECT_EQ(dice.Bits(), Random::Shared().Bits());
}

TEST_F(ParticlesTest, ATrailLiesWhereItsObjectHasJustBeenAndThenFades) {
    Screen::Resize({480, 270});
    SceneObject& comet = Spawn<Canvas>().Object().AddChild("Comet");
    comet.SetAngle(40);
    auto& trail = comet.Add<Trail>();
    trail.color = Color::Hex(0xFF0000);
    trail.startWidth = 80;
    const auto redAt = [](int x) { return Renderer::Capture().At(240 + x / 4, 135).r; };

    Tween::MoveX(comet, 800, 1).With(Ease::Linear);
    Wait(1);
    EXPECT_GT(redAt(760), 150);
    EXPECT_LT(redAt(400), 50);
    Wait(0.5);
    EXPECT_LT(redAt(760), 50);
}

}  // namespace
