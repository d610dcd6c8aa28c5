#pragma once

#include "engine/core.h"
#include "store/offers/perk.h"

// A perk that the player holds.
struct ActivePerk : Trackable {
    ActivePerk() = default;
    explicit ActivePerk(const ::Perk& perk);

    const ::Perk* Perk() const;  // its definition; a missing one is a logged error
    bool Expired() const { return expiryDate <= Clock::UtcNow(); }
    Duration TimeLeft() const { return std::max(Duration(), expiryDate - Clock::UtcNow()); }
    double HoursRemaining() const;
    void SetExpiryDate(Duration fromNow);

    std::string perkId;
    UtcTime expiryDate{};
    int uses = 0, coinsSpent = 0;
    JSON_FIELDS(perkId, expiryDate, uses, coinsSpent)
};

// The perks that the player holds, each until its time is up. They are kept on the device, for one account.
class PerkManager : public Component {
public:
    using Active = std::shared_ptr<ActivePerk>;

    // These two with the const Perk*, which is null for one that has left the title data.
    static constexpr std::string_view PerkCreatedNotification = "perk:created";
    static constexpr std::string_view PerkExpiredNotification = "perk:expired";
    static constexpr std::string_view PerkExpiryChangedNotification = "perk:expiryChanged";  // with the ActivePerk*

    static PerkManager& sharedManager();  // the main scene's; made on first use where there was none

    // None for a perk without a definition or a duration. One that is active already is then active twice.
    static Active ActivatePerk(std::string_view id);
    static Active ActivatePerk(const Perk& perk);
    static Active ActivePerkWithId(std::string_view id);      // the oldest
    static std::vector<ActivePerk> GetActivePerks(PerkType);  // of those that have a definition
    static const std::vector<Active>& ActivePerks();
    static const std::vector<Perk>& AllPerks();
    static std::vector<Perk> AvailablePerks();
    static const Perk* PerkWithId(std::string_view id);
    static void UsePerk(const Perk* perk, int coinsSpent);
    static void ForceExpire(const Perk& perk) { sharedManager().Expire(perk); }

    void OnCreated() override;
    void OnFrame() override;

    void Expire(Active active);
    void Expire(const Perk& perk) { Expire(ActivePerkForPerk(perk)); }
    void Save();
    void DumpPerks() const;

private:
    static Active ActivePerkForPerk(const Perk& perk) { return ActivePerkWithId(perk.id); }
    std::vector<Active>& List();

    static inline Global<Ref<PerkManager>> _sharedManager;
    std::optional<std::vector<Active>> m_activePerks;
};
