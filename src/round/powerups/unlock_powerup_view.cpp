#include "round/powerups/unlock_powerup_view.h"

#include "backend/catalog_records.h"
#include "backend/play_fab_manager.h"
#include "engine/system/assets.h"
#include "foundation/audio/sound_manager.h"
#include "round/powerups/power_up_card.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"
#include "ui/widgets/probe_network.h"

namespace {

constexpr const char* kTemplate = "idUnlockPowerup";

const Template unlockDialog(kTemplate, UnlockPowerupView::Build);
const house::Sample unlockSample(kTemplate, [](SceneObject&) {
    PresentableCanvas::LoadTemplate<UnlockPowerupView>(kTemplate)->Show(PowerupType::ReDeal, 3);
});

}  // namespace

std::optional<UnlockPowerUpViewData> UnlockPowerUpViewDataContainer::Get(PowerupType type) {
    const Json& list =
        Assets::Load<Json>("client_values")["UnlockPowerUpViewDataContainer"]["_unlockPowerUpViewDataList"];
    for (const UnlockPowerUpViewData& entry : list.As<std::vector<UnlockPowerUpViewData>>())
        if (entry.powerupType == type) return entry;
    return std::nullopt;
}

Ref<UnlockPowerupView> UnlockPowerupView::CreateAndShow(IPowerupManager& manager, const UnlockPowerUpUIPopupData& data,
                                                        Callback closed) {
    const auto view = LoadTemplate<UnlockPowerupView>(kTemplate);
    view->completionHandler = std::move(closed);
    view->Show(data.PowerUp, GetPowerUpId(data.PowerUp) ? manager.GetBalance(data.PowerUp) : 0);
    return view;
}

std::optional<std::string> UnlockPowerupView::GetPowerUpId(PowerupType type) {
    if (type == PowerupType::PointBlocker) return "powerup.PointBlocker";
    if (type == PowerupType::ReDeal) return "powerup.Redeal";
    return std::nullopt;
}

void UnlockPowerupView::FetchName(PowerupType type, Label& label) {
    const auto id = GetPowerUpId(type);
    if (!id || !PlayFabManager::IsLoggedIn()) return;
    PlayFabManager::GetCatalogItem(std::nullopt, *id, Bind(&label, [&label](const CatalogItem* item) {
                                       if (item && !item->DisplayName.empty()) label.SetPlainText(item->DisplayName);
                                   }));
}

void UnlockPowerupView::OnCreated() {
    Tween::Spin(rotatingObject, -360, rotationTime).With(Ease::Linear).Forever();
    PresentableCanvas::OnCreated();
}

void UnlockPowerupView::Show(PowerupType type, int balance) {
    if (const auto entry = UnlockPowerUpViewDataContainer::Get(type)) {
        _powerupName->SetText(entry->popupName);
        _powerupDescription->SetText(entry->popupDescription);
        _powerupIcon->sprite = entry->icon;
        _powerupCount->SetText(Format("x{0}", balance));
    }
    FetchName(type, *_powerupName);
    SoundManager::PlaySound("PowerUpUnlocked");
    AnimateIn();
}

void UnlockPowerupView::OnCollect() {
    ProbeNetwork(Bind(this, [this](bool online) {
        if (online) return CloseDialog();
        InfoDialog::ShowFeatureOffline("UnlockPowerupView", "", Bind(this, &UnlockPowerupView::CloseDialog));
    }));
}

void UnlockPowerupView::Build(SceneObject& root) {
    using namespace house;
    auto& view = root.Add<UnlockPowerupView>();
    DialogPanel panel(root, {960, 824});
    const auto down = [](Vec2 size, float y) { return Box{size, {0, -y}, anchor::Top}; };
    view.rotatingObject = AddPicture(panel.Object(), "rays", down({560, 560}, 300), color::Gold).Object();
    panel.Ribbon("UNLOCKED!");

    view._powerupIcon = AddPicture(panel.Object(), {}, down({264, 367}, 300));
    view._powerupIcon->Object().SetAngle(5);
    view._powerupCount = AddCountBadge(panel.Object(), {{116, 116}, {136, -424}, anchor::Top});
    view._powerupName = AddText(panel.Object(), "", type::Title(), down({800, 110}, 556));
    view._powerupDescription = AddText(panel.Object(), "", type::Body(), down({560, 110}, 664));
    panel.Buttons().Primary("COLLECT").onClick.Add(&view, &UnlockPowerupView::OnCollect);
}
