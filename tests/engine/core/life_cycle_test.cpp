#include "support/engine_test.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

Global<std::string> trace;

std::string TakeTrace() { return std::exchange(*trace, {}); }

// Writes down every call it gets, and does what the test has set for it.
struct Witness : Component {
    std::map<std::string, Callback> on;

    void Note(const std::string& call) {
        *trace += Object().Name() + "." + call + " ";
        if (on[call]) on[call]();
    }
    void OnCreated() override { Note("created"); }
    void OnActivated() override { Note("on"); }
    void OnFirstFrame() override { Note("first"); }
    void OnFrame() override { Note("frame"); }
    void OnDeactivated() override { Note("off"); }
    void OnDestroyed() override { Note("destroyed"); }
};

void BuildFamily(SceneObject& root) {
    root.SetName("a");
    root.Add<Witness>();
    root.AddChild("b").Add<Witness>();
    SceneObject& hidden = root.AddChild("c");
    hidden.Add<Witness>();
    hidden.SetActive(false);
}

using LifeCycle = EngineTest;

TEST_F(LifeCycle, ATemplateWakesWholeInsideTheCallAndInactivePartsLater) {
    const Template family({"idFamily", "Prefabs/Family"}, BuildFamily);
    const auto root = Templates::Instantiate("Prefabs/Family");
    EXPECT_EQ(TakeTrace(), "a.created b.created a.on b.on ");
    Frames();
    EXPECT_EQ(TakeTrace(), "a.first b.first a.frame b.frame ");
    root->FindChild("c")->SetActive(true);
    root->FindChild("b")->SetActive(false);
    Frames();
    EXPECT_EQ(TakeTrace(), "c.created c.on b.off c.first a.frame c.frame ");
    EXPECT_FALSE(Templates::Instantiate("Prefabs/Nobody"));
}

TEST_F(LifeCycle, ADestroyedObjectIsAbsentAtOnceReadableForTheFrameAndThenThrows) {
    const Ref root = SceneObject::Build("", nullptr, BuildFamily);
    const auto child = root->FindChild("b");
    TakeTrace();
    root->Destroy();
    EXPECT_FALSE(child);
    EXPECT_FALSE(SceneObject::Find<Witness>(Among::All));
    EXPECT_EQ(child->Name(), "b");
    Frames();
    EXPECT_EQ(TakeTrace(), "a.off b.off a.destroyed b.destroyed ");
    EXPECT_THROW(child->Name(), GoneError);
}

TEST_F(LifeCycle, AnObjectMayDestroyItselfOrOthersInAnyCall) {
    for (const std::string call : {"created", "on", "first", "frame", "off", "destroyed"}) {
        const Ref other = SceneObject::Create("other");
        const Ref root = SceneObject::Build("", nullptr, [&](SceneObject& object) {
            BuildFamily(object);
            object.Get<Witness>()->on[call] = [&object, other] {
                object.Destroy();
                other->Destroy();
                object.AddChild("late").Add<Witness>();
            };
        });
        Frames();
        if (root) root->Destroy();
        Frames();
        EXPECT_TRUE(SceneObject::Roots().empty()) << call;
        EXPECT_THAT(TakeTrace(), HasSubstr("a.destroyed")) << call;
    }
}

TEST_F(LifeCycle, AChildDestroyedWhileItsParentIsSwitchedOffIsDeactivatedFirst) {
    SceneObject& root = SceneObject::Build("", nullptr, BuildFamily);
    root.Get<Witness>()->on["off"] = [&] { root.Child(0).DestroyNow(); };
    TakeTrace();
    root.SetActive(false);
    EXPECT_EQ(TakeTrace(), "a.off b.off b.destroyed ");
}

TEST_F(LifeCycle, AThrowingComponentIsLoggedWithItsPlaceAndTheNextOneRuns) {
    SceneObject& root = SceneObject::Build("", nullptr, BuildFamily);
    root.Get<Witness>()->on["frame"] = [] { throw std::runtime_error("a hinge broke"); };
    Frames();
    EXPECT_THAT(TakeTrace(), HasSubstr("b.frame"));
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("a hinge broke"), HasSubstr("Witness::OnFrame on a"))));
}

TEST_F(LifeCycle, ASceneChangeEndsTheOldSceneFirstAndSparesWhatIsKept) {
    Ref<Witness> first, second;
    const Scene one("One", [&](SceneObject& scene) {
        first = scene.AddChild("x").Add<Witness>();
        second = scene.AddChild("y").Add<Witness>();
        first->on["destroyed"] = [&] { *trace += second ? "(y lives) " : "(y is gone) "; };
        Witness& kept = scene.AddChild("kept").Add<Witness>();
        kept.on["created"] = [&kept] { kept.Object().KeepAcrossLoads(); };
    });
    const Scene two("Two", [](SceneObject& scene) { scene.AddChild("z").Add<Witness>(); });
    Scenes::Load("One");
    Frames();
    TakeTrace();

    Scenes::LoadHeld("Two", [] { *trace += "loaded"; });
    Frames();
    EXPECT_EQ(TakeTrace(), "x.frame y.frame kept.frame ");
    Scenes::ReleaseHeldLoad();
    Frames();
    EXPECT_EQ(TakeTrace(),
              "x.off y.off x.destroyed (y lives) y.destroyed z.created z.on z.first kept.frame z.frame loaded");
}

TEST_F(LifeCycle, GlobalsStartAfreshInEveryProgram) {
    static Global<int> counter(100);
    ++*counter;
    Restart();
    EXPECT_EQ(*counter, 100);
}

}  // namespace
