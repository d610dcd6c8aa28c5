#pragma once

#include "backend/catalog_records.h"

namespace engine {
class Camera;
class Image;
class Label;
class Sprite;
}  // namespace engine
class PresentableStore;
struct PurchaseResult;

// A card of the store, which sells its item for money. The store sets its items, between its creation and its first
// frame. Its template is registered under the item's "prefabId", or else the item's id.
class StoreItemButtonBase : public Component {
public:
    void OnFirstFrame() override;
    void OnDeactivated() override;

    // What a tap does: looks for the network first.
    virtual void PurchaseProduct();
    void PurchaseProduct(const std::string& purchaseSource, const std::string& trigger);
    unsigned RealMoneyPrice() const;  // in hundredths

    Ref<engine::Camera> Camera;
    std::string source;
    std::optional<StoreItem> storeItem;
    std::optional<CatalogItem> catalogItem;
    std::optional<ItemInstance> itemInstance;  // of a special offer

protected:
    virtual void OnPurchased();
    virtual void ReloadData() = 0;
    void DismissStore();

    Ref<PresentableStore> presentableStore;

private:
    Sprite Picture() const;  // of what it sells; none if the store's data names none
    void OnPurchaseResult(const PurchaseResult& result);
};

// Shows a price and a number of gems. Either label may be absent.
class StoreItemButton : public StoreItemButtonBase {
public:
    Ref<Label> priceTextLabel, amountTextLabel;

protected:
    void ReloadData() override;
};

// A place on a bundle's card for one kind of goods.
class BundleItem : public Component {
public:
    const std::string& ItemID() const { return itemID; }
    bool IsEmpty() const { return itemID.empty(); }
    void SetBundleItemData(const std::string& id, int quantity);
    void SetItemObjectState();

    Ref<Label> amountText;
    Ref<Image> itemIconImage;

private:
    std::string itemID;
};

// Any of these may be absent.
struct BundleStoreUIData {
    Ref<Label> titleTextLabel, priceTextLabel, contentTextLabel;
    Ref<Image> masterImageIcon;
    std::vector<Ref<BundleItem>> bundleItems;
};

// Shows a bundle's picture, name and price, and as much of its contents as there are places for.
class BundleStoreItemController : public StoreItemButtonBase {
public:
    BundleStoreUIData bundleStoreUIData;

protected:
    void ReloadData() override;

private:
    void ShowContents(const CatalogItemBundleInfo& bundle);
    void ShowPicture();
};
