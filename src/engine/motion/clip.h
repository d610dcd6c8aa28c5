#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/scene_object.h"
#include "engine/motion/curve.h"

namespace engine {

class Graphic;

struct ClipEvent {
    float time;
    std::string name;  // sent to the animator's object; see Component::Expose
};

// What an animator's state shows: values over time, and events. It lasts until its last key or event.
//     Clip().Scale(banner, {{0, 1.6f}, {0.32f, 1, Ease::OutBack}}).Alpha(banner, {{0, 0}, {0.1f, 1}}).Event(1.4f,
//     "Done")
// A track whose target has ended is passed over.
class Clip {
public:
    // Each value holds from its time on, the first also before it.
    template <class T>
    using Steps = std::vector<std::pair<float, T>>;

    Clip& X(Ref<SceneObject> object, Curve anchoredX);
    Clip& Y(Ref<SceneObject> object, Curve anchoredY);
    Clip& Scale(Ref<SceneObject> object, Curve scale);
    Clip& Scale(Ref<SceneObject> object, Curve x, Curve y);
    Clip& Angle(Ref<SceneObject> object, Curve degrees);
    // Of everything below the object, through a CanvasGroup that is added if there is none.
    Clip& Alpha(Ref<SceneObject> object, Curve alpha);
    Clip& Tint(Ref<Graphic> graphic, Color from, Color to, Curve share);
    Clip& Active(Ref<SceneObject> object, Steps<bool> steps);

    Clip& Event(float time, std::string name);
    Clip& Lasting(float seconds);  // at least
    Clip& Looping();
    Clip& AtFrameRate(float framesPerSecond);  // only a unit, for behaviours that count in frames

    // A clip of no length and without events that shows this one at that time.
    Clip Still(float time) const;
    void Pose(float time) const;

    float Length() const { return _length; }
    float FrameRate() const { return _frameRate; }
    bool IsLooping() const { return _looping; }
    const std::vector<ClipEvent>& Events() const { return _events; }  // in the order of their times

private:
    struct Track {
        LifeToken target;
        std::function<void(float time)> pose;
    };

    template <class Target, class Set>
    Clip& Add(const Ref<Target>& target, float length, Set set);

    std::vector<Track> _tracks;
    std::vector<ClipEvent> _events;
    float _length = 0, _frameRate = 60;
    bool _looping = false;
};

}  // namespace engine
