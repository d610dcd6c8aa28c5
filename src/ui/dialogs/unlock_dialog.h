#pragma once

#include "engine/system/json.h"
#include "lobby/levels/unlock_manager.h"
#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Label;
}

struct UnlockItemConfig {
    UnlockType unlock{};
    std::string itemTemplate, titleKey, descriptionKey;
    JSON_FIELDS(unlock, itemTemplate, titleKey, descriptionKey)
};

struct UnlockDialogConfig {
    static const UnlockDialogConfig& Get();
    const UnlockItemConfig* ConfigForItem(UnlockType unlock) const;  // null without a row

    std::string dialogTemplate;
    std::vector<UnlockItemConfig> unlockItems;
    JSON_FIELDS(dialogTemplate, unlockItems)
};

// Announces a new feature.
class UnlockDialog : public PresentableCanvas {
public:
    static constexpr const char* FORCE_SKIP_NAME = "ForceSkipToExit";

    // Also unlocks it. A type without a row is logged, and only the handler runs.
    static void Show(UnlockType unlock, Callback handler);
    // Without a header. With `forceExit` it ends before it has opened.
    static Ref<UnlockDialog> Show(bool forceExit, Callback handler = {});

    static void Build(SceneObject& root);
    void OnFirstFrame() override;
    void CloseDialog() override {}

    std::string unlockItemTemplate;  // may be empty

private:
    static UnlockDialog& Create(Callback handler);

    Ref<SceneObject> itemSpawnContainer;
    Ref<Label> headerText, descriptionText;
};
