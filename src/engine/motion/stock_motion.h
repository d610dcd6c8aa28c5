#pragma once

#include "engine/motion/animator.h"

// How paper moves: a quick start, a soft landing, one small overshoot.
namespace engine {

// All of these end or begin at scale 1: what has a scale of its own hangs below the object that moves.
Clip PopIn(Ref<SceneObject> panel);
Clip PopOut(Ref<SceneObject> panel);
Clip FadeIn(Ref<SceneObject> object);
Clip FadeOut(Ref<SceneObject> object);
Clip StampIn(Ref<SceneObject> banner);
Clip StampOut(Ref<SceneObject> banner);
Clip Heartbeat(Ref<SceneObject> object);  // loops

// For a screen, which waits unseen in "Hidden". The triggers "MoveIn" and "MoveOut" lead, from anywhere, to the states
// of those names, and these to "Shown" and "Gone".
Animator& AddViewAnimator(SceneObject& root, Clip moveIn, Clip moveOut);

// For a dialog, on real time. It opens by itself, through "Show" to "Shown"; "trig-show" opens it again once it has
// closed. "trig-dissmis" or "Trig-Dismiss" closes it as soon as it is open, through "Dismiss" to "Dismissed", where
// `endEvent`, unless empty, is sent to `root`. While closing, the panel takes no touches.
// The backdrop, if any, fades to the colour that it has now. A panel that doesn't pop only fades.
Animator& AddDialogAnimator(SceneObject& root, SceneObject& panel, Ref<Graphic> backdrop = nullptr,
                            std::string endEvent = "Dismiss", bool pops = true);

}  // namespace engine
