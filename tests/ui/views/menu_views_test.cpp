/*
 * Drives the pause, lobby and settings screens over a table that is dealt and waiting for the
 * player's move. The helpers post a group request on the bus and wait 1.5 seconds for the fades,
 * after which a test taps or presses back as a player would. Where requests have to meet in one
 * frame, or a click has to come during a fade, the request is posted directly, as that wait would
 * spoil it. The loading screen is tested on its own, without a table.
 */
#include "ui/dormant/menu_views.h"
#include "ui/dormant/pause_views.h"

#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "stage/table_stage.h"
#include "table/hearts_game_events.h"
#include "ui/views/pause_button_state_view.h"

namespace {

using Bus = Hearts::NotificationManager;
using Group = eUIViewGroup;

class MenuViewTest : public TableStage {
protected:
    MenuViewTest() {
        SitDown({.hands = {"2C 5H", "3C 6H", "4C 7H", "5C 8H"}});
        Await("my turn", IsTimeToPlay);
        Wait(1);
    }
    void Request(INotificationEvent<UITransitionEventArgs>& request, Group group, Group askedBy = Group::None) {
        Bus::PostEventNotification(request, this, {eUIView::Root, askedBy, group});
        Wait(1.5);
    }
    void Push(Group group, Group askedBy = Group::None) { Request(UIEvents::OnUIViewGroupPushRequest, group, askedBy); }
    void Remove(Group group) { Request(UIEvents::OnUIViewGroupRemoveRequest, group); }
    // Finds a button that has no text by its picture, and taps the button above that picture in
    // the hierarchy.
    void TapSymbol(std::string_view name) {
        for (const auto& image : SceneObject::FindAll<Image>())
            if (image->sprite == Sprite(name)) return Tap(image->Object().GetAbove<Button>()->Object());
        FAIL() << "no " << name;
    }
};

TEST_F(MenuViewTest, ThePauseButtonFollowsTheHudCheckAndTheNotch) {
    EXPECT_TRUE(Root().menuBtn->ActiveInHierarchy());
    // Ends on true, so that the button is there for the rest of the test.
    for (const bool shown : {false, true}) {
        Bus::PostEventNotification(HeartsGameEvents::OnHUDCheck, this, {true, shown});
        Wait(1);
        EXPECT_EQ(Root().menuBtn->ActiveInHierarchy(), shown);
    }

    const auto& sideChanged = (*SafeAreaController::inst)->actionTypeSafeArea;
    sideChanged.Invoke(TypeSafeArea::right);
    Wait(0.2);
    // The side changes again 0.2 seconds after the first change, and the button must still settle
    // at its width of 165.
    sideChanged.Invoke(TypeSafeArea::left);
    Wait(1.1);
    EXPECT_NEAR(Root().menuBtn->Size().x, 165, 0.01);

    TapSymbol("menu");
    EXPECT_TRUE(Root().mainMenuIsOpen);
    EXPECT_FALSE(Root().menuBtn->ActiveSelf());
}

TEST_F(MenuViewTest, ThePauseMenuHoldsTheGameUntilItLeavesInAnyWay) {
    // The button's turn comes again after the plain removal, so a hold that either way out leaves
    // wrong has a further round to show up in.
    for (const bool byItsButton : {true, false, true}) {
        Push(Group::Pause);
        EXPECT_TRUE(Game().IsPlayingAnimation());
        if (byItsButton) {
            Tap("RESUME");
        } else {
            Remove(Group::Pause);
        }
        EXPECT_TRUE(WaitUntil([] { return !Game().IsPlayingAnimation(); }, 2));
    }
}

TEST_F(MenuViewTest, APanelKeepsTheBackKeyFromTheTableUntilItHasLeft) {
    Push(Group::Pause);
    Wait(1.5);
    // The panel is fully in, so the back key must not open the main menu behind it.
    GoBack();
    EXPECT_FALSE(Root().mainMenuIsOpen);
    Tap("RESUME");
    Wait(1);
    GoBack();
    EXPECT_TRUE(WaitFor("FORFEIT", 1));
}

TEST_F(MenuViewTest, TheLastOfOppositeRequestsInOneFrameHolds) {
    const auto post = [this](auto& request, Group from, Group to) {
        Bus::PostEventNotification(request, this, {eUIView::Root, from, to});
    };
    // All five are posted before a frame passes. Pause and the continue window must still come and
    // go in turn, while the removal and push of the pause button must leave it there.
    post(UIEvents::OnUIViewGroupPushRequest, Group::None, Group::Pause);
    post(UIEvents::OnUIViewGroupAdvanceRequest, Group::Pause, Group::ContinueWindow);
    post(UIEvents::OnUIViewGroupRemoveRequest, Group::None, Group::ContinueWindow);
    post(UIEvents::OnUIViewGroupRemoveRequest, Group::None, Group::PauseButton);
    post(UIEvents::OnUIViewGroupPushRequest, Group::None, Group::PauseButton);
    for (const char* text : {"PAUSED", "CONTINUE"}) {
        EXPECT_TRUE(WaitFor(text, 2));
        EXPECT_TRUE(WaitUntilGone(text, 2));
    }
    Wait(1.5);
    EXPECT_FALSE(Game().IsPlayingAnimation());
    TapSymbol("menu");
    EXPECT_TRUE(Root().mainMenuIsOpen);
}

TEST_F(MenuViewTest, TheBackgroundAnswersOnlyWhileItIsAllTheWayIn) {
    int taps = 0;
    Bus::AddObserverToEvent(UIEvents::OnBackgroundButtonClicked, this, [&](Sender, const auto&) { ++taps; });
    Button& background = *SceneObject::Find<BackgroundStateView>(Among::All)->Object().GetBelow<Button>(Among::All);
    for (const int visit : {1, 2}) {
        Bus::PostEventNotification(UIEvents::OnUIViewGroupPushRequest, this,
                                   {eUIView::Root, Group::None, Group::Title});
        ASSERT_TRUE(WaitUntil([&] { return background.Object().ActiveInHierarchy(); }, 1));
        // The button is active but still fading in, so the first click must not count and the
        // second must. One tap per visit also shows that a new visit starts out closed.
        Wait(0.1);
        background.Click();
        Wait(1);
        background.Click();
        EXPECT_EQ(taps, visit);
        Remove(Group::Title);
    }
}

TEST_F(MenuViewTest, TheBarLeadsBackFromItsMenusToWhereItCameFrom) {
    Push(Group::NavBar, Group::GameEndScreen);
    TapSymbol("gear");
    Wait(1.5);
    for (const int muted : {1, 0}) {
        Tap("SOUNDS");
        // The default of -1 differs from both expected values, so a setting that was not stored
        // fails too.
        EXPECT_EQ(Preferences::GetInt("sfxMuted", -1), muted);
        Tap("MUSIC");
        EXPECT_EQ(Preferences::GetInt("musicMuted", -1), muted);
    }
    Tap("DONE");
    ASSERT_TRUE(WaitFor("PLAY", 3));
    EXPECT_EQ(SceneObject::Find<PlayStateView>()->CurrentViewGroup, Group::PostGameLobby);
    EXPECT_FALSE(Shows("Level 42"));

    Wait(1.5);
    TapSymbol("trophy_small");
    Wait(1.5);
    TapSymbol("star_full");
    EXPECT_TRUE(WaitFor("GardenAtDusk", 3));
}

TEST_F(MenuViewTest, OnlyThePlayButtonStartsAGameAndOnlyOnceItsScreenHasGone) {
    int games = 0;
    // The observer is added after the fixture's own game has begun, so that one isn't counted.
    Bus::AddObserverToEvent(HeartsGameEvents::OnGameInitialized, this, [&](Sender, const auto&) { ++games; });
    Push(Group::Lobby);
    EXPECT_TRUE(Shows("Level 42"));
    Remove(Group::Lobby);
    Push(Group::ContinueWindow);
    Tap("CONTINUE");
    Wait(1.5);
    Tap("PLAY");
    // Still 0 right after the tap: the game may start only when the screen has gone, for which the
    // 3 seconds leave time.
    EXPECT_EQ(games, 0);
    Wait(3);
    EXPECT_EQ(games, 1);
    EXPECT_FALSE(Shows("PLAY"));
    EXPECT_TRUE(Root().menuBtn->ActiveInHierarchy());
}

using LoadingScreenTest = EngineTest;

TEST_F(LoadingScreenTest, ReportsEachFadeWhenItIsOver) {
    LoadingScreenView& view = *Templates::Instantiate<LoadingScreenView>("Views/LoadingScreenView");
    for (int round = 0; round < 2; ++round) {
        view.FadeIn();
        Frames(3);
        // In the second round this also shows that FadeIn clears the flag that the first round
        // set.
        EXPECT_FALSE(view.FadeInFinished);
        EXPECT_TRUE(WaitUntil([&] { return view.FadeInFinished; }, 1));
        EXPECT_TRUE(GraphicAt({10, 10}));
        view.FadeOut();
        EXPECT_TRUE(WaitUntil([&] { return view.FadeOutFinished; }, 1));
        EXPECT_FALSE(GraphicAt({10, 10}));
    }
}

}  // namespace
