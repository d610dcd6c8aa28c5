#pragma once

#include "backend/catalog_records.h"

// Something that the player is given. What the back end has to grant is kept from Collect on, until it has.
class Reward {
public:
    // These two throw for an item whose custom data can't be read, or names no reward that an item can be.
    static std::shared_ptr<Reward> GetReward(const CatalogItem& item, int quantity);
    // Of a bundle: its first item, as many as it has entries, and then its gems.
    static std::vector<std::shared_ptr<Reward>> FromCatalogItem(const CatalogItem& item);

    virtual ~Reward() = default;
    virtual void Collect();  // grants it, each time

    int amount() const { return properties.at("amount").As<int>(); }
    void SetAmount(int value) { properties["amount"] = value; }

    const RewardType type;
    Json::Object properties;

protected:
    explicit Reward(RewardType type) : type(type) {}
    Reward(RewardType type, int amount) : type(type) { SetAmount(amount); }
};

class CoinReward : public Reward {
public:
    explicit CoinReward(int amount) : Reward(RewardType::Coins, amount) {}
    void Collect() override;
};

class LevelUpCoinReward : public Reward {
public:
    explicit LevelUpCoinReward(int amount) : Reward(RewardType::LevelUpDoubleCoins, amount) {}
    void Collect() override;
};

class XPReward : public Reward {
public:
    explicit XPReward(int amount) : Reward(RewardType::XP, amount) {}
    void Collect() override;
};

// Double experience for so many minutes from now, in place of what was left.
class XPBonusReward : public Reward {
public:
    static constexpr const char* PerkId = "perk.offer.xp.double";

    explicit XPBonusReward(int minutes) : Reward(RewardType::XPBonus, minutes) {}
    void Collect() override;
};

// Copies of a catalog item.
class CatalogItemReward : public Reward {
public:
    void Collect() override;

protected:
    CatalogItemReward(RewardType type, int amount, std::string id)
        : Reward(type, amount), _catalogItemId(std::move(id)) {}

private:
    std::string _catalogItemId;
};

class ReDealReward : public CatalogItemReward {
public:
    ReDealReward(std::string id, int amount) : CatalogItemReward(RewardType::ReDeal, amount, std::move(id)) {}
};

class PointBlockerReward : public CatalogItemReward {
public:
    PointBlockerReward(int amount, std::string id)
        : CatalogItemReward(RewardType::PointBlocker, amount, std::move(id)) {}
};

// What the back end has granted already: collecting only fetches the inventory.
class GrantedReward : public Reward {
public:
    void Collect() override;

protected:
    using Reward::Reward;
};

class GoldenHandReward : public GrantedReward {
public:
    explicit GoldenHandReward(int amount) : GrantedReward(RewardType::GoldenHand, amount) {}
};

class UndoPowerupReward : public GrantedReward {
public:
    explicit UndoPowerupReward(int amount) : GrantedReward(RewardType::Undo, amount) {}
};

class PointDoublerPowerupReward : public GrantedReward {
public:
    explicit PointDoublerPowerupReward(int amount) : GrantedReward(RewardType::PointDoubler, amount) {}
};

// For analytics: a recharge that a video has ended. It has no amount, and can't be collected.
class InstantCompleteReward : public Reward {
public:
    InstantCompleteReward() : Reward(RewardType::InstantComplete) {}
};
