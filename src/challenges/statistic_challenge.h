#pragma once

#include "challenges/active_challenge.h"

// Completed when one statistic has risen by "n" since the start.
class StatisticChallenge final : public ActiveChallenge {
public:
    StatisticChallenge() = default;  // to be read from storage
    StatisticChallenge(const Challenge& definition, IStatisticsManager& statisticsManager);

    float CurrentProgressRatio() const override;
    std::string ProgressString() const override;
    std::string ChallengeDescription() const override;
    void Complete(bool skip) override;
    void Describe(JsonFields& fields) override;

    bool IsActivated() const;  // its start value has been taken

private:
    void LoadNotifications() override;
    void ResetChallengeLinks() override;
    void InitActiveChallenge();
    void StatisticValueChanged(const std::string& key, int increment);
    std::string ActivatedKey() const { return "StatisticChallengeActivated" + challengeId; }
    int Goal() const;
    int Progress() const;

    int _currentValue = 0, _startValue = 0;
    std::string _activeStatisticKey;
    bool _isRegistered = false;
};
