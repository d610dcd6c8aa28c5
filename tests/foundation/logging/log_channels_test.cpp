/*
 * Checks the in-game log stores: paged logs per feature, analytics logs per type, and the
 * notification texts. The fixture switches debug mode on through a preference, on which the
 * feature and analytics logs depend. The managers are shared instances, so an entry made through a
 * command can be read back from the pages.
 */
#include "foundation/logging/log_channels.h"

#include "engine/system/preferences.h"
#include "support/engine_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Has the two members that end up in the request's log entry: the name in brackets and the
// parameters as a JSON list of enum names.
struct Call {
    std::string FunctionName = "grant";
    std::vector<EnumAnalyticType> FunctionParameter{EnumAnalyticType::piggyBank};
};

class FeatureLogTest : public EngineTest {
protected:
    FeatureLogTest() { Preferences::SetInt("IsTestFlightBuildOverride", 1); }

    LogicLogManager& pages = LogicLogManager::Instance();
};

TEST_F(FeatureLogTest, EntriesAreStampedAndShowTheirData) {
    ServiceLogCommand::Instance().SendingRequest(Call());
    ServiceLogCommand::Instance().RequestError("grant", "refused");
    EXPECT_THAT(pages.GetLogByType(EnumFeatureType::service),
                ElementsAre("PAGE 1\n\n12:00 PM : Send Request\nSending request [grant]\n\n[\n  \"piggyBank\"\n]"
                            "\n\n12:00 PM : Request Error [grant]\nrefused"));
    SubscriptionLogicCommand::Instance().AddLog("joined");
    EXPECT_THAT(Logged(), ElementsAre("subscriptions : 12:00 PM : LOG\njoined"));
}

TEST_F(FeatureLogTest, AnEntryThatDoesNotFitOpensAPage) {
    constexpr auto feature = EnumFeatureType::AdLog;
    std::vector<std::size_t> counts;
    pages.updateLogListener.Add(this, [&](EnumFeatureType type) { counts.push_back(pages.GetLogByType(type).size()); });
    // A page holds 15,000 UTF-16 units: 6 for PAGE 1, 2 for line breaks, 14,987 of text, then 2
    // and 3 for the next entry. Even an empty entry needs its 2 line breaks, so it opens page 2.
    pages.AddGameLog(feature, std::string(14'987, 'x'));
    pages.AddGameLog(feature, "é🂡");  // three units, which fill the page exactly
    pages.AddGameLog(feature, "");
    EXPECT_EQ(pages.GetLogByType(feature).back(), "PAGE 2\n\n");
    pages.CleanLog(feature);
    // Longer than a page, yet it is not spread over several.
    pages.AddGameLog(feature, std::string(20'000, 'x'));
    EXPECT_THAT(counts, ElementsAre(1, 1, 2, 0, 1));
}

TEST_F(FeatureLogTest, OutsideDebugModeOnlyTheNotificationTextsAreKept) {
    AnalyticsLogManager& analytics = AnalyticsLogManager::Instance();
    analytics.AddTournamnetFBAnalytics("join", {{"place", 2}, {"prize", nullptr}});
    // Removes the preference and thereby ends debug mode; what was logged before remains readable.
    Preferences::DeleteAll();
    analytics.AddTournamnetFBAnalytics("leave");
    EXPECT_EQ(analytics.GetLogByType(EnumAnalyticType::tournament), "\n\nEvent: join\nplace: 2\nprize: ");
    SubscriptionLogicCommand::Instance().ErrorInLogic("unseen");
    pages.AddGameLog(EnumFeatureType::subscriptions, "unseen");
    EXPECT_THAT(pages.GetLogByType(EnumFeatureType::subscriptions), IsEmpty());
    EXPECT_THAT(Logged(), IsEmpty());

    auto& schedule = LocalNotificationLogManager::Instance();
    schedule.ResetLog();
    schedule.AddNotificationByList(Clock::LocalNow(), "T", "M", "K", "");
    EXPECT_EQ(schedule.GetLogText(), "CLEANDate: 01/15/2025 12:00\nTitle: T\nMessage: M\nTicker: K\n\n\n");
    auto& attribution = AppsFlyerNotificationLogManager::Instance();
    attribution.AddAppsFlyerNotification("install", {{"from", "ad"}});
    EXPECT_EQ(attribution.GetLogText(), "Event: install\nfrom : ad\n\n\n");
}

}  // namespace
