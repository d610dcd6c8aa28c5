#include "support/engine_test.h"

namespace {

struct Bell : Trackable {
    std::string rung;
    void Ring(int times) { rung += ToText(times); }
    void Chime(int) { rung += "c"; }
};

using Events = EngineTest;

TEST_F(Events, RemovalGoesByOwnerAndFunction) {
    Event<int> event;
    Bell a, b;
    event.Add(&a, &Bell::Ring);
    event.Add(&a, &Bell::Chime);
    event.Add(&b, &Bell::Ring);
    const Subscription lambda = event.Add(&b, [&](int) { b.rung += "l"; });
    event.Remove(&a, &Bell::Ring);
    event.Invoke(1);
    event.Remove(lambda);
    event.RemoveOwner(&a);
    event.Invoke(2);
    EXPECT_EQ(a.rung, "c");
    EXPECT_EQ(b.rung, "1l2");
}

TEST_F(Events, ACallGoesOverTheListAsItWasButSkipsWhoeverHasEnded) {
    auto event = std::make_unique<Event<int>>();
    Bell removed, added;
    auto ended = std::make_unique<Bell>();
    event->Add(nullptr, [&](int) {
        event->RemoveOwner(&removed);
        event->Add(&added, &Bell::Ring);
        ended.reset();
        event.reset();
    });
    event->Add(ended.get(), &Bell::Ring);
    event->Add(&removed, &Bell::Ring);
    event->Invoke(7);
    EXPECT_EQ(removed.rung, "7");
    EXPECT_EQ(added.rung, "");
}

TEST_F(Events, OnlyTheGuardedCallSurvivesAHandlersException) {
    Event<int> event;
    Bell bell;
    event.Add(nullptr, [](int) { throw std::runtime_error("cracked"); });
    event.Add(&bell, &Bell::Ring);
    EXPECT_THROW(event.Invoke(1), std::runtime_error);
    event.InvokeGuarded("the belfry", 2);
    EXPECT_EQ(bell.rung, "2");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("runtime_error: cracked (the belfry)"));
}

}  // namespace
