#pragma once

#include "store/club/benefit_queries.h"

struct CatalogItem;

class IBenefitController {
public:
    virtual ~IBenefitController() = default;
    virtual EnumSubscriptionBenefit BenefitID() const = 0;
    virtual void Modify(BenefitModifyData& modifyData) const = 0;
};

// What membership brings, as the club's catalog item lists it. Until that has been read, nothing.
class BenefitsController : public Trackable {
public:
    explicit BenefitsController(std::string catalogItemID);

    // As the remote variables have them: 0.25 is a quarter.
    static float ChallengeTimerReduction();
    static float ExpBonus();

    bool IsReady() const { return _benefits.has_value(); }
    int GetBenefitsAmount() const { return _benefits ? static_cast<int>(_benefits->size()) : 0; }
    bool CheckIsBenefitTypeInSubscription(EnumSubscriptionBenefit benefitID) const;
    void CheckBenefitModifier(BenefitModifyData& modifyData) const;
    void InitBenefitsFromCatalogItem(const CatalogItem* item);

private:
    void AskForBenefits();

    std::string _catalogItemID;
    std::optional<std::vector<EnumSubscriptionBenefit>> _benefits;
};
