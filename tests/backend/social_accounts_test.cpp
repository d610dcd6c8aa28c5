#include "backend/account_keys.h"
#include "backend/adas_account.h"
#include "backend/authorization_manager.h"
#include "backend/back_end_stage.h"
#include "backend/facebook_avatar_manager.h"
#include "backend/facebook_manager.h"
#include "backend/facebook_purchase.h"
#include "backend/login_dialogs.h"
#include "challenges/breadcrumb_controller.h"
#include "challenges/challenge_manager.h"
#include "engine/draw/pixels.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/storage_manager.h"
#include "lobby/levels/level_manager.h"
#include "lobby/lobby_view.h"
#include "profile/player_profile_manager.h"
#include "services/cloud/cloud_session.h"
#include "services/cloud/social_token.h"
#include "services/local_network.h"
#include "services/push_service.h"
#include "stage/table_stage.h"
#include "store/club/subscription_manual_controller.h"
#include "store/free_store_manager.h"
#include "store/purchase_manager.h"
#include "store/purchase_result.h"
#include "table/hearts_game_events.h"
#include "tournament/tournament_stage.h"
#include "ui/widgets/activity_overlay.h"

namespace {

using services::CloudSession;
using services::Condition;
using services::LocalNetwork;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

const AccountKeys testKeys({"test:number", "test:text", "test:setting*", "test:flag"});

AuthorizationManager& Authorization() { return AuthorizationManager::Instance(); }

// --- The flows, without scenes

class LinkFlow : public BackEndStage {
protected:
    // A new guest on the device, who has something pending and something in keys of a feature's own.
    void Begin() {
        lostAnswers.clear();
        forgedAnswers.clear();
        Preferences::DeleteAll();
        Frames();
        Kill();
        theirKey = Format("ada-{0}", ++_pairs);
        theirs = MakeAdasAccount(Running(), theirKey);
        LogIn();
        own = Manager::PlayFabId();
        ownKey = Format("guest-{0}", _pairs);
        Manager::LinkCustomID(ownKey, {}, {});
        Settle();
        AuthorizationManager::SetLoadDataPopupIsAvailable(true);
        Manager::IncrementStatistic("OfTheGuest", 5);
        Preferences::SetInt("test:number", 3);
        outcome.clear();
    }
    void SignIn(std::string_view person) {
        Authorization().LoginToFacebook([this](const AuthorizationResultData& result) {
            outcome += EnumName(result.state) + (result.error ? ": " + *result.error : "");
        });
        Tap(person);
    }
    // Whichever account the device is on, it has its own things only.
    void ExpectNothingMixed() {
        SyncNow();
        const bool moved = Manager::PlayFabId() == theirs;
        EXPECT_TRUE(moved || Manager::PlayFabId() == own);
        EXPECT_EQ(Manager::CoinBalance(), moved ? 777 : 20);
        EXPECT_EQ(Manager::ExperienceLevel(), moved ? 9 : 1);
        EXPECT_EQ(Manager::GetStatistic("OfTheGuest"), moved ? 0 : 5);
        EXPECT_EQ(Preferences::GetInt("test:number"), moved ? 0 : 3);
        EXPECT_EQ(StatisticIn(InCloud(theirKey), "OfTheGuest"), 0);
        const Json guest = InCloud(ownKey);
        EXPECT_EQ(StatisticIn(guest, "OfTheGuest"), 5);
        EXPECT_LE(StatisticIn(guest, "experienceLevel"), 1);
        EXPECT_EQ(GemsIn(guest), 20);
    }
    // As a start does it.
    void LogInAndCheckForFacebook() {
        Authorization().StartLoginProcess({}, {});
        Wait(0.4);
        Settle();
    }

    std::string own, theirs, ownKey, theirKey, outcome;

private:
    int _pairs = 0;
};

TEST_F(LinkFlow, EveryAnswerLeadsToItsAccount) {
    const struct {
        const char* person;
        std::vector<std::string> taps;  // "" is the back key
        const char* outcome;
        bool moves, isLinked;
        bool asks = true, otherIsEmpty = false;
    } cases[] = {
        {"CANCEL", {}, "cancel", false, false},
        {"Milo Thorn", {}, "success", false, true},
        {"Ada Fern", {"CANCEL"}, "cancel: ByUser", false, false},
        {"Ada Fern", {""}, "cancel: ByUser", false, false},
        {"Ada Fern", {"LOAD", "CANCEL"}, "cancel: ByUser", false, false},
        {"Ada Fern", {"LOAD", "LOAD"}, "success", true, true},
        {"Ada Fern", {}, "success", true, true, false},
        {"Ada Fern", {}, "success", false, true, true, true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        Begin();
        AuthorizationManager::SetLoadDataPopupIsAvailable(each.asks);
        if (each.otherIsEmpty) forgedAnswers["LoginWithFacebook"] = Json::Object{{"PlayFabId", theirs}};
        SignIn(each.person);
        for (const std::string& tap : each.taps) {
            Wait(0.8);
            tap.empty() ? GoBack() : Tap(tap);
        }
        Wait(0.8);
        EXPECT_EQ(outcome, each.outcome);
        EXPECT_EQ(FacebookManager::IsSignedIn(), each.isLinked);
        EXPECT_EQ(Manager::PlayFabId(), each.moves ? theirs : own);

        Kill();
        LogInAndCheckForFacebook();
        EXPECT_FALSE(Shows("Sign in as"));
        EXPECT_EQ(FacebookManager::IsSignedIn(), each.isLinked);
        EXPECT_EQ(Authorization().AccountInfo().LoginedToFacebook(), each.isLinked);
        EXPECT_EQ(Manager::PlayFabId(), each.moves ? theirs : own);
        ExpectNothingMixed();
    }
}

TEST_F(LinkFlow, WhatIsSentDuringTheComparisonStaysWithTheDevicesAccount) {
    Begin();
    SignIn("Ada Fern");
    ASSERT_TRUE(WaitFor("SAVED GAME FOUND", 1));
    EXPECT_THAT(Texts(), testing::IsSupersetOf({"1", "20", "9", "777"}));
    Manager::SetFlag("ofTheGuest", true);
    Authorization().LoginToFacebook([](const auto& second) { EXPECT_TRUE(second.error); });
    ExpectNothingMixed();
    EXPECT_THAT(InCloud(theirKey).Dump(), Not(HasSubstr("ofTheGuest")));
    EXPECT_THAT(InCloud(ownKey).Dump(), HasSubstr("ofTheGuest"));
    Tap("CANCEL");
    EXPECT_EQ(outcome, "cancel: ByUser");
}

TEST_F(LinkFlow, TheAccountThatIsLeftGetsAllItsQueuedRewards) {
    Begin();
    LocalNetwork::SetCondition(CloudSession::kHost, Condition::Error);
    for (const int gems : {1, 2, 4}) Manager::CollectCoinReward(gems);
    Settle();
    TakeErrors();
    LocalNetwork::SetCondition(CloudSession::kHost, Condition::Working);
    AuthorizationManager::SetLoadDataPopupIsAvailable(false);
    SignIn("Ada Fern");
    Wait(1.5);
    EXPECT_EQ(outcome, "success");
    EXPECT_EQ(GemsIn(InCloud(ownKey)), 27);
    EXPECT_EQ(GemsIn(InCloud(theirKey)), 777);
}

TEST_F(LinkFlow, TheAccountThatIsLeftGetsWhatAFailedPassHeldUp) {
    for (const bool failedBefore : {true, false}) {
        Begin();
        AuthorizationManager::SetLoadDataPopupIsAvailable(false);
        if (!failedBefore) SyncNow();
        lostRequests = {"onSyncClient"};
        if (failedBefore) {
            SyncNow();
            Manager::IncrementStatistic("Late", 2);
        } else {
            Manager::SetHighScoreStatistic("Late", 2);
            Manager::LeagueAddMedals(1);
        }
        SignIn("Ada Fern");
        Wait(1.5);
        EXPECT_EQ(outcome, "success");
        const Json guest = InCloud(ownKey);
        EXPECT_EQ(StatisticIn(guest, "Late"), 2);
        EXPECT_EQ(DataIn(guest, "leagueMedals"), failedBefore ? "0" : "1");
        ExpectNothingMixed();
        EXPECT_EQ(TakeErrors().size(), 1);
    }
}

TEST_F(LinkFlow, TheDeviceStaysWhileAPaymentOfItsAccountIsUndelivered) {
    Begin();
    AuthorizationManager::SetLoadDataPopupIsAvailable(false);
    const Files::Path file = Files::PathOf(Folder::Persistent, "purchases.json");
    const auto owe = [&](const std::string& account) {
        Files::Write(file, R"([{"transactionId": "t1", "productId": "gems.1", "account": ")" + account + R"("}])");
    };
    owe(own);
    SignIn("Ada Fern");
    Wait(1.5);
    EXPECT_THAT(outcome, testing::StartsWith("error"));
    EXPECT_EQ(Manager::PlayFabId(), own);

    owe("SOMEBODY-ELSE");
    outcome.clear();
    SignIn("Ada Fern");
    Wait(1.5);
    EXPECT_EQ(outcome, "success");
    EXPECT_EQ(Manager::PlayFabId(), theirs);
}

TEST_F(LinkFlow, OnlyABeginnerIsMovedWithoutAQuestion) {
    Begin();
    AuthorizationManager::SetLoadDataPopupIsAvailable(false);
    Manager::UpdateExperience(2, 0);
    SignIn("Ada Fern");
    EXPECT_TRUE(WaitFor("SAVED GAME FOUND", 1));
}

TEST_F(LinkFlow, TheDeviceStaysWhileItsAccountCannotBeSynchronised) {
    Begin();
    Manager::IncrementStatistic("Witness", 3);
    AuthorizationManager::SetLoadDataPopupIsAvailable(false);
    lostAnswers = {"onSyncClient"};
    SignIn("Ada Fern");
    Wait(1.5);
    EXPECT_THAT(outcome, testing::StartsWith("error"));
    EXPECT_EQ(Manager::PlayFabId(), own);
    TakeErrors();

    lostAnswers.clear();
    ExpectNothingMixed();
    EXPECT_EQ(StatisticIn(InCloud(ownKey), "Witness"), 3);
}

TEST_F(LinkFlow, AnAnswerLostAtAnyStepMixesNothingAndTheDeviceFollowsItsId) {
    for (const char* step : {"LinkFacebookAccount", "LoginWithFacebook", "LinkCustomID", "LoginWithCustomID"}) {
        SCOPED_TRACE(step);
        Begin();
        AuthorizationManager::SetLoadDataPopupIsAvailable(false);
        lostAnswers = {step};
        SignIn("Ada Fern");
        Wait(0.8);
        const bool hasMoved = step == std::string_view("LinkCustomID");
        EXPECT_THAT(outcome, testing::StartsWith(hasMoved ? "success" : "error: "));
        EXPECT_EQ(Store::Owner(), hasMoved ? theirs : own);

        lostAnswers.clear();
        Kill();
        LogInAndCheckForFacebook();
        EXPECT_EQ(Manager::PlayFabId(), Contains(step, "CustomID") ? theirs : own);
        ExpectNothingMixed();
    }
}

TEST_F(LinkFlow, APlainSignInOrSignOutWhoseAnswerIsLostHolds) {
    for (const bool canAsk : {true, false}) {
        Begin();
        lostAnswers = {"LinkFacebookAccount", "UnlinkFacebookAccount", canAsk ? "" : "GetAccountInfo"};
        SignIn("Milo Thorn");
        Wait(0.5);
        if (!canAsk) {
            EXPECT_THAT(outcome, testing::StartsWith("error: "));
            lostAnswers = {"UnlinkFacebookAccount"};
            outcome.clear();
            SignIn("Milo Thorn");
            Wait(0.5);
        }
        EXPECT_EQ(outcome, "success");

        if (!canAsk) {
            lostAnswers.insert("GetAccountInfo");
            Authorization().LogoutFacebook();
            ASSERT_TRUE(WaitFor("Error unlinking facebook id", 1));
            Tap("OK");
            lostAnswers.clear();
        }
        Authorization().LogoutFacebook();
        EXPECT_TRUE(WaitFor("Signed out from Facebook!", 1));
        EXPECT_FALSE(FacebookManager::IsSignedIn());
    }
}

TEST_F(LinkFlow, AKillInAnyFrameOfASwitchMixesNothing) {
    std::set<bool> ends;
    bool wasOver = false;
    for (int frames = 0; !wasOver; ++frames) {
        SCOPED_TRACE(frames);
        ASSERT_LT(frames, 60);
        Begin();
        AuthorizationManager::SetLoadDataPopupIsAvailable(false);
        SignIn("Ada Fern");
        Frames(frames);
        wasOver = !outcome.empty();
        Kill();
        LogInAndCheckForFacebook();
        ExpectNothingMixed();
        ends.insert(Manager::PlayFabId() == theirs);
    }
    EXPECT_THAT(ends, ElementsAre(false, true));
}

TEST_F(LinkFlow, AKillWhileThePlayerIsAskedDecidesNothing) {
    Begin();
    for (const bool hasSession : {false, true}) {
        Authorization().LoginToFacebook({});
        if (!hasSession) Tap("Ada Fern");
        ASSERT_TRUE(WaitFor("SAVED GAME FOUND", 1));
        Kill();
        LogInAndCheckForFacebook();
        EXPECT_EQ(Manager::PlayFabId(), own);
    }
}

TEST_F(LinkFlow, AFeaturesOwnKeysWaitForTheirAccount) {
    Begin();
    Preferences::SetString("test:text", "mine");
    Preferences::SetInt("test:device", 1);
    StorageManager::SetLocalValue("test:setting7", std::vector<std::string>{"a"});
    StorageManager::SetLocalFlag("test:flag", true);
    const auto held = [] {
        return Format("{0} {1} {2} {3} {4}", Preferences::GetInt("test:number"), Preferences::GetString("test:text"),
                      StorageManager::LocalValue<std::vector<std::string>>("test:setting7").size(),
                      StorageManager::LocalFlag("test:flag"), Preferences::GetInt("test:device"));
    };
    int loads = 0;
    const auto logInAs = [&](const std::string& key) {
        AccountKeys::OnSwitchLoaded->Add(this, [&] { ++loads; });
        Manager::ReloginLoginWithCustomID(key, false, {});
        Settle();
    };
    lostAnswers = {"onClientLogin2"};
    logInAs(theirKey);
    EXPECT_EQ(held(), "0  0 False 1");
    EXPECT_EQ(loads, 0);
    EXPECT_EQ(TakeErrors().size(), 1);

    lostAnswers.clear();
    Kill();
    EXPECT_TRUE(AccountKeys::AwaitsLoad());
    logInAs(theirKey);
    EXPECT_EQ(loads, 1);
    logInAs(ownKey);
    EXPECT_EQ(held(), "3 mine 1 True 1");
}

TEST_F(LinkFlow, AppleLinksMovesTheDeviceOrJoinsAFacebookLink) {
    const struct {
        bool hasFacebook;
        std::vector<std::string> taps;
        std::string answer;
        bool moves;
    } cases[] = {{false, {"Iris Vale"}, "linked", false},
                 {false, {"CANCEL"}, "The sign-in was cancelled", false},
                 {false, {"Ada Fern", "CANCEL"}, "ByUser", false},
                 {false, {"Ada Fern", "LOAD", "LOAD"}, "linked", true},
                 {true, {"Ada Fern"}, "linked", false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        Begin();
        if (each.hasFacebook) SignIn("Milo Thorn");
        Wait(0.8);
        std::string answer;
        const auto hear = [&](const std::optional<std::string>& error) { answer = error.value_or("linked"); };
        Authorization().LoginToApple(hear);
        for (const std::string& tap : each.taps) {
            Tap(tap);
            Wait(0.8);
        }
        EXPECT_EQ(answer, each.answer);
        EXPECT_EQ(Manager::PlayFabId(), each.moves ? theirs : own);
        ExpectNothingMixed();
        if (each.answer != "linked") continue;
        Authorization().LoginToApple(hear);
        EXPECT_EQ(answer, "Alredy done");
    }
}

TEST_F(LinkFlow, ASessionThatHasEndedLeadsToTheChooser) {
    Begin();
    Preferences::SetString("social:user", "nobody");
    SignIn("Milo Thorn");
    Wait(0.8);
    EXPECT_EQ(outcome, "success");

    Preferences::SetString("social:user", "nobody");
    Frames();
    Kill();
    LogInAndCheckForFacebook();
    Tap("Milo Thorn");
    Wait(0.8);
    EXPECT_EQ(FacebookManager::SignedInUserId(), "milo");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("190"), HasSubstr("190")));

    outcome.clear();
    Authorization().LoginToFacebook([this](const auto& result) { outcome = EnumName(result.state); });
    Wait(0.5);
    EXPECT_EQ(outcome, "success") << "the link is there already";
}

// --- In the whole game

class AccountSwitch : public WithTournament<TableStage> {
protected:
    void AskToLoadAdasGame() {
        theirs = MakeAdasAccount(Running(), "ada");
        AuthorizationManager::SetLoadDataPopupIsAvailable(true);
        Tap("FACEBOOK SIGN IN");
        Tap("Ada Fern");
        Tap("LOAD");
        Wait(0.8);
    }

    std::string theirs;
};

TEST_F(AccountSwitch, AtTheTableLeavesGameAndChallengeWithTheirAccount) {
    SitDown({.hands = {"2C 5H 9D", "3C 6H 2D", "4C 7H 3D", "5C 8H 4D"}, .gameScores = {9, 8, 7, 2}, .round = 2});
    Await("my turn", IsTimeToPlay);
    ChallengeManager::Instance()->SetDebugChallengeComplete();
    Preferences::SetInt("PU_Onboard_ReDeal", 1);
    PlayFabManager::LinkCustomID("guest", {}, {});
    int lastFreeStore = -1;
    AccountKeys::OnSwitched->Add(this, [&] {
        lastFreeStore = FreeStoreManager::LastSessionDisplayed();
        FreeStoreManager::SetLastSessionDisplayed(1'000'000);  // or it would open in the lobby
    });
    Tap(Root().menuBtn);
    AskToLoadAdasGame();
    Tap("LOAD");
    ASSERT_TRUE(WaitFor("Signed in with Facebook!", 5));
    Tap("OK");
    ASSERT_TRUE(WaitFor("777", 8));
    EXPECT_TRUE(WaitFor("Elder", 1));
    EXPECT_FALSE(GameHeartsManager::Instance() || SceneObject::Find<ActivityOverlay>());
    EXPECT_FALSE(SaveManager::GetSaveGameShortInfo().haveSaveData || Preferences::HasKey("PU_Onboard_ReDeal"));
    EXPECT_EQ(lastFreeStore, 0);
    EXPECT_TRUE(ChallengeManager::Instance()->ActiveChallenge());
    EXPECT_FALSE(ChallengeManager::Instance()->HasCollectableChallenges());
    EXPECT_EQ(BreadcrumbController::OfApplication()->GetCountByTypes({BreadcrumbEventType::ChallengeComplete}), 0);
    EXPECT_THAT(Logged(), Each(Not(testing::AnyOf(HasSubstr(services::FacebookTokenOf("ada")),
                                                  HasSubstr(AuthorizationManager::CustomID())))));

    PlayFabManager::ReloginLoginWithCustomID("guest", false, {});
    EXPECT_TRUE(WaitFor("9/50", 8));
    EXPECT_TRUE(ChallengeManager::Instance()->HasCollectableChallenges());
}

TEST_F(AccountSwitch, LeavesMembershipAndTournamentPointsBehind) {
    Clock::SetUtcNow(week::kFriday);
    StartAs({.level = 5, .items = {{"club.30days", 1}}});
    LetPass(2);
    FinishGameWorth(300);
    const auto standing = [] {
        return std::pair(SubscriptionManualController::Current()->IsSubscribed(), Tournaments().IsJoinedToTournament());
    };
    ASSERT_EQ(standing(), std::pair(true, true));
    LocalNetwork::SetCondition(CloudSession::kHost, Condition::Error);
    FinishGameWorth(50);  // these wait on the device
    LocalNetwork::SetCondition(Condition::Working);
    TakeErrors();

    PlayFabManager::LinkCustomID("guest", {}, {});
    MakeAdasAccount(Running(), "ada");
    PlayFabManager::ReloginLoginWithCustomID("ada", false, {});
    LetPass(25);
    EXPECT_EQ(standing(), std::pair(false, false));

    PlayFabManager::ReloginLoginWithCustomID("guest", false, {});
    LetPass(25);
    ASSERT_EQ(standing(), std::pair(true, true));
    EXPECT_EQ(Tournaments().PlayerData()->score, 350);
}

TEST_F(AccountSwitch, AtAGamesEndLeavesTheExperienceToWhoeverHasPlayed) {
    PrepareAccount({.level = 5, .experience = 330});
    SitDown({.hands = {"2H", "3H", "4H", "5H"}, .gameScores = {0, 10, 20, 49}, .round = 3});
    Await("the login", PlayFabManager::IsLoggedIn);
    PlayFabManager::LinkCustomID("guest", {}, {});
    MakeAdasAccount(Running(), "ada");
    PlayCard();
    ASSERT_TRUE(WaitFor("YOU WIN!"));
    // Each account's data comes later than its lobby, and until then its level isn't known.
    const auto setCloud = [](Condition condition) { LocalNetwork::SetCondition(CloudSession::kHost, condition); };
    AccountKeys::OnSwitched->Add(this, [=] {
        setCloud(Condition::Error);
        Timers::After(nullptr, 4, [=] { setCloud(Condition::Working); });
    });
    for (const auto& [account, level, experience] : {std::tuple("ada", 9, 0), {"guest", 6, 90}, {"ada", 9, 0}}) {
        PlayFabManager::ReloginLoginWithCustomID(account, false, {});
        Wait(10);
        EXPECT_EQ(std::pair(LevelManager::level(), LevelManager::awardedXP()), std::pair(level, experience)) << account;
    }
    TakeErrors();
}

TEST_F(AccountSwitch, ThatLosesItsLoginIsCompletedWhenTheCloudIsBack) {
    StartAs({.level = 2, .gems = 40});
    Tap(SceneObject::Find<LobbyView>()->mainMenuBtn->Object());
    AskToLoadAdasGame();
    Tap("LOAD");
    // The cloud goes away after the sync and the link, before the login that follows them.
    bool hasSynced = false;
    PlayFabManager::Sync([&] { hasSynced = true; });
    ASSERT_TRUE(WaitUntil([&] { return hasSynced; }));
    LocalNetwork::SetCondition(CloudSession::kHost, Condition::Error);
    ASSERT_TRUE(WaitFor("OH DEAR!", 1));
    ASSERT_FALSE(PlayFabManager::IsLoggedIn());
    Tap("OK");
    std::string answer;
    PurchaseManager::MakeInAppPurchase(
        "club.30days", "", "", [&](const PurchaseResult& result) { answer = result.ErrorMessage.value_or(""); });
    EXPECT_EQ(answer, PurchaseResult::ItemUnavailable().ErrorMessage) << "the former account would get it";
    LocalNetwork::SetCondition(CloudSession::kHost, Condition::Working);
    EXPECT_TRUE(WaitFor("777", 8));
    EXPECT_EQ(PlayFabManager::PlayFabId(), theirs);
    TakeErrors();
}

TEST_F(AccountSwitch, ThatLosesItsDataFetchesThemSoonAndIsNoNewPlayersStart) {
    StartAs({.level = 2, .gems = 40});
    MakeAdasAccount(Running(), "ada");
    const auto setCloud = [](Condition condition) { LocalNetwork::SetCondition(CloudSession::kHost, condition); };
    const auto switchTo = [&](const std::string& customId) {
        setCloud(Condition::Working);
        PlayFabManager::ReloginLoginWithCustomID(customId, false, {});
        ASSERT_TRUE(WaitUntil(AccountKeys::AwaitsLoad, 1));
        Frames(5);
    };
    AccountKeys::OnSwitched->Add(this, [&] { setCloud(Condition::Error); });
    switchTo("ada");
    setCloud(Condition::Working);
    EXPECT_TRUE(WaitFor("777", 5));

    switchTo(AuthorizationManager::CustomID());
    RestartWithoutQuit();
    setCloud(Condition::Error);
    Start();
    ASSERT_TRUE(WaitUntil([] { return Scenes::CurrentName() != "Launch" && Scenes::CurrentName() != "Main"; }));
    EXPECT_EQ(Scenes::CurrentName(), "Lobby");
    setCloud(Condition::Working);
    EXPECT_TRUE(WaitFor("40", 20));
    TakeErrors();
}

TEST_F(AccountSwitch, OnlyThePlayerAnswersWhoSignsIn) {
    SitDown({.hands = {"2C 5H 9D", "3C 6H 2D", "4C 7H 3D", "5C 8H 4D"}});
    Await("my turn", IsTimeToPlay);
    Tap(Root().menuBtn);
    Tap("FACEBOOK SIGN IN");
    ASSERT_TRUE(WaitFor("Sign in as"));
    Root().ClosePopUpsModals();
    Wait(1);
    Tap("Milo Thorn");
    EXPECT_TRUE(WaitFor("Signed in with Facebook!", 2));
}

TEST_F(AccountSwitch, StopsTheOldTableAtOnce) {
    MakeAdasAccount(Running(), "ada");
    SitDown({.hands = {"2C 5H 9D", "3C 6H 2D", "4C 7H 3D", "5C 8H 4D"}, .leader = 1});
    Await("a card", [] { return HandOf(1).size() < 3; });
    bool hasSwitched = false;
    int played = 0;
    AccountKeys::OnSwitched->Add(this, [&] {
        hasSwitched = true;
        LocalNetwork::SetCondition(CloudSession::kHost, Condition::Silent);
    });
    Hearts::NotificationManager::AddObserverToEvent(HeartsGameEvents::OnCardPlayed, this,
                                                    [&](Sender, const CardPlayedEventArgs&) { played += hasSwitched; });
    PlayFabManager::ReloginLoginWithCustomID("ada", false, {});
    ASSERT_TRUE(WaitUntil([] { return !GameHeartsManager::Instance(); }, 10));
    EXPECT_LE(played, 1) << "one may have been on its way";
}

// --- The dialogs and the wrapper

class SocialSignIn : public Stage {};

TEST_F(SocialSignIn, ThePromptComesEverMoreRarely) {
    int handled = 0;
    for (const int days : {1, 1, 2, 2, 2, 7, 7, 7, 14, 14}) {
        LoginPromptDialog::Show([&] { ++handled; });
        ASSERT_TRUE(WaitFor("KEEP YOUR GAME", 1));
        EXPECT_FALSE(Shows("APPLE SIGN IN"));
        Wait(0.6);
        GoBack();
        Wait(0.6);
        Clock::SetUtcNow(Clock::UtcNow() + std::chrono::hours(24 * days - 1));
        LoginPromptDialog::Show([&] { ++handled; });
        EXPECT_FALSE(SceneObject::Find<LoginPromptDialog>());
        Clock::SetUtcNow(Clock::UtcNow() + std::chrono::hours(2));
    }
    EXPECT_EQ(handled, 20);
    EXPECT_TRUE(AuthorizationManager::LoadDataPopupIsAvailable());
}

TEST_F(SocialSignIn, ThePromptStaysUntilASignInSucceedsWhichNamesThePlayer) {
    StartAs({});
    LoginPromptDialog::Show({});
    Tap("SIGN IN");
    Tap("CANCEL");
    ASSERT_TRUE(WaitFor("OH DEAR!", 1));
    Tap("OK");
    Tap("SIGN IN");
    Tap("Iris Vale");
    ASSERT_TRUE(WaitFor("Signed in with Facebook!", 1));
    Tap("OK");
    EXPECT_TRUE(WaitUntilGone("KEEP YOUR GAME", 2));
    EXPECT_TRUE(Shows("Iris"));
    EXPECT_TRUE(FacebookManager::ProfileSprite());
    Clock::SetUtcNow(Clock::UtcNow() + std::chrono::days(30));
    EXPECT_TRUE(LoginPromptDialog::SkipDisplayPromptDialog());
}

TEST_F(SocialSignIn, PushMessagesKnowThePlayersNameUntilTheSignOut) {
    const auto isTaggedAs = [this](const std::string& name) {
        const auto isTagged = [&] {
            return services::PushService::LocalTags().contains("user_name") &&
                   services::PushService::LocalTags().at("user_name") == name;
        };
        return WaitUntil(isTagged, 5);
    };
    StartAs({});
    Authorization().LoginToFacebook({});
    Tap("Milo Thorn");
    EXPECT_TRUE(isTaggedAs("Milo"));
    Restart();
    StartLoggedIn();
    EXPECT_TRUE(isTaggedAs("Milo"));
    Authorization().LogoutFacebook();
    EXPECT_TRUE(isTaggedAs(""));
}

TEST_F(SocialSignIn, APersonWhoIsNotLinkedNamesNobodyAndIsForgotten) {
    StartAs({});
    MakeAdasAccount(Running(), "ada");
    AuthorizationManager::SetLoadDataPopupIsAvailable(true);
    LoginPromptDialog::Show({});
    for (const char* person : {"Ada Fern", "Iris Vale"}) {
        Tap("SIGN IN");
        const bool isClaimed = person == std::string_view("Ada Fern");
        if (!isClaimed && WaitFor(person, 1)) LocalNetwork::SetCondition(CloudSession::kHost, Condition::Error);
        Tap(person);
        if (isClaimed && WaitFor("SAVED GAME FOUND", 1)) Tap("CANCEL");
        ASSERT_TRUE(WaitFor("OH DEAR!", 2));
        LocalNetwork::SetCondition(Condition::Working);
        Tap("OK");
        EXPECT_TRUE(PlayerProfileManager::CurrentPlayerProfile().IsNameDefault());
        EXPECT_FALSE(PlayFabManager::GetFlag("pf:onboardingComplete"));
    }
    Tap("SIGN IN");
    Tap("Milo Thorn");
    EXPECT_TRUE(WaitFor("Milo", 2));
    TakeErrors();
}

TEST_F(SocialSignIn, OnlyTheGuestsButtonClosesTheLoginScreen) {
    std::string heard;
    LoginScreenDialog::Show([&] { heard += "guest "; }, {}, [&] { heard += "facebook "; }, [&] { heard += "closed"; });
    Tap("SIGN IN");
    GoBack();
    Wait(1);
    EXPECT_FALSE(LocalUserSettings::LoginScreenDisplayed());
    Tap("PLAY AS GUEST");
    Wait(1);
    EXPECT_EQ(heard, "facebook guest closed");
    EXPECT_TRUE(LocalUserSettings::LoginScreenDisplayed());
}

TEST_F(SocialSignIn, TwoLoginsShareOneChooserAndASignOutKeepsTheLastUser) {
    EXPECT_FALSE(FacebookManager::SignIn([](const auto&) { ADD_FAILURE(); }));
    std::string heard;
    const auto hear = [&](const FacebookSigninResult& result) { heard += result.IsSuccess() ? '+' : '-'; };
    for (const char* answer : {"CANCEL", "Ada Fern"}) {
        FacebookManager::ShowLoginUI(hear);
        FacebookManager::ShowLoginUI(hear);
        Tap(answer);
        Wait(0.8);
    }
    FacebookManager::ShowLoginUI(hear);
    EXPECT_EQ(heard, "--+++");

    FacebookManager::SignIn(hear);
    FacebookManager::Signout();
    Wait(0.2);
    EXPECT_FALSE(FacebookManager::IsSignedIn() || FacebookManager::HasAccessToken());
    EXPECT_EQ(FacebookManager::CurrentUser()->name, "Ada Fern");
}

TEST_F(SocialSignIn, AvatarsAreLoadedOneAtATimeAndOnlyOnce) {
    std::vector<std::string> heard;
    const auto hear = [&](Sprite picture, const std::string& user) {
        heard.push_back(Format("{0} {1}", user, picture ? picture.Size().x : 0));
    };
    FacebookAvatarManager::LoadAvatar_128("milo", hear);
    FacebookAvatarManager::LoadAvatar_128("nobody", hear);
    FacebookAvatarManager::LoadAvatar_38("milo", hear);
    FacebookAvatarManager::LoadAvatar_128("milo", hear);
    Wait(0.5);
    FacebookAvatarManager::LoadAvatar_38("milo", hear);
    FacebookAvatarManager::LoadAvatar_128("nobody", hear);
    EXPECT_THAT(heard, ElementsAre("milo 128", "milo 128", "nobody 0", "milo 38", "milo 38", "nobody 0"));
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(SocialSignIn, TheLocalServicePublishesNothing) {
    std::optional<bool> shared;
    FacebookManager::ShareScreenShot("I won", Pixels(2, 2), [&](bool success) { shared = success; });
    Tap("Ada Fern");
    Wait(0.5);
    EXPECT_EQ(shared, false);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Nothing is published")));
}

TEST_F(SocialSignIn, ProductPagesAreMatchedWithTheirCatalogItems) {
    Files::Write(Files::PathOf(Folder::Persistent, "services.json"), R"({"social": {"address": "https://s.test"}})");
    Restart();
    Http::SetTransport([](const HttpRequest& request, const HttpReply& reply) {
        reply({.status = 200,
               .body = request.url.ends_with("?ids=7") ? R"({"7": {"id": "7", "title": "Gems"}})"
                                                       : R"({"p": {"id": "a/b/gems", "og_object": {"id": "7"}}})"});
    });
    std::vector<CatalogItem> items(2);
    items[1].ItemId = "gems";
    std::string found;
    FacebookManager::FetchPurchaseData(items, [&](const std::string& error, const auto& purchases) {
        found = error + purchases.at(0).title + " " + purchases.at(0).catalogItem.value().ItemId;
    });
    Wait(0.2);
    EXPECT_EQ(found, "Gems gems");
}

}  // namespace
