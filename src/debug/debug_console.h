#pragma once

#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Camera;
}

// The developers' dialog: a column of tabs, and the chosen one's panel.
class DebugConsole : public PresentableCanvas {
public:
    static constexpr const char* kTemplate = "Prefabs/DebugConsole";

    static Ref<DebugConsole> Show() { return Templates::Instantiate<DebugConsole>(kTemplate); }
    static void Build(SceneObject& root);

    void OnCreated() override;
    void CloseDialog() override {}
};

// The bug that opens the console, with the number of errors since the log was last opened. Outside debug mode it
// removes itself as it is created.
class DebugButton : public Component {
public:
    static void AddTo(SceneObject& scene, Vec2 fromTopLeft = {188, -76});

    void OnCreated() override;
    void ShowDebugConsole() const;

    Ref<Camera> camera;
};
