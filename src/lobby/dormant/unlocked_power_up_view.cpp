#include "lobby/dormant/unlocked_power_up_view.h"

#include "ui/house/house.h"

using namespace house;

namespace {

struct PowerUpDescr {
    const char *name, *picture, *description;
};

const OrderedMap<PowerupType, PowerUpDescr> kPowerUpTable{
    {PowerupType::ReDeal, {"New Hand", "powerup_redeal", "Have the cards dealt again before the round begins."}},
    {PowerupType::PointBlocker, {"Point Blocker", "powerup_points_blocker", "Block the points of a round."}},
};

const Template window(UnlockedPowerUpView::TemplateId, UnlockedPowerUpView::Build);
const Sample sample(UnlockedPowerUpView::TemplateId, [](SceneObject& screen) {
    const auto view = Templates::Instantiate<UnlockedPowerUpView>(UnlockedPowerUpView::TemplateId);
    view->SetupBeforeShow(screen);
    view->Show({}, PowerupType::ReDeal, 3);
});

}  // namespace

void UnlockedPowerUpView::Build(SceneObject& root) {
    auto& view = root.Add<UnlockedPowerUpView>();
    DialogPanel panel(root, {960, 824}, {ModalKind::Window});
    panel.Ribbon("UNLOCKED!");
    SceneObject& gift = panel.Content(408);
    AddPicture(gift, "rays", {{560, 560}}, color::Gold);
    view._picture = AddPicture(gift, {}, {{264, 367}});
    view._picture->Object().SetAngle(5);
    view._powerUpCountText = AddPlaque(gift, "", {{160, 60}, {136, -136}});
    view._powerUpNameText = panel.Title();
    view._powerUpDescriptionText = panel.Text();
    view._collectButton = panel.Buttons().Primary("COLLECT");
}

void UnlockedPowerUpView::Show(Callback action, PowerupType powerUpType, int powerUpCount) {
    const PowerUpDescr& powerUp = kPowerUpTable.at(powerUpType);
    Object().GetBelow<CanvasGroup>(Among::All)->Object().SetLocalPosition({});
    _picture->sprite = powerUp.picture;
    _powerUpNameText->SetText(powerUp.name);
    _powerUpDescriptionText->SetText(powerUp.description);
    _powerUpCountText->SetText(Format("x {0}", std::clamp(powerUpCount, 1, 999)));
    _collectButton->onClick.Add(this, [this, action = std::move(action)] {
        Object().Destroy();
        if (action) action();
    });
}
