/*
 * Feeds the settings reader a services.json in which some values are of the wrong kind. A misfit
 * gives way to a default and leaves an error, while well-formed values beside it still count.
 */
#include "services/service_settings.h"

#include "engine/system/files.h"
#include "support/engine_test.h"

namespace {

using ServiceSettingsTest = EngineTest;
using services::SettingsOf;
using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(ServiceSettingsTest, OnesOfAnotherKindAreNamedAndTheOthersCount) {
    // The sdkKey is a number where text is read, but it's converted to "7" rather than ignored.
    Files::Write(Files::PathOf(Folder::Persistent, "services.json"), R"({
        "ads": {"address": {"a": 1}, "sdkKey": 7},
        "push": "off",
        "backEnd": {"playerTags": "Debug", "titleId": "OWN"},
        "device": {"apiLevel": "new"},
        "analytics": {"variables": {"any": [1]}}})");
    EXPECT_EQ(SettingsOf("ads")["address"], "local://ads");
    EXPECT_EQ(SettingsOf("ads")["sdkKey"].Or(""), "7");
    EXPECT_EQ(SettingsOf("push")["address"], "local://push");
    EXPECT_EQ(SettingsOf("backEnd")["playerTags"], Json::List());
    EXPECT_EQ(SettingsOf("backEnd")["titleId"], "OWN");
    EXPECT_EQ(SettingsOf("device")["apiLevel"], 33);
    EXPECT_EQ(SettingsOf("analytics")["variables"]["any"][0], 1);
    // ElementsAre wants just these four, in this order, so the converted sdkKey must leave no
    // error.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ads: address is ignored"), HasSubstr("push is ignored"),
                                          HasSubstr("playerTags is ignored"), HasSubstr("apiLevel is ignored")));
}

}  // namespace
