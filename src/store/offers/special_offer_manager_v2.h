#pragma once

#include "backend/offer_records.h"

class ActiveOfferProvider;
class LocalOfferBase;
class OfferExpirationProvider;
class SpecialOfferManagerV2;

struct OfferNotifications {
    static constexpr std::string_view OfferCreatedNotification = "OfferCreatedNotification";  // with the ItemInstance
    static constexpr std::string_view OffersUpdatedNotification = "OffersUpdatedNotification";
    static constexpr std::string_view OfferExpiredNotification = "SpecialOfferExpired";  // with the instance's id
    // With the item's id; only for one whose time has run out.
    static constexpr std::string_view OfferTimeExpiredNotificationByID = "SpecialOfferExpiredById";
};

// Requests for offers. They are stored until the cloud has answered, and go out one at a time, the newest first.
class OfferRequestContainer : public Trackable {
public:
    static constexpr const char* SAVE_KEY = "offerRequestQueue";
    static constexpr float timeDelayForNextRequest = 30;  // seconds, while offline
    static constexpr int failAttemptCount = 5;

    // Sends what an earlier run has left.
    explicit OfferRequestContainer(SpecialOfferManagerV2& owner);

    static std::vector<OfferRequestData> GetOfferRequestQueue();
    void SetRequestQueue(const RevampedInstanceCustomData& metadata, std::optional<std::string> offerId,
                         bool isSpecific);

private:
    static void SetOfferRequestQueue(const OfferRequestData& request);
    static void RemoveOfferRequestQueue(const OfferRequestData& request);
    static void CheckForFailRequest(const OfferRequestData& request);
    void SendRequest();
    void SendRequest(const OfferRequestData& request, bool isOnline);
    void OfferRequestCallback(const OfferRequestData& request, const OfferContainer* container, bool state);

    SpecialOfferManagerV2& specialOfferManagerV2;
};

// Timed offers, which the cloud puts into the inventory: asks for them, lists those that run, and announces each coming
// and going. There is one, kept across scene loads; it starts once the login and the remote variables are there.
class SpecialOfferManagerV2 : public Component {
public:
    static constexpr const char* OfferCalssName = "TimedOffer2";
    static constexpr const char* LegacyOffersTagName = "OffersV2Compatible";

    static inline Global<Ref<SpecialOfferManagerV2>> sharedManager;

    static const std::vector<ItemInstance>& ActiveOffers();  // none without a manager
    // The cloud chooses the item by the offer's type, or takes the one named. They throw before the start.
    static void SendRequestGenericNewOffer(const RevampedInstanceCustomData& metadata);
    static void SendRequestSpecialNewOffer(const RevampedInstanceCustomData& metadata, const std::string& offerId);
    static void ManageOfferQueue();
    static void DebugCallGrantOffer();

    SpecialOfferManagerV2();
    ~SpecialOfferManagerV2() override;
    void OnCreated() override;
    void OnFirstFrame() override;

    void CheckOfferState(const OfferContainer& container);

private:
    static OfferRequestContainer& Requests();
    Routine InitializeAfterLogin();
    void Initialize();
    void InitLocalOfferProvider();
    void SetupOfferActiveList();
    void AddActiveOffer(const ItemInstance& offer);
    void CheckOfferProviderState(const ItemInstance& offer);
    void RemoveActiveOffer(const ItemInstance& offer, bool isExpiredTime);
    Routine OfferStateUpdate();
    void CheckForExpire();

    std::vector<ItemInstance> activeOffers;
    RoutineHandle updateCorotine;
    std::unique_ptr<OfferExpirationProvider> offerExpirationProvider;
    std::unique_ptr<OfferRequestContainer> offerRequestContainer;
    std::unique_ptr<ActiveOfferProvider> _activeOfferProvider;
    std::vector<std::unique_ptr<LocalOfferBase>> localOfferProvider;
};
