#pragma once

#include "engine/core.h"

class IStrategyInitializer;

// The player's lifetime counters. Any text is a key, and one that was never written reads 0. A change counts at once,
// also offline, and reaches the back end with its next sync.
class IStatisticsManager : public Trackable {
public:
    virtual int GetStatisticByKey(const std::string& key) const = 0;
    virtual void IncrementStatisticByKey(const std::string& key, int value) = 0;
    virtual void SetStatisticValueByKey(const std::string& key, int value) = 0;
    // Only a new best counts, and GetStatisticByKey shows it after the next sync.
    virtual void SetHighScoreStatisticValueByKey(const std::string& key, int value) = 0;
    virtual void Synchronize() = 0;

    // Both are raised when the new value can be read.
    Event<const std::string&, int> OnPositiveIncrementStatistic;  // key, increment
    Event<const std::string&, std::int64_t> OnSetStatistic;       // key, value
};

class StatisticsManager : public IStatisticsManager {
public:
    static constexpr std::string_view DebugIncrementNotification = "DebugStatisticIncrement";  // with the key

    static inline Global<Ref<IStatisticsManager>> instance;

    StatisticsManager();
    ~StatisticsManager() override;

    // Begins to count. Whoever observes the game's notifications after this call sees them counted already.
    void Initialize();

    int GetStatisticByKey(const std::string& key) const override;
    void IncrementStatisticByKey(const std::string& key, int value) override;
    void SetStatisticValueByKey(const std::string& key, int value) override;
    void SetHighScoreStatisticValueByKey(const std::string& key, int value) override;
    void Synchronize() override {}  // they travel with the back end's own sync

private:
    std::unique_ptr<IStrategyInitializer> _strategies;
};
