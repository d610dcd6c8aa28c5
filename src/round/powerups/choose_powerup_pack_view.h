#pragma once

#include "round/powerups/powerup_store_manager.h"
#include "ui/dialogs/presentable_canvas.h"

// The packs of one power-up, side by side. It only reports the choice.
class ChoosePowerupPackView : public PresentableCanvas {
public:
    static constexpr const char* kTemplate = "idChoosePowerupPack";

    static void Build(SceneObject& root);
    void Show(const std::vector<PowerupPackConfig>& packs, Ref<Camera> camera);
    void CloseDialog() override;
    Ref<Camera> UsingCamera() const;  // also for the dialogs that follow

    Event<const PowerupPackConfig&> BuyClicked;
    Event<> Closed;

private:
    Ref<SceneObject> _contentParent;
};
