#pragma once

#include <map>

#include "backend/catalog_records.h"

// What a store's items say of themselves. Each is read once; data that makes no sense is a logged error.
class StoreItemCustomDataManager {
public:
    static const StoreItemCustomData* GetCustomData(const StoreItem& item);  // null if it has none
    static bool IsMalformed(const StoreItem& item);
    static bool CheckItemVersion(const StoreItem& item);
    // Empty without custom data; none for data that names no segment, which is a segment like any other.
    static std::optional<std::string> Segment(const StoreItem& item);
    static std::vector<UnlockType> WhichItemTypesMustBeUnlocked(const StoreItem& item);
    static std::optional<BundleStoreItemCustomData> GetBundleData(const StoreItem& item);

private:
    struct Parsed {
        std::optional<StoreItemCustomData> data{};
        std::optional<BundleStoreItemCustomData> bundleData{};
        bool namesSegment = false, malformed = false;
    };
    static const Parsed& Read(const StoreItem& item);

    static inline Global<std::map<std::string, Parsed>> _sCachedStoreCustomData;
};

struct BundleStoreCustomData {
    bool condensed = false;
    JSON_FIELDS(condensed)
};

class BundleStoreExpandedMethods {
public:
    static bool IsSubscriptionItem(const StoreItem* item);
    static bool IsConsised(const PlayfabStore& store);
    // One item of each segment: of those whose features are unlocked, the first that asks for the most.
    static std::vector<StoreItem> GetBestStoreItems(const PlayfabStore& store);
    static bool CheckOnUnlockStore(const std::vector<UnlockType>& features);
    static std::vector<StoreItem> RealMoneyItems(const PlayfabStore& store);

private:
    static inline Global<std::map<std::string, BundleStoreCustomData>> _s_cachedStoresCustomData;
};

// For developers: the key Q has that store fetched and its items chosen, which shows in the log.
class CheckStoreBundleLoader : public Component {
public:
    void OnCreated() override { Object().KeepAcrossLoads(); }
    void OnFrame() override;

    std::string storeID;
};
