#pragma once

#include "ui/widgets/component_view.h"

// A menu window that fills its parent. Its panel is the first canvas group below it.
class BaseWindowView : public ComponentView {
public:
    // Activates the window and hides it under that parent.
    void SetupBeforeShow(SceneObject& parent);
    // The view fills the parent, with its panel far below the screen.
    static void HideToUp(SceneObject& view, SceneObject& parent);
    static void OpenInCenter(SceneObject& view, SceneObject& parent);

    Ref<SceneObject> GetParent() const { return _parent; }
    SceneObject& rectTransform() const { return Object(); }

private:
    Ref<SceneObject> _parent;
};
