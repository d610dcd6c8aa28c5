#pragma once

#include "engine/motion/animator.h"
#include "ui/dialogs/presentable_canvas.h"

// For the closing state of an animator of a dialog's own: leaving that state dismisses the dialog above, if any.
// The stock animator sends "Dismiss" instead, since its dialog may be opened again while it closes.
class DismissCanvasOnExitAnimationBehavior : public StateBehaviour {
public:
    static void DismissCanvas(const Animator& animator) {
        if (const auto dialog = animator.Object().GetAbove<PresentableCanvas>()) dialog->Dismiss();
    }

    void OnStateExit(Animator& animator, const AnimatorState&) override { DismissCanvas(animator); }
};
