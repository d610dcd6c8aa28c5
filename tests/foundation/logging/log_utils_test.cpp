/*
 * Checks who may write to the log: LogUtils speaks in debug mode alone, where a changed preference
 * takes effect at once, while a component's own switch silences just its information lines.
 */
#include "foundation/logging/log_utils.h"

#include "engine/system/preferences.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using LogUtilsTest = EngineTest;

TEST_F(LogUtilsTest, SpeaksInDebugModeOnly) {
    LogUtils::Log("unheard", "red");
    EXPECT_EQ(LogUtils::GetColorText("unheard", "red"), "");
    Preferences::SetInt("IsTestFlightBuildOverride", 1);
    LogUtils::Log("Initialize Localization", "red");
    Preferences::SetInt("IsTestFlightBuildOverride", 0);
    LogUtils::Log("unheard", "red");
    EXPECT_THAT(Logged(), ElementsAre("[Hearts]  :red : Initialize Localization"));
}

TEST_F(LogUtilsTest, TheConsoleLoggerWritesColoursWithAlpha) {
    // 0.04 of 255 is 10.2, which is written as 0A.
    BasicConsoleLogger().Log("lead", Color{1, 0, 0.04f, 1});
    EXPECT_THAT(Logged(), ElementsAre("<color=#FF000AFF>lead</color>"));
}

TEST_F(LogUtilsTest, AComponentsSwitchHoldsBackInformationOnly) {
    auto& component = Spawn<DebuggableComponent>();
    component.Info("unheard");
    // Without arguments the text is taken as it stands, so doubled braces stay double.
    component.Warning("{{as it is}}");
    component.Error("{0} of {1}", 2, "Clubs");
    component.debugMode = true;
    component.Info("heard");
    EXPECT_THAT(Logged(), ElementsAre("{{as it is}}", "2 of Clubs", "heard"));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

}  // namespace
