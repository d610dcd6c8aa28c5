#pragma once

#include "ui/dialogs/popup_manager.h"
#include "ui/dialogs/presentable_canvas.h"

class PlayerProfileInfo;
class PlayerProfileTabButton;
namespace engine {
class Button;
}

// Who the player is, and how they play. A player without a name may be asked for one first.
class PlayerProfileDialog : public PresentableCanvas {
public:
    static Ref<PlayerProfileDialog> Show(Callback callback);  // called when it begins to close

    static bool FTUEAchieveComplete();
    static void SetFTUEAchieveComplete(bool value);
    static bool FTUEProfileItemTakedComplete();
    static void SetFTUEProfileItemTakedComplete(bool value);

    static void Build(SceneObject& root);
    void OnFirstFrame() override { StartRoutine(TryToShowObording()); }
    void CloseDialog() override;

private:
    void InitializeProfileData();
    Routine TryToShowObording();

    std::vector<Ref<PlayerProfileInfo>> profileDataList;
    Ref<PlayerProfileTabButton> infoTabPanel, achieveTabPanel;
};

struct PlayerProfileUIPopupData : BaseUIPopupData {};

class PlayerProfilePopupController : public BaseUIPopup<PlayerProfileUIPopupData> {
public:
    int GetPriority() const override { return 12; }
    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;

private:
    Ref<PlayerProfileDialog> _dialog;
};

// Lets the lobby's player panel open the profile window.
class PlayerProfileRevampedUserPanel : public Component {
public:
    explicit PlayerProfileRevampedUserPanel(Ref<Button> button) : playerProfileButton(std::move(button)) {}
    void OnFirstFrame() override;

    Callback completeAction;

private:
    void ProfileButtonPress();

    Ref<Button> playerProfileButton;
};

// Shows one set of objects if the profile is switched on, and the other if not.
class PlayerProfileGoSwitcher : public Component {
public:
    void OnCreated() override;

    std::vector<Ref<SceneObject>> whenEnabled, whenDisabled;
};

// Hides its object unless the configuration wants the profile at the table.
class PlayerProfilePanelInGameController : public Component {
public:
    static bool IsWanted();
    void OnActivated() override;
};
