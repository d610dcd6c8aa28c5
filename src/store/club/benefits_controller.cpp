#include "store/club/benefits_controller.h"

#include <cmath>

#include "analytics/variable_manager.h"
#include "backend/catalog_records.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"

namespace {

using enum EnumSubscriptionBenefit;

template <class Benefit>
struct BenefitList {
    std::optional<std::vector<Benefit>> Benefits;
    JSON_FIELDS(Benefits)
};
using BenefitCustomData = BenefitList<EnumSubscriptionBenefit>;
using BenefitCustomDataString = BenefitList<std::string>;

template <class TBenefitData, EnumSubscriptionBenefit benefit>
class BaseBenefitController : public IBenefitController {
public:
    EnumSubscriptionBenefit BenefitID() const final { return benefit; }
    void Modify(BenefitModifyData& modifyData) const final { ModifyData(dynamic_cast<TBenefitData&>(modifyData)); }

private:
    virtual void ModifyData(TBenefitData&) const {}
};

struct ChallengeReloadSpeedupBenefitController
    : BaseBenefitController<ChallengeReloadSpeedModifyData, ChallengeReloadSpeedup> {
    static constexpr float DEFAULT_SPEED_UP_MULTIPLY = 0.5f;

    void ModifyData(ChallengeReloadSpeedModifyData& data) const override {
        const float whole = static_cast<float>(data.reloadDuration);
        const float saved = BenefitsController::ChallengeTimerReduction() * whole;
        data.reloadDuration = static_cast<int>(whole - saved);
    }
};

struct ExpBoostBenefitController : BaseBenefitController<ExpBoostModifyData, ExpBoost> {
    static constexpr float DEFAULT_MULTIPLY_PERCENT = 0.25f;

    void ModifyData(ExpBoostModifyData& data) const override {
        data.bonus = std::llrint(BenefitsController::ExpBonus() * static_cast<float>(data.xp));  // halves go to even
    }
};

using GameModesUnlockBenefitController = BaseBenefitController<GameModeModifyData, GameModesUnlock>;
using RemoveAdsBenefit = BaseBenefitController<RemoveAdsModifyData, RemoveAds>;

const ChallengeReloadSpeedupBenefitController challengeReloadSpeedup;
const ExpBoostBenefitController expBoost;
const GameModesUnlockBenefitController gameModesUnlock;
const RemoveAdsBenefit removeAds;
const IBenefitController* const benefitControllers[] = {&challengeReloadSpeedup, &expBoost, &gameModesUnlock,
                                                        &removeAds};

}  // namespace

BenefitsController::BenefitsController(std::string catalogItemID) : _catalogItemID(std::move(catalogItemID)) {
    NotificationManager::AddObserver(PlayFabManager::OnClientLoginNotification, this,
                                     [this](const Notification&) { AskForBenefits(); });
    if (PlayFabManager::IsLoggedIn()) AskForBenefits();
}

// From the catalog in which the club was found: a request of its own could fail, and cost a member all benefits.
void BenefitsController::AskForBenefits() {
    PlayFabManager::GetDefaultCatalogItem(_catalogItemID, Bind(this, &BenefitsController::InitBenefitsFromCatalogItem));
}

float BenefitsController::ChallengeTimerReduction() {
    return VariableManager::GetVariable(ABTestPredefinedVariable::HeartsClubChallengeTimerReduction,
                                        ChallengeReloadSpeedupBenefitController::DEFAULT_SPEED_UP_MULTIPLY);
}

float BenefitsController::ExpBonus() {
    return VariableManager::GetVariable(ABTestPredefinedVariable::HeartsClubExpBonus,
                                        ExpBoostBenefitController::DEFAULT_MULTIPLY_PERCENT);
}

void BenefitsController::InitBenefitsFromCatalogItem(const CatalogItem* item) {
    if (!item) return;
    BenefitCustomData data;
    if (!Guard("reading the club's benefits", [&] { Json::Parse(item->CustomData).ReadInto(data); })) return;
    if (!data.Benefits) return;
    _benefits = std::move(data.Benefits);
    std::string list = "Benefits list: ";
    for (const EnumSubscriptionBenefit benefit : *_benefits) list += EnumName(benefit) + "; ";
    SubscriptionLogicCommand::Instance().AddLog(list);
}

bool BenefitsController::CheckIsBenefitTypeInSubscription(EnumSubscriptionBenefit benefitID) const {
    return _benefits && std::ranges::count(*_benefits, benefitID) > 0;
}

void BenefitsController::CheckBenefitModifier(BenefitModifyData& modifyData) const {
    if (!CheckIsBenefitTypeInSubscription(modifyData.BenefitID())) return;
    modifyData.benefitInSubscription = true;
    if (!modifyData.subscribed) return;
    for (const IBenefitController* controller : benefitControllers)
        if (controller->BenefitID() == modifyData.BenefitID()) return controller->Modify(modifyData);
}
