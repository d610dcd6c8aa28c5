#include "engine/motion/clip.h"

#include "engine/ui/image.h"

namespace engine {
namespace {

template <class T>
const T& ValueAt(const Clip::Steps<T>& steps, float time) {
    const auto next = std::ranges::upper_bound(steps, time, {}, &std::pair<float, T>::first);
    return next == steps.begin() ? next->second : std::prev(next)->second;
}

}  // namespace

template <class Target, class Set>
Clip& Clip::Add(const Ref<Target>& target, float length, Set set) {
    if (Target* it = target.Get()) _tracks.push_back({target.Token(), [it, set](float time) { set(*it, time); }});
    return Lasting(length);
}

Clip& Clip::X(Ref<SceneObject> object, Curve anchoredX) {
    return Add(object, anchoredX.EndTime(), [anchoredX](SceneObject& it, float time) {
        it.SetAnchoredPosition({anchoredX.Evaluate(time), it.AnchoredPosition().y});
    });
}

Clip& Clip::Y(Ref<SceneObject> object, Curve anchoredY) {
    return Add(object, anchoredY.EndTime(), [anchoredY](SceneObject& it, float time) {
        it.SetAnchoredPosition({it.AnchoredPosition().x, anchoredY.Evaluate(time)});
    });
}

Clip& Clip::Scale(Ref<SceneObject> object, Curve scale) {
    return Add(object, scale.EndTime(), [scale](SceneObject& it, float time) { it.SetScale(scale.Evaluate(time)); });
}

Clip& Clip::Scale(Ref<SceneObject> object, Curve x, Curve y) {
    return Add(object, std::max(x.EndTime(), y.EndTime()),
               [x, y](SceneObject& it, float time) { it.SetScale(x.Evaluate(time), y.Evaluate(time)); });
}

Clip& Clip::Angle(Ref<SceneObject> object, Curve degrees) {
    return Add(object, degrees.EndTime(),
               [degrees](SceneObject& it, float time) { it.SetAngle(degrees.Evaluate(time)); });
}

Clip& Clip::Alpha(Ref<SceneObject> object, Curve alpha) {
    const Ref<CanvasGroup> group = object ? &object->GetOrAdd<CanvasGroup>() : nullptr;
    return Add(group, alpha.EndTime(), [alpha](CanvasGroup& it, float time) { it.alpha = alpha.Evaluate(time); });
}

Clip& Clip::Tint(Ref<Graphic> graphic, Color from, Color to, Curve share) {
    return Add(graphic, share.EndTime(),
               [from, to, share](Graphic& it, float time) { it.color = Lerp(from, to, share.Evaluate(time)); });
}

Clip& Clip::Active(Ref<SceneObject> object, Steps<bool> steps) {
    if (steps.empty()) return *this;
    return Add(object, steps.back().first,
               [steps](SceneObject& it, float time) { it.SetActive(ValueAt(steps, time)); });
}

Clip& Clip::Event(float time, std::string name) {
    _events.insert(std::ranges::upper_bound(_events, time, {}, &ClipEvent::time), {time, std::move(name)});
    return Lasting(time);
}

Clip& Clip::Lasting(float seconds) {
    _length = std::max(_length, seconds);
    return *this;
}

Clip& Clip::Looping() {
    _looping = true;
    return *this;
}

Clip& Clip::AtFrameRate(float framesPerSecond) {
    _frameRate = framesPerSecond;
    return *this;
}

Clip Clip::Still(float time) const {
    Clip still;
    for (const Track& track : _tracks)
        still._tracks.push_back({track.target, [pose = track.pose, time](float) { pose(time); }});
    return still;
}

void Clip::Pose(float time) const {
    for (const Track& track : _tracks)
        if (!track.target.Outlived()) Guard("a track of a clip", [&] { track.pose(time); });
}

}  // namespace engine
