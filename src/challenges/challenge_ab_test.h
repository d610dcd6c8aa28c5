#pragma once

#include "challenges/challenge.h"

// The variants of the challenges and of their prices that this player gets. They are chosen once a run: when analytics
// is ready, or at the first question, if that comes earlier.
class ChallengeAbTest : public Trackable {
public:
    static constexpr const char* DefaultID = "Default";

    ChallengeAbTest();

    void SetupAbTestData();
    void ValidateInitialization();

    // Null, or empty, while the title data has no challenges.
    ChallengeGroup* GetChallengeGroupByActiveAbTest();
    std::string GetCompleteChallengePrice();  // both are ids of catalog items
    std::string GetSkipRechargeTimePrice();

private:
    ChallengeGroup _activeChallengeGroup;
    ChallengeEconomicData _challengeEconomicData;
    bool isAbTestInitialized = false;
};
