/*
 * Builds the lobby's tile with portrait, name, level badge and experience bar, and keeps its texts
 * current. Level and experience are read afresh from LevelManager whenever one of its two
 * notifications arrives, the name from the current profile when ProfileUpdated fires. Both are
 * also read on the first frame, so the tile is filled without waiting for an event.
 */
#include "lobby/player_panel.h"

#include "foundation/core/notification_manager.h"
#include "lobby/levels/level_manager.h"
#include "profile/player_profile_manager.h"
#include "profile/screens/avatar_panel.h"
#include "profile/screens/player_profile_dialog.h"
#include "ui/house/buttons.h"
#include "ui/widgets/labels.h"

using namespace house;

PlayerPanelView& PlayerPanelView::AddTo(SceneObject& parent, const Box& box) {
    Surface& panel = AddNightPanel(parent, box);
    panel.takesTouches = true;
    SceneObject& object = panel.Object();
    object.SetName("PlayerPanel");
    auto& view = object.Add<PlayerPanelView>();
    // UpdateView and ShowProfile dereference these pieces unchecked, so they have to be assigned
    // before a callback can reach them.
    view.PlayerNameText =
        AddText(object, "", type::Name(36).Colored(color::OnNight).Aligned(anchor::Left), {{272, 44}, {-76, 18}});
    view.PlayerNameText->Object().SetPivot(anchor::Left);
    view.LevelProgressBar = AddBar(object, {{272, 30}, {60, -20}});

    const Avatar avatar = AddAvatar(object, {{132, 132}, {42, -2}, anchor::Left});
    avatar.frame.takesTouches = true;
    PlayerProfileAvatarPanel::AddTo(avatar).FollowPlayer();
    view.AvatarIcon = avatar.picture;
    view.AvatarBorder = avatar.frame;
    SceneObject& badge = AddPicture(object, "badge_level", {{72, 72}, {100, -37}, anchor::Left}).Object();
    view.LevelText = AddText(badge, "", type::Number().Colored(color::OnGold), {{40, 40}});
    view.WidgetButton = MakeTappable(object);
    SceneObject& opener = object.AddChild("Profile");
    opener.Add<PlayerProfileRevampedUserPanel>(view.WidgetButton);
    object.Add<PlayerProfileGoSwitcher>().whenEnabled = {opener};
    return view;
}

void PlayerPanelView::OnCreated() {
    // Both names lead to the same refresh, so it doesn't matter which arrives first.
    for (const char* name : {LevelManager::LevelUpdatedNotificaton, LevelManager::ExperienceUpdatedNotifiation})
        NotificationManager::AddObserver(name, this, [this](const Notification&) { UpdateView(); });
    UpdateView();
}

// The subscription lasts only while the panel is active; OnDeactivated ends it by the same owner.
void PlayerPanelView::OnActivated() { PlayerProfileManager::ProfileUpdated->Add(this, &PlayerPanelView::ShowProfile); }

void PlayerPanelView::OnDeactivated() { PlayerProfileManager::ProfileUpdated->RemoveOwner(this); }

void PlayerPanelView::OnFirstFrame() {
    UpdateView();
    ShowProfile();
}

void PlayerPanelView::SetPlayerName(std::string_view value) const { SetTextOnOneLine(*PlayerNameText, value, 36); }

void PlayerPanelView::UpdateView() const {
    // The cast makes this a division of floats: 30 of 120 points fill 0.25 of the bar. It relies
    // on a threshold other than 0.
    LevelProgressBar->fillAmount = static_cast<float>(LevelManager::awardedXP()) / LevelManager::xpThreshold();
    SetTextOnOneLine(*LevelText, std::to_string(LevelManager::level()), 36);
}

void PlayerPanelView::ShowProfile() { SetPlayerName(PlayerProfileManager::CurrentPlayerProfile().Name()); }
