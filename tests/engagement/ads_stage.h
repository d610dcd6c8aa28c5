/*
 * Lets a test watch a house ad to its end, break it off, or move the clock on. Both ways out of an
 * ad wait until its text is gone and run two more frames before the test goes on.
 */
#pragma once

#include "engagement/window_shapes.h"
#include "stage/table_stage.h"
#include "ui/house/modal.h"

// A player who meets the house ads.
class AdsStage : public KeepsItsWindow<TableStage> {
protected:
    static constexpr const char* kAd = "Our own card, where an ad would be. Nothing is being sold.";
    static constexpr const char* kBreakOff = "SKIP, NO REWARD";

    void SitThroughAd() {
        ASSERT_TRUE(WaitFor(kAd, 10));
        const Ref<SceneObject> close = ObjectWith(kAd)->GetAbove<Modal>()->Object().FindChild("CloseButton");
        // The button is found at once but stays inactive until then.
        Await("the end of the countdown", [&] { return close->ActiveSelf(); });
        Tap(close);
        ASSERT_TRUE(WaitUntilGone(kAd));
        Frames(2);
    }
    void BreakVideoOff() {
        Tap(kBreakOff);
        ASSERT_TRUE(WaitUntilGone(kAd));
        Frames(2);
    }

    static void Pass(Duration time) { Clock::SetUtcNow(Clock::UtcNow() + time); }
};
