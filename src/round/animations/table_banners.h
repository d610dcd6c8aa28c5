#pragma once

#include "ui/statemachine/state_behaviours.h"

// Passes the sound moment of a clip on its object on.
class HeartsBrokenAnimation : public Component {
public:
    void OnCreated() override {
        Expose("OnAnimationPlayHeartsBrokenAudio", &HeartsBrokenAnimation::OnAnimationPlayHeartsBrokenAudio);
    }
    void OnAnimationPlayHeartsBrokenAudio() { OnPlayHeartsBrokenAudio.Invoke(); }

    Event<> OnPlayHeartsBrokenAudio;
};

// The banner of a moon shot. The animator on its object plays it once for each `Trigger`.
class ShootTheMoonAnimation : public Component, public IEnterExitAnimationHandler {
public:
    static constexpr const char* Trigger = "ShootTheMoon";

    static ShootTheMoonAnimation& Create(SceneObject& canvas);

    void OnCreated() override;
    std::map<int, AnimationData>& EnterExitAnimationData() override { return _states; }

    Event<> OnAnimationComplete;

private:
    void OnShootTheMoonAnimationComplete() { OnAnimationComplete.Invoke(); }

    std::map<int, AnimationData> _states;
};
