#pragma once

#include "round/powerups/powerup_manager.h"
#include "ui/dialogs/base_window_view.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

// A plain window for a number of power-ups.
class UnlockedPowerUpView : public BaseWindowView {
public:
    static constexpr const char* TemplateId = "idUnlockedPowerUpView";
    static void Build(SceneObject& root);

    // `action` runs once, when it is collected. Throws for a power-up that it has no words for.
    void Show(Callback action, PowerupType powerUpType, int powerUpCount);

private:
    Ref<Image> _picture;
    Ref<Button> _collectButton;
    Ref<Label> _powerUpNameText, _powerUpCountText, _powerUpDescriptionText;
};
