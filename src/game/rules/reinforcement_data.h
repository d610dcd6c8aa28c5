#pragma once

#include "engine/core.h"
#include "engine/draw/sprite.h"
#include "engine/system/json.h"

NAMED_ENUM(eReinforcementMessageType, Amazing, Great, Good, None);

// The praise for a round with so many points, both ends included.
class ReinforcementMessageData {
public:
    int MinimumValueOfRange() const { return minimumValueOfRange; }
    int MaximumValueOfRange() const { return maximumValueOfRange; }
    eReinforcementMessageType MessageType() const { return messageType; }
    Sprite MessageSprite() const { return messageSprite; }

    JSON_FIELDS(minimumValueOfRange, maximumValueOfRange, messageType, messageSprite)

private:
    int minimumValueOfRange = 0, maximumValueOfRange = 0;
    eReinforcementMessageType messageType = eReinforcementMessageType::None;
    std::string messageSprite;
};

class ReinforcementData {
public:
    static const ReinforcementData& Load();  // data/praise.json

    const std::vector<::ReinforcementMessageData>& ReinforcementMessageData() const { return reinforcementMessageData; }
    // The first message whose range holds the points decides. Null when no banner is to be shown.
    const ::ReinforcementMessageData* PraiseFor(int roundPoints) const;

    JSON_FIELDS(reinforcementMessageData)

private:
    std::vector<::ReinforcementMessageData> reinforcementMessageData;
};
