/*
 * Chooses one group of challenges and one set of prices from the title data, by two analytics
 * variables, and keeps copies of them. Later title data therefore leaves the choice as it is. The
 * getters make the choice themselves if it hasn't been made yet.
 */
#include "challenges/challenge_ab_test.h"

#include "analytics/ombrix_analytics.h"
#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"

namespace {

template <class T>
T Chosen(const OrderedMap<std::string, T>& variants, ABTestPredefinedVariable variable) {
    // If the variable says "B" and there is no "B", "Default" is taken, and without that an empty
    // T.
    const T* chosen = variants.Find(VariableManager::GetVariable(variable, ChallengeAbTest::DefaultID));
    if (!chosen) chosen = variants.Find(ChallengeAbTest::DefaultID);
    return chosen ? *chosen : T();
}

}  // namespace

ChallengeAbTest::ChallengeAbTest() {
    if (Ombrix::Analytics::IsReady()) {
        SetupAbTestData();
    } else {
        Ombrix::Analytics::onInitializationComplete->Add(this, &ChallengeAbTest::SetupAbTestData);
    }
}

void ChallengeAbTest::SetupAbTestData() {
    const auto& config = PlayFabManager::TitleData().challengeConfig;
    // isAbTestInitialized stays false, so the next getter tries again.
    if (!config) return Log::Error("dataConfig NULL");
    _challengeEconomicData =
        Chosen(config->ChallengeEconomicDatas, ABTestPredefinedVariable::ChallengeEconomicConfigId);
    _activeChallengeGroup = Chosen(config->ChallengeGroups, ABTestPredefinedVariable::ChallengeConfigId);
    isAbTestInitialized = true;
    // If a getter came first, the event would otherwise choose again and overwrite the group to
    // which callers hold a pointer.
    Ombrix::Analytics::onInitializationComplete->RemoveOwner(this);
}

void ChallengeAbTest::ValidateInitialization() {
    if (!isAbTestInitialized) SetupAbTestData();
}

ChallengeGroup* ChallengeAbTest::GetChallengeGroupByActiveAbTest() {
    ValidateInitialization();
    return isAbTestInitialized ? &_activeChallengeGroup : nullptr;
}

std::string ChallengeAbTest::GetCompleteChallengePrice() {
    ValidateInitialization();
    return _challengeEconomicData.CompleteChallengeItemId;
}

std::string ChallengeAbTest::GetSkipRechargeTimePrice() {
    ValidateInitialization();
    return _challengeEconomicData.SkipRechargeChallengeItemID;
}
