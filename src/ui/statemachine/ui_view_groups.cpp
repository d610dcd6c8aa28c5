/*
 * Decides which screens a group stands for, from lists read as JSON. A plain group gives its own
 * list, the lobby group chooses at each call between its own and another group's, and the database
 * refuses a list that is too short or has gaps.
 */
#include "ui/statemachine/ui_view_groups.h"

#include "engine/system/assets.h"
#include "foundation/core/hearts_player_prefs.h"
#include "ui/statemachine/app_ui_state_machine.h"

namespace {

constexpr int kMostRatingRequests = 3;

const JsonSubtype<UIViewGroupAsset, LobbyUIViewGroupAsset> lobbyGroupType;

}  // namespace

UIViewContainer UIViewContainer::FromJson(const Json& json) {
    const auto view = ParseEnum<eUIView>(json.ToText());
    if (!view) json.Reject("the name of a screen, such as \"PassState\"");
    return {*view};
}

std::vector<eUIView> UIViewGroupAsset::GetViews(bool) const {
    std::vector<eUIView> views;
    for (const UIViewContainer& entry : groupData.views) views.push_back(entry.View);
    return views;
}

void UIViewGroupAsset::Describe(JsonFields& fields) { fields("groupData", groupData, JsonFields::Required); }

std::vector<eUIView> LobbyUIViewGroupAsset::GetViews(bool isRemoving) const {
    // One reason is enough. Without the other three, a player who has declined 2 times still gets
    // the rating group, and after 3 the lobby's own screens.
    const bool settled = *AppUIStateMachine::rateUsSeenThisLaunch || HeartsPlayerPrefs::HasRated() ||
                         HeartsPlayerPrefs::HasDisliked() ||
                         HeartsPlayerPrefs::DeclinedToRateCount() >= kMostRatingRequests;
    return settled ? UIViewGroupAsset::GetViews(isRemoving) : rateUsUIViewGroup->GetViews(isRemoving);
}

void LobbyUIViewGroupAsset::Describe(JsonFields& fields) {
    UIViewGroupAsset::Describe(fields);
    fields("rateUsUIViewGroup", rateUsUIViewGroup, JsonFields::Required);
}

const UIViewGroupDatabaseAsset& UIViewGroupDatabaseAsset::Standard() {
    return Assets::Load<UIViewGroupDatabaseAsset>("Databases/UIViewGroups");
}

void UIViewGroupDatabaseAsset::Describe(JsonFields& fields) {
    fields("groupData", groupData, JsonFields::Required);
    // None has no entry, hence one less than the enum has members: BundleOffer, with the value 1,
    // is at index 0. Longer lists pass.
    const int wanted = static_cast<int>(EnumMembers<eUIViewGroup>().size()) - 1;
    if (std::ssize(groupData) < wanted || std::ranges::count(groupData, nullptr) > 0)
        throw JsonError(Format("expected {0} groups in groupData", wanted));
}
