#pragma once

#include "engine/core.h"

NAMED_ENUM(EnumSubscriptionBenefit, RemoveAds, ChallengeReloadSpeedup, ExpBoost, GameModesUnlock);

// A question about one benefit of the club, which is answered in place.
struct BenefitModifyData {
    virtual ~BenefitModifyData() = default;
    virtual EnumSubscriptionBenefit BenefitID() const = 0;
    bool BenefitActivated() const { return subscribed && benefitInSubscription; }

    bool benefitInSubscription = false, subscribed = false;
};

struct ChallengeReloadSpeedModifyData : BenefitModifyData {
    explicit ChallengeReloadSpeedModifyData(int reloadDuration) : reloadDuration(reloadDuration) {}
    EnumSubscriptionBenefit BenefitID() const override { return EnumSubscriptionBenefit::ChallengeReloadSpeedup; }

    int reloadDuration;  // seconds; shortened for a member
};

struct RemoveAdsModifyData : BenefitModifyData {
    EnumSubscriptionBenefit BenefitID() const override { return EnumSubscriptionBenefit::RemoveAds; }
};

struct ExpBoostModifyData : BenefitModifyData {
    explicit ExpBoostModifyData(std::int64_t currentXP) : xp(currentXP) {}
    EnumSubscriptionBenefit BenefitID() const override { return EnumSubscriptionBenefit::ExpBoost; }

    std::int64_t xp;
    std::int64_t bonus = 0;  // what a member earns on top
};

struct GameModeModifyData : BenefitModifyData {
    EnumSubscriptionBenefit BenefitID() const override { return EnumSubscriptionBenefit::GameModesUnlock; }

    bool benefitAvailable = false;
};
