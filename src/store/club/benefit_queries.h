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
