#pragma once

#include "ui/views/ui_view.h"

// The finger that points a new player to the next thing to tap. It has no template, so it is never seen.
class TutorialFingerStateView : public UIView {
public:
    static inline Global<Ref<SceneObject>> PassButtonRectTransform;
};
