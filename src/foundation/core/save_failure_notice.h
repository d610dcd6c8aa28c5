#pragma once

#include "engine/core.h"

// Tells the player, once in a run, that saving has been failing for some seconds. The preferences go on trying.
class SaveFailureNotice : public Component {
public:
    static void AddTo(SceneObject& scene);
    void OnCreated() override { Object().KeepAcrossLoads(); }
    void OnFrame() override;
};
