#include "store/offers/perk_manager.h"

#include "analytics/analytics_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_info.h"
#include "store/purchase_manager.h"

namespace {

using namespace std::chrono;

constexpr const char *kActiveKey = "perks:active", *kLastKey = "perks:last";
const AccountKeys perkKeys({kActiveKey, kLastKey});
constexpr UtcTime kNever = sys_days(year(10000) / 1 / 1) - milliseconds(1);

bool IsOnOffer(const Perk& perk) {
    if (perk.IsActive() || Contains(perk.id, "perk.offer.")) return false;
    if (const Json* level = perk.filters.Find("leagueLevel")) {
        const League* next = PlayFabManager::LeagueInfo().next();
        if (!next || level->ToText() != EnumName(next->type)) return false;
    }
    if (const auto purchase = perk.PurchaseId(); purchase && PurchaseManager::IsPurchased(*purchase)) return false;
    return perk.id != StorageManager::LocalValue<std::string>(kLastKey);
}

}  // namespace

ActivePerk::ActivePerk(const ::Perk& perk)
    : perkId(perk.id), expiryDate(perk.Duration() == -1 ? kNever : Clock::UtcNow() + minutes(perk.Duration())) {}

const Perk* ActivePerk::Perk() const {
    const ::Perk* definition = PerkManager::PerkWithId(perkId);
    if (!definition) Log::Error("Perk not found: " + perkId);
    return definition;
}

double ActivePerk::HoursRemaining() const { return duration<double, hours::period>(TimeLeft()).count(); }

void ActivePerk::SetExpiryDate(Duration fromNow) {
    expiryDate = Clock::UtcNow() + fromNow;
    NotificationManager::PostNotification(this, PerkManager::PerkExpiryChangedNotification, this);
}

PerkManager& PerkManager::sharedManager() {
    if (!*_sharedManager) _sharedManager = SceneObject::Create("PerkManager").Add<PerkManager>();
    return **_sharedManager;
}

void PerkManager::OnCreated() {
    if (*_sharedManager && _sharedManager->Get() != this) return Object().Destroy();  // its list would go stale
    _sharedManager = this;
    Object().KeepAcrossLoads();
    NotificationManager::AddObserver(PerkExpiryChangedNotification, this, [this](const Notification&) { Save(); });
    AccountKeys::OnSwitched->Add(this, [this] { m_activePerks.reset(); });
}

void PerkManager::OnFrame() {
    for (;;) {
        const auto over = std::ranges::find_if(List(), &ActivePerk::Expired);
        if (over == List().end()) return;
        Expire(*over);
    }
}

std::vector<PerkManager::Active>& PerkManager::List() {
    if (m_activePerks) return *m_activePerks;
    m_activePerks.emplace();
    if (const auto stored = StorageManager::LocalValue<std::optional<std::string>>(kActiveKey)) {
        const auto perks = StorageManager::ObjectFromJson<std::vector<ActivePerk>>(*stored);
        for (const ActivePerk& perk : perks.value_or(std::vector<ActivePerk>()))
            m_activePerks->push_back(std::make_shared<ActivePerk>(perk));
    } else {
        Save();
    }
    return *m_activePerks;
}

void PerkManager::Save() { StorageManager::SetLocalValue(kActiveKey, StorageManager::ObjectToJson(List())); }

const std::vector<PerkManager::Active>& PerkManager::ActivePerks() { return sharedManager().List(); }

const std::vector<Perk>& PerkManager::AllPerks() {
    static const std::vector<Perk> none;
    const auto& perks = PlayFabManager::TitleData().perks;
    return perks ? *perks : none;
}

std::vector<Perk> PerkManager::AvailablePerks() {
    std::vector<Perk> perks;
    std::ranges::copy_if(AllPerks(), std::back_inserter(perks), IsOnOffer);
    return perks;
}

const Perk* PerkManager::PerkWithId(std::string_view id) {
    const auto found = std::ranges::find(AllPerks(), id, &Perk::id);
    return found == AllPerks().end() ? nullptr : &*found;
}

PerkManager::Active PerkManager::ActivePerkWithId(std::string_view id) {
    const auto found = std::ranges::find(ActivePerks(), id, &ActivePerk::perkId);
    return found == ActivePerks().end() ? nullptr : *found;
}

std::vector<ActivePerk> PerkManager::GetActivePerks(PerkType type) {
    std::vector<ActivePerk> perks;
    for (const Active& active : ActivePerks())
        if (const Perk* perk = active->Perk(); perk && perk->type == type) perks.push_back(*active);
    return perks;
}

PerkManager::Active PerkManager::ActivatePerk(std::string_view id) {
    if (const Perk* perk = PerkWithId(id)) return ActivatePerk(*perk);
    Log::Error(Format("PerkId not found: {0}", id));
    return nullptr;
}

PerkManager::Active PerkManager::ActivatePerk(const Perk& perk) {
    Active active;
    if (perk.Duration() != 0) {
        PerkManager& self = sharedManager();
        active = self.List().emplace_back(std::make_shared<ActivePerk>(perk));
        NotificationManager::PostNotification(&self, PerkCreatedNotification, &perk);
        self.Save();
    } else if (perk.id != "perk.completeAllTimers") {
        Log::Error("Unknown perk: " + perk.id);
    }
    StorageManager::SetLocalValue(kLastKey, perk.id);
    return active;
}

void PerkManager::UsePerk(const Perk* perk, int coinsSpent) {
    const Active active = perk ? ActivePerkForPerk(*perk) : nullptr;
    if (!active) return;
    ++active->uses;
    active->coinsSpent += coinsSpent;
    sharedManager().Save();
}

void PerkManager::Expire(Active active) {
    if (std::erase(List(), active) == 0) return;
    Save();
    const Perk* perk = PerkWithId(active->perkId);
    NotificationManager::PostNotification(this, PerkExpiredNotification, perk);
    if (perk) AnalyticsManager::LogEvent("PerkExpired", {{active->perkId, active->coinsSpent}, {"Uses", active->uses}});
}

void PerkManager::DumpPerks() const {
    std::string text = "Perks:";
    for (const Perk& perk : AllPerks()) text += "\n " + perk.id;
    text += "\n\nAvailablePerks:";
    for (const Perk& perk : AvailablePerks()) text += "\n " + perk.id;
    Log::Info(text);
}
