/*
 * Loads the praise table and picks a round's banner from it by scanning the ranges in order.
 */
#include "game/rules/reinforcement_data.h"

#include "engine/system/assets.h"

const ReinforcementData& ReinforcementData::Load() { return Assets::Load<ReinforcementData>("praise"); }

const ReinforcementMessageData* ReinforcementData::PraiseFor(int roundPoints) const {
    // A None entry whose range fits ends the search too.
    for (const auto& message : reinforcementMessageData)
        if (message.MinimumValueOfRange() <= roundPoints && roundPoints <= message.MaximumValueOfRange())
            return message.MessageType() == eReinforcementMessageType::None ? nullptr : &message;
    return nullptr;
}
