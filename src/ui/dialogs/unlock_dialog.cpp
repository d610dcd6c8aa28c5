#include "ui/dialogs/unlock_dialog.h"

#include "engine/system/assets.h"
#include "foundation/core/provider_manager.h"
#include "ui/house/house.h"

using namespace house;

const UnlockDialogConfig& UnlockDialogConfig::Get() { return Assets::Load<UnlockDialogConfig>("UnlockDialogConfig"); }

const UnlockItemConfig* UnlockDialogConfig::ConfigForItem(UnlockType unlock) const {
    const auto row = std::ranges::find(unlockItems, unlock, &UnlockItemConfig::unlock);
    return row == unlockItems.end() ? nullptr : &*row;
}

void UnlockDialog::Show(UnlockType unlock, Callback handler) {
    const UnlockItemConfig* item = UnlockDialogConfig::Get().ConfigForItem(unlock);
    if (!item) {
        Log::Error("UnlockDialogConfig has no row for " + EnumName(unlock));
        if (handler) handler();
        return;
    }
    UnlockDialog& dialog = Create(std::move(handler));
    dialog.unlockItemTemplate = item->itemTemplate;
    dialog.headerText->SetText(item->titleKey);
    dialog.descriptionText->SetText(item->descriptionKey);
    if (const auto unlocks = ProviderManager::GetManager<IUnlockManager>()) unlocks->UnlockItemByUnlockType(unlock);
}

Ref<UnlockDialog> UnlockDialog::Show(bool forceExit, Callback handler) {
    UnlockDialog& dialog = Create(std::move(handler));
    dialog.headerText->Object().SetActive(false);
    dialog.Object().Get<Animator>()->SetBool(FORCE_SKIP_NAME, forceExit);
    return dialog;
}

UnlockDialog& UnlockDialog::Create(Callback handler) {
    UnlockDialog& dialog = *Templates::Instantiate<UnlockDialog>(UnlockDialogConfig::Get().dialogTemplate);
    dialog.completionHandler = std::move(handler);
    return dialog;
}

void UnlockDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<UnlockDialog>();
    DialogPanel panel(root, {960, 824});
    panel.Ribbon("UNLOCKED!");
    dialog.itemSpawnContainer = panel.Content(408);
    AddPicture(*dialog.itemSpawnContainer, "rays", {{560, 560}}, color::Gold);
    dialog.headerText = panel.Title();
    dialog.descriptionText = panel.Text();
    panel.Buttons().Primary("GREAT!").onClick.Add(&dialog, &UnlockDialog::AnimateOut);
    panel.Motion().Go("Show", "Dismissed").If(FORCE_SKIP_NAME);
}

void UnlockDialog::OnFirstFrame() {
    if (!unlockItemTemplate.empty()) Templates::Instantiate(unlockItemTemplate, itemSpawnContainer);
}

namespace {

constexpr const char* kPath = "Prefabs/Dialogs/UnlockDialog";

SceneObject::Builder ItemPicture(const char* art) {
    return [art](SceneObject& root) { AddPicture(root, art, {{360, 360}}); };
}

const Template templates[] = {
    {kPath, UnlockDialog::Build},
    {"Prefabs/UnlockItems/DailyGoal", ItemPicture("goal_win")},
    {"Prefabs/UnlockItems/ReDeal", ItemPicture("powerup_redeal")},
    {"Prefabs/UnlockItems/PointBlocker", ItemPicture("powerup_points_blocker")},
};

const Sample unlockSamples[] = {
    {kPath, [](SceneObject&) { UnlockDialog::Show(UnlockType::PointBlocker, {}); }},
    {"Prefabs/Dialogs/UnlockDialog/goal", [](SceneObject&) { UnlockDialog::Show(UnlockType::DailyGoal, {}); }},
};

}  // namespace
