#pragma once

#include "engine/system/json.h"
#include "foundation/logging/log_utils.h"

class IPowerupManager;

// Sells packs of power-ups. It has none in stock.
class PowerupStoreManager {
public:
    explicit PowerupStoreManager(IPowerupManager&) {}
    void Initialize() { LogUtils::Log("Initialize PowerStoreMAnager", "red"); }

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
};
