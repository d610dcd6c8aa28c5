#pragma once

#include <string>

// The two names of a power-up: inside the game, and as an item of the back end's catalog.
class PowerupData {
public:
    PowerupData(std::string powerupID = {}, std::string playfabItemID = {})
        : powerupID(std::move(powerupID)), playfabItemID(std::move(playfabItemID)) {}
    // "undo", "goldenHand" or "pointsBlocker" of data/powerups.json.
    static PowerupData Load(const std::string& key);

    const std::string& PowerupID() const { return powerupID; }
    const std::string& PlayfabItemID() const { return playfabItemID; }

private:
    std::string powerupID, playfabItemID;
};
