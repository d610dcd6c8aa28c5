/*
 * Finds a power-up's two names by key in the loaded table; std::map::at throws std::out_of_range
 * for a key it lacks.
 */
#include "game/rules/powerup_data.h"

#include "engine/core.h"
#include "engine/system/assets.h"

namespace {

struct Names {
    std::string powerupID, playfabItemID;
    JSON_FIELDS(powerupID, playfabItemID)
};

}  // namespace

PowerupData PowerupData::Load(const std::string& key) {
    const Names& names = Assets::Load<std::map<std::string, Names>>("powerups").at(key);
    return {names.powerupID, names.playfabItemID};
}
