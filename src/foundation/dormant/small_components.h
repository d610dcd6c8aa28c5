#pragma once

#include "engine/core.h"

namespace engine {
class Camera;
class Label;
}  // namespace engine

// Keeps its object facing the camera.
class BillboardRotator : public Component {
public:
    void OnFrame() override;

    Ref<Camera> mainCamera;
};

class TurnAnimation : public Component {
public:
    void OnFrame() override;

    float speed = 10;  // degrees a second, about its own z axis
};

class RotateAnimation : public Component {
public:
    void OnFirstFrame() override { rotation = Object().LocalRotation().EulerAngles(); }
    void OnFrame() override;

    Vec3 speed{0, 0, 360};  // degrees a second, about x, y and z

private:
    Vec3 rotation;
};

// Rests, rocks to one side, to the other and back, for ever. The rest is drawn once, from the interval.
class VacillationAnimation : public Component {
public:
    explicit VacillationAnimation(float animationTime = 0.75f, float turnAngle = 25, Vec2 animationInterval = {2, 7})
        : _animationTime(animationTime), _turnAngle(turnAngle), _animationInterval(animationInterval) {}

    void OnCreated() override;

private:
    float _animationTime, _turnAngle;
    Vec2 _animationInterval;
};

// Over the last so many frames; those that haven't been yet count as 0.
class FpsCounter : public Component {
public:
    explicit FpsCounter(int frameRange = 60) : _fpsBuffer(std::max(frameRange, 1)) {}

    int AverageFPS() const;
    int HighestPFS() const { return std::ranges::max(_fpsBuffer); }
    int LowersFPS() const { return std::ranges::min(_fpsBuffer); }

    void OnFrame() override;

private:
    std::vector<int> _fpsBuffer;
    std::size_t _fpsBufferIndex = 0;
};

// Shows the average of its object's FpsCounter in two digits.
class FpsDisplay : public Component {
public:
    explicit FpsDisplay(Ref<Label> averageLabel) : _averageLabel(std::move(averageLabel)) {}

    static void Display(Label& label, int fps);

    void OnCreated() override { _fpsCounter = Object().Get<FpsCounter>(); }
    void OnFrame() override { Display(*_averageLabel, _fpsCounter->AverageFPS()); }

private:
    Ref<Label> _averageLabel;
    Ref<FpsCounter> _fpsCounter;
};
