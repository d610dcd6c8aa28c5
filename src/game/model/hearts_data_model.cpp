/*
 * Names the JSON fields of a game definition once for both reading and writing, and loads
 * definitions by name from the Games assets.
 */
#include "game/model/hearts_data_model.h"

#include "engine/system/assets.h"
#include "profile/player_profile_manager.h"

std::string HeartsPlayerDataModel::DisplayName() const {
    const auto profiles = PlayerProfileManager::Instance();
    // Without a profile manager, even the human goes by the stored name.
    return isHuman && profiles ? PlayerProfileManager::CurrentPlayerProfile().Name() : displayName;
}

void HeartsPlayerDataModel::Describe(JsonFields& fields) {
    fields("isHuman", isHuman)("difficultyLevel", difficultyLevel)("displayName", displayName);
}

void HeartsDataModel::Describe(JsonFields& fields) {
    fields("id", id, JsonFields::Required)("gameType", gameType)("players", players, JsonFields::Required);
    fields("startingPassDirection", startingPassDirection);
    fields("gameStartScore", gameStartScore)("gameEndScore", gameEndScore)("cardsPerPlayer", cardsPerPlayer);
    // Players are looked up by seat, so a definition with 3 or 5 of them is refused on reading.
    // Writing makes no such check.
    if (fields.IsReading() && players.size() != 4) throw JsonError("players: expected a list of 4");
}

const HeartsDataModelAsset& HeartsDataModelAsset::Load(std::string_view name) {
    return Assets::Load<HeartsDataModelAsset>(Format("Games/{0}", name));
}
