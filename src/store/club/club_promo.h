#pragma once

#include "engine/core.h"

enum class AbSubscriptionVariables {
    DovraneClubSubscriptionBasicID,
    SubscriptionPromoDuration,
    DovraneClubBannerPeriod
};

class IAbTestSubscriptions {
public:
    virtual ~IAbTestSubscriptions() = default;
    virtual std::string GetAbTestVariable(AbSubscriptionVariables subscriptionVariable) const = 0;
};

// The club's remote variables, as texts.
class PlayFabABTestSubscriptions : public IAbTestSubscriptions {
public:
    static constexpr const char* DEFAULT_DOVRANE_CLUB_SUBSCRIPTION_ID = "";
    static constexpr int DEFAULT_SUBSCRIPTION_PROMO_DURATION = 1440;  // minutes
    static constexpr int DEFAULT_DOVRANE_CLUB_BANNER_PERIOD = 0;

    std::string GetAbTestVariable(AbSubscriptionVariables subscriptionVariable) const override;
};

// The same, with the products taken from the title data. Read once, when it is made.
struct ABTestSubscriptions {
    static constexpr const char* DEFAULT_DOVRANE_CLUB_SUBSCRIPTION_ID = "";
    static constexpr int DEFAULT_SUBSCRIPTION_PROMO_DURATION = 1440;
    static constexpr int DEFAULT_DOVRANE_CLUB_BANNER_PERIOD = 5;

    ABTestSubscriptions();
    bool WithSubscription() const { return !DovraneClubSubscriptionBasicID.empty(); }

    static inline Global<int> SubscriptionPromoDuration;
    std::string DovraneClubSubscriptionBasicID, DovraneClubSubscriptionSaleNewID, DovraneClubSubscriptionSaleResubID;
    int DovraneClubBannerPeriod = 0;
};

// The period in which the club is new to a player, and gets the best places. There is one on a device.
class SubscriptionPromoDurationController : public Trackable {
public:
    static constexpr std::string_view PromoDurationEndEvent = "PromoDurationEndEvent";
    static constexpr const char* FINISH_PROMO_DATE = "finishPromoDate";
    static constexpr float UpdateTimeDuration = 1;

    explicit SubscriptionPromoDurationController(const IAbTestSubscriptions& variables);

    // Begins the period unless it has begun before, or the player is a member, and watches for its end.
    void Activate();
    static bool ShowedEarlier();
    // Despite its name, true while the period is RUNNING.
    bool PromoFinished() const { return Clock::LocalNow() < finishPromoDate; }
    std::string GetFinishPromoDate() const;

private:
    Routine CheckPromoDurationEnd();
    void PostPromoDurationEndEvent();
    void FinishPromo() { SetFinishPromoDate(Clock::LocalNow()); }
    void SetFinishPromoDate(LocalTime date);

    const IAbTestSubscriptions& _variables;
    LocalTime finishPromoDate;
    RoutineHandle _watch;
};

// Lets a banner of the club appear on every n-th occasion.
class DovraneClubBannerPeriodController {
public:
    static constexpr const char* SHOWN_BANNER_COUNTER = "shownBannerCounter";

    explicit DovraneClubBannerPeriodController(const IAbTestSubscriptions& variables);

    bool CheckOnShow();  // counts the occasion
    void ActivateBanner();
    int GetAlreadyShownCount() const { return alreadyShownCount; }

private:
    void SetCount(int count);

    const IAbTestSubscriptions& _variables;
    int alreadyShownCount;
};
