#pragma once

#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Button;
}

// Asks for an update when the remote variables recommend a newer version, and insists on it below the minimal one.
class NewVersionPopup : public PresentableCanvas {
public:
    // It is built closed.
    static NewVersionPopup& AddTo(SceneObject& scene);

    // Calls back when the player may go on: inside the call, once the prompt has closed, or never.
    void CheckVersions(Callback onPopupClosed);

    void OnCreated() override;
    void Dismiss() override;
    void CloseDialog() override { AnimateOut(); }

private:
    bool OpenIfOutdated();
    void Continue();

    Ref<SceneObject> window;
    Ref<Button> continueBtn, upgradeBtn, closeBtn;
    std::string currVersion, recommendVersion;
};
