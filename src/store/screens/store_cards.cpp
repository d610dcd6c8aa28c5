/*
 * Builds the store's cards from panels, pictures and labels, and lists them by template name. The
 * builders only lay things out: labels start empty, and the card components fill them when
 * ReloadData runs. A root must get its size from AddLargeCard or AddSmallCard before
 * AddPriceButton is called, since that measures the root to choose its button. A tap on the price
 * goes to the card's PurchaseProduct, with the source that SellOnTap has set.
 */
#include "store/screens/store_cards.h"

#include "store/screens/store_item_button.h"
#include "ui/house/house.h"
#include "ui/widgets/labels.h"

using namespace house;

namespace {

// An icon and a number, as wide as they need to be.
std::pair<Image&, Label&> AddIconAndNumber(SceneObject& row, Sprite icon, float iconSize, float numberSize, float gap) {
    // The label overflows rather than shrinks, and the fitter takes its width from the text, so a
    // longer number pushes the row wider. After changing the text, the row has to be laid out
    // again, as the ReloadData methods do.
    row.Add<HorizontalLayout>(gap);
    Image& image = AddPicture(row, icon, {{iconSize, iconSize}});
    const TextStyle style = type::Number(numberSize).Colored(color::OnNight).Fitted(TextFit::Overflow);
    Label& number = AddText(row, "", style, {{0, iconSize}});
    number.Object().Add<SizeFitter>(SizeFitter::Fit::Width);
    return {image, number};
}

void AddCardPaper(SceneObject& root, Vec2 size) {
    root.Place(size);
    AddPaperPanel(root, Box::Fill()).takesTouches = true;
}

}  // namespace

void AddLargeCard(SceneObject& root) { AddCardPaper(root, kLargeCard); }

void AddSmallCard(SceneObject& root, Sprite picture) {
    AddCardPaper(root, kSmallCard);
    AddPicture(root, "store_window_small", {{296, 164}, {0, -102}, anchor::Top});
    AddPicture(root, std::move(picture), {{208, 180}, {0, -66}, anchor::Top});
}

StockButton& AddPriceButton(SceneObject& card) {
    // Anything taller than a small card counts as large: 684 is over 326, so a large card gets the
    // 360 wide button and a small one the 260 wide one.
    const bool isLarge = card.Size().y > kSmallCard.y;
    const Box box = isLarge ? Box{{360, 96}, {0, 82}, anchor::Bottom} : Box{{260, 88}, {0, 78}, anchor::Bottom};
    StockButton& button = AddButton(card, ButtonKind::Gold, "", box);
    // Only the font is borrowed from the name style; the rest of the button's own lettering stays.
    button.Caption().format.font = type::Name().format.font;
    button.Caption().format.size = 48;
    return button;
}

Label& AddAmountPlaque(SceneObject& parent, Sprite icon, const Box& box) {
    SceneObject& row = AddBox(AddNightPanel(parent, box).Object(), "Amount", {{}, {0, 2}, anchor::Centre, {1, 1}});
    // Both sizes follow the height of the box: a plaque 60 high gets an icon of 48 and a number of
    // 44.4.
    return AddIconAndNumber(row, std::move(icon), box.size.y * 0.8f, box.size.y * 0.74f, 8).second;
}

void AddTurningRays(SceneObject& parent, const Box& box, Color tint) {
    // Linear, because any easing would show as a change of speed each time the endless turn starts
    // over.
    Tween::Spin(AddPicture(parent, "rays", box, tint).Object(), -360, 24).With(Ease::Linear).Forever().InRealTime();
}

// The cards.

namespace {

void SellOnTap(StoreItemButtonBase& card, StockButton& price) {
    card.source = "MainStore";
    price.onClick.Add(&card, [&card] { card.PurchaseProduct(); });
}

// Adds to the stock bundle controller a plaque that fits itself around the contents, and a window
// that can change with the picture.
class BundleCard : public BundleStoreItemController {
public:
    static void Build(SceneObject& root) {
        auto& card = root.Add<BundleCard>();
        BundleStoreUIData& ui = card.bundleStoreUIData;
        AddLargeCard(root);
        card._window = AddPicture(root, "store_window_large", {{396, 290}, {0, -165}, anchor::Top});
        // A stand-by picture, which remains if the store's data has none for the item. ReloadData
        // replaces it otherwise.
        ui.masterImageIcon = AddPicture(root, "gift_closed", {{380, 330}, {0, -122}, anchor::Top});
        card._plaque = AddNightPanel(root, {{200, 72}, {0, -316}, anchor::Top}).Object();
        card._slots = AddBox(*card._plaque, "Contents", {{0, 60}, {0, 2}});
        card._slots->Add<HorizontalLayout>(14);
        card._slots->Add<SizeFitter>(SizeFitter::Fit::Width);
        // The number of slots is the limit on what the card can show: of five kinds of goods,
        // three appear.
        for (int i = 0; i < 3; ++i) ui.bundleItems.push_back(AddSlot(*card._slots));
        ui.titleTextLabel = AddText(root, "", type::Title(52), Box::Band(64, 400, 32));
        ui.contentTextLabel = AddText(root, "", type::Body(34).Colored(color::OnPaperSoft), Box::Band(104, 488, 36));
        StockButton& price = AddPriceButton(root);
        ui.priceTextLabel = price.Caption();
        SellOnTap(card, price);
    }

private:
    static BundleItem& AddSlot(SceneObject& row) {
        SceneObject& object = AddBox(row, "Slot", {{0, 52}});
        auto& slot = object.Add<BundleItem>();
        const auto [icon, number] = AddIconAndNumber(object, nullptr, 52, 38, 4);
        // The icon stays off until SetBundleItemData finds a sprite for it, and the slot stays
        // inactive until SetItemObjectState finds it filled.
        icon.SetEnabled(false);
        slot.itemIconImage = icon;
        slot.amountText = number;
        object.Add<SizeFitter>(SizeFitter::Fit::Width);
        object.SetActive(false);
        return slot;
    }

    // The base class goes first, as it fills the slots and sets the picture that the rest of this
    // measures and reads. The title is then set again, this time fitted to one line.
    void ReloadData() override {
        constexpr float kWidestContents = 352;
        BundleStoreItemController::ReloadData();
        SetTextOnOneLine(*bundleStoreUIData.titleTextLabel, catalogItem->DisplayName, 52);
        // The width is read straight after, so the layout can't be left for later.
        Layout::RebuildNow(*_slots);
        const float width = _slots->Size().x;
        _plaque->SetActive(width > 0);
        // The plaque is 32 wider than its contents, but never under 188 or over 384. Contents of
        // 100 give 188, and 300 give 332. Contents of 440 give 384, and the row is scaled by 352 /
        // 440 = 0.8 to fit. With a width of zero the plaque is hidden.
        _plaque->SetSize(Horizontal, std::max(std::min(width, kWidestContents) + 32, 188.0f));
        _slots->SetScale(width > kWidestContents ? kWidestContents / width : 1);
        const Sprite& picture = bundleStoreUIData.masterImageIcon->sprite;
        if (picture && picture.Name().starts_with("bundle_redeal")) _window->sprite = "store_window_night";
    }

    Ref<Image> _window;
    Ref<SceneObject> _plaque, _slots;
};

// Returns a builder rather than building. It keeps the bare pointer, so `picture` must outlive it,
// as a string literal does.
SceneObject::Builder GemCard(const char* picture) {
    return [picture](SceneObject& root) {
        auto& card = root.Add<StoreItemButton>();
        AddSmallCard(root, picture);
        card.amountTextLabel = AddAmountPlaque(root, "gem", {{188, 60}, {0, -164}, anchor::Top});
        StockButton& price = AddPriceButton(root);
        card.priceTextLabel = price.Caption();
        SellOnTap(card, price);
    };
}

// BundleCard::Build is itself a builder, while GemCard is called here to make one for each
// picture. The six gem cards differ in nothing else.
const Template cards[] = {
    {"idStoreBundleCard", BundleCard::Build}, {"idStoreGemCard1", GemCard("gems_1")},
    {"idStoreGemCard2", GemCard("gems_2")},   {"idStoreGemCard3", GemCard("gems_3")},
    {"idStoreGemCard4", GemCard("gems_4")},   {"idStoreGemCard5", GemCard("gems_5")},
    {"idStoreGemCard6", GemCard("gems_6")},
};

}  // namespace
