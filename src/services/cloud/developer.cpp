// Scripts for players with the tag "Debug" alone.

#include "engine/system/assets.h"
#include "services/cloud/player.h"
#include "services/cloud/request.h"

namespace services::cloud {
namespace {

Json GetAbTestVariableValues(Player& player, const Json&) {
    player.RequireDeveloper();
    return Assets::Load<Json>("cloud/debug_variables");
}

// Takes back what is bought or unlocked once and for all.
Json ResetUser(Player& player, const Json&) {
    player.RequireDeveloper();
    for (const ItemInstance& held : player.Inventory()) {
        const CatalogItem* item = Catalog::Main().Find(held.itemId);
        if (item && item->holding == Holding::Once) player.Remove(held);
    }
    return Json::Object();
}

Json SendTestNotification(Player& player, const Json&) {
    player.RequireDeveloper();
    throw Refusal(CloudErrorCode::UnknownRequest, "The local cloud sends no push messages");
}

const Script developerScripts[] = {
    {"getAbTestVariableValue", GetAbTestVariableValues},
    {"onResetUser", ResetUser},
    {"onSendTestNotification", SendTestNotification},
};

}  // namespace
}  // namespace services::cloud
