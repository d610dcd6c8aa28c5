/*
 * Checks the easing formulas and the components that move or fade an object over time. The fixture
 * sets its mover up while the object is inactive; activating the object starts the run, and at the
 * end it switches itself off, so that another activation can start a new run. The tests wait for
 * chosen moments and compare position, angle, scale or opacity with the share of time gone by.
 */
#include "engine/ui/graphic.h"
#include "foundation/util/ease_utils.h"
#include "foundation/util/interpolators.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;
using enum EaseUtils::EaseType;

TEST(EaseUtilsTest, EachTypeIsTheEnginesEaseOfTheSameName) {
    for (const Ease ease : EnumValues<Ease>()) {
        // The cast pairs the two enums by number, so a value inserted into one alone would show up
        // here as a wrong name.
        const std::string name = ReplaceAll(EnumName(static_cast<EaseUtils::EaseType>(ease)), "ease", "");
        EXPECT_TRUE(EqualsIgnoringCase(name, EnumName(ease))) << name;
    }
}

TEST(EaseUtilsTest, ValuesAtTheEdges) {
    EXPECT_FLOAT_EQ(EaseUtils::EaseInExpo(0, 1, 0), 1.0f / 1024);
    EXPECT_EQ(EaseUtils::EaseOutElastic(0, 1, 1), 1);
    EXPECT_FLOAT_EQ(EaseUtils::Ease(punch, 0, 10, 0.5f), 5);
    EXPECT_FLOAT_EQ(EaseUtils::Linear(0, 10, 1.5f), 10);
    // Not clamped, unlike Linear above: 2 + 10 * 1.5 * 1.5 = 24.5.
    EXPECT_FLOAT_EQ(EaseUtils::EaseInQuad(2, 12, 1.5f), 24.5f);

    // Each half runs its own curve over half the way: at 0.25 easeInQuad is at its middle, 2 + 4 *
    // 0.25 = 3, and at 0.75 easeOutQuad gives 6 + 4 * 0.75 = 9. Values above 1 stop at the end,
    // and NaN gives the midpoint.
    for (const auto& [value, expected] : {std::pair{0.25f, 3.0f}, {0.5f, 6}, {0.75f, 9}, {2, 10}, {NAN, 6}})
        EXPECT_FLOAT_EQ(EaseUtils::EaseInOut(easeInQuad, easeOutQuad, 2, 10, value), expected) << value;

    // Takes the shorter way round the circle, so 350 to 10 ends at 370 rather than turning back.
    EXPECT_FLOAT_EQ(EaseUtils::Clerp(350, 10, 1), 370);
    EXPECT_FLOAT_EQ(EaseUtils::Clerp(10, 350, 1), -10);
    EXPECT_FLOAT_EQ(EaseUtils::Clerp(0, 180, 0.5f), 90);
    EXPECT_EQ(EaseUtils::Punch(2, 1), 0);
    EXPECT_NEAR(EaseUtils::Punch(2, 0.075f), 1.1892f, 1e-4);
}

// From (100, 0) to (200, 0) in one second, then to (200, 300) in three; then it rests for one.
struct InterpolatorTest : EngineTest {
    InterpolatorTest() {
        object.SetActive(false);
        mover.SetStartTransform(start);
        mover.SetStops({At({200, 0}), At({200, 300})});
        mover.SetPositionCurves({even, even, even});
        mover.SetDurations(4, 1, {0.25f, 0.75f});
    }
    static SceneObject& At(Vec2 position) { return SceneObject::Create("Place").Place({}, position); }
    float DistanceFrom(Vec3 position) const { return (object.WorldPosition() - position).Length(); }

    const Curve even = Curve::Along(Ease::Linear);
    SceneObject& start = At({100, 0});
    TransformInterpolator& mover = Spawn<TransformInterpolator>();
    SceneObject& object = mover.Object();
};

TEST_F(InterpolatorTest, TravelsThroughItsStopsRestsAndSwitchesOff) {
    start.SetAngle(80);
    mover.SetRotationCurve(even);
    mover.SetScaleCurves({even, even, even});
    object.SetActive(true);
    Wait(0.5);
    EXPECT_LT(DistanceFrom({150, 0}), 0.1f);
    // The turn from 80 to 0 is spread over the first leg of one second, the scaling over all four:
    // one is half done, the other an eighth.
    EXPECT_NEAR(object.Angle(), 40, 0.1);
    EXPECT_NEAR(object.LocalScale().x, 0.125, 0.001);
    Wait(2);
    EXPECT_LT(DistanceFrom({200, 150}), 0.1f);
    // 4.9 seconds in: arrived after 4 and still resting; 0.2 more pass the fifth second.
    Wait(2.4);
    EXPECT_LT(DistanceFrom({200, 300}), 0.1f);
    EXPECT_TRUE(object.ActiveSelf());
    Wait(0.2);
    EXPECT_FALSE(object.ActiveSelf());
}

TEST_F(InterpolatorTest, ArrivesHoweverShortTheTime) {
    for (const float total : {0.001f, 0.0f}) {
        mover.SetDurations(total, 0, {0.25f, 0.75f});
        object.SetActive(true);
        Frames(4);
        EXPECT_LT(DistanceFrom({200, 300}), 0.1f) << total;
        EXPECT_FALSE(object.ActiveSelf());
    }
}

TEST_F(InterpolatorTest, AStartAtZeroIsNoneAndASnapEndsTheRun) {
    // A start at the origin counts as unset, so the object sets out from where it is.
    start.SetWorldPosition({});
    object.SetWorldPosition({7, 7});
    object.SetActive(true);
    EXPECT_LT(DistanceFrom({7, 7}), 0.1f);
    mover.SnapToDestination();
    EXPECT_LT(DistanceFrom({200, 300}), 0.1f);
    EXPECT_FALSE(object.ActiveSelf());
}

TEST_F(InterpolatorTest, ReportsSharesThatDontAddUp) {
    // Ten times 0.1f does not add up to exactly 1, yet just the count is reported, so the sum has
    // a tolerance.
    mover.SetDurations(2, 0, std::vector(10, 0.1f));
    EXPECT_THAT(Logged(), ElementsAre("Stops count doesn't match percs count!"));
    mover.SetDurations(2, 0, {0.5f, 0.6f});
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Total percentage larger than 1")));
    mover.SetDurations(2, 0, {0.5f});
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Total percentage not equal to 1")));

    object.SetActive(true);
    Wait(2.1);
    // One share for two stops: the run ends at the first.
    EXPECT_LT(DistanceFrom({200, 0}), 0.1f);
}

TEST_F(InterpolatorTest, ATextFadesAnewAtEveryActivation) {
    auto& fader = Spawn<AlphaInterpolator>();
    Graphic& text = fader.Object().Add<TouchArea>();
    fader.SetText(text);
    fader.SetDuration(2);
    fader.SetOpacityCurve({{0, 1}, {1, 0}});
    for (int run = 0; run < 2; ++run) {
        fader.Object().SetActive(true);
        Wait(0.5);
        EXPECT_NEAR(text.color.a, 0.75, 0.001);
        Wait(1.6);
        EXPECT_EQ(text.color.a, 0);
        EXPECT_FALSE(fader.Object().ActiveSelf());
    }
}

}  // namespace
