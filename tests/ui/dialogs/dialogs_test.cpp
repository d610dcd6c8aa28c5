/*
 * Checks how dialogs share the screen, the touches and the back key: which one answers, which
 * handlers run and what is left afterwards. The handlers only write a word into a shared list, and
 * each test compares that list with the order it expects. The fixture puts an action for the
 * screen underneath, so the word "screen" shows that no dialog took the key. Time matters
 * throughout, because the back key ignores presses that follow too closely and dialogs open and
 * close with an animation. Small dialogs built here cover what the ready-made ones don't: ending
 * without a handler, being kept for reuse and having an animator of their own.
 */
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/core/window_manager.h"
#include "services/local_network.h"
#include "stage/stage.h"
#include "table/game_hearts_manager.h"
#include "table/splash_load_screen.h"
#include "ui/dialogs/base_window_view.h"
#include "ui/dialogs/choice_dialogs.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/dialogs/unlock_dialog.h"
#include "ui/dormant/delete_canvas.h"
#include "ui/dormant/dismiss_canvas_on_exit_animation_behavior.h"
#include "ui/house/house.h"
#include "ui/widgets/activity_overlay.h"
#include "ui/widgets/android_back_button.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Notes = std::vector<std::string>;

constexpr const char* kQuitQuestion = "Are you sure you want to quit Hearts?";

class DialogTest : public Stage {
protected:
    // The lowest action for the back key. It is set before each test, so every dialog opened later
    // lies above it.
    DialogTest() { AndroidBackButton::Instance().SetActionClickBack(Note("screen"), false); }

    // The word is copied into the callback, which runs long after this call. The callback also
    // writes to the fixture, so it must not outlive the test.
    Callback Note(std::string what) {
        return [this, what] { notes.push_back(what); };
    }
    // The three callbacks are the two answers and the end of the dialog. An answer is heard as its
    // own word followed by "closed".
    void AskToQuit() { ConfirmationCanvas::ShowConfirmationCloseAppDialog(Note("ok"), Note("cancel"), Note("closed")); }
    // The pause outlasts the half second in which the key ignores a further press. GoBack() alone
    // is used where just that is tested.
    void Back() {
        Wait(0.55);
        GoBack();
    }
    // The point is found once, so the second tap lands on the same spot even if the button is gone
    // or another dialog covers it.
    void DoubleTap(std::string_view text, double gap) {
        Wait(0.5);
        const Vec2 point = CentreOf(*ObjectWith(text));
        TapAt(point);
        Wait(gap);
        TapAt(point);
    }
    // Lets animations finish, then hands over the words and empties the list, so that each call
    // reports only what happened since the last.
    Notes Settled() {
        Wait(0.6);
        return std::exchange(notes, {});
    }
    static std::size_t OpenDialogs() { return SceneObject::FindAll<PresentableCanvas>().size(); }

    Notes notes;
};

// The key asks first and doesn't quit. After "CANCEL" it must be able to ask again, and only "OK"
// asks the program to end.
TEST_F(DialogTest, TheQuitQuestionTakesBothAnswers) {
    AndroidBackButton::Instance().SetActionClickBack(
        [] { ConfirmationCanvas::ShowConfirmationCloseAppDialog(AndroidBackButton::FullExit, {}, {}); }, false);
    Back();
    ASSERT_TRUE(WaitFor(kQuitQuestion));
    Tap("CANCEL");
    ASSERT_TRUE(WaitUntilGone(kQuitQuestion));
    EXPECT_FALSE(Program::WantsToQuit());
    Back();
    Tap("OK");
    EXPECT_TRUE(Program::WantsToQuit());
}

TEST_F(DialogTest, TheBackKeyReturnsToTheScreenAfterEveryWayOfClosing) {
    // The back key counts as "CANCEL", while closing or dismissing from code gives no answer and
    // only ends the dialog. Destroying the object runs no handler at all.
    const std::pair<Callback, Notes> ways[] = {
        {[&] { Tap("OK"); }, {"ok", "closed"}},
        {[&] { Tap("CANCEL"); }, {"cancel", "closed"}},
        {[&] { Back(); }, {"cancel", "closed"}},
        {[] { SceneObject::Find<PresentableCanvas>()->CloseDialog(); }, {"closed"}},
        {[] { SceneObject::Find<PresentableCanvas>()->Dismiss(); }, {"closed"}},
        {[] { SceneObject::Find<PresentableCanvas>()->Object().Destroy(); }, {}},
    };
    for (const auto& [close, heard] : ways) {
        AskToQuit();
        close();
        EXPECT_EQ(Settled(), heard);
        EXPECT_EQ(OpenDialogs(), 0);
        // However the dialog ended, the next press must reach the screen. A way that left its
        // claim on the key behind would swallow the press here.
        Back();
        EXPECT_THAT(Settled(), ElementsAre("screen"));
    }
}

// The pile from below is question, middle, success and error. The middle one is dismissed first
// and must leave no gap: the four presses then reach error, success, the question and the screen.
TEST_F(DialogTest, TheBackKeyClosesAPileFromTheTopEvenIfOneInTheMiddleWentFirst) {
    AskToQuit();
    InfoDialog::Show("Middle", Note("middle"));
    SuccessfulCanvas::ShowSuccessfulAppleLogin(Note("success"));
    ErrorCanvas::Show("Top", Note("error"));
    SceneObject::Find<InfoDialog>()->Dismiss();
    for (int press = 0; press < 4; ++press) Back();
    EXPECT_THAT(Settled(), ElementsAre("middle", "error", "success", "cancel", "closed", "screen"));
}

TEST_F(DialogTest, AWindowThatSavesTheLastActionHasTheKeyBeforeOlderDialogs) {
    AskToQuit();
    // With true the action in force is saved, and SetLast() brings it back. The presses are heard
    // as the window, then the question, then the screen.
    AndroidBackButton::Instance().SetActionClickBack(Note("window"), true);
    Back();
    AndroidBackButton::Instance().SetLast();
    Back();
    Back();
    EXPECT_THAT(Settled(), ElementsAre("window", "cancel", "closed", "screen"));
}

// The first press counts. The second comes 0.2 later and is ignored; the third comes 0.55 after
// the first and counts again. Game time stands still throughout, so the half second has to be
// measured by another clock.
TEST_F(DialogTest, TheBackKeyIsDeafForHalfASecondAlsoWhileGameTimeStands) {
    Clock::SetTimeScale(0);
    Back();
    Wait(0.2);
    GoBack();
    EXPECT_EQ(notes.size(), 1);
    Wait(0.35);
    GoBack();
    EXPECT_EQ(notes.size(), 2);
}

// The question outlives the change of scene, while the information dialog goes with its scene and
// must not keep the key.
TEST_F(DialogTest, ADialogSurvivesASceneChangeAndKeepsTheKey) {
    const Scene next("Next", [](SceneObject&) {});
    AskToQuit();
    InfoDialog::Show("Goes with its scene");
    Scenes::Load("Next");
    Frames();
    // The new screen asks for the key after the dialog did, and still has to wait until the dialog
    // is closed.
    AndroidBackButton::Instance().SetActionClickBack(Note("next screen"), false);
    EXPECT_TRUE(WaitFor(kQuitQuestion));
    EXPECT_EQ(OpenDialogs(), 1);
    Back();
    Back();
    EXPECT_THAT(Settled(), ElementsAre("cancel", "closed", "next screen"));
}

TEST_F(DialogTest, OneFromTheSplashScreenIsStillOnTopAtTheTable) {
    Preferences::SetInt("isTutorialGame", 1);  // the guided game has no menu
    Start();
    AskToQuit();
    // The splash screen has to be gone as well, not only the table there, before it makes sense to
    // ask what can be tapped.
    ASSERT_TRUE(WaitUntil([] { return GameHeartsManager::Instance() && !*SplashLoadScreen::inst; }));
    Wait(1.5);
    EXPECT_TRUE(CanTap("CANCEL"));
    // No pause is needed, since nothing has pressed the key so far. This press belongs to the
    // dialog and must not open the menu below it; the next one does.
    GoBack();
    EXPECT_THAT(Settled(), ElementsAre("cancel", "closed"));
    EXPECT_FALSE(GameHeartsManager::Instance()->mainMenuIsOpen);
    Back();
    EXPECT_TRUE(GameHeartsManager::Instance()->mainMenuIsOpen);
}

TEST_F(DialogTest, OnlyTheFirstAnswerCounts) {
    // One pair of taps without a pause and one with the second tap during the closing animation.
    // Neither may run a handler twice.
    for (const double gap : {0.0, 0.1}) {
        AskToQuit();
        DoubleTap("OK", gap);
        EXPECT_THAT(Settled(), ElementsAre("ok", "closed"));
    }
    AskToQuit();
    Wait(0.6);
    Tap("OK");
    // The key comes right after the tap, while the dialog is still closing. It must not add a
    // "cancel" to an answer that has been given.
    GoBack();
    EXPECT_THAT(Settled(), ElementsAre("ok", "closed"));
}

// The first tap opens the question from the handler of "LOAD", and the second lands on the same
// spot 0.15 later. A new dialog must not take that as its answer.
TEST_F(DialogTest, ADoubleTapDoesNotAnswerTheDialogThatItOpens) {
    ConfirmationCanvas::ShowConfirmationLoadAccData([&] { AskToQuit(); }, {}, {});
    DoubleTap("LOAD", 0.15);
    EXPECT_THAT(Settled(), IsEmpty());
    EXPECT_TRUE(Shows(kQuitQuestion));
}

TEST_F(DialogTest, HandlersThatThrowOrDismissAgainStillEndTheDialog) {
    const auto fail = [] { throw std::runtime_error("torn"); };
    // The handler of the answer and the one of the end both throw. Two errors show that the first
    // didn't keep the second from running.
    ConfirmationCanvas::ShowConfirmationForfeitDialog(fail, {}, fail);
    Tap("FORFEIT");
    Settled();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("torn"), HasSubstr("torn")));

    // The handler dismisses the dialog that is just ending. It must run once and not call itself
    // through that.
    InfoDialog::ShowPurchaseInProgress([&] {
        notes.push_back("once");
        SceneObject::Find<InfoDialog>()->Dismiss();
    });
    EXPECT_TRUE(WaitFor("Your transaction is processing. Please check back later"));
    Tap("OK");
    EXPECT_THAT(Settled(), ElementsAre("once"));
    EXPECT_EQ(OpenDialogs(), 0);
}

// An activity overlay covers the question, and an error opened later covers the overlay. When both
// are gone the question can be answered again.
TEST_F(DialogTest, WhatOpenedLastCoversTheRest) {
    AskToQuit();
    const auto overlay = ActivityOverlay::Show();
    Wait(0.75);
    EXPECT_FALSE(CanTap("CANCEL"));
    EXPECT_NEAR(overlay->spinnerRectTransform->Angle(), -90, 3);
    ErrorCanvas::ShowSynchronizeFail(Note("error"));
    Tap("OK");
    EXPECT_THAT(Settled(), ElementsAre("error"));
    overlay->Dismiss();
    EXPECT_TRUE(CanTap("CANCEL"));
}

TEST_F(DialogTest, ASpinnerTakesTheTouchesAtOnceButShowsOnlyWhenTheWaitGrowsLong) {
    AskToQuit();
    Wait(0.5);
    const auto overlay = ActivityOverlay::Show();
    // True if anything below this overlay is drawn with some opacity. The opacity on screen and
    // that of the colour are multiplied, so either of them at 0 hides the graphic.
    const auto isSeen = [&] {
        return std::ranges::any_of(ShownGraphics(), [&](const Shown& shown) {
            return shown.graphic->Object().GetAbove<ActivityOverlay>() == overlay &&
                   shown.alpha * shown.graphic->color.a > 0;
        });
    };
    // After 0.2 the overlay blocks touches but can't be seen; at 0.6 in all it must be visible. A
    // short wait therefore doesn't flicker.
    Wait(0.2);
    EXPECT_FALSE(CanTap("CANCEL"));
    EXPECT_FALSE(isSeen());
    Wait(0.4);
    EXPECT_TRUE(isSeen());
}

TEST_F(DialogTest, AnErrorHidesThePlayButtonUntilJustBeforeItsHandler) {
    StartAs({});
    ASSERT_TRUE(WaitUntil([&] { return CanTap("PLAY"); }));
    const Ref<CanvasGroup> play = ObjectWith("PLAY")->GetAbove<CanvasGroup>();
    // The handler notes whether the group of the play button takes touches at that moment. "shown"
    // means that the button came back before the handler ran.
    ErrorCanvas::ShowOfflineConnection([&] { notes.push_back(play->takesTouches ? "shown" : "hidden"); });
    EXPECT_TRUE(WaitUntilGone("PLAY", 1));
    Tap("OK");
    EXPECT_THAT(Settled(), ElementsAre("shown"));
}

// Both "NO" and the back key lead from the confirmation back to the first question without a
// report. Only "RESET" followed by "YES" reports, and it does so once.
TEST_F(DialogTest, AResetMustBeConfirmed) {
    std::vector<bool> reports;
    ResetDialog::Show([&](bool reset) { reports.push_back(reset); });
    Tap("RESET");
    Tap("NO");
    Tap("RESET");
    Back();
    Settled();
    EXPECT_THAT(reports, IsEmpty());
    // This dialog wants a decision, so closing it from code without one is a logic error and
    // throws.
    EXPECT_THROW(SceneObject::Find<ResetDialog>()->CloseDialog(), std::logic_error);
    Tap("RESET");
    Tap("YES");
    EXPECT_THAT(reports, ElementsAre(true));
    EXPECT_EQ(OpenDialogs(), 0);
}

// A cancelled sign-in and a failed one both leave the dialog open and unreported. Only the
// successful one ends it, with false, because nothing is to be reset.
TEST_F(DialogTest, TheResetDialogStaysUntilASignInSucceeds) {
    std::vector<bool> reports;
    ResetDialog::Show([&](bool reset) { reports.push_back(reset); });

    DoubleTap("TRY AGAIN", 0.1);
    Tap("CANCEL");
    Wait(0.6);
    ASSERT_EQ(OpenDialogs(), 1);
    services::LocalNetwork::SetCondition(services::Condition::Error);
    Tap("TRY AGAIN");
    Tap("Ada Fern");
    EXPECT_TRUE(WaitFor("HTTP 500"));
    EXPECT_EQ(TakeErrors().size(), 1);
    Tap("OK");
    services::LocalNetwork::SetCondition(services::Condition::Working);
    Tap("TRY AGAIN");
    // Opening the choice of accounts isn't enough; the report has to wait until one is picked.
    EXPECT_THAT(reports, IsEmpty());
    Tap("Ada Fern");
    Wait(0.6);
    EXPECT_THAT(reports, ElementsAre(false));
    EXPECT_EQ(OpenDialogs(), 0);
}

TEST_F(DialogTest, TheReviewDialogReportsOneResultUnlessItIsBackedOutOf) {
    using enum ReviewMeCanvas::ReviewResult;
    // Turns the result into its number, so that it fits into the same list as the hint and their
    // order can be compared.
    const auto report = [&](ReviewMeCanvas::ReviewResult result) { notes.push_back(std::to_string(int(result))); };
    NotificationManager::AddObserver("CheckHint", [&](const Notification&) { notes.push_back("hint"); });
    for (const auto& [mood, answer, result] : {std::tuple{"YES!", "SURE", Now},
                                               {"YES!", "LATER", Later},
                                               {"NOT REALLY", "SURE", Survey},
                                               {"NOT REALLY", "NO THANKS", DeclinedSurvey}}) {
        ReviewMeCanvas::Show(report);
        // The second tap falls on the question that the first one opens and must not answer it, so
        // nothing is reported yet.
        DoubleTap(mood, 0.1);
        EXPECT_THAT(Settled(), IsEmpty());
        DoubleTap(answer, 0);
        EXPECT_THAT(Settled(), ElementsAre(std::to_string(int(result)), "hint"));
    }
    // The first press closes the dialog and leaves neither a result nor a hint. The second already
    // belongs to the screen.
    ReviewMeCanvas::Show(report);
    Back();
    Back();
    EXPECT_THAT(Settled(), ElementsAre("screen"));
}

TEST_F(DialogTest, EveryFeatureIsUnlockedAsItIsAnnouncedAndTheHandlerAlwaysRuns) {
    // Stands in for the real manager and only remembers the last type. It is registered by its
    // address, so it has to live until the last dialog of this test has opened.
    struct : UnlockManager {
        void UnlockItemByUnlockType(UnlockType type) override { unlocked = type; }
        UnlockType unlocked{};
    } manager;
    ProviderManager::RegisterManager<IUnlockManager>(&manager);
    for (const UnlockType type : {UnlockType::DailyGoal, UnlockType::ReDeal, UnlockType::PointBlocker}) {
        UnlockDialog::Show(type, Note("closed"));
        // Checked before any tap: the feature is unlocked when the dialog opens, not when it is
        // closed.
        EXPECT_EQ(manager.unlocked, type);
        EXPECT_TRUE(SceneObject::Find<UnlockDialog>() &&
                    Templates::Has(SceneObject::Find<UnlockDialog>()->unlockItemTemplate));
        Tap("GREAT!");
        EXPECT_THAT(Settled(), ElementsAre("closed"));
    }
    UnlockDialog::Show(true, Note("skipped"));
    UnlockDialog::Show(UnlockType::None, Note("no row"));
    // The dialog for None has nothing to show, and its handler is heard before the one that was
    // asked for first. Both run without a tap.
    EXPECT_THAT(Settled(), ElementsAre("no row", "skipped"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no row for None")));
}

// Closing only starts the animation. What happens at its end is up to whoever builds the dialog.
class BareDialog : public PresentableCanvas {
public:
    void CloseDialog() override { AnimateOut(); }
};

void BuildBareDialog(SceneObject& root) {
    root.Add<BareDialog>();
    // DeleteCanvas sits on the state that follows the closing animation and removes the object
    // there without dismissing it, so the completion handler stays silent.
    house::DialogPanel(root, {900, 400}, {.endEvent = ""}).Motion().State("Dismissed").Add<DeleteCanvas>();
}

// A dialog that stays in the scene. Dismiss() is replaced by a counter, so the end of the closing
// animation removes nothing and AnimateIn() can open it again.
class KeptDialog : public PresentableCanvas {
public:
    static void Build(SceneObject& root) {
        auto& dialog = root.Add<KeptDialog>();
        house::DialogPanel panel(root, {900, 400}, {.startsClosed = true});
        panel.Buttons().Secondary("LATER").onClick.Add(&dialog, &KeptDialog::CloseDialog);
        // The dialog takes the back key while it is built, although it starts closed. The key may
        // reach it only while it is open, as the test below checks.
        dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });
    }
    using PresentableCanvas::AnimateIn;
    void CloseDialog() override { AnimateOut(); }
    void Dismiss() override { ++closings; }

    int closings = 0;
};

TEST_F(DialogTest, AKeptOneOpensAndClosesAgainAndAgain) {
    KeptDialog& dialog = *SceneObject::Build("Kept", nullptr, KeptDialog::Build).Get<KeptDialog>();
    // It is closed already, so this must do nothing. If it counted, there would be four closings
    // at the end of the loop and not three.
    dialog.CloseDialog();
    const Callback ways[] = {[&] { Tap("LATER"); }, [&] { Back(); }, [&] { dialog.CloseDialog(); }};
    for (const Callback& close : ways) {
        // While the dialog is closed the key goes to the screen, and nothing of the dialog may lie
        // in the middle to catch touches.
        Back();
        EXPECT_THAT(Settled(), ElementsAre("screen"));
        EXPECT_FALSE(GraphicAt(Screen::Size() / 2));
        dialog.AnimateIn();
        // Each opening needs a new wait. It has to last while the dialog is open and end with this
        // closing, though the object lives on.
        const auto wait = dialog.Ended();
        Settled();
        EXPECT_TRUE(wait->KeepWaiting());
        close();
        EXPECT_THAT(Settled(), IsEmpty());
        EXPECT_FALSE(wait->KeepWaiting());
    }
    EXPECT_EQ(dialog.closings, 3);

    // The dialog is opened again at once or four frames into its closing. The opening has to win:
    // the buttons work, and the interrupted closing isn't counted.
    for (const int framesOfClosing : {0, 4}) {
        dialog.AnimateIn();
        Settled();
        dialog.CloseDialog();
        Frames(framesOfClosing);
        dialog.AnimateIn();
        Settled();
        EXPECT_TRUE(CanTap("LATER"));
        EXPECT_EQ(dialog.closings, 3);
    }
}

TEST_F(DialogTest, AWaitEndsWithItsDialogButOnlyADismissalRunsTheHandler) {
    const Scene next("Next", [](SceneObject&) {});
    // Three ends of the same dialog: by its button, by destroying the object and by a change of
    // scene. Only the button runs the handler, but each must end the wait, or whoever waits would
    // hang.
    const std::pair<std::function<void(InfoDialog&)>, Notes> ways[] = {
        {[&](InfoDialog&) { Tap("OK"); }, {"closed"}},
        {[](InfoDialog& dialog) { dialog.Object().Destroy(); }, {}},
        {[](InfoDialog&) { Scenes::Load("Next"); }, {}},
    };
    for (const auto& [end, heard] : ways) {
        InfoDialog::Show("News", Note("closed"));
        InfoDialog& dialog = *SceneObject::Find<InfoDialog>();
        const auto wait = dialog.Ended();
        Settled();
        EXPECT_TRUE(wait->KeepWaiting());
        end(dialog);
        EXPECT_EQ(Settled(), heard);
        EXPECT_FALSE(wait->KeepWaiting());
    }
}

TEST_F(DialogTest, EverythingModalKeepsTheBackKeyAndDoesNotAnswerItWhileOpening) {
    using house::ModalKind;
    SceneObject& screen = house::MakeScreen(SceneObject::Create("Screen")).Object();
    // Builds a modal whose answer to the key is a word in the list. A window also has to be opened
    // in the middle of the screen; a dialog does that by itself.
    const auto build = [&](ModalKind kind) -> SceneObject& {
        return SceneObject::Build("Modal", nullptr, [&](SceneObject& root) {
            house::ModalScreen(root, {kind});
            Modal::Of(root).TakeBackKey(Note("answered"));
            if (kind == ModalKind::Window) BaseWindowView::OpenInCenter(root, screen);
        });
    };
    // The first three keep the key without answering it, so both presses vanish. The last two
    // answer, but only once they are open.
    const std::pair<Callback, Notes> things[] = {
        {[] { UnlockDialog::Show(false); }, {}},
        {[] { ActivityOverlay::Show(); }, {}},
        {[] { SplashLoadScreen::Show(); }, {}},
        {[&] { build(ModalKind::Dialog); }, {"answered"}},
        {[&] { build(ModalKind::Window); }, {"answered"}},
    };
    // Keeps the last press more than half a second back, as Settled() does later in the loop. The
    // silence after open() then comes from the opening and not from the deaf half second.
    Wait(0.6);
    for (const auto& [open, heard] : things) {
        open();
        GoBack();
        EXPECT_THAT(Settled(), IsEmpty());
        Back();
        EXPECT_EQ(Settled(), heard);
        // Those that don't answer the key would stay for ever, so each is removed by hand. The
        // next press must then reach the screen.
        SceneObject::Find<Modal>()->Object().Destroy();
        Back();
        EXPECT_THAT(Settled(), ElementsAre("screen"));
    }
}

// The board claims the key after the dialog opened. The presses are still heard as the dialog
// first and the board second.
TEST_F(DialogTest, AScreenThatClaimsTheKeyLaterStaysUnderTheDialog) {
    AskToQuit();
    AndroidBackButton::Instance().Claim(house::MakeScreen(SceneObject::Create("Board"), 5), Note("board"));
    Back();
    Back();
    EXPECT_THAT(Settled(), ElementsAre("cancel", "closed", "board"));
}

TEST_F(DialogTest, AnErrorOfAnyLengthStaysInItsDialogAndIsShownAsItIs) {
    SetWindow(k4By3);
    for (const std::size_t length : {60, 350, 2000}) {
        // Begins with what looks like markup, which must appear as plain characters. Taken as
        // markup, it would blow up the letters and the text would no longer be found as written.
        std::string text = "<size=400><b>Refused:";
        while (text.size() < length) text += " the answer was not understood";
        ErrorCanvas::Show(text);
        Settled();
        ASSERT_TRUE(Shows(text));
        const Ref<SceneObject> label = ObjectWith(text);
        // One unit of tolerance for rounding. The text has to fit its label, and the label has to
        // stay above the button and below the middle of the heading, also at 2000 characters.
        EXPECT_LE(label->Get<Label>()->TextBounds().Height(), label->Size().y + 1);
        EXPECT_GT(label->WorldBounds().min.y, ObjectWith("OK")->WorldBounds().max.y);
        EXPECT_LT(label->WorldBounds().max.y, ObjectWith("OH DEAR!")->WorldBounds().Centre().y);
        Tap("OK");
        Settled();
    }
}

TEST_F(DialogTest, OneFoundByItsClassNameCanEndWithoutItsHandler) {
    // Nothing is registered under the name yet, so the result is empty. The template below uses
    // the folder and the name of the class, which is how the same call then finds it.
    EXPECT_FALSE(PresentableCanvas::LoadTemplate<BareDialog>());
    const Template bare("Prefabs/Dialogs/BareDialog", BuildBareDialog);
    const auto dialog = PresentableCanvas::LoadTemplate<BareDialog>();
    dialog->completionHandler = Note("closed");
    dialog->CloseDialog();
    EXPECT_THAT(Settled(), IsEmpty());
    // The reference turns false when the object is gone, so the dialog has ended even though its
    // handler was not heard.
    EXPECT_FALSE(dialog);
}

TEST_F(DialogTest, OneWithAnAnimatorOfItsOwnIsDismissedWhenItsClosingIsOver) {
    const Template own("OwnDialog", [](SceneObject& root) {
        house::MakeScreen(root);
        root.Add<BareDialog>();
        SceneObject& panel = root.AddChild("Panel");
        auto& animator = panel.Add<Animator>();
        // The closing takes one second, from full size to 0. The behaviour is tied to leaving this
        // state and dismisses the dialog there, so "Closed" has to follow or there would be no
        // exit.
        animator.AddState("Closing", Clip().Scale(panel, {{0, 1}, {1, 0}}))
            .Then("Closed")
            .Add<DismissCanvasOnExitAnimationBehavior>();
        animator.AddState("Closed");
    });
    const auto dialog = PresentableCanvas::LoadTemplate<BareDialog>("OwnDialog");
    dialog->completionHandler = Note("closed");
    // At 0.6 seconds the animation still runs and nothing may be heard. The second call ends at
    // 1.2, past the full second, and finds the dismissal.
    EXPECT_THAT(Settled(), IsEmpty());
    EXPECT_THAT(Settled(), ElementsAre("closed"));
    EXPECT_FALSE(dialog);
}

// Asks for templates by id and by path, with the right and the wrong component, and counts the
// warnings that loading by path leaves in the log.
TEST_F(DialogTest, TheRegistryWarnsOnceOfAPathAndLeavesNothingOfAFailure) {
    const Template bare("Prefabs/Bare", BuildBareDialog);
    const auto warnings = [&] {
        return std::ranges::count_if(Logged(), [](auto& line) { return line.starts_with("Dynamically loading"); });
    };
    // An id with the wrong type gives nothing, and no warning either, as no path was involved.
    EXPECT_FALSE(TemplateRegistry::GetNewObjectByType<InfoDialog>("idErrorCanvas"));
    EXPECT_EQ(warnings(), 0);
    EXPECT_FALSE(TemplateRegistry::GetNewObjectByType<InfoDialog>("Prefabs/Bare"));
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("Failed to load Prefabs/Bare with the expected component: InfoDialog")));
    // The object built for the failed request must be gone again, since it carries a dialog that
    // would be counted here.
    EXPECT_EQ(OpenDialogs(), 0);
    for (int call = 0; call < 2; ++call) EXPECT_TRUE(TemplateRegistry::GetNewObjectByType<BareDialog>("Prefabs/Bare"));
    // The path was asked for three times, once in vain and twice with success, and that may leave
    // two warnings only.
    EXPECT_EQ(warnings(), 2);
}

TEST_F(DialogTest, AWindowWaitsBelowTheScreenAndOpensInTheMiddle) {
    SceneObject& screen = house::MakeScreen(SceneObject::Create("Screen")).Object();
    auto& window = Spawn<BaseWindowView>();
    auto& panel = window.Object().AddChild("Panel").Add<CanvasGroup>();
    window.Object().SetActive(false);

    // Gives the window the size of the screen and moves its panel 3000 below the middle, so that
    // opening can bring it up from there.
    window.SetupBeforeShow(screen);
    EXPECT_EQ(window.Object().Size(), screen.Size());
    EXPECT_EQ(panel.Object().LocalPosition(), Vec3(0, -3000, 0));
    // Opening twice in a row must end like opening once: the panel in the middle, fully opaque and
    // ready for touches.
    for (int call = 0; call < 2; ++call) BaseWindowView::OpenInCenter(window.Object(), *window.GetParent());
    Wait(0.5);
    EXPECT_EQ(panel.Object().LocalPosition(), Vec3());
    EXPECT_TRUE(panel.Object().ActiveInHierarchy() && panel.interactable && panel.alpha == 1);
}

}  // namespace
