/*
 * Opens and shuts panels and then lets the engine's clock run: a panel must take touches only at
 * the end of its fade, and of two opposite calls in one frame the later must decide.
 */
#include "ui/house/pop.h"

#include "engine/ui/canvas.h"
#include "support/engine_test.h"

namespace {

using namespace house;

class PopTest : public EngineTest {};

TEST_F(PopTest, APanelTakesTouchesOnlyOnceItHasFadedIn) {
    auto& panel = Spawn<CanvasGroup>();
    PopOpen(panel);
    Wait(0.1);
    EXPECT_TRUE(panel.Object().ActiveSelf());
    EXPECT_FALSE(panel.interactable || panel.takesTouches);
    // Half a second in all has then passed, which must be enough for the opening.
    Wait(0.4);
    EXPECT_TRUE(panel.interactable && panel.takesTouches);
    EXPECT_EQ(panel.alpha, 1);
    EXPECT_EQ(panel.Object().LocalScale().x, 1);
}

TEST_F(PopTest, OfAnOpeningAndAClosingTheLaterHolds) {
    auto &reopened = Spawn<CanvasGroup>(), &closed = Spawn<CanvasGroup>();
    PopShut(reopened);
    PopOpen(reopened);
    PopOpen(closed);
    PopShut(closed);
    Wait(1);
    EXPECT_TRUE(reopened.Object().ActiveSelf() && reopened.interactable);
    EXPECT_FALSE(closed.Object().ActiveSelf());
    EXPECT_EQ(closed.alpha, 0);
}

}  // namespace
