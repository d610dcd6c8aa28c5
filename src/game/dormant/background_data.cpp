/*
 * Loads the background database and finds entries in it by a linear search, in which the first
 * match wins.
 */
#include "game/dormant/background_data.h"

#include "engine/system/assets.h"

const BackgroundDatabaseAsset& BackgroundDatabaseAsset::Load() {
    return Assets::Load<BackgroundDatabaseAsset>("backgrounds");
}

// The result points into the database's own vector, so it must not outlive it.
const BackgroundData* BackgroundDatabaseAsset::GetBackgroundData(std::string_view backgroundDataID) const {
    for (const BackgroundDataAsset& entry : backgroundData)
        if (entry.BackgroundData().ID() == backgroundDataID) return &entry.BackgroundData();
    Log::Error(Format("No BackgroundData With Matching ID {0}", backgroundDataID));
    return nullptr;
}
