#include "analytics/system_info_manager.h"
#include "backend/account_records.h"
#include "backend/authorization_manager.h"
#include "backend/catalog_records.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "challenges/statistics/hearts_strategy_initializer.h"
#include "engine/ui/label.h"
#include "engine/ui/text_field.h"
#include "lobby/player_panel.h"
#include "profile/portrait_databases.h"
#include "profile/random_names.h"
#include "profile/screens/avatar_panel.h"
#include "profile/screens/name_dialogs.h"
#include "profile/screens/player_profile_dialog.h"
#include "profile/screens/profile_panels.h"
#include "round/screens/game_score_state_view.h"
#include "round/screens/round_end_state_view.h"
#include "round/screens/table_seat.h"
#include "services/cloud/cloud_session.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "support/logged_events.h"
#include "tournament/tournament_stage.h"
#include "ui/house/pieces.h"
#include "ui/widgets/activity_overlay.h"

namespace {

using services::Condition;
using services::LocalNetwork;
using testing::IsSupersetOf;
using Profiles = PlayerProfileManager;
using Result = Profiles::ChangeNameResult;

constexpr const char* kNamed = PlayerProfileOnBoardingController::ON_BOARDING_COMPLETE_FLAG;

class ProfileValues : public EngineTest {};

TEST_F(ProfileValues, APortraitIsStoredByNameAndWhatIsUnknownIsPlain) {
    EXPECT_EQ(PlayerPortrait(AvatarId::PegsBlue, FrameId::RedBanner).ToJson().Dump(),
              R"({"AvatarId":"PegsBlue","FrameId":"RedBanner"})");
    EXPECT_EQ(PlayerPortrait::Parse(R"({"AvatarId":"Female","FrameId":"BasicRed"})"),
              PlayerPortrait(AvatarId::Female, FrameId::BasicRed));
    for (const char* text : {R"({"AvatarId":"female"})", R"({"AvatarId":[1],"FrameId":99})", "[]", "", "{"})
        EXPECT_EQ(PlayerPortrait::Parse(text), PlayerPortrait()) << text;
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(ProfileValues, ADatabaseIsCompleteAndOffersWhatTheInventoryUnlocks) {
    Json frames = Json::From(Profiles::FrameDatabase());
    Json::List& definitions = frames.Members()["_definitions"].Items();
    definitions[1].Set("Unlockable", Json::Object{{"LockType", "InventoryItem"}, {"LockData", "frame.blue"}});
    const auto database = frames.As<FrameDatabase>();
    EXPECT_EQ(database.UnlockedFrames().size(), 7);
    PlayFabDataStore::AddInventoryItems({{.ItemId = "frame.blue"}});
    EXPECT_EQ(database.UnlockedFrames().size(), 8);
    definitions.pop_back();
    EXPECT_THROW(frames.As<FrameDatabase>(), JsonError);
}

TEST_F(ProfileValues, ProposedNamesCanBeTypedAndAreNeverRejectedOnes) {
    const std::vector<std::string>& all = RandomNames::All();
    EXPECT_EQ(std::set(all.begin(), all.end()).size(), 1877);
    EXPECT_EQ(std::ranges::count_if(all, RandomNames::IsRejected), 11);
    for (const std::string& name : all)
        ASSERT_TRUE(name.size() >= 6 && name.size() <= 13 && std::ranges::all_of(name, ProfileNameValidator::Validate));
    std::set<std::string> drawn;
    for (int i = 0; i < 30'000; ++i) drawn.insert(Profiles::GetRandomName());
    EXPECT_EQ(drawn.size(), 1877 - 11);
}

TEST_F(ProfileValues, ALetterCanBeShownIfAFontHasInkForIt) {
    for (const char32_t letter : std::u32string(U"zßŁЖΩשم山はハ한7’"))
        EXPECT_TRUE(Profiles::CanBeShown(letter)) << int(letter);
    for (const char32_t letter : std::u32string(U"நहก\u3164\u115F "))
        EXPECT_FALSE(Profiles::CanBeShown(letter)) << int(letter);
}

TEST_F(ProfileValues, NamesFromColumnsLeaveOutTheirExclusions) {
    using Names = CsvResourceNameGenerationStrategy;
    Names names = Names::FromText("Rose,Fox,\nDark,,\n,,RoseFox");
    for (int i = 0; i < 20; ++i) EXPECT_EQ(names.GetRandomName(), "DarkFox");
    for (const char* text : {"Rose,Fox,\n", "Rose,Fox,RoseFox", "Rose,,"})
        EXPECT_THROW(Names::FromText(text), std::invalid_argument) << text;
    EXPECT_NE(Profiles::NameGenerationStrategy().GetRandomName(), "");
}

TEST_F(ProfileValues, APictureThatComesLateStaysOffTheNextPortrait) {
    auto& panel = PlayerProfileAvatarPanel::AddTo(SceneObject::Create("Row"), {{100, 100}});
    panel.SetAvatarData({}, "ada");
    panel.SetAvatarData({AvatarId::Skunk, {}}, "ada");
    Wait(0.2);
    EXPECT_EQ(panel.avatarImage->sprite, Sprite("avatar_skunk"));
    panel.SetAvatarData({}, "ada");
    EXPECT_THAT(panel.avatarImage->sprite.Name(), testing::HasSubstr("/ada/"));
}

class Profile : public TableStage {
protected:
    Result Rename(std::string_view name, bool isFirstName = false) {
        std::optional<Result> result;
        Profiles::ChangeName(
            name, [&](Result answer) { EXPECT_FALSE(std::exchange(result, answer)); }, isFirstName);
        EXPECT_TRUE(WaitUntil([&] { return result.has_value(); }, 1));
        return result.value();
    }
    static std::string Name() { return Profiles::CurrentPlayerProfile().Name(); }
    static PlayerPanelView& LobbyPanel() { return *SceneObject::Find<PlayerPanelView>(); }
    void OpenProfile() {
        Tap(LobbyPanel().Object());
        ASSERT_TRUE(WaitFor("BASIC", 1));
        Wait(0.6);
    }
    void TapNamed(std::string_view name) { Tap(SceneObject::FindNamed(name)); }
    void Enter(std::string name) {
        Wait(0.7);
        TextField& field = *SceneObject::Find<TextField>();
        Tap(field.Object());
        field.SetText("");
        Type(std::move(name));
    }
    void Confirm(std::string_view button = "CONFIRM") {
        Tap(button);
        Wait(0.7);
    }
};

TEST_F(Profile, ANameIsFreeOnceThenCostsGemsAndABadOneCostsNothing) {
    StartAs({.gems = 20});
    const struct {
        std::string name;
        Result result;
        int gems;
        bool isFirstName = false;
    } steps[] = {
        {"Player", Result::SameName, 20},
        {"", Result::LengthRestrictionsCheckFailed, 20},
        {"Al ", Result::LengthRestrictionsCheckFailed, 20},
        {"FifteenLetters1", Result::LengthRestrictionsCheckFailed, 20},
        {"OldWitch", Result::ProfanityCheckFailed, 20},
        {"ShitHead", Result::ProfanityCheckFailed, 20, true},
        {"player", Result::Success, 20, true},
        {" Александровичъ ", Result::Success, 20},
        {"ShitHead", Result::ProfanityCheckFailed, 20},
        {"<b>x</b>", Result::Success, 10},
        {"山田太郎", Result::Success, 0},
        {"Rowan", Result::NotEnoughCoins, 0},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.name);
        const std::string before = Name();
        EXPECT_EQ(Rename(step.name, step.isFirstName), step.result);
        EXPECT_EQ(PlayFabManager::CoinBalance(), step.gems);
        EXPECT_EQ(Name(), step.result == Result::Success ? Trim(step.name) : before);
        EXPECT_TRUE(Shows(Name()));
    }
    Restart();
    LocalNetwork::SetCondition(Condition::Offline);
    Start();
    EXPECT_TRUE(WaitFor("山田太郎"));
    EXPECT_EQ(Rename("OldWitch"), Result::DeviceOffline);
    TakeErrors();
}

TEST_F(Profile, ARefusedFreeTryIsSpentButAPaidChangeThatFailsIsOwed) {
    StartAs({.gems = 20});
    EXPECT_EQ(Rename("ShitHead"), Result::ProfanityCheckFailed);
    EXPECT_FALSE(Profiles::FreeNameChangeAvailable());

    Profiles::ChangeName(
        "Rowan", [](Result) { ADD_FAILURE(); }, false);
    ASSERT_TRUE(WaitUntil(Profiles::FreeNameChangeAvailable, 1));
    RestartWithoutQuit();
    StartLoggedIn();
    EXPECT_EQ(Rename("Rowan"), Result::Success);
    EXPECT_EQ(PlayFabManager::CoinBalance(), 10);
    Wait(0.2);
    EXPECT_FALSE(Profiles::FreeNameChangeAvailable());
}

TEST_F(Profile, ASignInNamesOnlyAPlayerWithoutAName) {
    StartAs({});
    AuthorizationManager::Instance().UpdateAccountInfo({.FacebookInfo = UserFacebookInfo{}});
    for (const auto& [offered, adopted] : {std::pair("Al", "Al0"),
                                           {"Bartholomew Montague", "Bartholomew Mo"},
                                           {"நிலா Анна 🌸", "Анна"},
                                           {"நிலா", "Other"}}) {
        Profiles::SetCurrentPlayerProfile({});
        FacebookManager::OnLoginCompleted->Invoke({"1", offered, "", ""});
        Wait(0.1);
        FacebookManager::OnLoginCompleted->Invoke({"1", "Other Person", "Other", ""});
        Wait(0.1);
        EXPECT_EQ(Name(), adopted);
    }
    EXPECT_TRUE(Profiles::FreeNameChangeAvailable());
}

TEST_F(Profile, TheFirstVisitAsksForANameUntilOneIsTaken) {
    StartAs({});
    LoggedEvents events;
    EXPECT_FALSE(Profiles::CanShowNameOnBoarding(Profiles::OnBoardingPlace::tournamentUnlock));
    OpenProfile();
    ASSERT_TRUE(Shows("WHAT’S YOUR NAME?"));
    EXPECT_FALSE(CreateRandomNameDialog::Show({}));
    Enter("A_ !<>😀ந\u3164b");
    Confirm();
    ASSERT_TRUE(Shows("You name must be 3 - 14 characters long"));
    Tap("OK");
    Enter("ShitHead");
    Confirm();
    ASSERT_TRUE(Shows("The name contains sensitive content."));
    Confirm("OK");
    TapNamed("RandomButton");
    const std::string proposed = SceneObject::Find<TextField>()->Text();
    Confirm();
    EXPECT_EQ(Name(), proposed);
    EXPECT_EQ(events.Last("CreateNameOutcome")["createNameOutcome"], "generate");
    EXPECT_TRUE(Profiles::FreeNameChangeAvailable());

    GoBack();
    Wait(0.6);
    OpenProfile();
    EXPECT_TRUE(CanTap("GAMEPLAY"));
}

TEST_F(Profile, TheFirstNameDialogHoldsNobodyAndReportsOnce) {
    StartAs({});
    int reports = 0;
    CreateRandomNameDialog::Show([&] { ++reports; });
    LocalNetwork::SetCondition(Condition::Offline);
    Confirm();
    GoBack();
    Wait(0.7);
    EXPECT_EQ(reports, 1);
    EXPECT_FALSE(CreateRandomNameDialog::isOpen());

    LocalNetwork::SetCondition(Condition::Working);
    CreateRandomNameDialog::Show([&] { ++reports; });
    Enter("Player");
    Confirm();
    Confirm("OK");
    ASSERT_TRUE(Shows("CHANGE NAME"));
    EXPECT_EQ(reports, 1);
    GoBack();  // ends the editing
    GoBack();
    Wait(0.7);
    EXPECT_EQ(reports, 2);

    CreateRandomNameDialog::Show({});
    PlayFromLobby();
    EXPECT_FALSE(CreateRandomNameDialog::isOpen());
}

TEST_F(Profile, WhenTheCloudTakesNoNameATapLeadsOutOfTheFirstNameDialog) {
    StartAs({.flags = {kNamed}});
    const auto closeButton = [] {
        return SceneObject::Find<CreateRandomNameDialog>()->Object().FindChild("Holder/ScaleParent/Panel/CloseButton");
    };
    CreateRandomNameDialog::Show({});
    Wait(0.7);
    ASSERT_FALSE(closeButton()->ActiveSelf());
    LocalNetwork::SetCondition(services::CloudSession::kHost, Condition::Error);
    Confirm();
    TakeErrors();
    Confirm("OK");
    Tap(closeButton());
    EXPECT_FALSE(CreateRandomNameDialog::isOpen());
}

TEST_F(Profile, EnterConfirmsANameButSpendsNothingUnasked) {
    StartAs({.gems = 15, .flags = {Profiles::NAME_CHANGED_FREE_FLAG}});
    CreateRandomNameDialog::Show({});
    Wait(0.7);
    Tap(SceneObject::Find<TextField>()->Object());
    Type("Row");  // in the place of the suggestion
    Type("an");
    Press(Key::Enter);
    Wait(1.5);
    EXPECT_EQ(Name(), "Rowan");

    ChangeNameDialog::Show(false, {});
    Enter("Bramblewick");
    Press(Key::Enter);
    Press(Key::Enter);
    Wait(1.5);
    EXPECT_TRUE(Shows("YOUR NEW NAME"));
    EXPECT_EQ(PlayFabManager::CoinBalance(), 15);
}

TEST_F(Profile, ACancelledPaidChangeStaysAPaidOne) {
    StartAs({.gems = 15, .flags = {kNamed, Profiles::NAME_CHANGED_FREE_FLAG}});
    OpenProfile();
    TapNamed("EditName");
    Enter("Bramblewick");
    Confirm("10");
    Confirm("CANCEL");
    ASSERT_TRUE(Shows("CHANGE NAME"));
    Enter("Bramblewick the Third");
    Confirm("10");
    Confirm();
    EXPECT_EQ(std::ranges::count(Texts(), "Bramblewickthe"), 2);
    EXPECT_EQ(PlayFabManager::CoinBalance(), 5);

    // Too few gems lead through the store, and back, also from the larger one.
    TapNamed("EditName");
    Enter("Rowan");
    Confirm("10");
    Confirm();
    Wait(1);
    EXPECT_FALSE(Shows("CHANGE NAME") || SceneObject::Find<ActivityOverlay>());
    Tap("MORE");
    ASSERT_TRUE(WaitUntilGone("MORE"));
    Wait(1);
    EXPECT_FALSE(Shows("CHANGE NAME"));
    GoBack();
    EXPECT_TRUE(WaitFor("CHANGE NAME", 2));
}

TEST_F(Profile, WithoutACatalogAPaidChangeDoesNotLookFree) {
    PlayFabDataStore::SetDefaultCatalog({});
    StartAs({.flags = {kNamed, Profiles::NAME_CHANGED_FREE_FLAG}});
    ChangeNameDialog::Show(false, {});
    Wait(1);
    EXPECT_TRUE(Shows("10"));
    TakeErrors();
}

TEST_F(Profile, APortraitIsKeptOnlyOnceItIsAppliedAndThenShowsEverywhere) {
    StartAs({.flags = {kNamed}});
    OpenProfile();
    TapNamed("EditPortrait");
    TapNamed("Desert");
    GoBack();
    Wait(0.6);
    TapNamed("EditPortrait");
    TapNamed("Skunk");
    Tap("FRAME");
    TapNamed("RedBanner");
    LocalNetwork::SetCondition(services::CloudSession::kHost, Condition::Error);
    Confirm("APPLY");
    EXPECT_TRUE(Shows("Something went wrong. Please try again later."));
    EXPECT_EQ(Profiles::CurrentPlayerProfile().Portrait(), PlayerPortrait());
    TakeErrors();
    LocalNetwork::SetCondition(Condition::Working);
    Tap("OK");
    Confirm("APPLY");
    EXPECT_FALSE(Shows("APPLY"));
    EXPECT_EQ(LobbyPanel().AvatarBorder->sprite, Sprite("frame_banner"));
    EXPECT_TRUE(Profiles::CurrentPlayerProfile().IsNameDefault());

    Restart();
    StartLoggedIn();
    EXPECT_EQ(LobbyPanel().AvatarIcon->sprite, Sprite("avatar_skunk"));
    PlayFromLobby();
    EXPECT_EQ(Root().avatars[0], Sprite("avatar_skunk"));
}

TEST_F(Profile, TheTableShowsWhoeverHasSignedInAsTheLobbyDoes) {
    StartAs({.flags = {kNamed}});
    PlayFromLobby();
    const auto expectEverywhere = [](const testing::Matcher<std::string>& picture) {
        EXPECT_THAT(SceneObject::Find<GameScoreStateView>(Among::All)->Seat(0).Portrait().picture.sprite.Name(),
                    picture);
        EXPECT_THAT(RoundScreenView::RowOf(0).avatar.Name(), picture);
    };
    expectEverywhere("avatar_default");
    AuthorizationManager::Instance().LoginToFacebook({});
    Tap("Ada Fern");
    Wait(1);
    expectEverywhere(testing::HasSubstr("/ada/"));

    RestartWithoutQuit();
    StartLoggedIn();
    PlayFromLobby();
    expectEverywhere(testing::HasSubstr("/ada/"));
    PassThreeCards();
    AuthorizationManager::Instance().LogoutFacebook();
    Wait(1);
    expectEverywhere("avatar_default");
    Tap("OK");
    PlayRound();
    ASSERT_TRUE(WaitFor("CONTINUE"));
    std::vector<std::string> onBoard;
    for (const auto& image : SceneObject::Find<RoundEndStateView>()->Object().GetAllBelow<Image>())
        onBoard.push_back(image->sprite.Name());
    EXPECT_THAT(onBoard, testing::Contains("avatar_default"));
}

TEST_F(Profile, ItShowsTheAccountsNumbers) {
    StartAs({.level = 12,
             .league = 4,
             .medals = 2,
             .statistics = {{"TotalWinCount", 37},
                            {"TotalLoseCount", 27},
                            {"WinGamesInRowCount", 3},
                            {"WinGamesInRowMaxCount", 6},
                            {"TotalPlayRoundCount", 200},
                            {kRoundPointsStatistic, 1040},
                            {"TotalWinCountLeague_difficultyLevel04", 7},
                            {"TotalLossCountLeague_difficultyLevel04", 4},
                            {"TotalWinCountLeague_difficultyLevel02", 5},
                            {"TotalLossCountLeague_difficultyLevel02", 2},
                            {"tournamentPoints-Total", 1840},
                            {"tournamentGamesCount", 20},
                            {"crownPoints", 160}},
             .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}},
             .flags = {kNamed}});
    OpenProfile();
    EXPECT_THAT(Texts(), IsSupersetOf<std::string>({"Level 12", PlayFabManager::PlayFabId()}));
    std::string copied;
    Ombrix::SystemInfoManager::OnCopiedToClipboard->Add(this, [&](const std::string& text) { copied = text; });
    TapNamed("CopyId");
    EXPECT_EQ(copied, PlayFabManager::PlayFabId());
    Confirm("GAMEPLAY");
    EXPECT_THAT(Texts(), IsSupersetOf({"58%", "64", "37", "27", "3", "6", "5.20"}));
    Confirm("ACTIVITY");
    EXPECT_THAT(Texts(), IsSupersetOf({"160", "4/60", "1840", "92"}));
    EXPECT_FALSE(Shows("Daily goals completed"));
    Confirm("ACHIEVEMENTS");
    EXPECT_THAT(Texts(), IsSupersetOf({"11", "64%", "71%"}));
}

class ProfileOnAWeekend : public WithTournament<Profile> {
protected:
    static std::string AverageLeaderboardScore() {
        const auto dialog = PlayerProfileDialog::Show({});
        const auto panel = dialog->Object().GetBelow<PlayerProfileActivityStats>(Among::All);
        const std::string shown = panel->Object().GetAllBelow<Label>(Among::All).back()->Text();
        dialog->Object().Destroy();
        return shown;
    }
};

TEST_F(ProfileOnAWeekend, ALeaderboardEntersTheAverageWithItsPrizeAndOnce) {
    Clock::SetUtcNow(week::kFriday);
    StartAs({.level = 5,
             .statistics = {{"tournamentPoints-Total", 900}, {"tournamentCount", 3}},
             .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}},
             .flags = {kNamed}});
    FinishGameWorth(400);
    EXPECT_EQ(AverageLeaderboardScore(), "300");
    LocalNetwork::SetCondition("cloud", Condition::Offline);
    FinishGameWorth(100);
    EXPECT_EQ(AverageLeaderboardScore(), "300");

    RestartWithoutQuit();
    LocalNetwork::SetCondition("cloud", Condition::Offline);
    Start();
    Wait(5);
    EXPECT_EQ(AverageLeaderboardScore(), "-");
    LocalNetwork::SetCondition("cloud", Condition::Working);
    ASSERT_TRUE(WaitUntil([] { return Tournaments().PlayerScoreInTournmanet() == 500; }, 60));
    MoveClockTo(week::kMonday);
    ASSERT_TRUE(WaitUntil([] { return Tournaments().IsInFinishedTournament(); }));
    EXPECT_EQ(AverageLeaderboardScore(), "300");

    LocalNetwork::SetCondition("cloud", Condition::Offline);
    Tournaments().GetTournamentReward();
    Frames();
    EXPECT_EQ(AverageLeaderboardScore(), "350");
    RestartWithoutQuit();
    Start();
    ASSERT_TRUE(WaitUntil([] { return Tournaments().IsInFinishedTournament(); })) << "the cloud has yet to hear of it";
    EXPECT_EQ(AverageLeaderboardScore(), "350");
    TakeErrors();
}

TEST_F(Profile, ABeginnerHasNoRatesAndNoTournamentLinesAndAPlayedRoundCounts) {
    PrepareAccount({.flags = {kNamed}});
    StartLoggedIn();
    OpenProfile();
    Confirm("GAMEPLAY");
    EXPECT_EQ(std::ranges::count(Texts(), "-"), 2);
    Confirm("ACTIVITY");
    EXPECT_TRUE(Shows("Medals collected"));
    EXPECT_FALSE(Shows("Tournament points") || Shows("CROWNS"));

    GoBack();
    PlayFromLobby();
    PassThreeCards();
    PlayRound();
    Await("the round's statistics", [] { return PlayFabManager::GetStatistic("TotalPlayRoundCount") == 1; });
    EXPECT_GT(Game().GetPlayerTotalPoints()[0], 0);
    EXPECT_EQ(PlayFabManager::GetStatistic(kRoundPointsStatistic), Game().GetPlayerTotalPoints()[0]);
}

TEST_F(Profile, AChallengeThatComesAgainCountsAgain) {
    StartAs({.league = 11, .flags = {kNamed}});
    ChallengeManager& challenges = *ChallengeManager::Instance();
    const Challenge again = challenges.Challenges()->random.front().Copy();
    for (int i = 0; i < 3; ++i) {
        challenges.ActivateGeneratedChallenge(again);
        challenges.SetDebugChallengeComplete();
        challenges.Collect(challenges.ActiveChallenge());
    }
    RestartWithoutQuit();
    StartLoggedIn();
    OpenProfile();
    Confirm("ACTIVITY");
    EXPECT_EQ(ObjectWith("Challenges completed")->Parent()->GetAllBelow<Label>(Among::All).back()->Text(), "3");
}

TEST_F(Profile, DoubleTapsOpenOneDialogAndPayOnce) {
    StartAs({.gems = 30, .flags = {kNamed, Profiles::NAME_CHANGED_FREE_FLAG}});
    const auto twice = [&](Ref<SceneObject> object) {
        const Vec2 point = PointOn(object);
        TapAt(point);
        TapAt(point);
        Wait(0.8);
    };
    twice(LobbyPanel().Object());
    ASSERT_EQ(SceneObject::FindAll<PlayerProfileDialog>().size(), 1u);
    twice(SceneObject::FindNamed("EditName"));
    ASSERT_EQ(SceneObject::FindAll<ChangeNameDialog>().size(), 1u);
    Enter("Rowan");
    twice(ObjectWith("10"));
    ASSERT_EQ(SceneObject::FindAll<ChangeNameConfirmDialog>().size(), 1u);
    twice(ObjectWith("CONFIRM"));
    EXPECT_EQ(Profiles::CurrentPlayerProfile().Name(), "Rowan");
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20);
    EXPECT_TRUE(CanTap("GAMEPLAY"));
}

TEST_F(Profile, AConfigurationThatTheDataLacksSwitchesItOff) {
    SetVariable("playerProfileConfigId", "unknown");
    StartAs({});
    Tap(LobbyPanel().Object());
    EXPECT_FALSE(WaitFor("BASIC", 0.5));
    PlayFromLobby();
    EXPECT_EQ(Root().avatars[0], Sprite("avatar_fox"));
}

}  // namespace
