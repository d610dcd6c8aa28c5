#include "round/powerups/choose_powerup_pack_view.h"

#include "engine/system/assets.h"
#include "ui/house/house.h"
#include "ui/widgets/layer_order_tracker.h"

namespace {

using namespace house;

constexpr Vec2 kPanel{1220, 700}, kPack{352, 504};
constexpr float kPackPitch = 380, kRowWidth = 3 * kPackPitch;

struct PowerupPacksIconsData {
    static PowerupPacksIconsData Load() {
        return Assets::Load<Json>("client_values")["PowerupPacksIconsData"].As<PowerupPacksIconsData>();
    }
    Sprite GetSprite(PowerupType type, PowerupPackIconSize size) const {
        if (type == PowerupType::None) throw std::out_of_range("powerupType");
        return (type == PowerupType::ReDeal ? _reDealSptires : _pointBlockerSprites).at(static_cast<int>(size));
    }

    std::vector<std::string> _reDealSptires, _pointBlockerSprites;
    JSON_FIELDS(_reDealSptires, _pointBlockerSprites)
};

class PowerupPackItem : public Component {
public:
    static PowerupPackItem& AddTo(SceneObject& parent, float x) {
        SceneObject& row = AddRow(parent, {kPack, {x, 0}}).Object();
        auto& item = row.Add<PowerupPackItem>();
        const auto down = [](Vec2 size, float y) { return Box{size, {0, -y}, anchor::Top}; };
        item._window = AddPicture(row, {}, down({320, 236}, 134));
        item._icon = AddPicture(row, {}, down({310, 269}, 106));
        item._packCount = AddPlaque(row, "", down({140, 78}, 250));
        item._packCount->color = color::OnNight;
        item._packName = AddText(row, "", type::Name(), down({324, 60}, 336));
        item._buyButton = AddButton(row, ButtonKind::Gold, "", down({280, kTileButton}, 430));
        item._buyButton->SetIcon("gem");
        item._buyButton->onClick.Add(&item, [&item] { item.BuyClicked.Invoke(item._pack); });
        return item;
    }

    void Init(const PowerupPackConfig& pack) {
        _pack = pack;
        _window->sprite = pack.Type == PowerupType::ReDeal ? "store_window_large" : "store_window_night";
        _icon->sprite = PowerupPacksIconsData::Load().GetSprite(pack.Type, pack.IconSize);
        _packName->SetText(pack.PowerupName);
        _packCount->SetText(ToText(pack.PowerupsCount));
        _buyButton->SetText(ToText(pack.Price));
    }

    Event<const PowerupPackConfig&> BuyClicked;

private:
    Ref<Image> _window, _icon;
    Ref<Label> _packName, _packCount;
    Ref<StockButton> _buyButton;
    PowerupPackConfig _pack;
};

SceneObject::Builder Showing(PowerupType type) {
    return [type](SceneObject&) {
        using enum PowerupPackIconSize;
        const std::string name = PowerupTypeExtension::ToNameString(type);
        PresentableCanvas::LoadTemplate<ChoosePowerupPackView>(ChoosePowerupPackView::kTemplate)
            ->Show({{"", "", name, 3, type, Small, 10},
                    {"", "", name, 7, type, Normal, 20},
                    {"", "", name, 15, type, Big, 40}},
                   nullptr);
    };
}

const Template chooser(ChoosePowerupPackView::kTemplate, ChoosePowerupPackView::Build);
const Sample packSamples[] = {{ChoosePowerupPackView::kTemplate, Showing(PowerupType::ReDeal)},
                              {"idChoosePowerupPack/blocker", Showing(PowerupType::PointBlocker)}};

}  // namespace

void ChoosePowerupPackView::Show(const std::vector<PowerupPackConfig>& packs, Ref<Camera> camera) {
    LayerOrderTracker::BringToFront(Object(), std::move(camera));
    const float width = kPackPitch * static_cast<float>(packs.size());
    _contentParent->SetScale(kRowWidth / std::max(width, kRowWidth));
    float x = (kPackPitch - width) / 2;
    for (const PowerupPackConfig& pack : packs) {
        PowerupPackItem& item = PowerupPackItem::AddTo(*_contentParent, std::exchange(x, x + kPackPitch));
        item.Init(pack);
        item.BuyClicked.Add(this, [this](const PowerupPackConfig& chosen) { BuyClicked.Invoke(chosen); });
    }
    TakeBackKey([this] { CloseDialog(); });
    AnimateIn();
}

void ChoosePowerupPackView::CloseDialog() {
    Closed.InvokeOnce();
    AnimateOut();
}

Ref<Camera> ChoosePowerupPackView::UsingCamera() const { return Object().Get<Canvas>()->camera; }

void ChoosePowerupPackView::Build(SceneObject& root) {
    auto& view = root.Add<ChoosePowerupPackView>();
    DialogPanel panel(root, kPanel);
    panel.Ribbon("POWER-UPS");
    panel.CloseButton().onClick.Add(&view, &ChoosePowerupPackView::CloseDialog);
    view._contentParent = AddBox(panel.Object(), "Packs", {{}, {0, -132 - kPack.y / 2}, anchor::Top});
}
