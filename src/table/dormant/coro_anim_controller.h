#pragma once

#include "foundation/core/singletons.h"

// Hosts small timed jobs, on game time. They outlive the scene, so their callbacks are made with Bind.
class CoroAnimController : public SceneSingleton<CoroAnimController> {
public:
    // With nothing to wait for, the action runs inside the call.
    static void WaitFrames(int count, Callback action);
    static void DelayedCall(float seconds, Callback action);
    // Both set the start value inside the call, and the final one last. For LerpFloat a frame of more than 0.05 s
    // doesn't count, so that a hitch skips nothing.
    static void LerpFloat(float start, float final, float seconds, std::function<void(float)> set,
                          Callback onComplete = {});
    static void LerpVector2(Vec2 start, Vec2 final, float seconds, std::function<void(Vec2)> set,
                            Callback onComplete = {});
};
