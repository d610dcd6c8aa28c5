#include "challenges/challenge_ab_test.h"

// The title data has no challenges yet.
ChallengeAbTest::ChallengeAbTest() = default;
ChallengeGroup* ChallengeAbTest::GetChallengeGroupByActiveAbTest() { return &_activeChallengeGroup; }
std::string ChallengeAbTest::GetCompleteChallengePrice() { return {}; }
std::string ChallengeAbTest::GetSkipRechargeTimePrice() { return {}; }
