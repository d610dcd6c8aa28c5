#pragma once

#include "backend/catalog_records.h"

// Something that the player is given. It only describes it: none can be collected.
class Reward {
public:
    virtual ~Reward() = default;
    int amount() const { return _amount; }

    const RewardType type;

protected:
    Reward(RewardType type, int amount) : type(type), _amount(amount) {}

private:
    int _amount;
};

class CoinReward : public Reward {
public:
    explicit CoinReward(int amount) : Reward(RewardType::Coins, amount) {}
};

// For analytics: a recharge that a video has ended.
class InstantCompleteReward : public Reward {
public:
    InstantCompleteReward() : Reward(RewardType::InstantComplete, 0) {}
};

class XPBonusReward : public Reward {
public:
    explicit XPBonusReward(int minutes) : Reward(RewardType::XPBonus, minutes) {}
};

class LevelUpCoinReward : public Reward {
public:
    explicit LevelUpCoinReward(int amount) : Reward(RewardType::LevelUpDoubleCoins, amount) {}
};
