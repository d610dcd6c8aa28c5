#pragma once

#include "engine/core.h"
#include "engine/motion/animator.h"
#include "engine/ui/canvas.h"

// Destroys the dialog on entering its state, without the completion handler: only for one that nobody waits for.
class DeleteCanvas : public StateBehaviour {
public:
    void OnStateEnter(Animator& animator, const AnimatorState&) override {
        if (const auto canvas = animator.Object().GetAbove<Canvas>()) canvas->Object().Destroy();
    }
};
