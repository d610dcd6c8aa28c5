#include "store/purchase_success_dialog.h"

#include "engine/motion/particles.h"
#include "engine/motion/stock_motion.h"
#include "engine/system/assets.h"
#include "foundation/audio/sound_manager.h"
#include "round/powerups/powerup_manager.h"
#include "store/screens/store_cards.h"
#include "ui/house/house.h"
#include "ui/widgets/layer_order_tracker.h"

using namespace house;

namespace {

constexpr Vec2 kItemSize{500, 500};
constexpr Color kShade = color::Ink.WithAlpha(0.7f);

struct PurchaseSuccessItemsConfig {
    QuickStoreType storeType = QuickStoreType::Gems;
    PowerupType powerupType = PowerupType::None;
    std::string itemTemplate;
    JSON_FIELDS(storeType, powerupType, itemTemplate)
};

struct PurchaseSuccessConfig {
    static const PurchaseSuccessConfig& Get() { return Assets::Load<PurchaseSuccessConfig>("PurchaseSuccessConfig"); }

    const PurchaseSuccessItemsConfig* ConfigForStore(QuickStoreType storeType) const {
        const auto found = std::ranges::find(configs, storeType, &PurchaseSuccessItemsConfig::storeType);
        return found == configs.end() ? nullptr : &*found;
    }

    std::string dialogTemplate;
    std::vector<PurchaseSuccessItemsConfig> configs;
    JSON_FIELDS(dialogTemplate, configs)
};

// The goods: a picture of their kind, unless it is given one.
class PurchaseSuccessItem : public Component {
public:
    static SceneObject::Builder Showing(const char* picture) {
        return [picture](SceneObject& root) {
            auto& item = root.Place(kItemSize).Add<PurchaseSuccessItem>();
            item._ownPicture = AddPicture(root, picture, Box::Fill());
            item.image = AddPicture(root, nullptr, Box::Fill());
            item.image->SetEnabled(false);
        };
    }

    void SetSprite(const Sprite& sprite) {
        image->sprite = sprite;
        image->SetEnabled(bool(sprite));
        _ownPicture->SetEnabled(!sprite);
    }

private:
    Ref<Image> image, _ownPicture;
};

class StartPurchaseSuccessDialogAnimationBehavior : public StateBehaviour {
    void OnStateEnter(Animator& animator, const AnimatorState&) override {
        if (const auto dialog = animator.Object().Get<PurchaseSuccessDialog>()) dialog->StartAnimation();
    }
};

void AddConfetti(SceneObject& parent) {
    auto& confetti = AddBox(parent, "Confetti", {{160, 160}}).Add<ParticleSystem>();
    confetti.sprites = {"confetti_1", "confetti_2", "confetti_3", "confetti_4", "confetti_5", "confetti_6"};
    confetti.playOnActivation = true;
    confetti.burst = 56;
    confetti.lifetime = {1.2f, 1.7f};
    confetti.size = {30, 50};
    confetti.speed = {900, 2000};
    confetti.angle = {0, 360};
    confetti.spin = {-240, 240};
    confetti.gravity = {0, -320};
    confetti.drag = 3;
}

const Template dialogTemplate("idPurchaseSuccessDialog", PurchaseSuccessDialog::Build);
const Template itemTemplates[] = {
    {"idPurchasedGems", PurchaseSuccessItem::Showing("gems_4")},
    {"idPurchasedPointBlockers", PurchaseSuccessItem::Showing("bundle_points_blocker_normal")},
    {"idPurchasedReDeals", PurchaseSuccessItem::Showing("bundle_redeal_normal")},
    {"idPurchasedClub", PurchaseSuccessItem::Showing("club_emblem")},
};
const Sample successSamples[] = {
    {"idPurchaseSuccessDialog", [](SceneObject&) { PurchaseSuccessDialog::Show({}, QuickStoreType::Gems, 1, {}); },
     0.8f},
    {"PurchaseSuccessOfClub", [](SceneObject&) { PurchaseSuccessDialog::Show({}, QuickStoreType::Empty, 1, {}); },
     0.8f},
};

}  // namespace

void PurchaseSuccessDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<PurchaseSuccessDialog>();
    root.Add<PlaySoundOnAwake>("PurchaseSuccess");
    ModalScreen screen(root, {.shade = kShade});
    dialog.positionsSettings = {{{{0, -334}, {0, 70}}, {{0, 306}, {0, -80}}}};

    SceneObject& block = *(dialog.particlesBlock = AddBox(screen.Object(), "Goods", {}));
    SceneObject& shine = AddBox(block, "Shine", {});
    AddPicture(shine, "glow", {{900, 900}}, color::Gold.WithAlpha(0.5f));
    AddTurningRays(shine, {{1000, 1000}}, color::GoldLight);
    AddPicture(shine, "collect_ring", {{640, 640}});
    AddConfetti(block);
    SceneObject& item = *(dialog.itemSpawnLocation = AddBox(block, "Item", {kItemSize}));
    dialog.titleBlock = AddBox(screen.Object(), "Title", {});
    SceneObject& ribbon = *AddRibbon(*dialog.titleBlock, "IT'S YOURS!", {{760, 128}}).Object().Parent();

    Animator& motion = screen.Motion();
    motion.State("Show")
        .clip->Scale(item, {{0, 1.6f}, {0.32f, 1, Ease::OutBack}})
        .Scale(shine, {{0, 0.4f}, {0.4f, 1, Ease::OutCubic}})
        .Scale(ribbon, {{0, 0.7f}, {0.32f, 1, Ease::OutBack}});
    motion.State("Shown").Add<StartPurchaseSuccessDialogAnimationBehavior>();

    // The goods leave for the corner in which the gems are counted.
    const float flight = dialog.itemMoveDuration, end = flight + dialog.itemCollapseDuration / 2;
    const Curve fading{{0, 1}, {flight, 0, Ease::InQuad}};
    motion.State("Dismiss").clip = Clip()
                                       .X(item, {{0, 0}, {end, 600, Ease::InQuad}})
                                       .Y(item, {{0, 0}, {end, 500, Ease::InCubic}})
                                       .Scale(item, {{0, 1}, {end, dialog.minItemScale, Ease::InQuad}})
                                       .Alpha(item, {{0, 1}, {flight, 1}, {end, 0}})
                                       .Alpha(block.Child(0), fading)
                                       .Alpha(block.Child(1), fading)
                                       .Alpha(ribbon, fading)
                                       .Tint(screen.Fade(), kShade.WithAlpha(0), kShade, {{0, 1}, {end, 0}});
}

void PurchaseSuccessDialog::Show(Sprite sprite, QuickStoreType storeType, int count, std::function<void(bool)> handler,
                                 Ref<Camera> inCamera) {
    const PurchaseSuccessConfig& config = PurchaseSuccessConfig::Get();
    PurchaseSuccessDialog& dialog = *LoadTemplate<PurchaseSuccessDialog>(config.dialogTemplate);
    if (const PurchaseSuccessItemsConfig* entry = config.ConfigForStore(storeType)) {
        dialog.powerupType = entry->powerupType;
        dialog.itemTemplate = entry->itemTemplate;
    }
    dialog.storeType = storeType;
    dialog.count = count;
    dialog.sprite = std::move(sprite);
    dialog.completionHandler = std::move(handler);
    dialog.SetBlocksPositions(storeType);
    LayerOrderTracker::BringToFront(dialog.Object(), std::move(inCamera));
}

void PurchaseSuccessDialog::SetBlocksPositions(QuickStoreType type) {
    const PositionsSetting& setting = positionsSettings[type == QuickStoreType::Empty ? 0 : 1];
    titleBlock->SetAnchoredPosition(setting.titleBlockPosition);
    particlesBlock->SetAnchoredPosition(setting.particlesBlockPosition);
}

void PurchaseSuccessDialog::OnCreated() {
    PresentableCanvas::OnCreated();
    animator = Object().Get<Animator>();
}

Routine PurchaseSuccessDialog::Celebrate() {
    co_await NextFrame{};
    if (const auto item = Templates::Instantiate<PurchaseSuccessItem>(itemTemplate, itemSpawnLocation))
        item->SetSprite(sprite);
    co_await Seconds{1};
    while (!startAnimation) co_await NextFrame{};
    co_await Seconds{itemMoveDuration * 0.6f};
    animator->SetTrigger("Trig-Dismiss");
}

void PurchaseSuccessDialog::Dismiss() {
    if (const auto handler = std::exchange(completionHandler, nullptr))
        Guard("the end of a purchase's celebration", [&] { handler(true); });
    PresentableCanvas::Dismiss();
}
