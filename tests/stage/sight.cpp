/*
 * Works out, from the graphics being shown, which texts can be read and where a tap would land.
 * Objects are compared by their responder, the nearest one upwards that handles clicks, so a label
 * inside a button counts as the button. AcceptsTap asks whether that responder takes input,
 * FreePoint where a finger gets through to it.
 */
#include "stage/sight.h"

#include "engine/ui/button.h"
#include "engine/ui/label.h"

namespace sight {
namespace {

// The object that a tap on this one is meant for.
Ref<SceneObject> Responder(Ref<SceneObject> object) {
    // A disabled component doesn't stop the climb. An enabled control that refuses input does, and
    // AcceptsTap then answers false. Past the root the result is null.
    const auto responds = [](const std::unique_ptr<Component>& component) {
        return component->IsActiveAndEnabled() &&
               (dynamic_cast<IPointerClickHandler*>(component.get()) || dynamic_cast<Control*>(component.get()));
    };
    while (object && std::ranges::none_of(object->ComponentSpan(), responds)) object = object->Parent();
    return object;
}

// As GraphicAt, among those alone that take touches.
const Graphic* TopMost(const std::vector<Shown>& touchable, Vec2 screenPoint) {
    const Vec2 point = Screen::ToWorld(screenPoint);
    // The list runs from back to front, so the search starts at its end.
    for (auto shown = touchable.rbegin(); shown != touchable.rend(); ++shown)
        if (shown->clip.Contains(point) && shown->graphic->Covers(point)) return shown->graphic;
    return nullptr;
}

}  // namespace

std::vector<Writing> Writings() {
    std::vector<Writing> all;
    for (const Shown& shown : ShownGraphics()) {
        const auto* label = dynamic_cast<const Label*>(shown.graphic);
        // The two alphas multiply: 0.2 and 0.2 make 0.04, too faint to count.
        if (!label || shown.alpha * label->color.a < 0.05f || Trim(label->Text()).empty()) continue;
        const SceneObject& object = label->Object();
        if (std::abs(object.WorldScale().x * object.WorldScale().y) < 0.001f) continue;
        if (object.WorldBounds().Grown(0.01f).Intersection(shown.clip).IsEmpty()) continue;
        all.push_back({ReplaceAll(label->PlainText(), "\n", " "), label->Object()});
    }
    return all;
}

bool AcceptsTap(const Ref<SceneObject>& object) {
    const Ref<SceneObject> responder = Responder(object);
    // A responder without a Control is a plain click handler, which has no input state to ask.
    return responder && (!responder->Get<Control>() || responder->Get<Control>()->AcceptsInput());
}

std::optional<Vec2> FreePoint(SceneObject& object) {
    // Shares of the width and height, 49 points for each part, from the middle outwards.
    constexpr std::array kShares{0.5f, 0.35f, 0.65f, 0.2f, 0.8f, 0.08f, 0.92f};
    std::vector<Ref<SceneObject>> parts{object};
    for (const Ref<Graphic>& graphic : object.GetAllBelow<Graphic>())
        if (graphic->takesTouches) parts.emplace_back(graphic->Object());
    std::vector<Shown> touchable;
    std::ranges::copy_if(ShownGraphics(), std::back_inserter(touchable), &Shown::takesTouches);

    const Ref<SceneObject> responder = Responder(object);
    const Graphic* cover = nullptr;  // the last that was in the way
    for (const Ref<SceneObject>& part : parts)
        for (const float y : kShares)
            for (const float x : kShares) {
                const Vec2 point = part->ToScreen(part->LocalRect().At({x, y}));
                const Graphic* hit = TopMost(touchable, point);
                if (!hit || hit == cover) continue;
                // With a responder, a graphic outside the object counts too, such as the
                // background of the button around a label. Whether a graphic passes doesn't depend
                // on the point, so one refused before can be skipped above.
                if (responder ? Responder(hit->Object()) == responder : hit->Object().IsBelow(object)) return point;
                cover = hit;
            }
    return std::nullopt;
}

}  // namespace sight
