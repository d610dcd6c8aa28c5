/*
 * Fills the store's cards from their catalog and store items, and carries a tap through to a
 * purchase. On the first frame a card finds the store above it and loads its texts and pictures. A
 * tap probes the network, then asks the purchase manager, whose result comes back to
 * OnPurchaseResult and can end in the store being dismissed. The catalog item drives price, texts
 * and contents; the store item is needed only for the picture.
 */
#include "store/screens/store_item_button.h"

#include "backend/play_fab_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "foundation/core/notification_manager.h"
#include "store/purchase_manager.h"
#include "store/purchase_outcome.h"
#include "store/purchase_success_dialog.h"
#include "store/sale_assets.h"
#include "store/screens/store_canvas.h"
#include "store/store_item_custom_data.h"
#include "store/store_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/probe_network.h"

void StoreItemButtonBase::OnFirstFrame() {
    // Null when the card isn't inside a store, which is why OnPurchased and DismissStore test it.
    presentableStore = Object().GetAbove<PresentableStore>();
    // The ReloadData methods read the catalog item without a test and rely on this one. A card
    // without an item keeps its template's looks.
    if (catalogItem) ReloadData();
}

void StoreItemButtonBase::OnDeactivated() { NotificationManager::RemoveObserver(this); }

void StoreItemButtonBase::PurchaseProduct() {
    const auto buyIfOnline = Bind(this, [this](bool isOnline) {
        // Both tests must pass, or the offline dialog is shown and nothing is bought. The overload
        // called here does no probing of its own, so whoever calls it directly skips these tests.
        if (isOnline && PlayFabManager::IsSafeToMakeRequest()) return PurchaseProduct(source, "StoreButton");
        InfoDialog::ShowFeatureOffline("StoreItemButton", "offline");
    });
    ProbeNetwork(buyIfOnline, Camera);
}

// The purchase manager shows the spinner.
void StoreItemButtonBase::PurchaseProduct(const std::string& purchaseSource, const std::string& trigger) {
    if (!catalogItem) return ErrorCanvas::Show("Please, try again later.");
    PurchaseManager::MakeInAppPurchase(catalogItem->ItemId, purchaseSource, trigger,
                                       Bind(this, &StoreItemButtonBase::OnPurchaseResult));
}

void StoreItemButtonBase::OnPurchaseResult(const PurchaseResult& result) {
    const auto celebrate = [this] {
        // The purchase is noted before the dialog opens. The store leaves only when the dialog
        // calls back, whatever its answer.
        OnPurchased();
        PurchaseSuccessDialog::Show(Picture(), QuickStoreType::Gems, 10, Bind(this, [this](bool) { DismissStore(); }),
                                    Camera);
    };
    ShowPurchaseOutcome(result, celebrate, [this] { DismissStore(); });
}

Sprite StoreItemButtonBase::Picture() const {
    // A card without a store item, or whose store item has no bundle data, gives an empty sprite.
    const auto data = storeItem ? StoreItemCustomDataManager::GetBundleData(*storeItem) : std::nullopt;
    return data ? RevampedSaleAssets::Get().GetAssetSprite(data->iconName) : Sprite();
}

void StoreItemButtonBase::OnPurchased() {
    if (presentableStore) presentableStore->TrackPurchaseHasBeenMade();
}

void StoreItemButtonBase::DismissStore() {
    if (presentableStore) presentableStore->Leave();
}

// Needs a catalog item with an "RM" price. A value of 499 stands for 4.99.
unsigned StoreItemButtonBase::RealMoneyPrice() const { return catalogItem.value().VirtualCurrencyPrices.at("RM"); }

void StoreItemButton::ReloadData() {
    const auto& bundle = catalogItem->Bundle;
    // Stays null for an item that is no bundle, or a bundle without gems; the amount label is then
    // left as it was.
    const unsigned* gems = bundle ? bundle->BundledVirtualCurrencies.Find(PurchaseManager::GemsCurrencyID) : nullptr;
    if (amountTextLabel && gems) amountTextLabel->SetText(ToText(*gems));
    if (priceTextLabel) priceTextLabel->SetPlainText(StoreManager::PriceText(catalogItem->ItemId));
    // The label's width has changed with its text, so its row is laid out again to keep icon and
    // number together.
    if (amountTextLabel) Layout::RebuildNow(*amountTextLabel->Object().Parent());
}

void BundleItem::SetBundleItemData(const std::string& id, int quantity) {
    // Gems are shown as a bare amount, other goods as a count: 500 gems read "500", three of an
    // item "x3".
    if (amountText) amountText->SetText(Format(id == PurchaseManager::GemsCurrencyID ? "{0}" : "x{0}", quantity));
    if (const Sprite icon = GameAssetConfig::Get().GetAssetSprite(id); icon && itemIconImage) {
        itemIconImage->sprite = icon;
        itemIconImage->SetEnabled(true);
    } else if (!icon) {
        Log::Error("There is no icon for " + id);
    }
    // This is what marks the place as taken, even when no icon was found. It has to happen before
    // SetItemObjectState, which would hide the place otherwise.
    itemID = id;
}

void BundleItem::SetItemObjectState() {
    Object().SetActive(!IsEmpty());
    // The row that holds the places is switched on too, since a place can't be seen inside an
    // inactive parent.
    Object().Parent()->SetActive(true);
    Layout::RebuildNow(Object());
}

void BundleStoreItemController::ReloadData() {
    const BundleStoreUIData& ui = bundleStoreUIData;
    if (ui.priceTextLabel) ui.priceTextLabel->SetPlainText(StoreManager::PriceText(catalogItem->ItemId));
    if (ui.titleTextLabel) ui.titleTextLabel->SetPlainText(catalogItem->DisplayName);
    if (ui.contentTextLabel) ui.contentTextLabel->SetPlainText(catalogItem->Description);
    if (catalogItem->Bundle) ShowContents(*catalogItem->Bundle);
    if (ui.masterImageIcon && storeItem) ShowPicture();
}

// Sums up the goods by id, then gives each kind the first empty place. When the places run out,
// the remaining kinds are left out without a message.
void BundleStoreItemController::ShowContents(const CatalogItemBundleInfo& bundle) {
    OrderedMap<std::string, int> contents;
    if (const unsigned* gems = bundle.BundledVirtualCurrencies.Find(PurchaseManager::GemsCurrencyID))
        contents[PurchaseManager::GemsCurrencyID] = static_cast<int>(*gems);
    // The list names an item once per copy, so "a", "b", "a" becomes two of "a" and one of "b".
    for (const std::string& id : bundle.BundledItems) ++contents[id];

    const auto& slots = bundleStoreUIData.bundleItems;
    for (const auto& [id, quantity] : contents) {
        // Places are taken here and not given back, so the contents are meant to be shown once per
        // card.
        const auto slot = std::ranges::find_if(slots, [](const Ref<BundleItem>& each) { return each->IsEmpty(); });
        if (slot == slots.end()) return;
        (*slot)->SetBundleItemData(id, quantity);
        (*slot)->SetItemObjectState();
    }
}

void BundleStoreItemController::ShowPicture() {
    const auto data = StoreItemCustomDataManager::GetBundleData(*storeItem);
    // Without data the template's own picture stays. With data that names an unknown picture, the
    // image is switched off and the name is logged.
    if (!data) return;
    Image& image = *bundleStoreUIData.masterImageIcon;
    image.sprite = RevampedSaleAssets::Get().GetAssetSprite(data->iconName);
    image.SetEnabled(bool(image.sprite));
    if (!image.sprite)
        Log::Error(Format("Store Item : {0} has the unknown picture {1}", storeItem->ItemId, data->iconName));
}
