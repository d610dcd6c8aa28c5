#pragma once

#include "backend/play_fab_records.h"

// Which offers there are now: the offer manager's or, without one, those in the mirror. While an instance lives, it
// notes which of them have yet to be shown in full.
class ActiveOfferProvider : public Trackable {
public:
    using Offers = std::vector<ItemInstance>;

    static constexpr const char* LOCAL_OFFER_DICTIONARY_KEY = "LocalOfferDictionary";

    ActiveOfferProvider();

    static bool IsRevampedOfferActive();  // there is a manager
    static Offers GetActiveOffers();
    static Offers GetAvailableOffers();
    static Offers GetTimeSortedTimedOffers();  // the latest first
    static bool HasAvailableOffers() { return !GetAvailableOffers().empty(); }
    static bool HasSaleOfferActive();
    static bool HasAvailableSaleOffers() { return HasSaleOfferActive(); }

    // These two read the mirror. The second has none until the store is ready, and uses up test offers.
    static Offers ActiveOffers();
    static Offers allAvailableOffersV1();

    static bool CheckForRevampedSaleOfferClass(const ItemInstance& offer);
    static bool CheckForLegacySaleOfferClass(const ItemInstance& offer);
    static bool CheckMinimunVersion(const ItemInstance& offer);

    static Offers allAvailablePreviewOffers();
    static bool CheckLocalOfferInstanceID(const std::string& id);  // known, and not shown yet
    static bool HasOffersForFullScreenPreviewShow();
    static void SetLocalOfferShownStateList(const std::string& id, bool state);
    static void RemoveLocalOfferShownStateList(const std::string& id);

private:
    static void InitDictionary();
    static void CheckLocalOffersState(const ItemInstance& offer);
};
