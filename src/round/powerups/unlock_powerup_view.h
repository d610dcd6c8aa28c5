#pragma once

#include "engine/system/json.h"
#include "round/powerups/unlock_power_up_popup.h"
#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

struct UnlockPowerUpViewData {
    PowerupType powerupType = PowerupType::None;
    std::string popupId, popupName, popupDescription, icon;
    JSON_FIELDS(powerupType, popupId, popupName, popupDescription, icon)
};

struct UnlockPowerUpViewDataContainer {
    static std::optional<UnlockPowerUpViewData> Get(PowerupType type);
};

// Presents a power-up that has just been unlocked. Collecting grants nothing more.
class UnlockPowerupView : public PresentableCanvas {
public:
    static Ref<UnlockPowerupView> CreateAndShow(IPowerupManager& manager, const UnlockPowerUpUIPopupData& data,
                                                Callback closed);
    static std::optional<std::string> GetPowerUpId(PowerupType type);
    // Puts the catalog's name for it on the label, if and when the back end has one.
    static void FetchName(PowerupType type, Label& label);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void Show(PowerupType type, int balance);
    void CloseDialog() override { AnimateOut(); }

private:
    static constexpr float rotationTime = 10;

    void OnCollect();

    Ref<Label> _powerupName, _powerupDescription, _powerupCount;
    Ref<Image> _powerupIcon;
    Ref<SceneObject> rotatingObject;
};
