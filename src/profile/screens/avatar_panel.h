#pragma once

#include "profile/player_profile.h"
#include "ui/house/pieces.h"

// Draws a portrait.
class PlayerProfileAvatarPanel : public Component {
public:
    // The box is the frame's circle.
    static PlayerProfileAvatarPanel& AddTo(SceneObject& parent, const house::Box& box);
    static PlayerProfileAvatarPanel& AddTo(const house::Avatar& avatar);

    // With an id, an avatar that allows it gives way to that user's picture, unless another portrait is set first.
    void SetAvatarData(PlayerPortrait portrait, const std::string& facebookId);
    // The player's own, from now on and whenever it changes.
    void FollowPlayer();

    Ref<Image> avatarImage, frameImage;
    Event<> onChanged;  // after either has another picture

private:
    unsigned _portraitsSet = 0;
};
