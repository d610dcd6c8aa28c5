#pragma once

#include "backend/offer_records.h"

enum class ABTestPredefinedVariable;
class TournamentOfferActivator;

struct LocalOfferStringHolder {
    static constexpr const char* OFFER_V2_GRANT_TRIGGER = "offerv2granttrigger";
    static constexpr const char* OFFER_CUSTOMDATA_EXPIRATION = "expiration";
};

struct OfferTriggerTransfer {
    std::string triggerName;
};

struct ABTestVariableHelper {
    // The fallback stands in for an empty list too.
    static std::vector<int> GetArrayValueFromABTestVariable(ABTestPredefinedVariable variable,
                                                            std::vector<int> fallback);
};

// An offer that the game itself decides to ask for.
class LocalOfferBase : public Trackable {
public:
    // For an offer's metadata: the view that shows it, and the difficulty at which the player stands now.
    static std::string ExtraData(std::string templateId);

    virtual std::string PreferenceKey() const = 0;
    virtual std::string TemplateID() const = 0;
    virtual void GrantOffer() = 0;
    // Hears the type of every offer that begins.
    virtual void ChangeFlagState(EnumGrandOfferType type);
    bool CheckOnAddedOffer() const;  // one of its offers has begun at some time

protected:
    explicit LocalOfferBase(EnumGrandOfferType type) : enumGrandOfferType(type) {}
    static void SendRequestGrandGenericOffer(const RevampedInstanceCustomData& metadata);
    static void SendRequestGrandSpecialOffer(const RevampedInstanceCustomData& metadata, const std::string& offerId);

    const EnumGrandOfferType enumGrandOfferType;
};

// The tournament's pack, which lasts until the tournament's end.
class TournamentOffer : public LocalOfferBase {
public:
    static constexpr const char* TITLE_OVERRIDE = "TOURNAMENT PACK";
    static constexpr const char* PopperIcon = "popper_tournament_offer";

    explicit TournamentOffer(TournamentOfferActivator& activator);  // and starts that

    std::string PreferenceKey() const override { return "TournamentOffer"; }
    std::string TemplateID() const override { return "CommonOffer"; }
    void GrantOffer() override;

private:
    static std::int64_t GetExpirationTime();
};

// Leaves a reminder shortly before the end of each offer, if a remote variable says how shortly.
class OfferExpirationProvider : public Trackable {
public:
    OfferExpirationProvider();

private:
    void ScheduleNotificationForExistingOffers();
    void ScheduleNotificationForOffer(const ItemInstance& offer);
};
