#include "engine/input/input.h"

#include <bitset>

#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/core/screen.h"
#include "engine/input/input_claims.h"
#include "engine/motion/idle.h"
#include "engine/ui/graphic.h"

namespace engine {
namespace {

// Generous: a tap that slips into a drag is lost.
constexpr float kDragThresholdUnits = 18;
constexpr double kLongestTap = 0.3;
// Taps so near one another, and so soon, are a burst. Whoever goes on for longer has seen what is there now.
constexpr float kSameSpotUnits = 36, kNextTapSeconds = 0.4f, kLongestBurst = 0.6f;
// What comes during a longer frame is meant for the picture before it.
constexpr float kLongestLook = 0.1f;

template <class Handler>
Handler* Listening(Component& component) {
    return component.IsActiveAndEnabled() ? dynamic_cast<Handler*>(&component) : nullptr;
}

template <class Handler>
bool Handles(const Ref<SceneObject>& object) {
    return object && std::ranges::any_of(object->ComponentSpan(),
                                         [](const auto& component) { return Listening<Handler>(*component); });
}

template <class Handler>
Ref<SceneObject> NearestHandling(Ref<SceneObject> object) {
    while (object && !Handles<Handler>(object)) object = object->Parent();
    return object;
}

template <class Handler, class Call, class... Args>
void Tell(const Ref<SceneObject>& object, std::string_view name, Call call, const Args&... args) {
    if (!object) return;
    const std::string where = std::string(name) + " of " + object->Path();
    std::vector<Ref<Handler>> handlers;
    for (const auto& component : object->ComponentSpan())
        if (Handler* handler = Listening<Handler>(*component)) handlers.emplace_back(handler);
    for (const Ref<Handler>& handler : handlers)
        if (handler) Guard(where, [&] { std::invoke(call, *handler, args...); });
}

// The nearest scroller, on the object or above it, of which that holds.
template <class Test>
Ref<SceneObject> NearestScroller(Ref<SceneObject> object, Test test) {
    for (; object; object = object->Parent())
        for (const auto& component : object->ComponentSpan())
            if (const IScroller* scroller = Listening<IScroller>(*component); scroller && test(*scroller))
                return object;
    return nullptr;
}

Ref<SceneObject> PassedOutwards(const Ref<SceneObject>& object, bool (IScroller::*canUse)(const PointerData&) const,
                                const PointerData& pointer) {
    if (!Handles<IScroller>(object)) return object;
    const auto user = NearestScroller(object, [&](const IScroller& scroller) { return (scroller.*canUse)(pointer); });
    return user ? user : object;
}

Ref<SceneObject> ObjectAt(Vec2 position) {
    const Ref<Graphic> graphic = GraphicAt(position);
    return graphic ? &graphic->Object() : nullptr;
}

class Devices {
public:
    void BeginFrame();

    void Down(Vec2 position, int id);
    void Move(Vec2 position, int id);
    void Up(Vec2 position, int id);
    void Cancel();
    void EndDrag();
    void KeyDown(Key key);
    void KeyUp(Key key);

    std::vector<Callback> waiting;
    PointerData pointer;
    std::map<int, bool> touches;  // whether it is still down
    std::optional<int> leading;   // the pointer that handlers hear of, while it is down
    bool pressedInFrame = false;
    std::bitset<32> keysPressed, keysReleased;
    Ref<SceneObject> selected;

private:
    struct Burst {
        Ref<SceneObject> taker;  // of its first tap
        Vec2 position;
        float seconds = 0, pause = 0;  // in which the player could look: since that tap, and since the last
    };

    bool IsStray(Vec2 position);
    void Release();
    void ReleasePressed();

    Ref<SceneObject> _pressed, _toClick, _toDrag;
    bool _dragging = false;
    double _pressedAt = 0;
    std::optional<Burst> _burst;
    std::bitset<32> _keysHeld, _keysTyped;
};
Global<Devices> devices;

std::size_t Bit(Key key) { return static_cast<std::size_t>(key); }

void Devices::BeginFrame() {
    std::erase_if(touches, [](const auto& touch) { return !touch.second; });
    pressedInFrame = false;
    keysPressed.reset();
    keysReleased.reset();
    if (_burst) {
        const float look = std::min(Clock::DeltaTime(TimeBase::Real), kLongestLook);
        _burst->seconds += look;
        _burst->pause += look;
    }
    if (!waiting.empty()) Idle::Wake();
    for (const Callback& event : std::exchange(waiting, {})) Guard("an input event", event);
}

// The taps of a burst are all meant for what took the first, and for nothing if that has gone.
bool Devices::IsStray(Vec2 position) {
    if (!_burst) return false;
    const bool isNear = (position - _burst->position).Length() <= kSameSpotUnits * Screen::PixelsPerUnit();
    if (!isNear || _burst->pause >= kNextTapSeconds || _burst->seconds >= kLongestBurst) {
        _burst.reset();
        return false;
    }
    _burst->pause = 0;
    // While that is still there, a tap just beside it is meant for its neighbour.
    return std::ranges::none_of(std::array{position, _burst->position}, [this](Vec2 point) {
        return _burst->taker && NearestHandling<IPointerClickHandler>(ObjectAt(point)) == _burst->taker;
    });
}

void Devices::Down(Vec2 position, int id) {
    if (leading == id) Cancel();  // its release got lost
    touches[id] = true;
    if (leading && _dragging) return;
    Ref<SceneObject> hit = ObjectAt(position);  // before another finger's tap takes it away
    if (leading) {
        if (Clock::RealTime() - _pressedAt > kLongestTap) _toClick = nullptr;  // that finger only rests there
        Release();
    }
    leading = id;
    _pressedAt = Clock::RealTime();
    pressedInFrame = true;
    pointer = {.position = position, .pressPosition = position};

    const Ref<SceneObject> caught = NearestScroller(hit, std::mem_fn(&IScroller::IsFlung));
    _toDrag = caught ? caught : NearestHandling<IDragHandler>(hit);
    if (IsStray(position)) return;  // but it may become a drag
    if (caught) hit = nullptr;
    Input::Select(NearestHandling<ISelectHandler>(hit));
    _pressed = NearestHandling<IPointerPressHandler>(hit);
    _toClick = NearestHandling<IPointerClickHandler>(hit);
    Tell<IPointerPressHandler>(_pressed, "OnPointerDown", &IPointerPressHandler::OnPointerDown, pointer);
}

void Devices::Move(Vec2 position, int id) {
    if ((leading && leading != id) || position == pointer.position) return;
    pointer.delta = position - std::exchange(pointer.position, position);
    if (!_toDrag) return;
    if (!_dragging) {
        if ((position - pointer.pressPosition).Length() < Input::DragThreshold()) return;
        _dragging = true;
        _toClick = nullptr;
        _toDrag = PassedOutwards(_toDrag, &IScroller::CanUseDrag, pointer);
        if (_pressed != _toDrag) ReleasePressed();
        Tell<IDragHandler>(_toDrag, "OnBeginDrag", [this](IDragHandler& handler) {
            if (_dragging) handler.OnBeginDrag(pointer);
        });
    }
    Tell<IDragHandler>(_toDrag, "OnDrag", [this](IDragHandler& handler) {
        if (_dragging) handler.OnDrag(pointer);
    });
}

void Devices::Up(Vec2 position, int id) {
    if (const auto touch = touches.find(id); touch != touches.end()) touch->second = false;
    if (leading != id) return;
    Move(position, id);
    Release();
}

void Devices::Release() {
    leading.reset();
    ReleasePressed();
    const Ref<SceneObject> clicked = std::exchange(_toClick, nullptr);
    if (clicked && clicked == NearestHandling<IPointerClickHandler>(ObjectAt(pointer.position))) {
        _burst = {clicked, pointer.position};
        Tell<IPointerClickHandler>(clicked, "OnPointerClick", &IPointerClickHandler::OnPointerClick, pointer);
    }
    EndDrag();
}

void Devices::Cancel() {
    for (auto& [id, down] : touches) down = false;
    leading.reset();
    pointer.cancelled = true;
    _toClick = nullptr;
    ReleasePressed();
    EndDrag();
}

void Devices::EndDrag() {
    const Ref<SceneObject> dragged = std::exchange(_toDrag, nullptr);
    if (std::exchange(_dragging, false)) Tell<IDragHandler>(dragged, "OnEndDrag", &IDragHandler::OnEndDrag, pointer);
}

void Devices::ReleasePressed() {
    Tell<IPointerPressHandler>(std::exchange(_pressed, nullptr), "OnPointerUp", &IPointerPressHandler::OnPointerUp,
                               pointer);
}

void Devices::KeyDown(Key key) {
    const Ref<IEscapeHandler> claim = key == Key::Escape ? SceneObject::Find<IEscapeHandler>() : nullptr;
    if (claim) {
        _keysTyped.set(Bit(key));
        claim->OnEscape();
    } else if (Input::WantsTyping()) {
        _keysTyped.set(Bit(key));
        Tell<ITypingHandler>(selected, "OnKey", &ITypingHandler::OnKey, key);
    } else if (!_keysHeld[Bit(key)]) {
        keysPressed.set(Bit(key));
    }
    _keysHeld.set(Bit(key));
}

// The Escape that has left a text field must not close the dialog as well.
void Devices::KeyUp(Key key) {
    if (!_keysTyped[Bit(key)]) keysReleased.set(Bit(key));
    _keysTyped.reset(Bit(key));
    _keysHeld.reset(Bit(key));
}

void Enqueue(Callback event) { devices->waiting.push_back(std::move(event)); }

const FrameStep inputStep(Phase::Input, [] { devices->BeginFrame(); });

}  // namespace

void Input::PointerDown(Vec2 position, int pointerId) {
    Enqueue([=] { devices->Down(position, pointerId); });
}
void Input::PointerMove(Vec2 position, int pointerId) {
    Enqueue([=] { devices->Move(position, pointerId); });
}
void Input::PointerUp(Vec2 position, int pointerId) {
    Enqueue([=] { devices->Up(position, pointerId); });
}
void Input::PointerCancel() {
    Enqueue([] { devices->Cancel(); });
}
void Input::KeyDown(Key key) {
    Enqueue([=] { devices->KeyDown(key); });
}
void Input::KeyUp(Key key) {
    Enqueue([=] { devices->KeyUp(key); });
}

void Input::Wheel(Vec2 position, Vec2 notches) {
    Enqueue([=] {
        const PointerData wheel{.position = position, .scroll = notches};
        const Ref<SceneObject> nearest = NearestHandling<IScrollHandler>(ObjectAt(position));
        Tell<IScrollHandler>(PassedOutwards(nearest, &IScroller::CanUseWheel, wheel), "OnScroll",
                             &IScrollHandler::OnScroll, wheel);
    });
}

void Input::Type(std::string text) {
    Enqueue([text = std::move(text)] { Tell<ITypingHandler>(Selected(), "OnTyped", &ITypingHandler::OnTyped, text); });
}

bool Input::WantsTyping() { return Handles<ITypingHandler>(devices->selected); }

int Input::TouchCount() { return static_cast<int>(devices->touches.size()); }
bool Input::IsPointerHeld() { return devices->leading.has_value(); }
bool Input::WasPointerPressed() { return devices->pressedInFrame; }
Vec2 Input::PointerPosition() { return devices->pointer.position; }
bool Input::IsPointerOverUI() { return bool(ObjectAt(PointerPosition())); }
bool Input::WasPressed(Key key) { return devices->keysPressed[Bit(key)]; }
bool Input::WasReleased(Key key) { return devices->keysReleased[Bit(key)]; }

float Input::DragThreshold() { return kDragThresholdUnits * Screen::PixelsPerUnit(); }
void Input::EndDrag() { devices->EndDrag(); }

Ref<SceneObject> Input::Selected() { return devices->selected; }

void Input::Select(Ref<SceneObject> object) {
    if (object == devices->selected) return;
    Tell<ISelectHandler>(std::exchange(devices->selected, object), "OnDeselect", &ISelectHandler::OnDeselect);
    if (object == devices->selected) Tell<ISelectHandler>(object, "OnSelect", &ISelectHandler::OnSelect);
}

}  // namespace engine
