#include "engine/motion/tween.h"

#include "engine/system/json.h"
#include "engine/ui/image.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(CurveTest, ReadsEveryFormAndHoldsItsEnds) {
    const struct {
        const char* json;
        float time, value;
    } cases[] = {
        {"3", 9, 3},
        {"[]", 1, 0},
        {R"("InCubic")", 0.5f, 0.125f},
        {"[[2, 20], [1, 10]]", 1.5f, 15},
        {"[[1, 10], [2, 20]]", -4, 10},
        {"[[1, 10], [2, 20]]", 7, 20},
        {R"([[0, 0], [2, 8, "OutQuad"]])", 1, 6},
        {"[[0, 0, 0, 0], [2, 8, 12, 0]]", 1, 1},  // t cubed
        {"[[0, 0], [1, 1], [1, 5]]", 1, 5},
    };
    for (const auto& c : cases) EXPECT_NEAR(Json::Parse(c.json).As<Curve>().Evaluate(c.time), c.value, 1e-5) << c.json;
    for (const char* bad : {R"("Wobble")", "[[1]]", "[1, 2]", "{}"})
        EXPECT_THROW(Json::Parse(bad).As<Curve>(), JsonError) << bad;
}

TEST(MotionPathTest, IsTravelledAtAnEvenSpeed) {
    const std::vector<Vec3> corners{{10, 0}, {10, 0}, {10, 30}};
    const MotionPath path({}, corners, PathType::Linear);
    EXPECT_NEAR((path.At(0.5f) - Vec3(10, 10)).Length(), 0, 1e-3);
    EXPECT_EQ(path.At(2), Vec3(10, 30));

    const std::vector<Vec3> arch{{100, 0}, {0, 80}, {100, 80}};
    EXPECT_NEAR((MotionPath({}, arch, PathType::CubicBezier).At(0.5f) - Vec3(50, 60)).Length(), 0, 1e-2);
    EXPECT_EQ(MotionPath({1, 2}, {}, PathType::Linear).At(0.5f), Vec3(1, 2));
}

class TweenTest : public EngineTest {
protected:
    float X() const { return box->AnchoredPosition().x; }
    Tween Slide(float x, float seconds) { return Tween::MoveX(box, x, seconds).With(Ease::Linear); }
    Callback Note(std::string what) {
        return [this, what] { notes.push_back(Format("{0} at {1}", what, std::lround(X()))); };
    }
    Routine NoteAfter(Tween tween) {
        co_await tween.Ended();
        Note("awaited")();
    }

    Ref<SceneObject> box = SceneObject::Create("Box");
    std::vector<std::string> notes;
};

TEST_F(TweenTest, StartsFromTheValueAfterItsDelayAndCompletesOnceThoughInactive) {
    const Tween tween = Tween::MoveX(box, 200, 1).Delay(1).OnComplete(Note("done"));
    Spawn<Component>().StartRoutine(NoteAfter(tween));
    box->SetActive(false);
    Wait(0.5);
    box->SetAnchoredPosition({100, 0});
    Wait(1);
    EXPECT_NEAR(X(), 175, 0.01);
    Wait(1);
    EXPECT_THAT(notes, ElementsAre("done at 200", "awaited at 200"));
    EXPECT_FALSE(tween);
}

TEST_F(TweenTest, OfNoLengthSetsItsEndAndCompletesEvenWhileTimeStandsStill) {
    Clock::SetTimeScale(0);
    Slide(7, 0).OnComplete(Note("done"));
    Tween::Sequence(this).OnComplete(Note("empty"));
    Tween::MoveY(box, 5, 0.1f);
    Tween::Scale(box, 2, 0.1f).InRealTime();
    Wait(0.2);
    EXPECT_THAT(notes, ElementsAre("done at 7", "empty at 7"));
    EXPECT_EQ(box->AnchoredPosition().y, 0);
    EXPECT_EQ(box->LocalScale().x, 2);
}

TEST_F(TweenTest, EndsWithoutCompleting) {
    const std::function<void(Tween, SceneObject&)> ends[] = {
        [](Tween tween, SceneObject&) { tween.Kill(); },
        [this](Tween, SceneObject&) { Tween::KillAll(box.Get()); },
        [](Tween, SceneObject& owner) { owner.Destroy(); },
        [this](Tween, SceneObject&) { box->Destroy(); },
    };
    for (const auto& end : ends) {
        SceneObject& owner = SceneObject::Create("Owner");
        int calls = 0;
        const Tween tween = Slide(100, 1).OwnedBy(&owner).OnUpdate([&] { ++calls; }).OnComplete([&] { ++calls; });
        Frames(2);
        end(tween, owner);
        Wait(2);
        EXPECT_EQ(calls, 2);
    }
    EXPECT_FALSE(Slide(1, 1));
}

TEST_F(TweenTest, TurnsTheShortWayOrInFull) {
    box->SetAngle(170);
    Tween::Turn(box, -170, 1).With(Ease::Linear);
    Wait(0.25);
    EXPECT_NEAR(box->Angle(), 175, 0.01);
    Wait(1);
    Tween::TurnBy(box, 360, 1).With(Ease::Linear).Forever();
    Wait(2.25);
    EXPECT_NEAR(box->Angle(), -80, 0.01);
}

TEST_F(TweenTest, ASequenceKeepsItsOrderHoweverLongTheFrames) {
    for (const double frame : {kFrame, 0.7, 60.0}) {
        notes.clear();
        box->SetAnchoredPosition({});
        const Tween all = Tween::Sequence(this)
                              .Call(Note("begin"))
                              .Append(Slide(100, 1).OnComplete(Note("there")))
                              .Join(Tween::Scale(box, 2, 2).OnComplete(Note("grown")))
                              .Wait(1)
                              .Append(Tween::Sequence(this).Append(Slide(300, 1)).CallAt(0.5f, Note("inner")))
                              .CallAt(0.25f, Note("early"))
                              .OnComplete(Note("end"));
        while (all) Running().Step(frame);
        EXPECT_THAT(notes, ElementsAre("begin at 0", "early at 25", "there at 100", "grown at 100", "inner at 200",
                                       "end at 300"));
    }
}

TEST_F(TweenTest, SequencesLoop) {
    Tween::Sequence(this).Append(Slide(10, 1)).Append(Slide(30, 1)).Call(Note("round")).Loops(3);
    Wait(2.5);
    EXPECT_NEAR(X(), 5, 0.01);
    Running().Step(60);
    EXPECT_THAT(notes, ElementsAre("round at 30", "round at 30", "round at 30"));

    Tween::Sequence(this).Append(Slide(40, 1)).Append(Slide(60, 1)).Forever(Loop::ThereAndBack);
    for (const float expected : {35, 50, 50, 35, 35}) {
        Wait(0.5);
        EXPECT_NEAR(X(), expected, 0.01);
        Wait(0.5);
    }
}

TEST_F(TweenTest, ASequenceOutlivesAPartAndAFailureButNotItsOwnKill) {
    auto& image = Spawn<Image>();
    const TweenSequence all = Tween::Sequence(this);
    all.Append(Tween::Fade(image, 0, 1))
        .Call([] { throw std::runtime_error("torn"); })
        .Call(Note("on"))
        .Call([&] { all.Kill(); })
        .Append(Slide(9, 0))
        .OnComplete(Note("end"));
    Wait(0.5);
    EXPECT_NEAR(image.color.a, 0.25, 0.001);
    image.Object().Destroy();
    Wait(1);
    EXPECT_THAT(notes, ElementsAre("on at 0"));
    EXPECT_EQ(X(), 0);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("torn")));
}

}  // namespace
