#pragma once

#include "profile/player_profile.h"
#include "ui/dialogs/presentable_canvas.h"

class PlayerProfileAvatarPanel;
class PlayerProfileTabButton;

// Offers the unlocked avatars and frames. A tap only changes the preview; nothing is stored before APPLY.
class ChangePortraitDialog : public PresentableCanvas {
public:
    static void Show();

    static void Build(SceneObject& root);
    void CloseDialog() override { AnimateOut(); }

private:
    void InitializeProfileData();
    void SetupAvatarPanel();
    void SetupFramePanel();
    void SetAvatarImage(AvatarId id) { Choose({id, _selection.FrameId}); }
    void SetFrameImage(FrameId id) { Choose({_selection.AvatarId, id}); }
    void Choose(PlayerPortrait portrait);
    void SetPortrait(PlayerPortrait portrait);
    void ApplyButtonPress();

    Ref<PlayerProfileAvatarPanel> avatarPanel;
    Ref<PlayerProfileTabButton> avatarTabButton, frameTabButton;
    Ref<SceneObject> _avatarList, _frameList;
    PlayerPortrait _selection;
};
