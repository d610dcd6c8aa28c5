/*
 * Checks particle, scale and fade effects by letting measured time pass and comparing the outcome
 * with worked values. The particle tests share RestingParticles, whose particles have no speed of
 * their own, so a change of position comes from the component under test. Drawing order is read
 * from ShownGraphics(), whose last entry is the topmost.
 */
#include "ui/widgets/effects.h"

#include "engine/ui/widget_test.h"
#include "ui/widgets/layer_order_tracker.h"

namespace {

struct EffectsTest : WidgetTest {
    ParticleSystem& RestingParticles(int count) {
        auto& system = Box("Coins", {}, {100, 0}).Add<ParticleSystem>();
        system.speed = {0, 0};
        system.lifetime = {10, 10};
        system.Emit(count);
        return system;
    }
};

TEST_F(EffectsTest, TheFirstFiftyParticlesFlyToTheTargetLateInTheirLives) {
    ParticleSystem& coins = RestingParticles(51);
    auto& mover = coins.Object().Add<ParticleMoveToPosition>();
    mover.SetTargetTransform(Box("Counter", {}, {110, 0}));
    // After 0.1 s a particle has 9.9 s of its 10 left, more than the delay, and rests. After 0.2 s
    // it has 9.8 s left and has gone 2 of the 10 units.
    mover.delay = 9.85f;
    Running().Step(0.1);
    EXPECT_THAT(coins.Particles()[0].position, IsAt(0, 0));
    Running().Step(0.1);
    EXPECT_THAT(coins.Particles()[0].position, IsAt(2, 0));

    // Disabled, so that the routine alone has to bring the particles in. It takes 50, leaves the
    // 51st, and must have ended by 11.2 s, when all have outlived their 10 s.
    mover.SetEnabled(false);
    const RoutineHandle flight = mover.StartRoutine(mover.StartParticleRotine());
    Running().Step(1);
    EXPECT_THAT(coins.Particles()[49].position, IsAt(10, 0));
    EXPECT_THAT(coins.Particles()[50].position, IsAt(0, 0));
    Running().Step(10);
    EXPECT_FALSE(flight.IsRunning());
}

TEST_F(EffectsTest, ParticlesAreLiftedAboveWhatHasOpenedSoFar) {
    canvas->Get<Canvas>()->sortingOrder = LayerOrderTracker::NextOrderInLayer();
    ParticleSystem &first = RestingParticles(1), &second = RestingParticles(1);
    Box("Dialog", {100, 100}).Add<Image>();
    second.Object().Add<BringParticleToFront>();
    Frames();
    EXPECT_EQ(ShownGraphics().back().graphic, &second);
    canvas->Add<SetParticleOrder>().targetParticleSystem = first;
    canvas->Send("SetOrder");
    EXPECT_EQ(ShownGraphics().back().graphic, &first);
}

TEST_F(EffectsTest, AScaleFollowsItsCurveThenStopsOrLoops) {
    SceneObject& box = Box("Box", {});
    box.SetScale(4);
    auto& shrink = box.Add<ShrinkAnimation>();
    shrink.curve = {{0, 1}, {1, 0.25f}};
    const auto scaleAfter = [&](double seconds) {
        Running().Step(seconds);
        return box.LocalScale().y;
    };
    // Halfway the curve gives 0.625, and 4 * 0.625 = 2.5; at its end 4 * 0.25 = 1, which then
    // stays.
    EXPECT_EQ(scaleAfter(1), 2.5f);
    EXPECT_EQ(scaleAfter(5), 1);
    EXPECT_EQ(scaleAfter(1), 1);
    shrink.loop = true;
    // With no duration to divide by, one step shows the curve's start, 4 * 1, and the next its
    // end, 4 * 0.25.
    shrink.duration = 0;
    EXPECT_EQ(scaleAfter(1), 4);
    EXPECT_EQ(scaleAfter(0), 1);
}

TEST_F(EffectsTest, AFaderStopsJustShortOfOpaque) {
    auto& image = Box("Fade", {}).Add<Image>(Sprite(), Color::Clear());
    canvas->Add<FaderActive>().faderImage = image;
    Wait(0.3);
    EXPECT_FLOAT_EQ(image.color.a, 0.98f);
}

}  // namespace
