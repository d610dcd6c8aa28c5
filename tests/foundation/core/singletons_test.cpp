/*
 * Covers the lifetimes of three kinds of singleton and of the routine host. A scene singleton is
 * created on demand and outlives scene loads, the second kind has to be spawned and ends with its
 * scene, and the plain one lasts for one run of the program. The host keeps routines going across
 * scene loads.
 */
#include "foundation/core/singletons.h"

#include "foundation/core/routine_host.h"
#include "support/engine_test.h"

namespace {

struct Keeper : SceneSingleton<Keeper> {
    void AfterCreated() override { ++created; }
    int created = 0;
};

struct EarlyReader : Component {
    void OnCreated() override { found = Keeper::Instance(); }
    Ref<Keeper> found;
};

struct Dealer : Singleton<Dealer> {};

struct Counter : SingleToneClass<Counter> {
    int count = 0;
};

struct SingletonsTest : EngineTest {
    void Load(std::string name) {
        Scenes::Load(std::move(name));
        Frames(2);
    }

    const Scene bare{"Bare", [](SceneObject&) {}};
    // The reader is placed before the keeper, so it asks for the instance before the keeper's own
    // turn to be created has come.
    const Scene furnished{"Furnished", [](SceneObject& root) {
                              root.AddChild("Reader").Add<EarlyReader>();
                              root.AddChild("Placed").Add<Keeper>();
                          }};
};

TEST_F(SingletonsTest, TheFirstSceneSingletonStays) {
    const Ref<Keeper> first = Keeper::Instance();
    EXPECT_EQ(first->Object().Name(), "Keeper");
    Load("Furnished");
    // The scene brings a keeper of its own, which must give way; only the older one is left, and
    // it is not initialised again.
    EXPECT_THAT(SceneObject::FindAll<Keeper>(Among::All), testing::ElementsAre(first));
    EXPECT_EQ(&Keeper::Instance(), first.Get());
    EXPECT_EQ(first->created, 1);

    first->Object().Destroy();
    EXPECT_TRUE(Keeper::Instance().IsAlive());
}

TEST_F(SingletonsTest, APlacedOneIsFoundBeforeItIsCreated) {
    // Asking early must find the placed keeper instead of making a second one, and must not run
    // AfterCreated twice. It then survives the load of a scene without a keeper.
    Load("Furnished");
    const Ref<Keeper> found = SceneObject::Find<EarlyReader>()->found;
    Load("Bare");
    ASSERT_TRUE(found);
    EXPECT_EQ(found->Object().Name(), "Placed");
    EXPECT_EQ(found->created, 1);
}

TEST_F(SingletonsTest, TheLatestSingletonCountsUntilItsSceneEnds) {
    // Asking does not create this kind; with none spawned the result is empty.
    EXPECT_FALSE(Dealer::Instance());
    Spawn<Dealer>();
    const Dealer& second = Spawn<Dealer>();
    EXPECT_EQ(Dealer::Instance().Get(), &second);
    Load("Bare");
    EXPECT_FALSE(Dealer::Instance());
}

TEST_F(SingletonsTest, APlainOneLastsAsLongAsTheProgram) {
    ++Counter::Instance().count;
    EXPECT_EQ(Counter::Instance().count, 1);
    Restart();
    EXPECT_EQ(Counter::Instance().count, 0);
}

using Grant = WaitForResult<int, std::string>;

// The routine takes its own share of the result, so it stays valid while the routine is suspended.
Routine Await(std::shared_ptr<Grant> grant, std::string* outcome) {
    co_await grant;
    *outcome += Format("({0},{1})", grant->result, grant->error);
}

TEST_F(SingletonsTest, HostedRoutinesWaitForResultsAcrossSceneLoads) {
    const auto granted = std::make_shared<Grant>(), refused = std::make_shared<Grant>();
    std::string outcome;
    for (const auto& grant : {granted, refused}) RoutineHost::Instance().StartRoutine(Await(grant, &outcome));
    Load("Bare");
    RoutineHost::Instance().StartRoutine(RoutineHost::IEnumWait([&] { outcome += "end"; }));
    // A missing callback is allowed and simply ends the routine.
    RoutineHost::Instance().StartRoutine(RoutineHost::IEnumWait(nullptr));
    granted->Complete(7);
    refused->Complete("no");
    // Completing a result does not resume its waiter at once; that happens in the next frame, in
    // the order the routines were started. The side that was not set keeps its default, hence
    // "(7,)" and "(0,no)".
    EXPECT_EQ(outcome, "");
    Frames();
    EXPECT_EQ(outcome, "(7,)(0,no)end");
}

}  // namespace
