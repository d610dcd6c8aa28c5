#include "backend/dormant/play_fab_user_settings.h"

#include "backend/play_fab_manager.h"
#include "engine/ui/label.h"

namespace {

using Views = OrderedMap<std::string, int>;
constexpr const char* kSpecialOfferViews = "specialOfferViews";

}  // namespace

void PlayFabUserSettings::IncrementSpecialOfferViews(const ItemInstance& itemInstance) {
    Views views = PlayFabManager::GetObjectValue<Views>(kSpecialOfferViews);
    ++views[itemInstance.ItemId];
    PlayFabManager::SetObjectValue(kSpecialOfferViews, Json::From(views));
}

int PlayFabUserSettings::GetSpecialOfferViews(const ItemInstance& itemInstance) {
    return PlayFabManager::GetObjectValue<Views>(kSpecialOfferViews)[itemInstance.ItemId];
}

void PlayFabValue::OnCreated() { textLabel = Object().Get<Label>(); }

void PlayFabIntValue::OnFrame() {
    const int now = PlayFabManager::GetIntValue(key);
    if (std::exchange(value, now) != now) textLabel->SetText(Format("{0}: {1}", name, now));
}
