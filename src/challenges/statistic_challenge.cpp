#include "challenges/statistic_challenge.h"

#include "challenges/challenge_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/util/event_names.h"

namespace {

const JsonSubtype<ActiveChallenge, StatisticChallenge> storedType;

}  // namespace

StatisticChallenge::StatisticChallenge(const Challenge& definition, IStatisticsManager& statisticsManager) {
    SetStatisticManager(statisticsManager);
    InitializeActiveChallenge(definition);
}

void StatisticChallenge::Describe(JsonFields& fields) {
    ActiveChallenge::Describe(fields);
    fields("_currentValue", _currentValue)("_startValue", _startValue)("_activeStatisticKey", _activeStatisticKey);
}

// A completed challenge remembers its goal, also when its definition has gone.
int StatisticChallenge::Goal() const { return state == ChallengeState::Completed ? _currentValue : Count(); }

int StatisticChallenge::Progress() const {
    if (state == ChallengeState::Completed) return Goal();
    const std::int64_t gained = std::int64_t{_currentValue} - _startValue;
    return static_cast<int>(std::clamp<std::int64_t>(gained, 0, std::max(Goal(), 0)));
}

float StatisticChallenge::CurrentProgressRatio() const {
    return Goal() > 0 ? static_cast<float>(Progress()) / static_cast<float>(Goal()) : 0;
}

std::string StatisticChallenge::ProgressString() const { return Format("{0}/{1}", Progress(), Goal()); }

std::string StatisticChallenge::ChallengeDescription() const {
    const auto count = challenge().Parameter("n");
    return count ? ReplaceAll(challenge().title, "{n}", *count) : std::string();
}

bool StatisticChallenge::IsActivated() const { return StorageManager::LocalValue<bool>(ActivatedKey()); }

void StatisticChallenge::LoadNotifications() {
    if (state != ChallengeState::Started || std::exchange(_isRegistered, true)) return;
    InitActiveChallenge();
    NotificationManager::AddObserver(GamePlayEventsHolder::GameEnded, this, [this](const auto&) { ++gameCount; });
    StatisticsManager->OnPositiveIncrementStatistic.Add(this, &StatisticChallenge::StatisticValueChanged);
}

void StatisticChallenge::InitActiveChallenge() {
    // Without a key, the mark was left by an earlier challenge of this id that was never completed.
    if (IsActivated() && !_activeStatisticKey.empty()) return;
    StorageManager::SetLocalValue(ActivatedKey(), true);
    const auto key = challenge().Parameter("statisticKey");
    if (!key || Count() <= 0) return Log::Error("Challenge parameters is Invalid");
    _activeStatisticKey = *key;
    _currentValue = _startValue = StatisticsManager->GetStatisticByKey(*key);
}

void StatisticChallenge::StatisticValueChanged(const std::string& key, int increment) {
    if (key != _activeStatisticKey) return;
    _currentValue = StatisticsManager->GetStatisticByKey(key);
    // Below the start value, as after a change to a younger account, the goal would be out of reach.
    _startValue = std::min(_startValue, _currentValue - increment);
    if (Progress() >= Goal()) return Complete(false);
    if (const auto manager = ChallengeManager::Instance()) manager->Save();
}

void StatisticChallenge::Complete(bool skip) {
    _currentValue = Goal();
    StorageManager::ClearLocalValues({ActivatedKey()});
    ActiveChallenge::Complete(skip);
}

void StatisticChallenge::ResetChallengeLinks() {
    _isRegistered = false;
    StatisticsManager->OnPositiveIncrementStatistic.RemoveOwner(this);
    NotificationManager::RemoveObserver(this);
}
