/*
 * Works out which graphics are shown, in what order, and which of them a point touches.
 * DrawingOrder walks the scene tree, handing down rank, clip, opacity and touchability, and sorts
 * what it found; GraphicAt reads that list from the end, so what comes last is touched first. The
 * list lives in a shared buffer, and the next call of ShownGraphics or GraphicAt overwrites it.
 * The rest keeps the main camera and fits screen-filling canvases to the screen.
 */
#include "engine/ui/canvas.h"

#include <tuple>

#include "engine/core/global.h"
#include "engine/ui/graphic.h"

namespace engine {
namespace {

Global<Ref<Camera>> mainCamera;

// One walk over the tree, into buffers that keep their room from frame to frame.
class DrawingOrder {
public:
    const std::vector<Shown>& Collect() {
        _found.clear();
        _canvasCount = 0;
        for (const SceneObject* root : SceneObject::Roots()) Walk(*root, {});
        // The index keeps graphics of one rank in tree order, which the sort alone would not.
        std::ranges::sort(_found, {}, [](const Found& found) { return std::tie(found.rank, found.index); });
        _shown.clear();
        for (const Found& found : _found) _shown.push_back(found.shown);
        return _shown;
    }

private:
    using Rank = std::tuple<int, float, int, int>;
    struct Found {
        Rank rank;
        std::size_t index;
        Shown shown;
    };
    struct Inherited {
        std::optional<Rank> rank;  // none above the first canvas
        Shown shown{nullptr, 1, {}, 1, true};
    };

    // All elements of an object are applied before its graphics are added, so a mask or group also
    // acts on graphics that stand before it among the components. Inherited is a copy, which keeps
    // changes from the siblings.
    void Walk(const SceneObject& object, Inherited inherited) {
        if (!object.ActiveSelf()) return;
        bool hasGraphics = false;
        for (const auto& component : object.ComponentSpan()) {
            const auto* element = dynamic_cast<const CanvasElement*>(component.get());
            if (!element || !element->IsAlive()) continue;
            hasGraphics |= element->role == CanvasElement::Role::Graphic;
            if (!Apply(*element, inherited)) return;
        }
        if (hasGraphics && inherited.rank) AddGraphics(object, inherited);
        for (const SceneObject* child : object.ChildSpan()) Walk(*child, inherited);
    }

    // False if the element hides everything from here down.
    bool Apply(const CanvasElement& element, Inherited& inherited) {
        Shown& shown = inherited.shown;
        // A disabled canvas hides its branch; a disabled group or mask just has no effect.
        if (!element.Enabled()) return element.role != CanvasElement::Role::Canvas;
        switch (element.role) {
            case CanvasElement::Role::Canvas: {
                const auto& canvas = static_cast<const Canvas&>(element);
                if (inherited.rank && !canvas.FillsScreen() && !canvas.overrideSorting) break;
                const bool ownCamera = canvas.camera && !canvas.camera->IsMain();
                const float depth = ownCamera ? canvas.camera->depth : static_cast<float>(canvas.sortingOrder);
                // A canvas with its own camera is ordered by that camera's depth among the others'
                // sorting orders: depth 5 comes between orders 3 and 7 in one layer. Among equals,
                // the count puts the canvas found later last.
                inherited.rank = Rank(canvas.sortingLayer, depth, canvas.sortingOrder, ++_canvasCount);
                // Masks above end here, as a canvas with its own rank starts from the whole
                // screen; opacity and touch settings carry on.
                shown.clip = {Screen::ToWorld({}), Screen::ToWorld(Screen::Size())};
                if (canvas.FillsScreen()) shown.canvasScale = canvas.Object().WorldScale().x;
                break;
            }
            case CanvasElement::Role::Group: {
                const auto& group = static_cast<const CanvasGroup&>(element);
                shown.alpha *= Clamp01(group.alpha);
                shown.takesTouches &= group.takesTouches;
                return shown.alpha > 0;
            }
            case CanvasElement::Role::Mask: shown.clip = shown.clip.Intersection(element.Object().WorldBounds()); break;
            case CanvasElement::Role::Graphic: break;
        }
        return true;
    }

    void AddGraphics(const SceneObject& object, const Inherited& inherited) {
        for (const auto& component : object.ComponentSpan()) {
            Shown shown = inherited.shown;
            shown.graphic = dynamic_cast<Graphic*>(component.get());
            if (!shown.graphic || !shown.graphic->IsActiveAndEnabled() || shown.clip.IsEmpty()) continue;
            shown.takesTouches &= shown.graphic->takesTouches;
            _found.push_back({*inherited.rank, _found.size(), shown});
        }
    }

    std::vector<Found> _found;
    std::vector<Shown> _shown;
    int _canvasCount = 0;
};
Global<DrawingOrder> drawingOrder;

}  // namespace

Camera& Camera::Main() {
    if (!*mainCamera) {
        SceneObject& object = SceneObject::Create("Main Camera");
        object.KeepAcrossLoads();
        mainCamera = object.Add<Camera>();
    }
    return **mainCamera;
}

bool Camera::IsMain() const { return mainCamera->Get() == this; }

void Canvas::SetScaler(Vec2 referenceSize, float match) {
    _referenceSize = referenceSize;
    _match = match;
    Fit();
}

void Canvas::Fit() {
    if (!FillsScreen()) return;
    const Vec2 world(kReferenceSize.y * Screen::Aspect(), kReferenceSize.y);
    // A match of 0 follows the width, 1 the height. With a world of 1920 by 1080 and a reference
    // of 960 by 1080 they give 2 and 1, and a match of 0.5 gives about 1.41.
    const float scale = std::pow(world.x / _referenceSize.x, 1 - _match) * std::pow(world.y / _referenceSize.y, _match);
    SceneObject& object = Object();
    const Ref<SceneObject> parent = object.Parent();
    const float above = parent ? parent->WorldScale().x : 1;
    object.SetAnchor(anchor::Centre);
    object.SetPivot(anchor::Centre);
    object.SetSizeDelta(world / scale);
    // The parent's scale is divided out, unless it is 0.
    object.SetScale(above == 0 ? scale : scale / above);
    object.SetWorldPosition({});
}

void Canvas::OnCreated() {
    Fit();
    Screen::OnResized().Add(this, &Canvas::Fit);
}

// Looks from the object upwards, and the first enabled group that forbids it settles the matter; a
// disabled group is passed over.
bool CanvasGroup::AllowsInteraction(const SceneObject& object) {
    const Ref<CanvasGroup> group = object.Get<CanvasGroup>();
    if (group && group->Enabled() && !group->interactable) return false;
    return !object.Parent() || AllowsInteraction(*object.Parent());
}

const std::vector<Shown>& ShownGraphics() { return drawingOrder->Collect(); }

Ref<Graphic> GraphicAt(Vec2 screenPoint) {
    const Vec2 point = Screen::ToWorld(screenPoint);
    const std::vector<Shown>& all = ShownGraphics();
    for (auto shown = all.rbegin(); shown != all.rend(); ++shown)
        if (shown->takesTouches && shown->clip.Contains(point) && shown->graphic->Covers(point)) return shown->graphic;
    return nullptr;
}

}  // namespace engine
