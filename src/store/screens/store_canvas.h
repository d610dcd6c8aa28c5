#pragma once

#include "backend/catalog_records.h"
#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Camera;
}
class FlowLayout;
class StoreItemButtonBase;
class StoreLoader;

struct StorePlayFabDataModel {
    StoreItem storeItem;
    CatalogItem catalogItem;
};

// A dialog with a card for each item of a store.
class PresentableStore : public PresentableCanvas {
public:
    using Buttons = std::vector<Ref<StoreItemButtonBase>>;

    static std::string GetStoreTemplateID() { return "idBundleStore"; }
    static std::string GetStoreItemTemplateID(const StorePlayFabDataModel& model);

    void OnCreated() override;
    void OnFirstFrame() override;
    void Dismiss() override;
    void Leave() { AnimateOut(); }  // fades, and is then dismissed

    void TrackPurchaseHasBeenMade() { _purchaseHasBeenMade = true; }
    const Buttons& StoreItemButtons() const { return storeItemButtons; }
    Ref<StoreItemButtonBase> GetCheapestStoreItem() const;

protected:
    virtual std::string StoreTypeForAnalytics() const = 0;
    virtual void LoadStoreItems(Callback handler) = 0;
    virtual void LoadSpecialOffers(std::vector<ItemInstance> offers, Callback handler) = 0;
    // An item whose template is no TButton is left out, and logged.
    template <class TButton>
    void LoadStoreItemButton(const StorePlayFabDataModel& model);

    Ref<SceneObject> container;
    bool isUseSpecialOffer = false;
    Ref<Camera> usingCamera;
    Ref<FlowLayout> flowLayout;
    Buttons storeItemButtons, storeSpecialOfferButtons;

private:
    void SpecialOffersLoaded();
    void StoreItemsLoaded();
    void ReorderItems();

    bool _purchaseHasBeenMade = false, specialOffersLoaded = false, storeItemsLoaded = false;
};

// The main store.
class StoreCanvas : public PresentableStore {
public:
    // Loads it behind a spinner, and opens it. `loadCompleteHandler` is called once the dialog exists; `handler` when
    // it is dismissed, or when loading has failed. The loader lasts until it is done, or its scene is.
    static Ref<StoreLoader> Show(Callback loadCompleteHandler, Callback handler, bool isExtended, Ref<Camera> inCamera,
                                 std::string source);
    static std::string GetMainStoreIdentifier();
    static void LoadStore(std::vector<StorePlayFabDataModel> storeDataModel, Callback loadCompleteHandler,
                          Callback handler, Ref<Camera> inCamera);
    static bool IsBundle(const CatalogItem& item);  // it gets a large card
    static bool HasSpecialOffers();

    static inline Global<bool> isExtendedState;  // of the store that was asked for last

    void CloseDialog() override {}  // it stays when all other dialogs are told to close

protected:
    std::string StoreTypeForAnalytics() const override { return "mainStore"; }
    void LoadStoreItems(Callback handler) override;
    void LoadSpecialOffers(std::vector<ItemInstance> offers, Callback handler) override;

    static inline Global<std::string> _source;
    std::vector<StorePlayFabDataModel> storeDataModel;
};
