/*
 * Opens the menu over a running hand and checks that the game stands still behind it and where its
 * buttons lead: sound, forfeit, lobby, sign-in and challenges. SitDownInARound deals a fixed
 * position, and OpenMenu then waits until the menu can be used. Several tests aim at the moments
 * in between, such as a second press while the first is still being worked on. The last test
 * builds the presenter and its model by hand, without a table.
 */
#include "lobby/main_menu_window.h"

#include "backend/account_records.h"
#include "backend/authorization_manager.h"
#include "engine/ui/image.h"
#include "foundation/audio/sound_saver.h"
#include "foundation/core/notification_manager.h"
#include "lobby/resources_helper.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/activity_overlay.h"

namespace {

class MainMenuTest : public TableStage {
protected:
    void SitDownInARound() {
        // Three cards a hand mean that ten of thirteen tricks are over, which is why the tests see
        // trick 10. The first player holds 2C and leads. The 9 is looked for later as "9/50", and
        // round 2 tells this game apart from a new one, which begins at 1.
        SitDown({.hands = {"2C 5H 9D", "3C 6H 2D", "4C 7H 3D", "5C 8H 4D"}, .gameScores = {9, 8, 7, 2}, .round = 2});
        Await("my turn", IsTimeToPlay);
    }
    void OpenMenu() {
        Tap(Root().menuBtn);
        Await(
            "the menu", [this] { return CanTap("RESUME"); }, 2);
    }
    void AwaitNewGame() {
        PlayFromLobby();
        // The pass marks the beginning of a fresh game. Round 1 and four zeros then prove that
        // nothing of the old position was kept.
        Await("the pass", [this] { return IsTimeToPass(); });
        EXPECT_EQ(Game().CurrentRound(), 1);
        EXPECT_EQ(Game().GetPlayerGamePoints(), std::vector(4, 0));
        EXPECT_FALSE(Shows("RESUME"));
    }
};

TEST_F(MainMenuTest, HoldsTheGameUntilItIsClosed) {
    SitDownInARound();
    PlayCard("2C");
    OpenMenu();
    // Taken after 2C is on the table, so the others would play on if the menu did not hold them.
    // Five seconds later both the turn and the trick must be unchanged.
    const int turn = Game().CurrentPlayerIndex();
    Root().SetActiveMenuBtn(true);  // as a screen that enters behind it does
    Wait(5);
    EXPECT_EQ(Game().CurrentPlayerIndex(), turn);
    EXPECT_EQ(Game().CurrentTrick(), 10);

    Tap("RESUME");
    Await("my turn", IsTimeToPlay);
    EXPECT_EQ(Game().CurrentTrick(), 11);
    OpenMenu();
}

TEST_F(MainMenuTest, TheSoundButtonGoesRoundTheLevels) {
    SitDownInARound();
    OpenMenu();
    // The first tap gives 3, the next wraps round to 0. The stored level and the picture are
    // compared together, so they cannot drift apart.
    for (const unsigned level : {3, 0, 1, 2}) {
        Tap("SOUND");
        EXPECT_EQ(SoundManager::StoredVolumeLevel(), level);
        EXPECT_EQ(SceneObject::Find<MainMenuWindowView>()->soundImage->sprite, Sprite(Format("sound_{0}", level)));
    }
}

TEST_F(MainMenuTest, AForfeitIsAskedAboutAndReportedOnce) {
    int forfeits = 0;
    NotificationManager::AddObserver("GameForfeitedNotification", this, [&](const Notification&) { ++forfeits; });
    SitDownInARound();
    OpenMenu();
    Tap("FORFEIT");
    Wait(0.6);
    GoBack();
    EXPECT_TRUE(WaitUntilGone("FORFEIT?", 1));
    // Refusing closes the menu along with the question, so it has to be opened anew for the second
    // attempt.
    EXPECT_FALSE(Shows("RESUME"));
    EXPECT_EQ(forfeits, 0);

    OpenMenu();
    Tap("FORFEIT");
    Wait(0.6);
    // The question's own button bears the same label as the menu's, hence the same tap twice.
    Tap("FORFEIT");
    AwaitNewGame();
    EXPECT_EQ(forfeits, 1);
}

TEST_F(MainMenuTest, TheLobbyButtonKeepsTheGame) {
    SitDownInARound();
    OpenMenu();
    Tap("LOBBY");
    ASSERT_TRUE(WaitFor("9/50"));
    Tap("CONTINUE");
    Await("my turn", IsTimeToPlay);
    EXPECT_THAT(HandOf(0), testing::UnorderedElementsAre("2C", "5H", "9D"));
    EXPECT_FALSE(Shows("RESUME"));
    OpenMenu();
}

TEST_F(MainMenuTest, ASignInEndsWithoutTheSpinnerAndReportsOnlyAFailure) {
    using services::Condition;
    // The answer is what gets tapped in the sign-in window; null means that no window is expected.
    // Cancelling closes the menu silently, a failing service closes it and shows an error, and
    // being offline keeps the menu open beneath the error.
    const struct {
        Condition network;
        const char* answer;
        bool menuStays, errorShows;
    } cases[] = {{Condition::Working, "CANCEL", false, false},
                 {Condition::Error, "Ada Fern", false, true},
                 {Condition::Offline, nullptr, true, true}};
    SitDownInARound();
    for (const auto& each : cases) {
        services::LocalNetwork::SetCondition(each.answer ? "social" : "probe", each.network);
        OpenMenu();
        EXPECT_FALSE(Shows("APPLE SIGN IN"));
        Tap("FACEBOOK SIGN IN");
        if (each.answer) Tap(each.answer);
        Wait(1);
        // The bool becomes 0 or 1, so exactly one logged error is expected for the failing service
        // and none otherwise.
        EXPECT_EQ(TakeErrors().size(), each.network == Condition::Error);
        EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
        EXPECT_EQ(Root().mainMenuIsOpen, each.menuStays);
        EXPECT_EQ(bool(SceneObject::Find<ErrorCanvas>()), each.errorShows);
        // Clears away the menu or the error that this case left, so that the next one can open the
        // menu again.
        Root().ClosePopUpsModals();
        Wait(1);
    }
}

TEST_F(MainMenuTest, ItFollowsTheAccountAndAsksBeforeASignOutEvenOffline) {
    SitDownInARound();
    OpenMenu();
    EXPECT_FALSE(Shows("FACEBOOK SIGN OUT"));
    // The menu is already open, so its label must change on the spot for the next tap to find it.
    AuthorizationManager::Instance().UpdateAccountInfo({.FacebookInfo = UserFacebookInfo{"ann"}});
    services::LocalNetwork::SetCondition(services::Condition::Offline);
    Tap("FACEBOOK SIGN OUT");
    EXPECT_TRUE(WaitFor("SIGN OUT!", 1));
    Wait(0.6);
    Tap("CANCEL");
    EXPECT_TRUE(WaitUntilGone("RESUME", 1));
}

TEST_F(MainMenuTest, TheChallengesOpenOnlyIfTheMenuHasWaitedForThem) {
    SitDownInARound();
    int popups = 0;
    // Adding the bool counts beginnings and ignores endings. The counter runs through both passes;
    // the first must add nothing for the second to end at 1.
    PopupManager::OnPopupActive->Add(this, [&](bool begins) { popups += begins; });
    for (const bool waits : {false, true}) {
        OpenMenu();
        const Ref<MainMenuWindowView> view = SceneObject::Find<MainMenuWindowView>();
        // Both handlers are invoked directly, so no frame passes between the request and the
        // closing. The request must then be dropped.
        view->GetBtnChallenges()->onClick.Invoke();
        if (!waits) view->closeButton->onClick.Invoke();
        Wait(1);
        EXPECT_EQ(popups, waits ? 1 : 0);
        EXPECT_EQ(bool(Shows("CHALLENGE")), waits);
        if (waits) GoBack();
        EXPECT_FALSE(Root().mainMenuIsOpen);
    }
}

TEST_F(MainMenuTest, WhileTheChallengesAreOnTheirWayNothingElseIsAsked) {
    SitDownInARound();
    OpenMenu();
    const Vec2 forfeit = *TapPoint("FORFEIT");
    // A slow answer stretches the time between the tap and the dialog, and the tap on FORFEIT
    // falls into that gap. Its point is taken beforehand, while the button is certain to be found.
    services::LocalNetwork::SetCondition("probe", services::Condition::Slow);
    Tap("CHALLENGES");
    TapAt(forfeit);
    ASSERT_TRUE(WaitFor("CHALLENGE"));
    EXPECT_FALSE(Shows("FORFEIT?"));
}

TEST_F(MainMenuTest, AwayFromTheTableItShowsInformationAndTellsOfItsClosing) {
    int closings = 0;
    // Has to come before GetSoundData below, which fills the model from it.
    SoundSaver::Initialize(ResourcesHelper::soundList());
    auto model = std::make_shared<MainMenuWindowModel>();
    model->soundData = SoundSaver::GetSoundData();
    model->parent = Spawn<Canvas>().Object();
    model->typeWindowInfoModel = "idWindowInfo";
    model->CloseCallback = [&] { ++closings; };
    MainMenuWindowPresenter menu("", "");
    menu.Setup(model, Templates::Instantiate<MainMenuWindowView>("idWindowMainMenuViewLobbyPrefab"));

    // The text is given in mixed case and appears in capitals, the accented letter included.
    menu.ShowInfoWindow("Bientôt");
    EXPECT_TRUE(WaitFor("BIENTÔT", 1));
    Tap("OK");
    EXPECT_FALSE(Shows("BIENTÔT"));
    Tap("CLOSE");
    // The button has already closed the menu. A second closing must not run the callback again.
    menu.CloseMenu();
    EXPECT_FALSE(menu.IsViewExist());
    EXPECT_EQ(closings, 1);
}

}  // namespace
