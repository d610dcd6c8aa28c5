/*
 * Gives tests a canvas, boxes placed on it or on a given parent, and conversion from world to
 * screen points.
 */
#pragma once

#include "engine/ui/label.h"
#include "stage/stage.h"

// An empty canvas to put bare widgets on.
class WidgetTest : public Stage {
protected:
    WidgetTest() { canvas->Add<Canvas>(); }

    SceneObject& Box(std::string name, Vec2 size, Vec2 position = {}, Ref<SceneObject> parent = nullptr) {
        return (parent ? parent : canvas)->AddChild(std::move(name)).Place(size, position);
    }
    static Vec2 At(float x, float y) { return Screen::FromWorld({x, y}); }

    Ref<SceneObject> canvas = SceneObject::Create("Canvas");
};

// Takes anything with x and y, sizes included, and ignores a z.
MATCHER_P2(IsAt, x, y, "") {
    *result_listener << "(" << arg.x << ", " << arg.y << ")";
    return std::abs(arg.x - x) < 0.01f && std::abs(arg.y - y) < 0.01f;
}
