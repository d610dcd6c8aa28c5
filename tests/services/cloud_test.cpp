/*
 * Checks the local cloud by sending it named requests with JSON bodies and reading the answers
 * some frames later. The fixture starts logged in as one device, and its helpers turn direct
 * requests and scripts into one kind of answer, from which a test takes the data or the name of
 * the error. Many numbers rest on a new account's 20 gems and 3 uses of powerup.Redeal. Where
 * nothing may change, dumps of the account are compared. Restarts, a moved clock and a disturbed
 * network play the mishaps of a real device; after a restart a test must log in again.
 */
#include <fstream>

#include "engine/system/database.h"
#include "engine/system/files.h"
#include "services/cloud/cloud_session.h"
#include "services/cloud/content.h"
#include "services/cloud/social_token.h"
#include "services/local_network.h"
#include "support/engine_test.h"

namespace {

using namespace services;
using namespace std::chrono_literals;
using enum CloudErrorCode;
using testing::ElementsAre;
using testing::HasSubstr;

// With ' for ".
Json J(const std::string& text) { return Json::Parse(ReplaceAll(text, "'", "\"")); }

// The lowest progress used here. As progress only goes forward, sending it along with a sync
// leaves an account where it is.
const std::string kProgress = "{'leagueType':'difficultyLevel01','leagueIndex':1,'leagueMedals':0,'challenges':[]}";

class Cloud : public EngineTest {
protected:
    Cloud() { LogIn(session, "device-1"); }

    // The callback writes to a local variable, so the answer has to come before this returns. It
    // may not come inside Send, which the first check holds. If none comes at all, value() throws
    // and ends the test.
    CloudAnswer AskOn(const CloudSession& line, const std::string& request, const Json& body) {
        std::optional<CloudAnswer> answer;
        line.Send(request, body, [&](const CloudAnswer& given) { answer = given; });
        EXPECT_FALSE(answer) << "answered inside the call";
        EXPECT_TRUE(WaitUntil([&] { return answer.has_value(); }));
        return answer.value();
    }
    // A name that begins in lower case is a script's.
    CloudAnswer Try(const std::string& name, const std::string& body = "{}", const CloudSession* line = nullptr) {
        // GetUserInventory goes out as it is, while onSyncClient is wrapped in ExecuteCloudScript
        // with its name and parameter.
        if (std::isupper(name[0])) return AskOn(line ? *line : session, name, J(body));
        const CloudAnswer answer = AskOn(line ? *line : session, "ExecuteCloudScript",
                                         Json::Object{{"FunctionName", name}, {"FunctionParameter", J(body)}});
        // An error of the request itself, such as a missing login, comes first. A script that
        // fails still gets a successful answer with the error inside its data, which is unpacked
        // here into the same form.
        if (answer.error) return answer;
        const Json& error = answer.data["Error"];
        if (error.IsNull()) return {answer.data["FunctionResult"]};
        return {{}, CloudError{error["Error"].As<CloudErrorCode>(), error["Message"].ToText()}};
    }
    // Gives "Success" where there is no error, so that a test can compare both outcomes as text.
    std::string Code(const std::string& name, const std::string& body = "{}", const CloudSession* line = nullptr) {
        return EnumName(Try(name, body, line).error.value_or(CloudError{Success}).Error);
    }
    // For requests that must succeed: an error is recorded as a failure with its report, and the
    // test goes on with whatever data there is.
    Json Ask(const std::string& name, const std::string& body = "{}", const CloudSession* line = nullptr) {
        const CloudAnswer answer = Try(name, body, line);
        if (answer.error) ADD_FAILURE() << name << ": " << answer.error->GenerateErrorReport();
        return answer.data;
    }
    // Makes the account if the id is unknown; NewlyCreated in the answer tells which happened. The
    // given session then speaks for that account, whichever it spoke for before.
    Json LogIn(const CloudSession& line, const std::string& id,
               const std::string& title = CloudSession::TitleId(false)) {
        return Ask("LoginWithCustomID", "{'TitleId':'" + title + "','CreateAccount':true,'CustomId':'" + id + "'}",
                   &line);
    }
    // Logs in on a session of its own, so the fixture's stays as it is. Without CreateAccount an
    // unlinked user gets no account, and the result is an empty string.
    std::string OwnerOfFacebookUser(const std::string& user) {
        const CloudSession visit;
        Try("LoginWithFacebook", "{'TitleId':'HEARTS','AccessToken':'" + FacebookTokenOf(user) + "'}", &visit);
        return visit.PlayerId();
    }
    // Each sync carries progress; the members, if there are some, go before it and bring their own
    // comma.
    Json Sync(const std::string& members = "", const std::string& progress = kProgress) {
        return Ask("onSyncClient", "{" + members + (members.empty() ? "" : ",") + "'progress':" + progress + "}");
    }
    // A snapshot as text, for comparing before and after. Its sync sends the lowest progress, so
    // that taking the snapshot moves nothing forward.
    std::string Everything() {
        const std::string all =
            "{'InfoRequestParameters':{'GetUserAccountInfo':true,'GetUserData':true,"
            "'GetUserInventory':true,'GetUserVirtualCurrency':true}}";
        return Ask("GetPlayerCombinedInfo", all).Dump() + Sync().Dump();
    }
    int Gems() { return Ask("GetUserInventory")["VirtualCurrency"]["GM"].As<int>(); }
    // Gives a null Json when the item isn't in the inventory, which callers test with IsNull.
    Json Held(const std::string& itemId) {
        const Json answer = Ask("GetUserInventory");
        for (const Json& item : answer["Inventory"].Items())
            if (item["ItemId"] == Json(itemId)) return item;
        return {};
    }
    // Only starts the order and returns the body that PayForPurchase and ConfirmPurchase both
    // take. One use costs 4 gems, so Order(3) is for 12.
    std::string Order(int quantity) {
        const std::string line = "{'ItemId':'powerup.Redeal','Quantity':" + ToText(quantity) + "}";
        return "{'Currency':'GM','ProviderName':'Gems','OrderId':'" +
               Ask("StartPurchase", "{'CatalogVersion':'MainStore','Items':[" + line + "]}")["OrderId"].ToText() + "'}";
    }
    static Files::Path File() { return Files::PathOf(Folder::Persistent, "cloud.db"); }

    CloudSession session;
};

TEST_F(Cloud, AnAccountIsMadeOnceAndOutlastsAKillUnderEitherTitleId) {
    EXPECT_EQ(Gems(), 20);
    EXPECT_EQ(Held("powerup.Redeal")["RemainingUses"], 3);
    EXPECT_EQ(Sync()["Statistics"], J("{'FirstSessionDay':1736942400,'experienceLevel':1,'experiencePoints':0}"));
    Ask("onLogCoinReward", "{'source':'Debug','amount':1000000}");
    Ask("UpdateUserData", "{'Data':{'flags':'[]','gone':null}}");
    // J turns every apostrophe into a quotation mark, so the one in the name has to be written as
    // a JSON escape. Apostrophe, semicolon and dashes mean something in SQL; the name must come
    // back from the database as it went in.
    Ask("UpdateUserTitleDisplayName", "{'DisplayName':'O\\u0027Hara; --'}");
    Sync("'stats':[{'key':'Wins','value':4}],'settings':{'left':7}");
    const std::string before = Everything(), id = session.PlayerId();

    // Nothing gets the chance to save on the way out, so whatever the snapshot holds must already
    // be in the file.
    RestartWithoutQuit();
    EXPECT_EQ(Code("GetUserInventory"), "NotAuthenticated");
    // The other title id has to lead to the same account, not to a new one.
    EXPECT_EQ(LogIn(session, "device-1", CloudSession::TitleId(true))["NewlyCreated"], false);
    EXPECT_EQ(session.PlayerId(), id);
    EXPECT_EQ(Everything(), before);
    EXPECT_EQ(Gems(), 1000020);
    // SQLite keeps recent writes in a second file ending in -wal, so the device's id must not be
    // readable in either. A file that isn't there counts as empty.
    for (const char* ending : {"", "-wal"})
        EXPECT_THAT(Files::Read(File().string() + ending).value_or(""), testing::Not(HasSubstr("device-1")));
}

TEST_F(Cloud, ABadRequestGetsItsCodeAndChangesNothing) {
    const std::string redeal = "'ItemInstanceId':'" + Held("powerup.Redeal")["ItemInstanceId"].ToText() + "'";
    const std::string buy = "{'VirtualCurrency':'GM','ItemId':", good = "'stats':[{'key':'Wins','value':1}],";
    // The valid statistic stands before the faulty part. If a request were carried out piece by
    // piece, Wins would already be stored when the fault is found, and the snapshots would differ.
    const std::string sync = "{" + good + "'progress':" + kProgress + ",";
    // Several cases lie just past a limit: 21 or 25 gems asked of 20, 4 uses of 3, six pieces for
    // 24 gems, a reward of 1000001, a score of 3000000000 that no 32-bit int holds. The last one
    // changes leagueIndex to 2 while leagueType still says level 01, so that the two disagree.
    const struct {
        std::string request, body, code;
    } cases[] = {
        {"Nonsense", "{}", "UnknownRequest"},
        {"nonsense", "{}", "UnknownRequest"},
        {"GetUserInventory", "[]", "InvalidParams"},
        {"ExecuteCloudScript", "{}", "InvalidParams"},
        {"LoginWithCustomID", "{'TitleId':'HEARTS','CreateAccount':true,'CustomId':''}", "InvalidParams"},
        {"LoginWithCustomID", "{'TitleId':'OTHER','CustomId':'device-1'}", "InvalidTitleId"},
        {"LoginWithCustomID", "{'TitleId':'HEARTS','CustomId':'device-2'}", "AccountNotFound"},
        {"LinkFacebookAccount", "{'AccessToken':'" + AppleTokenOf("ann") + "'}", "InvalidToken"},
        {"UnlinkFacebookAccount", "{}", "AccountNotLinked"},
        {"UpdateUserTitleDisplayName", "{'DisplayName':' a '}", "InvalidParams"},
        {"UpdateUserTitleDisplayName", "{'DisplayName':'Big_SHIT'}", "ProfaneDisplayName"},
        {"UpdateUserData", "{'Data':{'a':'1','b':2}}", "InvalidParams"},
        {"UpdateUserData", "{'Data':{'a':'1','leagueMedals':'99'}}", "NotAuthorized"},
        {"UpdatePlayerStatistics", "{'Statistics':[{'StatisticName':'a','Value':1},{'Value':1}]}", "InvalidParams"},
        {"PurchaseItem", buy + "'powerup.Redeal','Price':1}", "WrongPrice"},
        {"PurchaseItem", buy + "'powerup.Redeal','Price':'4'}", "InvalidParams"},
        {"PurchaseItem", buy + "'league.medal','Price':25}", "InsufficientFunds"},
        {"PurchaseItem", buy + "'unlock.Redeal','Price':0}", "WrongVirtualCurrency"},
        {"PurchaseItem", buy + "'nothing','Price':0}", "ItemNotFound"},
        {"PurchaseItem", buy + "'powerup.Redeal','Price':4,'StoreId':'QuickStore.ReDeal.Default'}", "ItemNotFound"},
        {"PurchaseItem", buy + "'powerup.Redeal','Price':4,'StoreId':'Nowhere'}", "StoreNotFound"},
        {"PurchaseItem", "{'VirtualCurrency':'RM','ItemId':'gems.1','Price':99}", "WrongVirtualCurrency"},
        {"StartPurchase", "{'Items':[]}", "InvalidParams"},
        {"StartPurchase", "{'Items':[{'ItemId':'powerup.Redeal','Quantity':-1}]}", "InvalidParams"},
        {"ConfirmPurchase", Order(1), "InvalidOrderState"},
        {"PayForPurchase", Order(6), "InsufficientFunds"},
        {"RedeemPurchase", "{'ItemId':'powerup.Redeal','TransactionId':'t'}", "WrongVirtualCurrency"},
        {"ConsumeItem", "{" + redeal + ",'ConsumeCount':4}", "NoRemainingUses"},
        {"ConsumeItem", "{" + redeal + ",'ConsumeCount':-1}", "InvalidParams"},
        {"SubtractUserVirtualCurrency", "{'VirtualCurrency':'GM','Amount':21}", "InsufficientFunds"},
        {"GetCatalogItems", "{'CatalogVersion':'Old'}", "CatalogNotFound"},
        {"onLogCoinReward", "{'source':'x','amount':-5}", "InvalidParams"},
        {"onLogCoinReward", "{'amount':5}", "InvalidParams"},
        {"onCollectCoinReward", "{'amount':1000001}", "InvalidParams"},
        {"onCollectCoinReward", "{'amount':1.5}", "InvalidParams"},
        {"grantItem", "{'itemId':'club.30days'}", "NotAuthorized"},
        {"onUnlockItems", "{'unlockIds':['unlock.Redeal','gems.6']}", "ItemNotFound"},
        {"evaluateDropTable", "{'tableID':'None'}", "DropTableNotFound"},
        {"onCollectFacebookLoginReward", "{'rewardId':'r'}", "AccountNotLinked"},
        {"onClientLogin2", "null", "InvalidParams"},
        {"onSyncClient", sync + "'sessions':[{'date':'soon','count':1}]}", "InvalidParams"},
        {"onSyncClient", sync + "'highScores':[{'key':'a','value':3000000000}]}", "InvalidParams"},
        {"onSyncClient", "{" + good + "'progress':" + ReplaceAll(kProgress, ":1,", ":2,") + "}", "InvalidParams"},
    };
    // Taken after the table is built, because its two calls of Order already leave orders behind.
    const std::string before = Everything();
    for (const auto& each : cases) {
        SCOPED_TRACE(each.request + " " + each.body);
        EXPECT_EQ(Code(each.request, each.body), each.code);
        EXPECT_EQ(Everything(), before);
    }
}

TEST_F(Cloud, ATicketReachesItsOwnAccountOnly) {
    // Not logged in yet, so that a direct request and a script are both refused for want of a
    // ticket.
    const CloudSession other;
    EXPECT_EQ(Code("GetUserInventory", "{}", &other), "NotAuthenticated");
    EXPECT_EQ(Code("onCollectCoinReward", "{'amount':5}", &other), "NotAuthenticated");
    // Goes past CloudSession to put a player's id where the ticket belongs. Knowing the id must
    // not be enough, and the answer is a plain HTTP 401.
    const auto forged = Http::Send(
        {.url = "local://cloud/GetUserInventory", .headers = {{"Authorization", session.PlayerId()}}, .body = "{}"});
    Frames();
    EXPECT_EQ(forged->response.status, 401);

    // The order and the item belong to the first account. The second has a valid ticket of its own
    // but gets told that neither exists.
    const std::string order = Order(1), before = Everything();
    const std::string redeal = Held("powerup.Redeal")["ItemInstanceId"].ToText();
    LogIn(other, "device-2");
    // A script must pay the account of the ticket it came with; the snapshot below shows that the
    // first account got nothing.
    Ask("onCollectCoinReward", "{'amount':5}", &other);
    EXPECT_EQ(Code("ConsumeItem", "{'ConsumeCount':1,'ItemInstanceId':'" + redeal + "'}", &other), "ItemNotFound");
    EXPECT_EQ(Code("PayForPurchase", order, &other), "OrderNotFound");
    EXPECT_EQ(Code("GetUserData", "{'PlayFabId':'" + session.PlayerId() + "'}", &other), "NotAuthorized");
    EXPECT_EQ(Code("UnlinkCustomID", "{'CustomId':'device-1'}", &other), "AccountNotLinked");
    EXPECT_EQ(Everything(), before);
}

TEST_F(Cloud, WorkIsDoneInTheFrameOfItsAnswerOrNotAtAll) {
    // A request that fails in one of these ways must not have been carried out, or a repeat would
    // pay twice.
    for (const auto& [condition, code] : {std::pair(Condition::Offline, "ConnectionError"),
                                          {Condition::Error, "ServiceUnavailable"},
                                          {Condition::Silent, "ConnectionError"}}) {
        LocalNetwork::SetCondition(CloudSession::kHost, condition);
        EXPECT_EQ(Code("onCollectCoinReward", "{'amount':5}"), code);
    }
    for (const Condition condition : {Condition::Slow, Condition::Working}) {
        LocalNetwork::SetCondition(condition);
        session.Send("AddUserVirtualCurrency", J("{'VirtualCurrency':'GM','Amount':5}"));
        // Stops one frame short of the slow answer, so that the kill falls at the last moment
        // before it. In the Working case the kill follows straight after the sending.
        if (condition == Condition::Slow) Wait(LocalNetwork::kSlowSeconds - kFrame);
        RestartWithoutQuit();
        LogIn(session, "device-1");
    }
    // Five requests of 5 gems each were sent, and not one may have left a trace.
    EXPECT_EQ(Gems(), 20);
}

TEST_F(Cloud, ALinkIsTakenFromAnotherAccountOnlyByForce) {
    const CloudSession other;
    LogIn(other, "device-2");
    // The bodies for ann and bob are left open, so that each use can close them with a brace or
    // with the force member.
    const std::string ann = "{'AccessToken':'" + FacebookTokenOf("ann") + "'", bob = ReplaceAll(ann, "ann", "bob");
    const std::string apple = "{'IdentityToken':'" + AppleTokenOf("ann") + "'}", force = ",'ForceLink':true}";
    Ask("LinkFacebookAccount", ann + "}");
    Ask("LinkApple", apple);
    // The account has a Facebook user already, so even bob, whom nobody has claimed, is refused.
    // The next three are refused because the first account holds the link, each kind with its own
    // code.
    EXPECT_EQ(Code("LinkFacebookAccount", bob + "}"), "AccountAlreadyLinked");
    EXPECT_EQ(Code("LinkFacebookAccount", ann + "}", &other), "LinkedAccountAlreadyClaimed");
    EXPECT_EQ(Code("LinkApple", apple, &other), "LinkedIdentifierAlreadyClaimed");
    EXPECT_EQ(Code("LinkCustomID", "{'CustomId':'device-1'}", &other), "LinkedDeviceAlreadyClaimed");
    EXPECT_EQ(OwnerOfFacebookUser("ann"), session.PlayerId());

    Ask("LinkFacebookAccount", bob + "}", &other);
    // By force the second account takes ann and gives up its own bob, who then belongs to nobody.
    // The first account loses ann but keeps its Apple link.
    Ask("LinkFacebookAccount", ann + force, &other);
    EXPECT_EQ(OwnerOfFacebookUser("ann"), other.PlayerId());
    EXPECT_EQ(OwnerOfFacebookUser("bob"), "");
    const Json info = Ask("GetAccountInfo")["AccountInfo"];
    EXPECT_TRUE(info.Contains("AppleAccountInfo") && !info.Contains("FacebookInfo"));

    Ask("LinkCustomID", "{'CustomId':'device-1'" + force, &other);
    // The last login leaves the session speaking for the second account, so the two unlinkings
    // below act on that one.
    for (const char* device : {"device-1", "device-2"})
        EXPECT_EQ(LogIn(session, device)["PlayFabId"], other.PlayerId());
    Ask("UnlinkFacebookAccount");
    Ask("UnlinkCustomID", "{'CustomId':'device-1'}");
    EXPECT_EQ(OwnerOfFacebookUser("ann"), "");
    // With its link gone, device-1 is unknown again and gets a fresh account.
    EXPECT_EQ(LogIn(session, "device-1")["NewlyCreated"], true);
}

TEST_F(Cloud, StatisticsAddUpReplaceOrKeepTheirBestAndCountOnceForEachId) {
    // Sends one value to three entries at once: a sum, a statistic that is replaced and a best
    // score. The id marks the whole report, so that a repeat can be recognised.
    const auto report = [&](const std::string& id, int value) {
        const std::string entry = "','value':" + ToText(value) + "}";
        return Sync("'statsId':'" + id + "','stats':[{'key':'Sum" + entry + ",{'key':'LastWinGameInRoundsNumber" +
                    entry + "],'highScores':[{'key':'Best" + entry + "]")["Statistics"];
    };
    report("a", 7);
    report("b", -2);
    // The repeat of a must count for nothing: 7 - 2 is 5, the latest value stays -2 and the best
    // 7. Counted again, the sum would be 12 and the latest value 7.
    Json statistics = report("a", 7);
    EXPECT_EQ(statistics["Sum"], 5);
    EXPECT_EQ(statistics["LastWinGameInRoundsNumber"], -2);
    EXPECT_EQ(statistics["Best"], 7);
    // 5 and the greatest 32-bit int would overflow; the sum stops at that greatest value instead
    // of turning negative.
    EXPECT_EQ(report("", 2147483647)["Sum"], 2147483647);

    // The same rewardId pays once: 20 + 5 is 25, and the second call answers with the same
    // balance.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Ask("onCollectCoinReward", "{'amount':5,'rewardId':'a'}")["Balance"], 25);
}

TEST_F(Cloud, ProgressOnlyGoesForward) {
    // Writes the league into both leagueType and leagueIndex, since the two have to agree.
    const auto progress = [](int league, int medals, const std::string& challenges) {
        return "{'leagueType':'difficultyLevel0" + ToText(league) + "','leagueIndex':" + ToText(league) +
               ",'leagueMedals':" + ToText(medals) + ",'challenges':[" + challenges + "]}";
    };
    // A challenge named twice is kept once. User data holds its values as text, hence "3" and a
    // list in quotation marks.
    const Json data = Ask("onClientLogin2", "{'challenges':" + progress(2, 3, "'a','a'") + "}")["UserData"];
    EXPECT_EQ(data["leagueMedals"]["Value"], "3");
    EXPECT_EQ(data["collectedChallenges"]["Value"], "[\"a\"]");
    // League 1 with 9 medals is behind league 2 with 3, as the league weighs more than the medals;
    // the answer keeps the 3.
    EXPECT_EQ(Sync("", progress(1, 9, ""))["progress"]["leagueMedals"], 3);
    // A higher league wins even with fewer medals, so the medals fall to 0, while the challenges
    // of both sides are joined.
    const Json last = Sync("", progress(3, 0, "'a','b'"))["progress"];
    EXPECT_EQ(last["leagueType"], "difficultyLevel03");
    EXPECT_EQ(last["leagueMedals"], 0);
    EXPECT_EQ(last["completedChallenges"], J("['a','b']"));

    const std::string sessions =
        "'sessionsId':'s','sessions':[{'date':'2025-01-10T08:00:00.000Z','count':1},"
        "{'date':'2025-02-01T08:00:00.000Z','count':3}]";
    Sync(sessions + ",'settings':{'a':1,'b':true}");
    // The sessions come again under the same id and aren't added twice: 1 + 3 stays 4. The
    // settings carry no such id; a is replaced and b, which isn't mentioned, stays.
    const Json answer = Sync(sessions + ",'settings':{'a':'x'}");
    EXPECT_EQ(answer["sessions"],
              J("{'count':4,'firstSession':'2025-01-10T08:00:00Z','lastSession':'2025-02-01T08:00:00Z'}"));
    EXPECT_EQ(answer["settings"], J("{'a':'x','b':true}"));
}

TEST_F(Cloud, APackIsPaidOnceAndItsContentsJoinTheStack) {
    // The answer lists the pack first, with the 10 gems it cost, and then its contents, which
    // carry no price of their own. Its 3 uses join the 3 of a new account to make 6, and the pack
    // itself isn't kept.
    const Json items = Ask("PurchaseItem",
                           "{'VirtualCurrency':'GM','ItemId':'pack.redeal.small','Price':10,"
                           "'StoreId':'QuickStore.ReDeal.Default'}")["Items"];
    ASSERT_EQ(items.Items().size(), 2u);
    EXPECT_EQ(items[0]["UnitPrice"], 10);
    EXPECT_FALSE(items[1].Contains("UnitCurrency"));
    EXPECT_EQ(items[1]["RemainingUses"], 6);
    EXPECT_EQ(Gems(), 10);
    EXPECT_TRUE(Held("pack.redeal.small").IsNull());

    const std::string consume = "{'ConsumeCount':3,'ItemInstanceId':'" + items[1]["ItemInstanceId"].ToText() + "'}";
    // 6 uses go down to 3 and then to 0, at which the stack leaves the inventory.
    for (const int left : {3, 0}) EXPECT_EQ(Ask("ConsumeItem", consume)["RemainingUses"], left);
    EXPECT_TRUE(Held("powerup.Redeal").IsNull());

    Ask("onUnlockItems", "{'unlockIds':['unlock.Redeal','unlock.Redeal']}");
    EXPECT_EQ(Held("unlock.Redeal")["ItemClass"], "Unlockable");
    EXPECT_EQ(Ask("GetUserInventory")["Inventory"].Items().size(), 2u);
}

TEST_F(Cloud, AnOrderCostsGemsOnlyWhenItsGoodsCome) {
    // Each order costs 12 gems, so 20 cover either one but not both. Paying checks the balance
    // without taking anything, which is why both payments pass.
    const std::string first = Order(3), second = Order(3);
    Ask("PayForPurchase", first);
    Ask("PayForPurchase", second);
    EXPECT_EQ(Gems(), 20);
    // Items has an entry for each piece; the third shows the stack at 3 + 3 uses.
    EXPECT_EQ(Ask("ConfirmPurchase", first)["Items"][2]["RemainingUses"], 6);
    // A confirmed order is gone and can't be confirmed again. The second now finds only 8 gems for
    // its 12, and adds no goods either.
    EXPECT_EQ(Code("ConfirmPurchase", first), "OrderNotFound");
    EXPECT_EQ(Code("ConfirmPurchase", second), "InsufficientFunds");
    EXPECT_EQ(Gems(), 8);
    EXPECT_EQ(Held("powerup.Redeal")["RemainingUses"], 6);
}

TEST_F(Cloud, APaidProductIsGrantedOnceForEachTransaction) {
    const std::string paid = "{'ItemId':'bundle.freshStart','TransactionId':'t1'}";
    Ask("RedeemPurchase", paid);
    RestartWithoutQuit();
    LogIn(session, "device-1");
    // The same transaction again is no error, so that a game cut off before the answer can repeat
    // it; it just grants nothing more. Another product or another account under that transaction
    // is refused.
    EXPECT_EQ(Ask("RedeemPurchase", paid)["Items"], J("[]"));
    EXPECT_EQ(Code("RedeemPurchase", "{'ItemId':'gems.6','TransactionId':'t1'}"), "ReceiptAlreadyUsed");
    EXPECT_EQ(Gems(), 60);
    EXPECT_EQ(Held("powerup.Redeal")["RemainingUses"], 9);
    LogIn(session, "device-2");
    EXPECT_EQ(Code("RedeemPurchase", paid), "ReceiptAlreadyUsed");
}

TEST_F(Cloud, AMembershipIsExtendedRunsOutAndSurvivesAWrongClock) {
    const UtcTime start = Clock::UtcNow();
    const auto buy = [&](const std::string& id) {
        Ask("RedeemPurchase", "{'ItemId':'club.30days','TransactionId':'" + id + "'}");
    };
    // Rounded to whole days, since the clock may move on a little while requests are answered.
    const auto daysLeft = [&] {
        const Json club = Held("club.30days");
        return club.IsNull()
                   ? 0
                   : std::chrono::round<std::chrono::days>(club["Expiration"].As<UtcTime>() - Clock::UtcNow()).count();
    };
    // The second purchase adds its 30 days to the end of the first: 30 + 30 is 60.
    buy("t1");
    buy("t2");
    EXPECT_EQ(daysLeft(), 60);
    Clock::SetUtcNow(start + 24h * 100);
    EXPECT_TRUE(Held("club.30days").IsNull());
    // Looking at the lapsed membership on day 100 must not have deleted it: back on day 10, of its
    // 60 days 50 are left.
    Clock::SetUtcNow(start + 24h * 10);
    EXPECT_EQ(daysLeft(), 50);
    Clock::SetUtcNow(start + 24h * 100);
    // After a lapse the new 30 days count from the purchase and not from the old end on day 60,
    // which would already be over.
    buy("t3");
    EXPECT_EQ(daysLeft(), 30);
}

TEST_F(Cloud, DrawsFollowTheWeightsAndADaysGiftComesOnce) {
    std::map<std::string, int> drawn;
    // 800 of 2000 is a share of 40 in 100, with a standard deviation of about 22, and 300 is 15 in
    // 100 with about 16. The margins of 70 and 50 are thus a little over three deviations.
    for (int i = 0; i < 2000; ++i) ++drawn[cloud::DrawFromDropTable("BonusRewardDropTableDefaultGems").id];
    EXPECT_NEAR(drawn["svh.gems.offer.1"], 800, 70);
    EXPECT_NEAR(drawn["svh.gems.offer.3"], 300, 50);
    EXPECT_THAT(Ask("evaluateDropTable", "{'tableID':'BonusRewardDropTableDefault'}")["ResultItemId"].ToText(),
                HasSubstr("."));
    Ask("grantItem", "{'itemId':'svh.gems.offer.2'}");
    EXPECT_EQ(Gems(), 25);

    Ask("collectDailyGoalReward");
    EXPECT_GT(Gems(), 25);
    // The next day brings a gift again. Turning the clock back to the first day must not bring
    // another.
    Clock::SetUtcNow(Clock::UtcNow() + 24h);
    Ask("collectDailyGoalReward");
    Clock::SetUtcNow(Clock::UtcNow() - 24h);
    EXPECT_EQ(Code("collectDailyGoalReward"), "LimitExceeded");
}

TEST_F(Cloud, AWeeksGiftComesAgainOnMondayAndALinksNever) {
    // 4 January 2027 is a Monday. The gift comes on Sunday a second before midnight and again at
    // midnight, as a new week has begun; the next Sunday at 23:59 still belongs to that week.
    const UtcTime monday = std::chrono::sys_days(std::chrono::year(2027) / 1 / 4);
    const std::pair<UtcTime, std::string> cases[] = {
        {monday - 1s, "Success"}, {monday, "Success"}, {monday + 7 * 24h - 1min, "LimitExceeded"}};
    for (const auto& [time, code] : cases) {
        Clock::SetUtcNow(time);
        EXPECT_EQ(Code("onCollectWeeklyGoalReward"), code);
    }
    Ask("LinkFacebookAccount", "{'AccessToken':'" + FacebookTokenOf("ada") + "'}");
    const int before = Gems();
    Ask("onCollectFacebookLoginReward", "{'rewardId':'first'}");
    EXPECT_GT(Gems(), before);
    // Another rewardId doesn't help: the limit holds for the account.
    EXPECT_EQ(Code("onCollectFacebookLoginReward", "{'rewardId':'second'}"), "LimitExceeded");
}

TEST_F(Cloud, HarmlessNamesPassAndTheSettingsGiveTags) {
    // The blank in front is cut off. The names must pass although a plain search for rude letters
    // could stop at some, and although one isn't written in Latin script.
    for (const std::string name : {"Cassie", "Peacock 7", "Юля"})
        EXPECT_EQ(Ask("UpdateUserTitleDisplayName", "{'DisplayName':' " + name + "'}")["DisplayName"], name);
    EXPECT_EQ(Ask("GetPlayerTags")["Tags"], J("[]"));
    Files::Write(Files::PathOf(Folder::Persistent, "services.json"), J("{'backEnd':{'playerTags':['Debug']}}").Dump());
    // The new settings count from the next start on, which also ends the login.
    Restart();
    LogIn(session, "device-1");
    EXPECT_EQ(Ask("GetPlayerTags")["Tags"], J("['Debug']"));
    // Without the Debug tag the same request is refused as NotAuthorized.
    EXPECT_EQ(Code("grantItem", "{'itemId':'club.30days'}"), "Success");
}

TEST_F(Cloud, AFaultInTheContentIsNamedWithItsPlace) {
    // The catalogue is left open in the middle of an item, and each case adds its faulty members
    // before it is closed. In the last one the bundle contains itself, and a bundle is no plain
    // item.
    const std::string item = "{'CatalogVersion':'C','Catalog':[{'ItemId':'a','ItemClass':'x','CatalogVersion':'C',";
    const std::pair<std::string, std::string> cases[] = {
        {"'Holding':'Heap'", "Catalog[0].Holding"},
        {"'Holding':'Timed'", "UsagePeriod"},
        {"'Holding':'None','VirtualCurrencyPrices':{'GM':-1}", "VirtualCurrencyPrices"},
        {"'Holding':'None','Bundle':{'BundledItems':['a']}", "a: expected a bundle of plain items"},
    };
    for (const auto& [members, place] : cases)
        EXPECT_THAT([&] { J(item + members + "}]}").As<cloud::Catalog>(); },
                    testing::ThrowsMessage<JsonError>(HasSubstr(place)));
}

TEST_F(Cloud, AFileOfANewerGameIsLeftAlone) {
    Restart();
    // Done after the restart and before the first request, so that the cloud meets the higher
    // version when it next opens the file. The login must fail rather than begin anew or fall back
    // on a copy.
    Database(File()).Run("UPDATE versions SET version = version + 1 WHERE feature = 'players'");
    EXPECT_EQ(Code("LoginWithCustomID", "{'TitleId':'HEARTS','CreateAccount':true,'CustomId':'new'}"),
              "ServiceUnavailable");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("newer version")));
}

TEST_F(Cloud, ADamagedFileGivesWayToItsLastGoodCopy) {
    Ask("onCollectCoinReward", "{'amount':5}");
    Restart();
    // Opened for reading and writing, the file isn't cut to nothing: its first 8000 bytes are
    // overwritten, among them the header by which SQLite knows its files.
    std::fstream(File(), std::ios::in | std::ios::out) << std::string(8000, 'x');
    EXPECT_EQ(LogIn(session, "device-1")["NewlyCreated"], false);
    // 20 + 5: the copy must also hold the reward collected shortly before the restart.
    EXPECT_EQ(Gems(), 25);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cloud.db was damaged")));
}

// SQLite's own check passes such a file.
TEST_F(Cloud, SoDoesOneWithADamagedNameOfAColumn) {
    Ask("onCollectCoinReward", "{'amount':5}");
    Restart();
    // Renamed by SQL, the column leaves a well-formed database that merely lacks the expected
    // name, so the damage has to be noticed in another way than by SQLite's check.
    Database(File()).Run("ALTER TABLE accounts RENAME display_name TO display_nbme");
    EXPECT_EQ(LogIn(session, "device-1")["NewlyCreated"], false);
    EXPECT_EQ(Gems(), 25);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cloud.db was damaged")));
}

}  // namespace
