/*
 * Checks how medals, experience and unlocks change an account, mostly through the managers
 * themselves and not through the screen. The common fixture swaps in title data and records
 * notifications as lines of text, so that their order and content can be compared in one step. The
 * standing is static state in PlayFabManager, which table-driven cases set afresh before they act.
 * Tests about login, restarts or lost connections start the whole program instead.
 */
#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "challenges/statistics/statistics_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "game/model/game_data.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"
#include "lobby/levels/player_progression_manager.h"
#include "lobby/levels/unlock_manager.h"
#include "lobby/levels/user_info.h"
#include "services/local_network.h"
#include "stage/stage.h"
#include "table/game_hearts_manager.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Source = LeagueManager::AddMedalSource;

class ProgressTest : public Stage {
protected:
    // The pointer to member picks the table and also fixes T, the type that the JSON is parsed
    // into. The old table is replaced as a whole and not merged, so entries missing from the JSON
    // are gone.
    template <class T>
    static void SetTitleData(std::shared_ptr<const T> TitleData::*key, std::string_view json) {
        PlayFabManager::TitleData().*key = std::make_shared<T>(Json::Parse(json).As<T>());
    }
    // Each notification becomes one line in order of arrival. League progress adds the league, its
    // medals and the medals still missing, as in "leagueProgressUpdated 2 3 1 challenge". The
    // pointer form of any_cast gives null for other payloads, and those are recorded by name
    // alone.
    void Hear(std::initializer_list<const char*> names) {
        for (const char* name : names)
            NotificationManager::AddObserver(name, this, [this](const Notification& n) {
                std::string& line = _heard.emplace_back(n.name);
                if (const auto* p = std::any_cast<LeagueProgressNotification>(&n.data))
                    line += Format(" {0} {1} {2}{3}", static_cast<int>(p->leagueType), p->medalCount,
                                   p->medalsRemaining, p->needOpenChallengesDialog ? " challenge" : "");
            });
    }
    // Empties the record as it hands it over, so the next case sees only its own notifications.
    std::vector<std::string> Heard() { return std::exchange(_heard, {}); }

private:
    std::vector<std::string> _heard;
};

using LeagueTest = ProgressTest;

TEST_F(LeagueTest, LookUpsAtTheEndsOfTheLadder) {
    EXPECT_EQ(LeagueManager::FindNextLeagueId("difficultyLevel03"), "difficultyLevel04");
    // The two lookups end differently: the last league has an empty next id, while
    // GetNextLeagueById returns that league itself and gives null only for an unknown id.
    EXPECT_EQ(LeagueManager::FindNextLeagueId("difficultyLevel12"), "");
    EXPECT_EQ(LeagueManager::FindNextLeagueId("DifficultyLevel03"), "");
    EXPECT_EQ(LeagueManager::GetNextLeagueById("difficultyLevel12")->id, "difficultyLevel12");
    EXPECT_EQ(LeagueManager::GetNextLeagueById("moon"), nullptr);
    EXPECT_EQ(LeagueInfo(LeagueType::difficultyLevel12, 3), LeagueInfo("difficultyLevel12", "", 3));
    EXPECT_EQ(LeagueManager::ParseLeagueType("7"), LeagueManager::ParseLeagueType("difficultyLevel07"));
    EXPECT_THROW(LeagueManager::ParseLeagueType("difficultylevel07"), std::invalid_argument);

    PlayFabManager::LeagueInfo() = LeagueInfo("difficultyLevel04");
    // An unknown id falls back to the current league. If that is unknown too, the first league is
    // the last resort.
    EXPECT_EQ(LeagueManager::LeagueOrCurrent("moon").id, "difficultyLevel04");
    PlayFabManager::LeagueInfo() = LeagueInfo("moon");
    EXPECT_EQ(LeagueManager::LeagueOrCurrent("moon").id, "difficultyLevel01");
}

TEST_F(LeagueTest, AReskinReplacesAllOfTheLeaguesThatItLists) {
    // The skin is listed twice, first without entries, and the filled one must count. League 2
    // takes its name from it and nothing else, so power and icon come out blank. League 3 is not
    // listed there and keeps its built-in data; "Nettle" from the default skin must not appear.
    SetTitleData(&TitleData::leaguesSkinsInfo, R"({"listLeagueSkinsInfo": [
        {"skinId": "reskinA", "listLeagueSkinInfo": []},
        {"skinId": "default", "listLeagueSkinInfo": [{"id": "difficultyLevel03", "name": "Nettle"}]},
        {"skinId": "reskinA", "listLeagueSkinInfo": [{"id": "difficultyLevel02", "name": "Thistle"}]}]})");
    VariableManager::Pin("leaguesTypeSkin", "reskinA");
    const auto face = [](const char* id) {
        const League& league = *LeagueManager::LeagueWithId(id);
        return Format("{0}|{1}|{2}|{3}", league.Name(), league.Power(), league.IconDif(), league.medals());
    };
    // Even before the manager exists the lookup yields a blank league instead of null.
    EXPECT_EQ(face("difficultyLevel03"), "|0||0") << "without a manager";
    Spawn<LeagueManager>();
    EXPECT_EQ(face("difficultyLevel02"), "Thistle|0||1");
    EXPECT_EQ(face("difficultyLevel03"), "Rose|3|league_rose|4");
}

TEST_F(LeagueTest, TheLoginChoosesPricesThatTheDataHas) {
    for (const auto& [wanted, chosen] :
         {std::pair("Fastest", "Default"), std::pair("SlightlyFaster", "SlightlyFaster")}) {
        Restart();
        // Set between the restart and the login, because the login makes the choice. "Fastest" is
        // not in the data and ends as "Default".
        SetVariable("leaguesConfigId", wanted);
        StartAs({});
        EXPECT_EQ((*LeagueManager::inst)->difficultyTypeLeaguesConfig, chosen);
        EXPECT_GT(LeagueManager::Info().next()->currencyCost(), 0);
    }
}

TEST_F(LeagueTest, MedalsCountAtOnceAndAreAnnouncedOneByOne) {
    // League 2 needs four medals. From two, one more leaves one missing and no promotion. Three
    // more reach five: the missing count runs 1, 0, -1, then league 3 begins at zero and the
    // surplus is lost. In the top league nothing is counted or announced, yet the completion still
    // runs once.
    const struct {
        LeagueInfo before;
        int count;
        Source source;
        std::vector<std::string> heard;
        LeagueInfo after;
    } cases[] = {
        {{LeagueType::difficultyLevel02, 2},
         1,
         Source::ChallengeComplete,
         {"leagueProgressUpdated 2 3 1 challenge", "LeagueUpReady 2 3 1 challenge"},
         {LeagueType::difficultyLevel02, 3}},
        {{LeagueType::difficultyLevel02, 2},
         3,
         Source::DifficultyPurchase,
         {"leagueProgressUpdated 2 3 1", "leagueProgressUpdated 2 4 0", "leagueProgressUpdated 2 5 -1",
          "LeagueUpReady 2 5 -1", "leagueProgressUpdated", "LeagueUP"},
         {LeagueType::difficultyLevel03, 0}},
        {{LeagueType::difficultyLevel12, 0}, 2, Source::ChallengeComplete, {}, {LeagueType::difficultyLevel12, 0}},
    };
    Spawn<LeagueManager>();
    Hear({"leagueProgressUpdated", "LeagueUpReady", "LeagueUP"});
    for (const auto& c : cases) {
        PlayFabManager::LeagueInfo() = c.before;
        int completions = 0;
        LeagueManager::AddMedals(c.count, c.source, [&] { ++completions; });
        // Checked before any waiting: the whole sum is booked at once, and only the announcements
        // are spread out.
        EXPECT_EQ(LeagueManager::Info().medalCount, c.heard.empty() ? 0 : c.before.medalCount + c.count);
        // Allows a tenth of a second for each medal and a fixed remainder for the promotion, so
        // 0.75 for three medals.
        Wait(0.1 * c.count + 0.45);
        EXPECT_EQ(Heard(), c.heard);
        EXPECT_EQ(LeagueManager::Info(), c.after);
        EXPECT_EQ(completions, 1);
    }
}

TEST_F(LeagueTest, AtTheTableThePromotionWaitsForTheMedalToLand) {
    StartAtTable();
    NotificationManager::PostNotification("ChallengeCollected");
    // One medal completes league 1. The promotion must fall between 2.9 and 3.3 seconds after the
    // challenge was collected, so both waits matter.
    Wait(2.9);
    EXPECT_EQ(LeagueManager::Info(), LeagueInfo(LeagueType::difficultyLevel01, 1));
    Wait(0.4);
    EXPECT_EQ(LeagueManager::Info(), LeagueInfo(LeagueType::difficultyLevel02, 0));
}

TEST_F(LeagueTest, APromotionThatAKillCutOffIsMadeOnceAtTheNextStart) {
    for (const auto network : {services::Condition::Working, services::Condition::Offline}) {
        Restart();
        StartAs({});
        // The goal is noted before the medals are added, as the next id changes with the
        // promotion.
        const LeagueInfo promoted(LeagueManager::Info().nextId);
        LeagueManager::AddMedals(LeagueManager::MedalsRemaining(), Source::DifficultyPurchase);
        Wait(0.25);
        // This is the gap the test needs: the medals are booked, the promotion is not yet made. A
        // longer wait would let it happen before the cut.
        ASSERT_TRUE(LeagueManager::ReadyToLevelUp());
        RestartWithoutQuit();
        services::LocalNetwork::SetCondition(network);
        Start();
        Wait(8);
        EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("Login process failed")));
        EXPECT_EQ(LeagueManager::Info(), promoted);

        // A second, ordinary start shows that the promotion was stored and is not made again.
        Restart();
        StartLoggedIn();
        Wait(1);
        EXPECT_EQ(LeagueManager::Info(), promoted);
    }
}

class LevelTest : public ProgressTest {
protected:
    LevelTest() {
        // The default table has three rows, "free" asks for no experience at all, and "blank" has
        // no rows.
        SetTitleData(&TitleData::levelDefinitions, R"({
            "default": [{"level": 1, "xp": 1000}, {"level": 2, "xp": 1000}, {"level": 3, "xp": 1200}],
            "free": [{"level": 1, "xp": 0}], "blank": []})");
    }
    static std::pair<int, int> Progress() { return {LevelManager::level(), LevelManager::awardedXP()}; }
};

TEST_F(LevelTest, ExperiencePassesAsManyLevelsAsItReaches) {
    // A sum that equals the threshold passes: 400 + 600 becomes level 2 with 0. Levels beyond the
    // table use its last row, so 1100 + 150 at level 7 leaves 50 after 1200. Stored experience up
    // to 10 above the threshold is kept: 1010 + 5 leads to level 3 with 15, while 1011 counts as 0
    // and ends at 5. A negative stored value also counts as 0. Points that are zero, negative or
    // too large for the sum change nothing.
    const struct {
        int level, xp;
        std::int64_t points;
        std::pair<int, int> after;
    } cases[] = {
        {2, 900, 250, {3, 150}},      {1, 0, 2500, {3, 500}}, {1, 400, 600, {2, 0}}, {7, 1100, 150, {8, 50}},
        {2, 70, 0, {2, 70}},          {2, 70, -5, {2, 70}},   {2, 1010, 5, {3, 15}}, {2, 1011, 5, {2, 5}},
        {2, 70, 2147483647, {2, 70}}, {2, -30, 40, {2, 40}},
    };
    Hear({"LevelUpNow", "ExperienceUpdated", "LevelUpdated"});
    for (const auto& c : cases) {
        SCOPED_TRACE(Format("{0} at level {1} with {2}", c.points, c.level, c.xp));
        PlayFabManager::UpdateExperience(c.level, c.xp);
        std::pair<bool, std::int64_t> told;
        LevelManager::AddExperience(c.points, [&](bool up, std::int64_t xp) { told = {up, xp}; });
        const int gained = c.after.first - c.level;
        // LevelUpNow comes once for every level gained, LevelUpdated once at the end.
        // ExperienceUpdated is posted even if nothing was gained.
        std::vector<std::string> expected(gained, "LevelUpNow");
        expected.push_back("ExperienceUpdated");
        if (gained > 0) expected.push_back("LevelUpdated");
        EXPECT_EQ(Progress(), c.after);
        EXPECT_EQ(Heard(), expected);
        EXPECT_EQ(told, (std::pair<bool, std::int64_t>(gained > 0, c.after.second)));
    }
}

TEST_F(LevelTest, ATableThatIsMissingOrAsksForNothingStopsNobody) {
    // A missing or empty table still yields 1000. A threshold of 0 is raised to 1, so that passing
    // levels uses up points and comes to an end.
    for (const auto& [id, threshold] : {std::pair("other", 1000), std::pair("blank", 1000), std::pair("free", 1)}) {
        VariableManager::Pin("levelsTableId", id);
        EXPECT_EQ(LevelManager::ChooseTable().front().xpThreshold, threshold) << id;
    }
    // The table "free" is still pinned from the last pass. Level 0 counts as 1, and three points
    // at a threshold of 1 pass three levels, which gives 4.
    PlayFabManager::UpdateExperience(0, 0);
    LevelManager::AddExperience(3);
    EXPECT_EQ(Progress(), std::pair(4, 0));
}

TEST_F(LevelTest, TheServersExperienceMustFitItsLevel) {
    // Level 1 asks for 1000, and 10 more are tolerated. The last value would turn into 0 if it
    // were cut to 32 bits, so the flag is what proves that it was refused.
    for (const auto& [sent, taken] : std::initializer_list<std::pair<std::int64_t, int>>{
             {1010, 1010}, {1011, 0}, {-1011, 0}, {std::int64_t{1} << 32, 0}}) {
        bool refused = false;
        EXPECT_EQ(LevelManager::CheckExpByOverflowSync(sent, 1, "", [&](bool flag) { refused = flag; }), taken);
        EXPECT_EQ(refused, taken == 0);
    }
}

TEST_F(LevelTest, TheRewardGoesByPlaceAndLeagueEvenBeforeTheSnapshot) {
    PlayerProgressionManager progression;
    const HeartsUserInfo::UserInfo user(progression);
    // Places count from 0, and the boost is a percentage on top: 200 with 25 gives 250, and 10
    // gives 12.5, which becomes 12. A list that is too short, unreadable or holds a text is
    // rejected as a whole, and the results 125 and 25 then come from 100 and 20. With 110 the
    // factor is 2.1, so 60 becomes 126.
    for (const auto& [boost, rewards, first, last] : {std::tuple(25, "[200,90,50,10]", 250, 12),
                                                      {25, "[1,2]", 125, 25},
                                                      {25, "many", 125, 25},
                                                      {25, "[1,2,3,\"x\"]", 125, 25},
                                                      {110, "[100,80,60,60]", 210, 126}}) {
        GameData::currentGameInfoEndGame->expBoost = boost;
        VariableManager::Pin("gameplayExpReward", rewards);
        EXPECT_EQ(std::pair(user.GetExpRewardByPlace(0), user.GetExpRewardByPlace(3)), std::pair(first, last))
            << rewards;
    }
}

class UnlockTest : public ProgressTest {
protected:
    // Asks for every type and strings the offered names together, so "ab" shows the order as well
    // as the number of offers.
    struct Controller : IUnlockController {
        std::vector<UnlockType> GetListOfCheckableItemsTypes() const override { return EnumValues<UnlockType>(); }
        void ItemIsReadyForUnlock(const UnlockableItem& item) override { ready += item.Item; }
        std::string ready;
    };

    static IUnlockManager& Unlocks() { return *ProviderManager::GetManager<IUnlockManager>(); }
};

TEST_F(UnlockTest, OnlyTheFirstItemCanWaitForGames) {
    StartAs({.level = 2, .games = 4});
    PlayFromLobby();  // where nothing is unlocked before the game's end
    // Brings the player to level 5 with four games played, which is what the cases below are
    // measured against.
    for (int level = 2; level < 5; ++level) LevelManager::IncrementLevel();
    IStatisticsManager& statistics = *GameHeartsManager::Instance()->statisticsManager;
    // The item with the lower level comes first, whatever its place in the list. If it asks for
    // five games and only four were played, it holds back the one behind it. A later item that
    // itself asks for games is not offered yet, even if the count would suffice: in the third case
    // b wants two and stays out. In the fourth, b is first by level and a has to wait.
    const struct {
        int levelA, gamesA, levelB, gamesB;
        const char* ready;
    } cases[] = {{3, 4, 5, 0, "ab"}, {3, 5, 5, 0, ""}, {3, 0, 3, 2, "a"}, {4, 1, 3, 2, "b"}, {6, 0, 5, 4, "b"}};
    for (const auto& c : cases) {
        const std::vector<UnlockableItem> items{{UnlockType::ReDeal, c.levelA, "a", c.gamesA},
                                                {UnlockType::PointBlocker, c.levelB, "b", c.gamesB}};
        SetTitleData(&TitleData::unlockItemsByLevel, Json(Json::Object{{"Default", Json::From(items)}}).Dump());
        // No table has this id, so the manager must fall back to "Default".
        VariableManager::Pin("unlockItemsByLevel", "unknown");
        UnlockManager manager;
        Controller controller;
        manager.Register(controller);
        // Registered twice on purpose: the offers must still arrive once, as "ab" and not doubled.
        manager.Register(controller);
        manager.Initialize(statistics);
        EXPECT_EQ(controller.ready, c.ready);
    }
}

TEST_F(UnlockTest, ANewLevelOffersAnItemAndItsUnlockRestartsTheCountOfGames) {
    StartAs({.level = 2, .games = 7});
    PlayFromLobby();
    Controller controller;
    Unlocks().Register(controller);
    LevelManager::IncrementLevel();
    EXPECT_EQ(std::exchange(controller.ready, {}), "unlock.Redeal");

    Hear({"itemUnlocked"});
    Unlocks().UnlockItemByUnlockType(UnlockType::ReDeal);
    // The item is unlocked for the player at once and stays pending until the answer arrives; the
    // notification is heard by then.
    EXPECT_TRUE(Unlocks().IsUnlocked(UnlockType::ReDeal) && Unlocks().IsPendingUnlock(UnlockType::ReDeal));
    Wait(1);
    EXPECT_FALSE(Unlocks().IsPendingUnlock(UnlockType::ReDeal));
    EXPECT_THAT(Heard(), ElementsAre("itemUnlocked"));

    LevelManager::IncrementLevel();
    // Seven games were played before the unlock, but the count restarts with it. The second item
    // needs two further games, and the offer comes with the next level.
    EXPECT_EQ(controller.ready, "");
    PlayFabManager::IncrementStatistic("GameCompletionCounter", 2);
    LevelManager::IncrementLevel();
    EXPECT_EQ(controller.ready, "unlock.PointBlocker");
}

TEST_F(UnlockTest, UnlocksThatGetNoAnswerHoldNoneUpAndAreSentAtTheNextStart) {
    StartAs({});
    Hear({"itemUnlocked"});
    services::LocalNetwork::SetCondition(services::Condition::Silent);
    Unlocks().UnlockItemByUnlockType(UnlockType::ReDeal);
    Unlocks().UnlockItemByUnlockType(UnlockType::PointBlocker);
    // Unlocks are sent one at a time. The second becomes pending only after the first has been
    // given up, which the long limit below allows for.
    EXPECT_FALSE(Unlocks().IsUnlocked(UnlockType::PointBlocker)) << "it waits for its turn";
    ASSERT_TRUE(WaitUntil([] { return Unlocks().IsPendingUnlock(UnlockType::PointBlocker); }, 120));
    EXPECT_THAT(Heard(), IsEmpty());
    // Without an answer nothing is announced and the last unlock is not recorded, so an
    // unconfirmed item does not restart the count of games.
    EXPECT_FALSE(Preferences::HasKey(UnlockManager::PrefsLastUnlockKey));
    TakeErrors();

    Restart();
    StartLoggedIn();
    Wait(1);
    // Neither unlock is requested again here: the start itself must have sent both and received
    // their answers.
    for (const UnlockType type : {UnlockType::ReDeal, UnlockType::PointBlocker})
        EXPECT_TRUE(Unlocks().IsUnlocked(type) && !Unlocks().IsPendingUnlock(type));
}

}  // namespace
