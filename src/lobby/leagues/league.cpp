#include "lobby/leagues/league.h"

#include "lobby/leagues/league_manager.h"

namespace {

template <class T>
T Skinned(const League& league, const T& own, T LeagueSkinInfo::*reskinned) {
    const Ref<LeagueManager> manager = *LeagueManager::inst;
    if (!manager) return {};
    const LeagueSkinInfo* skin = manager->GetLeagueSkinInfoBySkinTypeAndDiffId(league.id);
    return skin ? skin->*reskinned : own;
}

}  // namespace

std::string League::Name() const { return Skinned(*this, name, &LeagueSkinInfo::name); }
int League::Power() const { return Skinned(*this, power, &LeagueSkinInfo::power); }
std::string League::PurchaseItemID() const { return Skinned(*this, purchaseItemID, &LeagueSkinInfo::purchaseItemID); }
std::string League::IconDif() const { return Skinned(*this, iconDif, &LeagueSkinInfo::iconDif); }

int League::medals() const {
    const Ref<LeagueManager> manager = *LeagueManager::inst;
    return manager ? manager->GetCostLeagueByType(type) : 0;
}

void League::SetCurrencyCost(int cost) const {
    _currencyCost = cost;
    actionCurrencyCost.Invoke(cost);
}
