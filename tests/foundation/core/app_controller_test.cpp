/*
 * Runs the application controller inside the test engine and checks its state record, its delayed
 * calls, its per-frame service updates and the notifications it posts. The state can be read and a
 * delayed call set up before a controller has been spawned. The cases on services, pause, quit and
 * login spawn one first, since they depend on what it does while frames pass or notifications
 * arrive.
 */
#include "foundation/core/app_controller.h"

#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/service.h"
#include "services/push_service.h"
#include "support/engine_test.h"

namespace {

using AppControllerTest = EngineTest;
using enum AppController::ApplicationState;

TEST_F(AppControllerTest, RemembersTheLastRealChangeOfState) {
    EXPECT_EQ(AppController::State(), Loading);
    auto& root = Spawn<AppController>();
    // The second MainMenu is no change, so it must not push GameInProgress out of previousState().
    for (const auto state : {GameInProgress, MainMenu, MainMenu}) root.UpdateCurrentState(state);
    EXPECT_EQ(AppController::State(), MainMenu);
    EXPECT_EQ(root.previousState(), GameInProgress);
}

TEST_F(AppControllerTest, DelaysAreWholeMillisecondsOfRealTime) {
    // With game time stopped, the half-second call can only come due by real time.
    Clock::SetTimeScale(0);
    int calls = 0;
    // 0.0009 s is 0.9 ms, which cuts down to 0 ms, so that callback has already run when the loop
    // ends.
    for (const float seconds : {0.0009f, 0.5f}) AppController::RunAfterDelay(seconds, [&] { ++calls; });
    EXPECT_EQ(calls, 1);
    Wait(0.45);
    EXPECT_EQ(calls, 1);
    Wait(0.1);
    EXPECT_EQ(calls, 2);
}

TEST_F(AppControllerTest, UpdatesEachServiceOnceAFrameUntilOneThrows) {
    struct Service : IService, Trackable {
        explicit Service(Callback update) : update(std::move(update)) {}
        void Update() override { update(); }
        Callback update;
    };
    std::string calls;
    Service first([&] {
        calls += 'a';
        if (calls.size() == 1) throw std::runtime_error("broken");
    });
    Service second([&] { calls += 'b'; });
    auto& root = Spawn<AppController>();
    // Registering first twice must not update it twice. In frame 1 it throws, which also skips
    // second; frame 2 runs both, hence "a" then "ab".
    for (Service* service : {&first, &second, &first}) root.RegisterService(service);
    Frames(2);
    EXPECT_EQ(calls, "aab");
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(AppControllerTest, AnnouncesPauseAndQuit) {
    Spawn<AppController>();
    std::vector<std::string> heard;
    NotificationManager::AddObserver("ApplicationPause", this, [&](const Notification& pause) {
        heard.push_back(pause.Data<bool>() ? "away" : "back");
    });
    NotificationManager::AddObserver("ApplicationQuit", this, [&](const Notification&) { heard.push_back("quit"); });
    Running().SetPaused(true);
    Running().SetPaused(false);
    Restart();
    EXPECT_THAT(heard, testing::ElementsAre("away", "back", "quit"));
}

TEST_F(AppControllerTest, EveryLoginTagsThePushUser) {
    Spawn<AppController>();
    services::PushService::Tags expected = {{"user_type", "Nonpayer"}, {"user_id", ""}};
    NotificationManager::PostNotification("playfabLogin");
    EXPECT_EQ(services::PushService::LocalTags(), expected);

    // The override is looked up at each login, so the same controller adds the tag the next time.
    Preferences::SetInt("IsTestFlightBuildOverride", 1);
    expected["is_test"] = "true";
    NotificationManager::PostNotification("playfabLogin");
    EXPECT_EQ(services::PushService::LocalTags(), expected);
}

}  // namespace
