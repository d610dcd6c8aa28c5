#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "lobby/dormant/unlocked_power_up_view.h"
#include "lobby/experience/earned_experience.h"
#include "lobby/experience/player_earned_experience_view.h"
#include "lobby/leagues/difficulty_purchase_confirmation_dialog.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/medal_strip.h"
#include "lobby/leagues/window_difficulty_unlock.h"
#include "lobby/levels/level_manager.h"
#include "lobby/lobby_view.h"
#include "lobby/medals/medal_animations.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "store/club/club_subscription_manager.h"
#include "store/offers/perk_manager.h"
#include "support/logged_events.h"
#include "ui/dialogs/popup_manager.h"

namespace {

using services::Condition;
using services::LocalNetwork;

class RewardsTest : public TableStage {
protected:
    void DoubleTap(Ref<SceneObject> object) {
        const Vec2 point = PointOn(object);
        TapAt(point);
        Frames(3);
        TapAt(point);
    }
    void DoubleTap(std::string_view text) {
        ASSERT_TRUE(WaitUntil([&] { return CanTap(text); })) << text;
        Wait(0.5);
        DoubleTap(ObjectWith(text));
    }
    void KillAndComeBack() {
        RestartWithoutQuit();
        StartLoggedIn();
        Wait(2);
    }
    static int Gems() { return PlayFabManager::CoinBalance(); }
    static std::string League() {
        return Format("{0}+{1}", LeagueManager::Info().current()->difficulty, LeagueManager::Info().medalCount);
    }
};

class ExperienceTest : public RewardsTest {
protected:
    // Over the lobby, which spares the game.
    void Earn(int experience) {
        const auto view = Templates::Instantiate<PlayerEarnedExperienceView>(PlayerEarnedExperienceView::TemplateId);
        view->SetupBeforeShow(SceneObject::Find<LobbyView>()->Object());
        EarnedExperience::Owe(experience);
        view->Setup([this] { ++closed; }, 1, experience);
    }
    // Until the screen offers its own buttons or has closed. Gives the levels that were announced.
    std::vector<int> CollectLevels() {
        std::vector<int> levels;
        while (WaitUntil([this] { return CanTap("XP x2") || closed > 0 || Shows("LEVEL UP!"); }) &&
               Shows("LEVEL UP!")) {
            Wait(0.6);
            const auto texts = Texts();
            levels.push_back(std::stoi(*(std::ranges::find(texts, "LEVEL UP!") - 1)));
            DoubleTap(levels.back() == 2 ? "COLLECT" : "CONTINUE");
        }
        return levels;
    }
    static std::string Level() { return Format("{0}+{1}", LevelManager::level(), LevelManager::awardedXP()); }

    int closed = 0;
};

struct Earning {
    std::string name;
    int level, experience, earned;
    std::vector<int> announced;
    std::string after;
};

void PrintTo(const Earning& earning, std::ostream* out) { *out << earning.name; }

class ExperienceLevels : public ExperienceTest, public testing::WithParamInterface<Earning> {};

TEST_P(ExperienceLevels, EachHasItsWindowAndPaysOnce) {
    const Earning& earning = GetParam();
    StartAs({.level = earning.level, .gems = 0});
    PlayFabManager::UpdateExperience(earning.level, earning.experience);
    LoggedEvents events;
    Earn(earning.earned);
    EXPECT_EQ(Level(), earning.after) << "before any of it is shown";
    EXPECT_EQ(CollectLevels(), earning.announced);
    EXPECT_TRUE(Shows("2nd Place"));
    EXPECT_TRUE(Shows(Format("Total {0} XP", earning.earned)));
    const Ref<Button> button = ObjectWith("CONTINUE")->GetAbove<Button>();
    button->Click();
    button->Click();
    Wait(1);
    while (Shows("UNLOCKED!")) {
        Tap("COLLECT");
        Wait(1);
    }
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(events.Count("eng_gameOver"), 1);

    KillAndComeBack();
    EXPECT_EQ(Level(), earning.after);
    EXPECT_EQ(Gems(), 5 * std::ssize(earning.announced));
}

INSTANTIATE_TEST_SUITE_P(, ExperienceLevels,
                         testing::Values(Earning{"within", 1, 5, 34, {}, "1+39"},
                                         Earning{"exactly", 1, 10, 30, {2}, "2+0"},
                                         Earning{"two", 5, 300, 500, {6, 7}, "7+40"},
                                         Earning{"damaged", 5, 9000, 100, {}, "5+100"}),
                         testing::PrintToStringParamName());

TEST_F(ExperienceTest, AGameOfflineEndsInALevelWhoseGemsSurviveAKill) {
    PrepareAccount({.level = 5, .experience = 330, .gems = 0});
    SitDown({.hands = {"2H", "AH", "3H", "4H"}, .gameScores = {0, 49, 0, 0}});
    Await("the login", PlayFabManager::IsLoggedIn);
    LocalNetwork::SetCondition(Condition::Offline);
    PlayToGameEnd();
    ASSERT_TRUE(WaitFor("1st Place"));
    ASSERT_TRUE(WaitFor("LEVEL UP!"));
    GoBack();
    Wait(1);
    SavePicture("level_up");
    EXPECT_TRUE(CanTap("CONTINUE"));
    const std::string reached = Level();
    EXPECT_TRUE(reached.starts_with("6+"));
    TakeErrors();

    for (int kill = 0; kill < 2; ++kill) {
        KillAndComeBack();
        EXPECT_EQ(Level(), reached);
        EXPECT_EQ(Gems(), 5);
    }
}

struct Leaving {
    std::string name, lastSeen;
};

class LeavingAFinishedGame : public ExperienceTest,
                             public testing::WithParamInterface<std::tuple<Leaving, bool /*quits properly*/>> {};

TEST_P(LeavingAFinishedGame, CostsNeitherExperienceNorGemsAndPaysOnce) {
    const auto& [leaving, quitsProperly] = GetParam();
    PrepareAccount({.level = 2, .experience = 60, .gems = 0, .items = {{"club.30days", 1}}});
    SitDown({.hands = {"2H", "3H", "4H", "5H"}, .gameScores = {0, 10, 20, 49}, .round = 3});
    Await("the login", PlayFabManager::IsLoggedIn);
    Wait(2);
    PlayCard();
    Await("the game's end", [] { return !SaveManager::GetSaveGameShortInfo().haveSaveData; });
    ASSERT_TRUE(leaving.lastSeen.empty() || WaitFor(leaving.lastSeen));
    Game().PostOverChecks(this);  // asks for the screen again, but counts nothing
    Frames();

    for (int start = 0; start < 2; ++start) {
        quitsProperly ? Restart() : RestartWithoutQuit();
        StartLoggedIn();
        Wait(2);
        EXPECT_EQ(Level(), "3+5") << "100 for the first place, and the club's quarter, which reaches the level";
        EXPECT_EQ(Gems(), 5);
        if (start > 0) continue;
        GoBack();  // from the challenge that the game has met
        EXPECT_TRUE(WaitFor("New Hand")) << "which the level brings";
    }
}

INSTANTIATE_TEST_SUITE_P(
    , LeavingAFinishedGame,
    testing::Combine(testing::Values(Leaving{"AfterTheLastTrick", ""}, Leaving{"AtThePlace", "YOU WIN!"},
                                     Leaving{"AtTheExperience", "EXPERIENCE"}, Leaving{"AtTheLevel", "LEVEL UP!"}),
                     testing::Bool()),
    [](const auto& test) { return std::get<0>(test.param).name + (std::get<1>(test.param) ? "Quitting" : "Killed"); });

TEST_F(ExperienceTest, AMembersBonusComesOnceAndALevelThatOnlyItReachesPaysToo) {
    StartAs({.level = 5, .experience = 230, .gems = 0, .items = {{"club.30days", 1}}});
    Wait(1);
    Earn(100);
    NotificationManager::PostNotification("subscriptionUpdateEvent");
    EXPECT_EQ(CollectLevels(), std::vector{6});
    for (const char* text : {"100", "25 XP", "Total 125 XP"}) EXPECT_TRUE(Shows(text));
    EXPECT_FALSE(Shows("JOIN"));
    EXPECT_EQ(Level(), "6+15");
    EXPECT_EQ(Gems(), 5);
}

TEST_F(ExperienceTest, JoiningTheClubFromItAddsTheBonusOnce) {
    PrepareAccount({.level = 5, .experience = 100, .gems = 0});
    Preferences::SetInt("firstAdShown", 1);
    SubscriptionTriggerController::SetDialogueShown();
    StartLoggedIn();
    Wait(1);
    PerkManager::ActivatePerk("perk.offer.xp.double");
    Earn(200);
    for (const char* text : {"JOIN", "JOIN NOW", "PAY"}) Tap(text);
    ASSERT_TRUE(WaitFor("Club bonus"));
    EXPECT_FALSE(Shows("JOIN"));
    ASSERT_TRUE(WaitUntil([this] { return CanTap("+5"); })) << "the level-up, clear of the club's welcome";
    NotificationManager::PostNotification("subscriptionUpdateEvent");
    EXPECT_EQ(CollectLevels(), std::vector{6});
    for (const char* text : {"XP boost", "100", "50 XP", "Total 250 XP"}) EXPECT_TRUE(Shows(text));
    EXPECT_EQ(Level(), "6+10");
}

// In the lobby, a power-up's own popup would come first.
void AsAtTheTable() {
    AppController::SharedController()->UpdateCurrentState(AppController::ApplicationState::GameInProgress);
}

TEST_F(ExperienceTest, APowerUpThatTheLevelBringsIsPresentedOnTheWayOut) {
    StartAs({.level = 2, .experience = 170});
    AsAtTheTable();
    Earn(20);
    CollectLevels();
    DoubleTap("CONTINUE");
    ASSERT_TRUE(WaitFor("New Hand"));
    EXPECT_EQ(closed, 0);
    DoubleTap("COLLECT");
    Wait(3);
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(ProviderManager::GetManager<IPowerupManager>()->IsUnlocked(PowerupType::ReDeal));
}

TEST_F(ExperienceTest, APowerUpThatTheLevelBringsIsUnlockedOnTheWayOutEvenOffline) {
    StartAs({.level = 2, .experience = 170});
    AsAtTheTable();
    const auto powerUps = ProviderManager::GetManager<IPowerupManager>();
    Earn(20);
    EXPECT_EQ(CollectLevels(), std::vector{3});
    ASSERT_THAT(powerUps->PowerUpsToUnlock(), testing::ElementsAre(PowerupType::ReDeal));
    LocalNetwork::SetCondition(Condition::Offline);
    DoubleTap("CONTINUE");
    Wait(3);
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(powerUps->IsUnlocked(PowerupType::ReDeal));
    TakeErrors();
}

TEST_F(ExperienceTest, ThePlainPowerUpWindowKeepsItsCountWithinBounds) {
    SceneObject& screen = SceneObject::Create("Screen").Add<Canvas>().Object();
    for (const auto& [count, text] : {std::pair(0, "x 1"), std::pair(5000, "x 999")}) {
        const auto view = Templates::Instantiate<UnlockedPowerUpView>(UnlockedPowerUpView::TemplateId);
        view->SetupBeforeShow(screen);
        view->Show([this] { ++closed; }, PowerupType::ReDeal, count);
        EXPECT_TRUE(WaitFor(text, 1));
        DoubleTap("COLLECT");
    }
    EXPECT_EQ(closed, 2);
}

class VideoRewards : public ExperienceTest {
protected:
    void WatchToTheEnd() {
        ASSERT_TRUE(WaitFor("SKIP, NO REWARD", 5));
        ASSERT_TRUE(WaitUntilGone("SKIP, NO REWARD", 60));
        GoBack();
    }
    void BreakOff() {
        Tap("SKIP, NO REWARD");
        ASSERT_TRUE(WaitUntilGone("HOUSE AD"));
    }
};

TEST_F(VideoRewards, OnlyAWatchedOneDoublesTheExperienceAndThenTheScreenClosesByItself) {
    StartAs({.level = 20, .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}}});
    const int threshold = LevelManager::xpThreshold(), earned = threshold - 10;
    LoggedEvents events;
    Earn(earned);
    DoubleTap("XP x2");
    BreakOff();
    EXPECT_EQ(Level(), Format("20+{0}", earned));

    DoubleTap("XP x2");
    WatchToTheEnd();
    EXPECT_TRUE(WaitFor(Format("Total {0} XP", 2 * earned)));
    EXPECT_EQ(CollectLevels(), std::vector{21});
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(Level(), Format("21+{0}", 2 * earned - threshold));
    EXPECT_EQ(events.Last("eng_gameOver")["xpResult"], true);
    EXPECT_EQ(events.Count("mon_rvViewAttempt"), 1);
}

TEST_F(VideoRewards, TheLevelUpWindowOutlastsAVideoThatFailsAndPaysOnceForOneThatIsWatched) {
    StartAs({.level = 5, .experience = 339, .gems = 0});
    Earn(1);
    LocalNetwork::SetCondition(Condition::Offline);
    DoubleTap("+5");
    ASSERT_TRUE(WaitFor("TRY AGAIN"));
    Wait(0.6);
    GoBack();
    EXPECT_TRUE(WaitUntil([this] { return CanTap("CONTINUE"); }, 1));
    LocalNetwork::SetCondition(Condition::Working);
    TakeErrors();
    DoubleTap("+5");
    BreakOff();

    DoubleTap("+5");
    WatchToTheEnd();
    EXPECT_TRUE(WaitFor("10"));
    EXPECT_FALSE(Shows("+5"));
    DoubleTap("COLLECT");
    KillAndComeBack();
    EXPECT_EQ(Gems(), 10);
}

TEST_F(VideoRewards, WhoQuitsOverAWatchedVideoKeepsWhatItEarned) {
    const auto quitOverVideo = [this](std::string_view offer) {
        DoubleTap(offer);
        ASSERT_TRUE(WaitFor("SKIP, NO REWARD", 5));
        ASSERT_TRUE(WaitUntilGone("SKIP, NO REWARD"));
        Restart();
        StartLoggedIn();
        Wait(2);
    };
    StartAs({.level = 5, .gems = 0});
    Earn(100);
    quitOverVideo("XP x2");
    EXPECT_EQ(Level(), "5+200");
    Earn(140);
    quitOverVideo("+5");
    EXPECT_EQ(Gems(), 10);
}

class LeagueRewards : public RewardsTest {
protected:
    void AskForLeague(const Account& account) {
        StartAs(account);
        Wait(1);
        missing = LeagueManager::MedalsRemaining();
        price = missing * LeagueManager::Info().next()->currencyCost();
        Tap("FULL GAME");
        Wait(1);
        Tap(ToText(price));
        ASSERT_TRUE(WaitFor("HEDGE DIFFICULTY"));
        Wait(0.6);
    }
    static Ref<SceneObject> BuyButton() { return SceneObject::FindNamed("BuyLeague"); }
    static int MedalsInStrip() {
        int count = 0;
        for (const auto& slot : SceneObject::FindAll<OneMedalInProgress>()) count += slot->iOpen;
        return count;
    }

    int missing = 0, price = 0;
};

TEST_F(LeagueRewards, ALeagueIsBoughtOnceAndAnnounced) {
    AskForLeague({.gems = 1000, .league = 3, .medals = 2});
    ASSERT_GT(missing, 1);
    SavePicture("league_purchase");
    DoubleTap(BuyButton());
    ASSERT_TRUE(WaitFor("NEW DIFFICULTY!"));
    Wait(1);
    SavePicture("league_unlocked");
    EXPECT_FALSE(BuyButton());
    DoubleTap("COLLECT");
    ASSERT_TRUE(WaitUntilGone("NEW DIFFICULTY!"));
    EXPECT_EQ(League(), "4+0");
    EXPECT_EQ(Gems(), 1000 - price);
    GoBack();
    EXPECT_TRUE(WaitFor("FULL GAME", 2)) << "the back key is the list's again";
}

TEST_F(LeagueRewards, AKillDuringThePurchaseLeavesTheGemsOrTheLeague) {
    AskForLeague({.gems = 1000, .league = 3, .medals = 2});
    for (int frames = 0; League() == "3+2"; ++frames) {
        ASSERT_LT(frames, 20);
        if (!BuyButton()) DifficultyPurchaseConfirmationDialog::Show(*LeagueManager::Info().next(), nullptr, 2, {});
        BuyButton()->Get<Button>()->Click();
        Frames(frames);
        KillAndComeBack();
        EXPECT_EQ(League(), Gems() == 1000 ? "3+2" : "4+0") << frames;
    }
    EXPECT_EQ(Gems(), 1000 - price);
}

TEST_F(LeagueRewards, OfflineOrWithTooFewGemsNothingIsBoughtAndTheDialogStays) {
    AskForLeague({.gems = 3, .league = 3, .medals = 2});
    LocalNetwork::SetCondition(Condition::Offline);
    DoubleTap(BuyButton());
    Tap("OK");
    ASSERT_TRUE(WaitUntilGone("OK", 2));
    LocalNetwork::SetCondition(Condition::Working);
    Tap(BuyButton());
    ASSERT_TRUE(WaitFor("Tap to close", 5)) << "the store";
    Wait(1);
    GoBack();
    Tap("CANCEL");
    EXPECT_TRUE(WaitUntilGone("HEDGE DIFFICULTY", 2));
    EXPECT_EQ(League(), "3+2");
    EXPECT_EQ(Gems(), 3);
}

TEST_F(LeagueRewards, ALeagueThatHasBecomeCheaperThanItsMedalsCostsNothing) {
    StartAs({.league = 3});
    const int medals = LeagueManager::MedalsRequired() + 2;
    PlayFabManager::LeagueAddMedals(medals);
    std::optional<bool> bought;
    DifficultyPurchaseConfirmationDialog::Show(*LeagueManager::Info().next(), nullptr, medals,
                                               [&](bool answer) { bought = answer; });
    Tap("0");
    ASSERT_TRUE(WaitFor("NEW DIFFICULTY!"));
    Wait(1);
    EXPECT_EQ(bought, true);
    EXPECT_EQ(League(), "4+0");
    EXPECT_EQ(Gems(), 20);
}

TEST_F(LeagueRewards, ALeagueWithoutAPriceIsNeitherOpenedNorAnnounced) {
    StartAs({.league = 3});
    (*LeagueManager::inst)->difficultyTypeLeaguesConfig = "unknown";
    DifficultyPurchaseConfirmationDialog::Show(*LeagueManager::Info().next(), nullptr, 0, {});
    Tap("0");
    ASSERT_TRUE(WaitUntilGone("HEDGE DIFFICULTY", 2));
    EXPECT_FALSE(WaitFor("NEW DIFFICULTY!", 1));
    EXPECT_EQ(League(), "3+0");
}

TEST_F(LeagueRewards, TheLobbysMedalLandsBeforeItsCallbacksAndTheQueueGoesOnAlsoWithoutASlot) {
    for (const auto& [league, landed] : {std::pair(3, 1), std::pair(12, 0)}) {
        if (league == 3) StartAs({.league = 3});
        PlayFabManager::LeagueInfo() = LeagueInfo(LeagueType{league}, 0);
        NotificationManager::PostNotification(LeagueManager::LeagueFullUpdated);
        std::string heard;
        const auto medal = std::make_shared<AddAnimationDialogUIController>();
        medal->SetupAnimation([&] { heard += ToText(MedalsInStrip()); }).SetupAnimation([&] { heard += " then"; });
        PopupManager::Instance()->ShowPopup(medal);
        PopupManager::Instance()->ShowPopup(std::make_shared<WindowDifficultyUnlockPopupController>());
        Wait(0.7);
        SavePicture("medal_in_lobby");
        EXPECT_EQ(heard, "");
        ASSERT_TRUE(WaitUntil([] { return !PopupManager::Instance()->CurrentPopup(); }, 2));
        EXPECT_EQ(heard, Format("{0} then", landed));
    }
}

// The last league's promotion follows closest on the announcement.
TEST_F(LeagueRewards, AMedalAtTheTableOpensTheLastLeagueWhileTheGameWaits) {
    PrepareAccount({.league = 11});
    SitDown({.hands = {"2C 3C", "5C 6C", "7C 8C", "9C JC"}});
    Await("the login", PlayFabManager::IsLoggedIn);
    PlayFabManager::LeagueAddMedals(LeagueManager::MedalsRequired() - 1);
    Root().SetActiveMenuBtn(false);
    AddMedalAnimationInGameDialog::Show([] { NotificationManager::PostNotification("ChallengeCollected"); });
    Wait(1.7);
    SavePicture("medal_in_game");
    EXPECT_EQ(MedalsInStrip(), LeagueManager::MedalsRequired());
    Await("the window", [this] {
        GoBack();
        EXPECT_TRUE(Root().mainMenuIsOpen);
        return bool(Shows("NEW DIFFICULTY!"));
    });
    EXPECT_TRUE(Shows("PALACE"));
    DoubleTap("COLLECT");
    ASSERT_TRUE(WaitFor("CHALLENGE"));
    Wait(1);
    GoBack();
    PlayRound();
    EXPECT_EQ(League(), "12+0");
}

}  // namespace
