#include "store/reward.h"

#include "backend/manager/rewards.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "lobby/levels/level_manager.h"
#include "store/offers/perk_manager.h"

std::shared_ptr<Reward> Reward::GetReward(const CatalogItem& item, int quantity) {
    const auto data = CatalogItemCustomData::Parse(item.CustomData);
    switch (data.rewardType) {
        case RewardType::GoldenHand: return std::make_shared<GoldenHandReward>(quantity);
        case RewardType::Undo: return std::make_shared<UndoPowerupReward>(quantity);
        case RewardType::PointDoubler: return std::make_shared<PointDoublerPowerupReward>(quantity);
        case RewardType::ReDeal: return std::make_shared<ReDealReward>(item.ItemId, quantity);
        case RewardType::PointBlocker: return std::make_shared<PointBlockerReward>(quantity, item.ItemId);
        case RewardType::XP: return std::make_shared<XPReward>(data.rewardAmount);
        case RewardType::None: throw std::invalid_argument("");
        default: throw std::invalid_argument("Unknown reward type");
    }
}

std::vector<std::shared_ptr<Reward>> Reward::FromCatalogItem(const CatalogItem& item) {
    if (!item.Bundle) return {GetReward(item, 1)};
    std::vector<std::shared_ptr<Reward>> rewards;
    const std::vector<std::string>& items = item.Bundle->BundledItems;
    if (const CatalogItem* first = items.empty() ? nullptr : PlayFabDataStore::GetItemFromDefaultCatalog(items[0]))
        rewards.push_back(GetReward(*first, static_cast<int>(items.size())));
    if (const unsigned* gems = item.Bundle->BundledVirtualCurrencies.Find("GM"))
        rewards.push_back(std::make_shared<CoinReward>(static_cast<int>(*gems)));
    return rewards;
}

void Reward::Collect() { throw std::logic_error("A reward of type " + EnumName(type) + " can't be collected"); }

void CoinReward::Collect() { PlayFabManager::LogCoinReward("RewardedVideoAd", amount()); }
void LevelUpCoinReward::Collect() { PlayFabManager::CollectCoinReward(amount()); }
void XPReward::Collect() { LevelManager::AddExperience(amount()); }
void GrantedReward::Collect() { PlayFabManager::ReloadInventory(); }

void XPBonusReward::Collect() {
    PerkManager::Active perk = PerkManager::ActivePerkWithId(PerkId);
    if (!perk) perk = PerkManager::ActivatePerk(PerkId);
    if (perk) perk->SetExpiryDate(std::chrono::minutes(amount()));
}

void CatalogItemReward::Collect() {
    GrantItemReward(_catalogItemId, amount());
    PlayFabManager::ReloadInventory();
}
