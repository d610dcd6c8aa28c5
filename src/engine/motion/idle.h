#pragma once

#include "engine/core/component.h"

namespace engine {

// Ten seconds after the last input or move the game comes to rest, and a screen on which nothing changes costs nothing.
// Endless tweens, looping clips and looping particles settle by themselves: a short loop stops in the pose in which it
// begins, a long one glides to a halt. So what must go on, or be counted, belongs in a timer or a routine.
class Idle {
public:
    // Any input does this, and so does a loop that begins.
    static void Wake();
    static bool IsResting();

    // For motion that is worked out from the time: real seconds that glide to a halt at rest.
    static double Time();
    // For motion that adds up frame by frame: 1 while awake, gliding to 0.
    static float Pace();
    // For a loop that starts itself anew: calls now, or at the next waking unless the owner has ended by then.
    static void WhenAwake(const Trackable* owner, Callback call);

    // How many of these seconds a loop may play that has come that far in a round of that length.
    static double Allowed(double seconds, double position, double round);
};

// No rest while this is active: for a spinner, which must not look stuck.
class KeepAwake : public Component {
public:
    void OnFrame() override { Idle::Wake(); }
};

}  // namespace engine
