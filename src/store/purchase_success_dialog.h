#pragma once

#include "engine/draw/sprite.h"
#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Animator;
class Camera;
}  // namespace engine
enum class PowerupType;

NAMED_ENUM(QuickStoreType, Gems, PointBlocker, ReDeal, Empty);

// A moment of celebration after a purchase. It closes by itself.
class PurchaseSuccessDialog : public PresentableCanvas {
public:
    // Without a sprite it shows the type's own picture. The handler hears true when the dialog is dismissed.
    static void Show(Sprite sprite, QuickStoreType storeType, int count, std::function<void(bool)> handler,
                     Ref<Camera> inCamera = nullptr);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void OnFirstFrame() override { StartRoutine(Celebrate()); }
    void Dismiss() override;
    void CloseDialog() override {}
    void StartAnimation() { startAnimation = true; }

private:
    struct PositionsSetting {
        Vec2 titleBlockPosition, particlesBlockPosition;
    };

    void SetBlocksPositions(QuickStoreType type);
    Routine Celebrate();

    Ref<SceneObject> itemSpawnLocation, titleBlock, particlesBlock;
    std::array<PositionsSetting, 2> positionsSettings;  // for Empty, and for all others
    float itemMoveDuration = 0.25f, itemCollapseDuration = 0.25f, minItemScale = 0.25f;
    bool startAnimation = false;
    std::function<void(bool)> completionHandler;
    Ref<Animator> animator;
    std::string itemTemplate;
    int count = 0;
    Sprite sprite;
    QuickStoreType storeType = QuickStoreType::Gems;
    PowerupType powerupType{};
};
