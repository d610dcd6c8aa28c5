/*
 * Exercises two notification buses: one keyed by strings, one keyed by typed event objects.
 * Listeners write their letters into one shared text, so a single string shows who was called, in
 * which order and with what number. The two buses differ on purpose in these cases: the string bus
 * keeps duplicate observers and logs what they throw, while the typed bus adds a handler once and
 * lets exceptions through to the poster.
 */
#include "foundation/core/notification_event.h"
#include "foundation/core/notification_manager.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;

struct Score {
    int points;
};

// Writes its letter, and any number it is told, into a shared text.
struct Listener : Trackable {
    Listener(char letter, std::string& heard) : letter(letter), heard(heard) {}
    void OnNotification(const Notification&) { Hear(""); }
    void OnScore(Sender, const Score& score) { Hear(ToText(score.points)); }
    void Hear(const std::string& what) {
        heard += letter + what;
        // The callback is taken out before it runs, so a post made from inside it can reach this
        // listener again without starting it a second time.
        if (then) std::exchange(then, nullptr)();
    }

    char letter;
    std::string& heard;
    Callback then;  // once
};

struct BusTest : EngineTest {
    // Reading empties the text, so each expectation covers only what was heard since the last one.
    std::string Heard() { return std::exchange(heard, {}); }

    std::string heard;
    Listener a{'a', heard}, b{'b', heard}, c{'c', heard};
};

struct StringBusTest : BusTest {
    using Bus = NotificationManager;
    void Observe(std::string_view name, Listener& who) { Bus::AddObserver(name, &who, &Listener::OnNotification); }
    std::string Post(std::string_view name) {
        Bus::PostNotification(name);
        return Heard();
    }
};

TEST_F(StringBusTest, DeliversSenderNameAndData) {
    Bus::AddObserver("paused", [&](const Notification& n) {
        heard = Format("{0} {1} {2}", n.sender == &a, n.name, n.Data<bool>());
    });
    Bus::PostNotification(&a, "paused", true);
    EXPECT_EQ(Heard(), "True paused True");
}

TEST_F(StringBusTest, AFailingObserverIsLoggedAndTheNextOneRuns) {
    for (Listener* who : {&a, &b, &c}) Observe("x", *who);
    // b writes its letter before it throws, so "abc" shows that c still ran after the failure.
    b.then = [] { throw std::runtime_error("oops"); };
    EXPECT_EQ(Post("x"), "abc");
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Exception when posting notification x: oops\n"),
                                          StartsWith("runtime_error: oops")));
}

TEST_F(StringBusTest, RemovesAllOfOneObserverUnderOneNameOrEvery) {
    for (const char* name : {"x", "y"}) {
        // a is added twice and counts twice, which gives "aba!" for an untouched name.
        for (Listener* who : {&a, &b, &a}) Observe(name, *who);
        Bus::AddObserver(name, [&](const Notification&) { heard += '!'; });
    }
    // One call drops both of a's entries under "x" and leaves those under "y".
    Bus::RemoveObserver(&a, "x");
    EXPECT_EQ(Post("x"), "b!");
    EXPECT_EQ(Post("y"), "aba!");
    Bus::RemoveObserver(&b);
    // The lambdas were added without an owner; removing null must not sweep them away.
    Bus::RemoveObserver(nullptr);
    EXPECT_EQ(Post("x"), "!");
    EXPECT_EQ(Post("y"), "aa!");
}

TEST_F(StringBusTest, ChangesDuringAPostCountFromTheNext) {
    Observe("x", a);
    Observe("x", b);
    // A post keeps to the observers it began with: b is still heard although a has just removed
    // it, and c waits for the next post.
    a.then = [&] {
        Bus::RemoveObserver(&a);
        Bus::RemoveObserver(&b);
        Observe("x", c);
    };
    EXPECT_EQ(Post("x"), "ab");
    EXPECT_EQ(Post("x"), "c");
}

TEST_F(StringBusTest, AnObserverThatHasEndedIsPassedOver) {
    auto brief = std::make_unique<Listener>('z', heard);
    for (Listener* who : {&a, brief.get(), &b}) Observe("x", *who);
    // The listener dies in the middle of the post, after a and before its own turn, so the bus
    // must notice that its observer has ended before calling it.
    a.then = [&] { brief.reset(); };
    EXPECT_EQ(Post("x"), "ab");
}

TEST_F(StringBusTest, RefusesAnEmptyName) {
    Observe("", a);
    EXPECT_THAT(Logged(), testing::Contains("Null name specified for notification in AddObserver."));
    EXPECT_EQ(Post(""), "");
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Null name sent to PostNotification.")));
}

INotificationEvent<Score> scored;
// The argument true gives this event a queue for its payloads; scored above is made without one.
INotificationEvent<Score> queued = Hearts::NotificationManager::GenerateEvent<Score>(true);

struct TypedBusTest : BusTest {
    using Bus = Hearts::NotificationManager;
    void Observe(Listener& who) { Bus::AddObserverToEvent(scored, &who, &Listener::OnScore); }
    void Leave(Listener& who) { Bus::RemoveObserverFromEvent(scored, &who, &Listener::OnScore); }
    std::string Post(int points) {
        Bus::PostEventNotification(scored, this, {points});
        return Heard();
    }
};

TEST_F(TypedBusTest, AHandlerIsAddedOnlyOnce) {
    for (Listener* who : {&a, &b, &a}) Observe(*who);
    EXPECT_EQ(Post(1), "a1b1");
    Leave(a);
    EXPECT_EQ(Post(2), "b2");
}

TEST_F(TypedBusTest, AnInnerPostSeesChangesAndEndsFirst) {
    Observe(a);
    Observe(b);
    // The outer post has written "a1" when this runs. The inner post uses the changed list and
    // writes "a2c2", then the outer one goes on with its own earlier list and still calls b,
    // giving "b1".
    a.then = [&] {
        Leave(b);
        Observe(c);
        Bus::PostEventNotification(scored, this, {2});
    };
    EXPECT_EQ(Post(1), "a1a2c2b1");
}

TEST_F(TypedBusTest, ErrorsReachThePoster) {
    Observe(a);
    Observe(b);
    // A null sender is refused before any handler runs, which is why only "a2" is heard at the
    // end; b is missing because a's exception stops the second post.
    EXPECT_THROW(Bus::PostEventNotification(scored, nullptr, {1}), std::invalid_argument);
    a.then = [] { throw std::runtime_error("oops"); };
    EXPECT_THROW(Post(2), std::runtime_error);
    EXPECT_EQ(Heard(), "a2");
}

TEST_F(TypedBusTest, OnlyAnEventWithAQueueKeepsPayloads) {
    Post(1);
    EXPECT_FALSE(Bus::HasArgsQueued(scored));

    for (int points : {1, 2, 3}) Bus::PostEventNotification(queued, this, {points});
    EXPECT_EQ(Bus::GetArgs(queued).size(), 3u);
    // Payloads leave in the order they were posted, and an empty queue yields no value instead of
    // throwing.
    for (int points : {1, 2, 3}) EXPECT_EQ(Bus::DequeueArg(queued).value().points, points);
    EXPECT_FALSE(Bus::DequeueArg(queued));
}

TEST_F(TypedBusTest, ObserversEndWithTheProgram) {
    Observe(a);
    // The event object is a global and outlives the restart, so its observers have to be dropped
    // explicitly with the program.
    Restart();
    EXPECT_EQ(Post(1), "");
}

}  // namespace
