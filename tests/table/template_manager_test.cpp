/*
 * Checks the queue through which templates are requested and created, and the flag that tells
 * whether screens are changing. Requests only wait until ServeRequests runs; then their callbacks
 * receive the objects made.
 */
#include "table/template_manager.h"

#include "engine/system/assets.h"
#include "support/engine_test.h"
#include "table/user_action_manager.h"
#include "ui/statemachine/ui_events.h"

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::StartsWith;

using TemplateQueue = EngineTest;

TEST_F(TemplateQueue, EveryTypeHasThePathOfItsName) {
    const auto& paths = Assets::Load<TemplateDatabase>("templates").Templates();
    // The enum value serves as index into the paths, so the sizes must agree before the loop reads
    // them.
    ASSERT_EQ(paths.size(), EnumValues<eTemplateTypes>().size());
    for (const EnumMember& type : EnumMembers<eTemplateTypes>())
        EXPECT_THAT(paths[type.value], EndsWith("/" + std::string(type.name)));
}

TEST_F(TemplateQueue, IsServedInOrderPastWhatIsMissing) {
    auto& manager = Spawn<TemplateManager>();
    std::vector<float> served;
    const auto note = [&](SceneObject& made) { served.push_back(made.WorldPosition().x); };
    // This callback adds a request while the queue is being served; it must go behind those
    // already waiting, hence 1, 2, 3.
    manager.RequestTemplate(eTemplateTypes::Card, {1, 0}, {}, [&](SceneObject& made) {
        note(made);
        manager.RequestTemplate(eTemplateTypes::Card, {3, 0}, {}, note);
    });
    // This type cannot be made: it logs an error, its callback is not run, and the requests behind
    // it still get their turn.
    manager.RequestTemplate(eTemplateTypes::NodeUI, note);
    manager.RequestTemplate(eTemplateTypes::Card, {});
    manager.RequestTemplate(eTemplateTypes::Card, {2, 0}, {}, note);
    EXPECT_TRUE(served.empty());

    manager.ServeRequests();
    manager.ServeRequests();
    EXPECT_THAT(served, ElementsAre(1, 2, 3));
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith(" request NodeUI")));
}

using UserActions = EngineTest;

TEST_F(UserActions, FollowTheQueueOfScreenChanges) {
    EXPECT_FALSE(UserActionManager::IsUITransitioning());
    for (const bool empty : {false, true}) {
        Hearts::NotificationManager::PostEventNotification(UIEvents::UIActionQueueEmpty, this, {empty});
        // The event carries whether the queue is empty, so the flag is its opposite.
        EXPECT_EQ(UserActionManager::IsUITransitioning(), !empty);
    }
}

}  // namespace
