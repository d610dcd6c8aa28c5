/*
 * Drives a popup queue with small message popups that write their text into one shared log as they
 * are shown. Observers of the begin and end notifications write to the same log, so the whole
 * order of events can be compared as one list. A typical test fills the queue, taps OK on one
 * dialog after another until no popup is current, and then compares the log. Reading the log
 * through that helper also empties it, so a second run within a test starts from a clean list.
 */
#include "ui/dialogs/popup_manager.h"

#include "foundation/core/notification_manager.h"
#include "stage/stage.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/button_behaviours.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

Global<std::vector<std::string>> happened;

class MessagePopup : public BaseUIPopup<BaseUIPopupData> {
public:
    explicit MessagePopup(std::string text, int mainPriority = 0) : _text(std::move(text)), _priority(mainPriority) {}

    bool IsMainPriority() const override { return _priority != 0; }
    int GetPriority() const override { return _priority; }
    std::shared_ptr<WaitObject> ShowPopup() override {
        // Runs before the log entry and the dialog, so a callback that throws leaves neither
        // behind.
        if (whileShowing) whileShowing();
        happened->push_back(_text);
        auto wait = std::make_shared<WaitForDialogResult>();
        // The callback holds its own share of the wait, which therefore stays valid for as long as
        // the dialog keeps the callback.
        InfoDialog::Show(_text, [wait] { wait->Complete(); });
        // One more owner, held by the popup itself. A test clears it when the wait must be able to
        // die with its dialog.
        kept = wait;
        return wait;
    }
    void ClosePopup() override {
        if (const auto dialog = SceneObject::Find<InfoDialog>()) dialog->Dismiss();
    }
    void CheckIsCanBeShown(IUIPopupManager& manager) override { manager.SetPopupWaitList(this); }

    Callback whileShowing;
    std::shared_ptr<WaitObject> kept;

private:
    std::string _text;
    int _priority;
};

class PopupQueueTest : public Stage {
protected:
    PopupQueueTest() {
        NotificationManager::AddObserver("BeginShowPopup", [](const Notification&) { happened->push_back("begin"); });
        NotificationManager::AddObserver("EndShowPopup", [](const Notification&) { happened->push_back("end"); });
    }
    // Closes one popup after another until the run is over.
    std::vector<std::string> TapThrough() {
        // If nothing is current at the call, no tap is made and the log is returned as it stands.
        while (queue.CurrentPopup()) {
            Wait(0.4);
            // Checked before each tap: two dialogs open together would mean the queue did not wait
            // for the first.
            EXPECT_EQ(SceneObject::FindAll<InfoDialog>().size(), 1);
            Tap("OK");
            Wait(0.3);
        }
        return std::exchange(*happened, {});
    }

    PopupManager queue;
    MessagePopup a{"A"}, b{"B"}, c{"C"};
};

TEST_F(PopupQueueTest, ThreePopupsComeOneAfterAnother) {
    SceneObject& playButton = SceneObject::Create("Play");
    Spawn<PopupManagerHideObject>().hideObjects = {playButton};
    for (MessagePopup* popup : {&a, &b, &c}) queue.ShowPopup(popup);
    queue.ShowPopup(nullptr);
    // A is already on screen and no longer counted, and the null added nothing: 3 - 1 = 2.
    EXPECT_EQ(queue.GetInQueuePopupsCount<MessagePopup>(), 2);
    EXPECT_FALSE(playButton.ActiveSelf());
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "B", "C", "end"));
    EXPECT_TRUE(playButton.ActiveSelf());
}

TEST_F(PopupQueueTest, OneThatThrowsOrHasEndedIsPassedOver) {
    b.whileShowing = [] { throw std::runtime_error("torn"); };
    queue.ShowPopup(a);
    queue.ShowPopup(b);
    // The temporary owner destroys this popup at the end of the statement, long before its turn
    // comes. The queue must notice that and pass it over, so "gone" is missing from the log.
    queue.ShowPopup(std::make_unique<MessagePopup>("gone").get());
    queue.ShowPopup(c);
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "C", "end"));
    // The exception ends up among the reported errors and does not stop the run, which goes on to
    // C.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("torn")));
    queue.ShowPopup(a);
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "end"));
}

TEST_F(PopupQueueTest, AMainPopupHasTheRunToItself) {
    MessagePopup main("Main", 6), higher("Higher", 10);
    // Main comes in before Higher and wins although 10 is more than 6. The ordinary popups with
    // priority 0 are dropped too.
    for (MessagePopup* popup : {&a, &main, &b, &higher}) popup->CheckIsCanBeShown(queue);
    queue.StartQueuePopup();
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "Main", "end"));

    // Ordinary popups are accepted again once the main run is over, and nothing dropped earlier
    // turns up.
    for (MessagePopup* popup : {&a, &b}) popup->CheckIsCanBeShown(queue);
    queue.StartQueuePopup();
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "B", "end"));
}

TEST_F(PopupQueueTest, ARunBegunAtTheEndOfAMainOneIsOpenToAll) {
    MessagePopup main("Main", 6);
    main.CheckIsCanBeShown(queue);
    queue.StartQueuePopup();
    NotificationManager::AddObserver("EndShowPopup", [this, first = true](const Notification&) mutable {
        // Without the flag, the end of A's own run would show A again, and the tapping loop would
        // never finish.
        if (std::exchange(first, false)) queue.ShowPopup(a);
    });
    Tap("OK");
    ASSERT_TRUE(WaitFor("A", 1));
    // The current run was begun while the main one was still posting its end. It must not inherit
    // the main run's exclusiveness, or B and C would be refused.
    for (MessagePopup* popup : {&b, &c}) popup->CheckIsCanBeShown(queue);
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "Main", "end", "begin", "A", "B", "C", "end"));
}

TEST_F(PopupQueueTest, AListenerOfTheEndCanFillTheNextRun) {
    MessagePopup main("Main", 6);
    main.CheckIsCanBeShown(queue);
    queue.StartQueuePopup();
    NotificationManager::AddObserver("EndShowPopup", [this, first = true](const Notification&) mutable {
        if (!std::exchange(first, false)) return;
        // Both popups come in while the end is still being posted. A queue that cleared its
        // waiting list after the observers had run would lose them.
        for (MessagePopup* popup : {&a, &b}) popup->CheckIsCanBeShown(queue);
        queue.StartQueuePopup();
    });
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "Main", "end", "begin", "A", "B", "end"));
}

TEST_F(PopupQueueTest, OneMadeOnTheSpotLivesUntilItIsOverEvenIfItsRunIsStopped) {
    queue.ShowPopup(a);
    queue.ShowPopup(std::make_shared<MessagePopup>("Shared"));
    // The popup hands over only its bare this pointer, and the temporary owner is gone after the
    // statement. "By itself" can appear only if the queue gains a share of the ownership from that
    // pointer.
    std::make_shared<MessagePopup>("By itself")->CheckIsCanBeShown(queue);
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "Shared", "By itself", "end"));

    queue.ShowPopup(std::make_shared<MessagePopup>("Last"));
    // Watches the popup without keeping it alive, so it shows when the last owner lets go.
    const Ref<IUIPopup> last = queue.CurrentPopup();
    // Stopping and restarting while the dialog is still open must not release the popup; that may
    // happen only after OK.
    queue.StopQueuePopup();
    queue.StartQueuePopup();
    Wait(0.5);
    EXPECT_TRUE(last);
    Tap("OK");
    Wait(0.5);
    EXPECT_FALSE(last);
}

TEST_F(PopupQueueTest, TheEndOfASceneEndsItsRunAndDropsWhatWaited) {
    const Scene next("Next", [](SceneObject&) {});
    queue.ShowPopup(a);
    queue.ShowPopup(b);
    Scenes::Load("Next");
    // The scene change alone closes A's run, without a tap, and B is dropped unseen. C then gets a
    // "begin" of its own.
    Frames(2);
    queue.ShowPopup(c);
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "end", "begin", "C", "end"));
}

TEST_F(PopupQueueTest, ADialogThatOutlastsItsSceneIsStillWaitedFor) {
    const Scene next("Next", [](SceneObject&) {});
    queue.ShowPopup(a);
    // With the dialog surviving the load, A's run goes on, so B joins it and there is only one
    // "begin" and one "end".
    SceneObject::Find<InfoDialog>()->Object().KeepAcrossLoads();
    Scenes::Load("Next");
    Frames(2);
    queue.ShowPopup(b);
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "B", "end"));
}

TEST_F(PopupQueueTest, WhatHasStayedFromTheLastSceneIsReadFirst) {
    const Scene next("Next", [](SceneObject&) {});
    for (const auto show : {ErrorCanvas::ShowOfflineConnection, SuccessfulCanvas::ShowSuccessfulFbLogin}) {
        show({});
        Scenes::Load("Next");
        Frames(2);
        queue.ShowPopup(a);
        Wait(1);
        // After a full second A is still held back. The OK tapped next belongs to the canvas left
        // over from the previous scene.
        EXPECT_FALSE(queue.CurrentPopup());
        Tap("OK");
        ASSERT_TRUE(WaitFor("A", 1));
        EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "end"));
    }
}

TEST_F(PopupQueueTest, ADialogThatEndsWithoutItsHandlerDoesNotHoldTheQueue) {
    queue.ShowPopup(a);
    queue.ShowPopup(b);
    // Gives up the popup's share, so that destroying the dialog can free the wait although
    // Complete is never called. The queue must take that as the end of A.
    a.kept = nullptr;
    SceneObject::Find<InfoDialog>()->Object().Destroy();
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "B", "end"));
}

TEST_F(PopupQueueTest, AReplacementClosesTheOneShownAndGoesFirst) {
    MessagePopup urgent("Urgent");
    queue.ShowPopup(a);
    queue.SetPopupAtFirst(b);
    // Each call puts its popup at the very front: B, then C before B. Urgent goes ahead of both,
    // closing A and posting a second "begin" with no "end" between.
    queue.SetPopupAtFirst(c);
    PopupManager::ShowPopupWithPreviousClosing(urgent);
    EXPECT_THAT(TapThrough(), ElementsAre("begin", "A", "begin", "Urgent", "C", "B", "end"));
}

TEST_F(PopupQueueTest, AStoppedRunShowsNothingMoreEvenIfItsFirstPopupStoppedIt) {
    // The stop comes from inside A's own ShowPopup, before its dialog exists. The dialog still
    // opens and A stays current until tapped, but B is not shown, no "end" is posted, and B
    // remains in the queue.
    a.whileShowing = [&] { queue.StopQueuePopup(); };
    for (MessagePopup* popup : {&a, &b}) queue.SetPopupWaitList(popup);
    queue.StartQueuePopup();
    Wait(0.5);
    EXPECT_TRUE(queue.CurrentPopup());
    Tap("OK");
    Wait(1);
    EXPECT_FALSE(queue.CurrentPopup());
    EXPECT_THAT(*happened, ElementsAre("begin", "A"));
    EXPECT_TRUE(PopupManager::IsAnyPopupInQueue());
}

TEST_F(PopupQueueTest, AnEmptyRunPostsNothing) {
    PopupManager::OnPopupActive->Add(this, [](bool active) { happened->push_back(active ? "on" : "off"); });
    queue.SetPopupWaitList(a);
    // Empties the waiting list, so the start finds nothing to show: the active event still goes on
    // and off, but neither notification is posted.
    queue.Release();
    queue.StartQueuePopup();
    EXPECT_THAT(*happened, ElementsAre("on", "off"));
}

}  // namespace
