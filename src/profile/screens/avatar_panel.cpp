#include "profile/screens/avatar_panel.h"

#include "backend/facebook_avatar_manager.h"
#include "backend/facebook_manager.h"
#include "foundation/core/notification_manager.h"
#include "profile/player_profile_manager.h"
#include "profile/portrait_databases.h"

PlayerProfileAvatarPanel& PlayerProfileAvatarPanel::AddTo(SceneObject& parent, const house::Box& box) {
    return AddTo(house::AddAvatar(parent, box));
}

PlayerProfileAvatarPanel& PlayerProfileAvatarPanel::AddTo(const house::Avatar& avatar) {
    auto& panel = avatar.object.Add<PlayerProfileAvatarPanel>();
    panel.avatarImage = avatar.picture;
    panel.frameImage = avatar.frame;
    return panel;
}

void PlayerProfileAvatarPanel::SetAvatarData(PlayerPortrait portrait, const std::string& facebookId) {
    const AvatarDefinition& avatar = portrait.Avatar();
    avatarImage->sprite = avatar.DefaultSprite;
    frameImage->sprite = portrait.Frame().Sprite;
    const unsigned asked = ++_portraitsSet;
    onChanged.Invoke();
    if (avatar.SpriteOverrideType != AvatarDefinition::SpriteOverrideEnum::FacebookAvatar || facebookId.empty()) return;
    FacebookAvatarManager::LoadAvatar_128(facebookId, Bind(this, [this, asked](Sprite picture, const std::string&) {
                                              if (!picture || asked != _portraitsSet) return;
                                              avatarImage->sprite = picture;
                                              onChanged.Invoke();
                                          }));
}

void PlayerProfileAvatarPanel::FollowPlayer() {
    const auto show = [this](const auto&...) {
        SetAvatarData(PlayerProfileManager::CurrentPlayerProfile().Portrait(), FacebookManager::SignedInUserId());
    };
    PlayerProfileManager::ProfileUpdated->Add(this, show);
    NotificationManager::AddObserver(FacebookManager::UserStateUpdatedNotification, this, show);
    show();
}
