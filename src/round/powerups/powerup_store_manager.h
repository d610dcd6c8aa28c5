#pragma once

#include "engine/system/json.h"
#include "round/powerups/powerup_manager.h"

class ChoosePowerupPackView;
class PlayfabStore;
struct StoreItem;
namespace engine {
class Camera;
}

NAMED_ENUM(PowerupPackIconSize, Small, Normal, Big);
NAMED_ENUM(PowerupStoreType, LowBalance, Quick);

struct PowerupPackConfig {
    std::string Id, StoreId, PowerupName;
    unsigned PowerupsCount = 0;
    PowerupType Type = PowerupType::None;
    PowerupPackIconSize IconSize = PowerupPackIconSize::Small;
    unsigned Price = 0;  // gems
};

// Sells packs of a power-up that the player has run out of. Its stores are loaded at the login; if that
// fails, again when a game starts or one of them is asked for.
class PowerupStoreManager : public Trackable {
public:
    using StoreType = PowerupStoreType;

    explicit PowerupStoreManager(IPowerupManager& powerupManager) : _powerupManager(powerupManager) {}
    static PowerupStoreManager& Current();  // the application's
    void Initialize();
    bool IsReady() const { return _isReady; }

    // Each logs an error instead if the stores aren't there, or the player still owns one.
    void ShowQuickStore(PowerupType type, Ref<Camera> camera) { ShowStore(type, StoreType::Quick, camera); }
    void ShowLowBalanceStore(PowerupType type, Ref<Camera> camera) { ShowStore(type, StoreType::LowBalance, camera); }
    void ShowStore(PowerupType type, StoreType storeType, Ref<Camera> camera);

    static std::string GetStoreId(StoreType storeType, PowerupType powerupType);  // throws for None

    // A member's exact name, or its number. Anything else throws.
    template <NamedEnum E>
    static E ParseEnum(std::string_view text) {
        for (const EnumMember& member : EnumMembers<E>())
            if (member.name == text || std::to_string(member.value) == text) return static_cast<E>(member.value);
        throw std::invalid_argument(Format("\"{0}\" is no {1}", text, TypeName<E>()));
    }
    // The same of one property of a JSON object. A failure is logged, and leaves the zero value.
    template <NamedEnum E>
    static bool ParseEnumInAnonymousJson(std::string_view json, std::string_view key, E& result) {
        try {
            result = ParseEnum<E>(Json::Parse(json)[key].ToText());
            return true;
        } catch (const std::exception& error) {
            Log::Error(error.what());
            result = E{};
            return false;
        }
    }

private:
    void Load();
    void RetryFailedLoad();
    void OnStoresLoaded(const std::vector<std::string>& wanted, const std::vector<const PlayfabStore*>& stores);
    static std::optional<PowerupPackConfig> ReadPack(const PlayfabStore& store, const StoreItem& item);
    void Buy(const PowerupPackConfig& pack);

    Ref<IPowerupManager> _powerupManager;
    std::map<std::pair<StoreType, PowerupType>, std::vector<PowerupPackConfig>> _storesConfigs;
    Ref<ChoosePowerupPackView> _view;
    bool _isReady = false, _hasFailed = false;
};
