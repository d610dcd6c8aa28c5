/*
 * Fetches a store and the catalog entries of its items behind a spinner, then hands them to a load
 * callback. LoadStoreCanvas keeps the handlers and calls GetStore, whose answer starts the
 * LoadStoreItems routine. That ends in success, in failure, or in a second GetStore for the
 * expanded store. Success, failure and cancelling all pass through Finish, which lets only the
 * first of them act.
 */
#include "store/screens/store_loader.h"

#include "analytics/variable_getters.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "store/club/club_subscription_manager.h"
#include "store/store_item_custom_data.h"
#include "store/store_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/activity_overlay.h"

void StoreLoader::LoadStoreCanvas(std::string storeId, LoadCallback load, Callback loaded, Callback completion,
                                  Ref<Camera> camera) {
    // Everything is stored before GetStore is called, because its timer and its answer read these
    // members.
    storeIdentifier = std::move(storeId);
    loadCalback = std::move(load);
    loadedHandler = std::move(loaded);
    completionHandler = std::move(completion);
    inCamera = std::move(camera);
    activityOverlay = ActivityOverlay::Show(inCamera);
    iapStoreLoaded = StoreManager::IsStoreAvailable();
    if (!iapStoreLoaded)
        NotificationManager::AddObserver(StoreManager::StoreManagerProductsUpdatedNotification, this,
                                         &StoreLoader::IAPStoreLoadSuccessful);
    GetStore();
}

void StoreLoader::GetStore() {
    // Started before the request, so the limit covers both the store's answer and the loading of
    // its items. Firing after the end does no harm, as LoadStoreFailed then returns at once.
    Timers::After(this, timeDelayForExpireLoad, [this] { LoadStoreFailed(); });
    PlayFabManager::GetStore(
        storeIdentifier, Bind(this, [this](const PlayfabStore* store) {
            if (!store) return LoadStoreFailed();
            Log::Info(Format("Store {0} loaded with {1} items", storeIdentifier, store->items().size()));
            playFabDataRoutine = StartRoutine(LoadStoreItems(store));
        }));
}

Routine StoreLoader::LoadStoreItems(const PlayfabStore* store) {
    // The store is read only here, before the routine first waits; later steps use this copy of
    // the items.
    const std::vector<StoreItem> best = BundleStoreExpandedMethods::GetBestStoreItems(*store);
    const auto club = ClubSubscriptionManager::Instance();
    _items.clear();
    // Set before any catalog entry is asked for, because an answer may lower it.
    _expected = best.size();
    for (const StoreItem& item : best) {
        // Without a club manager nothing is hidden.
        const bool isHidden = club && club->NeedHideSubscriptionStoreItem(item);
        if (!isHidden && StoreItemCustomDataManager::CheckItemVersion(item)) AskCatalogFor(item);
    }
    while (_items.size() < _expected && !iapStoreLoaded) co_await NextFrame{};
    // No items at all counts as a failed load. If CheckForExtended returns true, another load is
    // under way, so this routine ends without finishing the loader.
    if (_items.empty()) {
        LoadStoreFailed();
    } else if (!CheckForExtended(_items)) {
        OnStoreLoaded(_items);
    }
}

// An accepted answer adds to _items, a refused one lowers _expected, so the two meet: of five
// items asked for, one refused leaves four of four. An item is refused if it has no catalog entry
// or the club manager turns it down.
void StoreLoader::AskCatalogFor(const StoreItem& item) {
    const auto onAnswer = [this](const StoreItem& storeItem, const CatalogItem* catalogItem) {
        const auto club = ClubSubscriptionManager::Instance();
        if (catalogItem && (!club || club->CheckCatalogItemOnSubscription(*catalogItem))) {
            _items.push_back({storeItem, *catalogItem});
        } else {
            --_expected;
        }
    };
    PlayFabManager::GetDefaultCatalogItem(item, Bind(this, onAnswer));
}

// The condensed store is laid out around its bundles. Without any, the expanded one opens in its place.
bool StoreLoader::CheckForExtended(const Items& list) {
    if (!ABTestExpandedBundleStore::CheckOnABTest() || *StoreCanvas::isExtendedState) return false;
    if (std::ranges::any_of(list, StoreCanvas::IsBundle, &StorePlayFabDataModel::catalogItem)) return false;
    if (StoreCanvas::HasSpecialOffers()) return false;
    // Set before loading again, so that the first test above stops a second switch. This keeps the
    // reload from repeating itself.
    StoreCanvas::isExtendedState = isExtended = true;
    storeIdentifier = StoreCanvas::GetMainStoreIdentifier();
    GetStore();
    return true;
}

bool StoreLoader::Finish() {
    // The exchange returns the old value: the first caller gets true and cleans up, later ones get
    // false and must do nothing.
    if (std::exchange(isStoreLoad, true)) return false;
    playFabDataRoutine.Stop();
    if (activityOverlay) activityOverlay->Dismiss();
    Object().Destroy();
    return true;
}

void StoreLoader::OnStoreLoaded(Items list) {
    // On success the completion handler isn't called here but passed on, for the load callback to
    // use.
    if (Finish()) loadCalback(std::move(list), loadedHandler, completionHandler, inCamera);
}

// Ends the loader without a dialog. The completion handler may be empty, and is called only if
// nothing has finished the loader before.
void StoreLoader::Cancel() {
    if (Finish() && completionHandler) Guard("the store's completion handler", completionHandler);
}

void StoreLoader::LoadStoreFailed() {
    // Cancel doesn't tell whether it did anything, so without this test a late timer would show
    // the offline dialog over a store that had loaded.
    if (isStoreLoad) return;
    Cancel();
    InfoDialog::ShowFeatureOffline("StoreLoader", "LoadStoreFailed");
}
