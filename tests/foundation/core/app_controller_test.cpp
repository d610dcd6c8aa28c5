#include "foundation/core/app_controller.h"

#include "support/engine_test.h"

namespace {

using AppControllerTest = EngineTest;
using enum AppController::ApplicationState;

TEST_F(AppControllerTest, RemembersTheLastRealChangeOfState) {
    EXPECT_EQ(AppController::State(), Loading);
    auto& root = Spawn<AppController>();
    for (const auto state : {GameInProgress, MainMenu, MainMenu}) root.UpdateCurrentState(state);
    EXPECT_EQ(AppController::State(), MainMenu);
    EXPECT_EQ(root.previousState(), GameInProgress);
}

TEST_F(AppControllerTest, DelaysAreWholeMillisecondsOfRealTime) {
    Clock::SetTimeScale(0);
    int calls = 0;
    for (const float seconds : {0.0009f, 0.5f}) AppController::RunAfterDelay(seconds, [&] { ++calls; });
    EXPECT_EQ(calls, 1);
    Wait(0.45);
    EXPECT_EQ(calls, 1);
    Wait(0.1);
    EXPECT_EQ(calls, 2);
}

}  // namespace
