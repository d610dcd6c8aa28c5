#pragma once

#include "store/screens/store_canvas.h"

class ActivityOverlay;
struct Notification;

// Fetches a store and its items behind a spinner. It ends, with its object, in one of three ways: the load callback
// gets the items; or the completion handler is called, after a failure or Cancel; or its scene ends, and nothing is.
class StoreLoader : public Component {
public:
    using Items = std::vector<StorePlayFabDataModel>;
    using LoadCallback = std::function<void(Items, Callback loaded, Callback completion, Ref<Camera>)>;

    explicit StoreLoader(float timeDelayForExpireLoad) : timeDelayForExpireLoad(timeDelayForExpireLoad) {}

    void LoadStoreCanvas(std::string storeId, LoadCallback load, Callback loaded, Callback completion,
                         Ref<Camera> camera);
    void Cancel();

    bool isExtended = false;

private:
    void IAPStoreLoadSuccessful(const Notification&) { iapStoreLoaded = true; }
    void GetStore();
    Routine LoadStoreItems(const PlayfabStore* store);
    void AskCatalogFor(const StoreItem& item);
    bool CheckForExtended(const Items& list);
    void OnStoreLoaded(Items list);
    void LoadStoreFailed();
    bool Finish();

    LoadCallback loadCalback;
    Callback loadedHandler, completionHandler;
    Ref<ActivityOverlay> activityOverlay;
    float timeDelayForExpireLoad;
    std::string storeIdentifier;
    bool isStoreLoad = false, iapStoreLoaded = false;
    RoutineHandle playFabDataRoutine;
    Ref<Camera> inCamera;
    Items _items;
    std::size_t _expected = 0;
};
