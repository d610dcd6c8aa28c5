/*
 * Follows screen requests from the notification bus through the machine's queue to the end of
 * their fades. Each test view adds a line to one shared list when it has entered or left, so the
 * list shows the order across screens. The fixture registers a template per state, loads a scene
 * with the managers and the machine, and serves the template requests before a test posts its
 * first request. Settle waits until the queue has announced that it is busy and then empty, and
 * hands over the moves noted so far.
 */
#include "ui/statemachine/app_ui_state_machine.h"

#include "engine/motion/stock_motion.h"
#include "engine/system/preferences.h"
#include "engine/ui/canvas.h"
#include "support/engine_test.h"
#include "table/game_instance_manager.h"
#include "table/template_manager.h"
#include "ui/statemachine/ui_view_groups.h"
#include "ui/views/ui_view.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Bus = Hearts::NotificationManager;
using Group = eUIViewGroup;

// The views are built by a plain function that knows no fixture, so they write to a list outside
// it.
Global<std::vector<std::string>> moves;

class NotingView : public UIView {
public:
    Routine OnEnter(StateMachineCommandArgs args) override {
        // The note follows the end of the base routine, so "entered" means that the move in is
        // over.
        co_await UIView::OnEnter(args);
        Note("entered");
    }
    Routine OnExit(StateMachineCommandArgs args) override {
        // With no co_await in it this method is a plain function, so the throw happens in the call
        // itself and not when a routine is resumed.
        if (failsToLeave) throw std::runtime_error("stuck");
        return UIView::OnExit(args);
    }
    void OnMoveOutExit() override {
        UIView::OnMoveOutExit();
        Note("left");
    }
    bool IsSeen() const { return Object().ActiveInHierarchy() && Object().Get<CanvasGroup>()->alpha == 1; }

    bool failsToLeave = false, failsToEnter = false;

private:
    void Note(const char* what) const {
        if (failsToEnter) throw std::runtime_error("torn");
        moves->push_back(EnumName(View) + " " + what);
    }
};

void BuildNotingView(SceneObject& root) {
    auto& view = root.Add<NotingView>();
    view.canvases = {root.Add<Canvas>()};
    view.AnimateWith(FadeIn(root), FadeOut(root));
}

class ScreenMachineTest : public EngineTest {
protected:
    ScreenMachineTest() {
        Bus::AddObserverToEvent(UIEvents::UIActionQueueEmpty, this,
                                [this](Sender, const auto& args) { announced.push_back(args.IsEmpty); });
        for (const auto& state : AppUIStateMachine::Create().States)
            views.emplace_back("Views/" + EnumName(state.As<UiViewOwnerState>()->TemplateType()), BuildNotingView);
        OpenTable();
    }
    void OpenTable() {
        Scenes::Load("ScreensOnly");
        Frames();
        machine = SceneObject::Find<AppUIStateMachine>();
        machine->Initialize();
        GameInstanceManager::Instance()->OnLoadTemplates.Invoke();
        TemplateManager::Instance()->ServeRequests();
    }
    void Push(Group group, std::vector<RoutineFactory> funcs = {}) {
        Bus::PostEventNotification(UIEvents::OnUIViewGroupPushRequest, this,
                                   {eUIView::PassState, Group::Pass, group, funcs});
    }
    void Advance(Group from, Group to) {
        Bus::PostEventNotification(UIEvents::OnUIViewGroupAdvanceRequest, this, {eUIView::Root, from, to});
    }
    void Remove(Group group) {
        Bus::PostEventNotification(UIEvents::OnUIViewGroupRemoveRequest, this, {eUIView::Root, Group::None, group});
    }
    std::vector<std::string> Settle() {
        // Announcements from before the call don't count. One busy and one empty are expected
        // however many requests were queued, so a queue that ran dry between two of them would
        // fail here.
        announced.clear();
        EXPECT_TRUE(WaitUntil([this] { return announced.size() == 2; }));
        EXPECT_THAT(announced, ElementsAre(false, true));
        return std::exchange(*moves, {});
    }
    NotingView& ViewOf(eUIView screen) { return *machine->GetState(screen)->Object().GetBelow<NotingView>(Among::All); }
    Routine NoteLater(std::string what, float seconds) {
        co_await Seconds{seconds};
        moves->push_back(what);
    }

    // A deque doesn't move its earlier elements when it grows at the end.
    std::deque<Template> views;
    const Scene scene{"ScreensOnly", [](SceneObject& root) {
                          root.Add<TemplateManager>();
                          root.Add<GameInstanceManager>();
                          AppUIStateMachine::Create(root);
                      }};
    Ref<AppUIStateMachine> machine;
    std::vector<bool> announced;
};

TEST_F(ScreenMachineTest, PushedScreensMoveInOneAfterAnotherAndLieInThatOrder) {
    // The fraction shows how the depth is rounded: the lower screen is expected at 2, not 3, and
    // the one above it at 3.
    Camera::Main().depth = 2.9f;
    Push(Group::PauseButton);
    // The slow routine takes a second and the quick one none, yet "slow" must be noted first, so
    // the second has to wait for the first.
    Push(Group::Pause, {[this] { return NoteLater("slow", 1); }, [this] { return NoteLater("quick", 0); }});
    NotingView& menu = ViewOf(eUIView::PauseState);
    // The context is there as soon as the request is posted, before the screen shows.
    EXPECT_EQ(menu.CurrentViewContext->View, eUIView::PassState);
    EXPECT_EQ(menu.CurrentViewGroupContext, Group::Pass);
    EXPECT_EQ(menu.CurrentViewGroup, Group::Pause);
    EXPECT_FALSE(menu.IsSeen());

    EXPECT_THAT(Settle(), ElementsAre("PauseButtonState entered", "PauseState entered", "slow", "quick"));
    EXPECT_TRUE(menu.IsSeen());
    EXPECT_EQ(ViewOf(eUIView::PauseButtonState).canvases[0]->sortingOrder, 2);
    EXPECT_EQ(menu.canvases[0]->sortingOrder, 3);
}

TEST_F(ScreenMachineTest, AnAdvanceLeavesAloneWhatBothGroupsHold) {
    Push(Group::InGame);
    Settle();
    Advance(Group::InGame, Group::GameScore);
    // Nothing enters, because GameScoreState is in both groups and stays up.
    EXPECT_THAT(Settle(), ElementsAre("PauseButtonState left"));
    EXPECT_TRUE(ViewOf(eUIView::GameScoreState).IsSeen());
}

TEST_F(ScreenMachineTest, ARequestCountsWhileItsOppositeIsStillQueued) {
    Push(Group::Pause);
    // The push hasn't run yet, so Pause isn't up. The removal must be judged by what the queue
    // will leave behind, or it would be dropped as pointless.
    Remove(Group::Pause);
    EXPECT_THAT(Settle(), ElementsAre("PauseState entered", "PauseState left"));
    EXPECT_FALSE(machine->GetCurrentState());

    Push(Group::PauseButton);
    Advance(Group::PauseButton, Group::Pause);
    EXPECT_THAT(Settle(), ElementsAre("PauseButtonState entered", "PauseButtonState left", "PauseState entered"));

    Remove(Group::Pause);
    Push(Group::Pause);
    EXPECT_THAT(Settle(), ElementsAre("PauseState left", "PauseState entered"));
    EXPECT_TRUE(ViewOf(eUIView::PauseState).IsSeen());
}

TEST_F(ScreenMachineTest, RemovingWhatIsNotThereQueuesNothing) {
    Remove(Group::Pause);
    Remove(Group::None);
    Frames(10);
    EXPECT_THAT(announced, IsEmpty());
}

TEST_F(ScreenMachineTest, AScreenThatThrowsHoldsUpNobodyAndCanComeBack) {
    NotingView& menu = ViewOf(eUIView::PauseState);
    menu.failsToEnter = menu.failsToLeave = true;
    // This lambda isn't a coroutine and throws when it is called. Three things fail in turn, the
    // note at the end of entering, this routine and the exit, and the errors are expected in that
    // order.
    Push(Group::Pause, {[]() -> Routine { throw std::runtime_error("late"); }});
    Advance(Group::Pause, Group::PauseButton);
    EXPECT_THAT(Settle(), ElementsAre("PauseButtonState entered"));
    EXPECT_FALSE(menu.IsSeen());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("torn"), HasSubstr("late"), HasSubstr("stuck")));

    menu.failsToEnter = false;
    Push(Group::Pause);
    Settle();
    EXPECT_TRUE(menu.IsSeen());
}

TEST_F(ScreenMachineTest, NeitherLongFramesNorALostViewStopTheQueue) {
    Push(Group::Pause);
    for (int i = 0; i < 12; ++i) Running().Step(10);
    EXPECT_THAT(*moves, ElementsAre("PauseState entered"));

    Remove(Group::Pause);
    ASSERT_TRUE(WaitUntil([this] { return ViewOf(eUIView::PauseState).IsAnimating(); }));
    // Comes halfway through the move out. The queue has to get past that removal all the same and
    // go on to Undo.
    machine->Unload();
    Push(Group::Undo);
    EXPECT_TRUE(WaitUntil([this] { return announced.back(); }));
    EXPECT_EQ(machine->GetCurrentState()->View, eUIView::UndoState);
}

TEST_F(ScreenMachineTest, AScreenWithoutATemplateOnlySwitchesItsObject) {
    auto& screen = Spawn<UiViewStateOf<UIView, eTemplateTypes::NodeUI>>();
    screen.Initialize();
    screen.LoadCanvasView(true);
    // NodeUI has no template here, so the state is left without a view and can only switch its
    // object on and off.
    TemplateManager::Instance()->ServeRequests();
    machine->PushState({{screen}});
    Settle();
    EXPECT_TRUE(screen.Object().ActiveSelf() && !screen.ViewObject());
    machine->RemoveState({{screen}});
    Settle();
    EXPECT_FALSE(screen.Object().ActiveSelf());
}

TEST_F(ScreenMachineTest, TheNextSceneHasOnlyItsOwnMachine) {
    Push(Group::Pause);
    // Five frames leave the first machine in the middle of its work. If it lived on, it could
    // relay the event a second time or add its own moves below.
    Frames(5);
    OpenTable();
    int relayed = 0;
    AppUIStateMachine::OnUIChangePostSceneLoad->Add(this, [&] { ++relayed; });
    GameInstanceManager::Instance()->OnSceneLoaded.Invoke();
    EXPECT_EQ(relayed, 1);

    Push(Group::PauseButton);
    EXPECT_THAT(Settle(), ElementsAre("PauseButtonState entered"));
}

TEST_F(ScreenMachineTest, GroupsAndScreensStandInTheOrderOfTheirNames) {
    const auto& groups = UIViewGroupDatabaseAsset::Standard().groupData;
    // Index 0 belongs to the enum's value 1, so reordering either the enum or the list alone fails
    // here.
    for (int i = 0; i < std::ssize(groups); ++i) EXPECT_EQ(groups[i]->groupData.groupName, EnumName(Group(i + 1)));

    const std::map<std::string, std::string> renamed{{"GameEndState", "GameEndScreenState"},
                                                     {"PauseState", "PauseMenuState"},
                                                     {"SettingsState", "SettingsMenuState"}};
    for (const auto& state : machine->States) {
        const std::string name = EnumName(state->View);
        // PlayState has PlayStateView, for example, while PauseState goes through the map to
        // PauseMenuStateView.
        EXPECT_EQ(EnumName(state.As<UiViewOwnerState>()->TemplateType()),
                  (renamed.contains(name) ? renamed.at(name) : name) + "View");
    }
}

TEST_F(ScreenMachineTest, ALobbyGroupGivesWayToTheRatingWhileThatIsDue) {
    const auto lobby = Json::Parse(R"({"groupData": {"views": ["PlayState"]},
                                       "rateUsUIViewGroup": {"groupData": {"views": ["TitleState"]}}})")
                           .As<LobbyUIViewGroupAsset>();
    // At 3 the lobby gives its own views, at 2 those of the rating group. The 2 comes last so that
    // only the event below can turn the answer back.
    for (const int declined : {3, 2}) {
        Preferences::SetInt("declinedToReviewCount", declined);
        EXPECT_THAT(lobby.GetViews(false), ElementsAre(declined == 3 ? eUIView::PlayState : eUIView::TitleState));
    }
    Bus::PostEventNotification(UIEvents::OnRateUsSeenThisLaunch, this, {});
    EXPECT_THAT(lobby.GetViews(false), ElementsAre(eUIView::PlayState));
    // The case of a view's name matters, and a wrong name is an error rather than an empty group.
    EXPECT_THROW(Json("playState").As<UIViewContainer>(), JsonError);
}

}  // namespace
