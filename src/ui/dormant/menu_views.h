/*
 * Declares the menu screens along with the tiles and rows that fill the collection. A static Build
 * puts each component on the object it is given and fills in its references, so the other methods
 * rely on a built object. Buttons are mostly hooked in Initialize, while OnEnter brings changing
 * contents up to date. Screens with a panel derive from MenuPanelView and get its motion and
 * sounds, and the others fade as a whole.
 */
#pragma once

#include "engine/ui/image.h"
#include "ui/dormant/menu_panel_view.h"

class BackgroundData;
namespace engine {
class Label;
class VerticalLayout;
}  // namespace engine
namespace house {
class StockButton;
}

// The menu screens of the screen machine. None changes screens itself: each posts a request on UIEvents.

class TitleStateView : public UIView {
public:
    static void Build(SceneObject& root);
};

class AreaTitleStateView : public UIView {
public:
    // True is not enough by itself: the title also stays hidden during an active tutorial game.
    static constexpr bool DefaultShowTitle = true;

    static void Build(SceneObject& root);
    Routine OnEnter(StateMachineCommandArgs args) override;
    // Ignores the order it is given and hands 0 to the base, so this screen cannot be raised or
    // lowered by sorting.
    void SetSortOrder(int) override { UIView::SetSortOrder(0); }

private:
    // Parent of both labels, switched as one.
    Ref<SceneObject> areaTitleTextParent;
    Ref<Label> areaNameText, levelNameText;
};

// Answers a tap only while it is all the way in.
class BackgroundStateView : public UIView {
public:
    static void Build(SceneObject& root);
    // Build gives the screen a fixed depth of -1 instead.
    bool NeedSortOrder() const override { return false; }
    Routine OnExit(StateMachineCommandArgs args) override;

private:
    // Adds the click listener that OnExit removes, so the two must stay a pair.
    void OnMoveInExit() override;
    void OnBackgroundButtonClicked();

    Ref<Button> backgroundButton;
};

// Opens menus, and leads back from them to where it was itself opened from.
class NavbarStateView : public UIView {
public:
    static void Build(SceneObject& root);
    void Initialize() override;
    void Uninitialize() override;
    // Works out groupToReturnTo from viewGroupContext before passing everything on to the base.
    void SetViewContext(Ref<UiViewState> stateObject, eUIViewGroup viewGroupContext,
                        eUIViewGroup currentViewGroup) override;
    Routine OnEnter(StateMachineCommandArgs args) override;

    AudioClipData settingsButtonClickedAudio = MenuClick();
    AudioClipData dailyGoalsButtonClickedAudio = MenuClick();
    AudioClipData collectionButtonClickedAudio = MenuClick();

private:
    void OnSettingsButtonClicked() { Open(eUIViewGroup::SettingsMenu, settingsButtonClickedAudio); }
    void OnDailyGoalsClicked() { Open(eUIViewGroup::DailyGoalsMenu, dailyGoalsButtonClickedAudio); }
    void OnCollectionClicked() { Open(eUIViewGroup::Collection, collectionButtonClickedAudio); }
    void OnStoreButtonClicked() {}  // the store is no screen of this machine
    void Open(eUIViewGroup menu, const AudioClipData& click);
    // Answers for any menu that posts the event, using the group named in args.
    void OnCloseNavBarMenuEvent(Sender sender, const CloseNavBarMenuEventArgs& args);

    Ref<Button> settingsButton, collectionButton, dailyGoalsButton, storeButton;
    Ref<SceneObject> dailyGoalsNotificationBadge;
    Ref<Label> dailyGoalsNotificationText;
    // Where a closing menu leads. It changes only when SetViewContext finds its context in the
    // table, and otherwise keeps its last value.
    eUIViewGroup groupToReturnTo = eUIViewGroup::None;
};

// Two mute switches and a button that closes the menu. The mute state stays in AudioManager, and
// the view only shows and flips it.
class SettingsMenuStateView : public MenuPanelView {
public:
    static void Build(SceneObject& root);
    void Initialize() override;
    void Uninitialize() override;
    Routine OnEnter(StateMachineCommandArgs args) override;

    // Sounds and music use the same two pictures by default, but each switch has its own pair and
    // can be given others.
    Sprite sfxOnSprite = "sound_3", sfxOffSprite = "sound_0";
    Sprite musicOnSprite = "sound_3", musicOffSprite = "sound_0";
    AudioClipData cancelButtonClickedAudio = MenuClick();
    AudioClipData sfxButtonClickedAudio = MenuClick();
    AudioClipData musicButtonClickedAudio = MenuClick();

private:
    void OnCancelButtonClicked();
    void OnSFXButtonClicked();
    void OnMusicButtonClicked();
    void SetSFXButton();
    void SetMusicButton();

    Ref<house::StockButton> cancelButton, sfxButton, musicButton;
    Ref<Label> versionText;
};

// One tile of the collection.
class UIAreaBackground : public Component {
public:
    static UIAreaBackground& Build(SceneObject& tile);
    // Stores the address of data, names the tile and unlocks it through Refresh.
    void Initialize(const BackgroundData& data, Label& titleLabel);
    void Refresh();
    bool IsUnlocked() const { return true; }

private:
    Ref<Image> backgroundImage;
    Ref<SceneObject> lockImage;
    // Null until Initialize, and Refresh does nothing until then. Not owned.
    const BackgroundData* backgroundData = nullptr;
    // Set by the first Refresh that has data and not cleared again, so the picture is set once.
    bool isUnlocked = false;
};

// A row of tiles. Its object has no height: the tiles hang below it.
class UIArea : public Component {
public:
    static void Build(SceneObject& root);
    void Refresh();

private:
    // Filled by Build in the order of the background database.
    std::vector<Ref<UIAreaBackground>> areaBackgrounds;
};

// Shows the areas in rows on a panel. Rows are made from a template in Initialize, and the box
// that holds them is then sized by their number.
class CollectionStateView : public MenuPanelView {
public:
    // Used both to register UIArea::Build and to make the rows, so the two cannot drift apart.
    static constexpr const char* areaGroupTemplate = "Views/UIArea";

    static void Build(SceneObject& root);
    void Initialize() override;

    AudioClipData exitButtonClickedAudio = MenuClick();

private:
    void OnCloseButtonClicked();

    Ref<SceneObject> areaGroupParent;
    // Kept for its spacing, from which Initialize works out the height of areaGroupParent.
    Ref<VerticalLayout> verticalLayoutGroup;
    Ref<Button> closeButton;
    std::vector<Ref<UIArea>> uiAreas;
};

// A single button that leads on to nextView.
class ContinueWindowStateView : public UIView {
public:
    static void Build(SceneObject& root);
    void Initialize() override;
    void Uninitialize() override;

    AudioClipData continueButtonClickedAudio = MenuClick();
    // Read at the moment of the press.
    eUIViewGroup nextView = eUIViewGroup::Lobby;

private:
    void OnContinueButtonClicked();

    Ref<Button> continueButton;
};

// The game starts when the screen has moved out after a press of its button.
class PlayStateView : public UIView {
public:
    static void Build(SceneObject& root);
    void Initialize() override;
    void Uninitialize() override;
    Routine OnEnter(StateMachineCommandArgs args) override;
    Routine OnExit(StateMachineCommandArgs args) override;

    void SetTutorialFinger(bool show);
    void SetPlayerLevelTextVisible(bool visible);

    // Travels beside the button's world position in the event and is not added to it here.
    Vec2 playButtonTutorialFingerOffset;
    AudioClipData playButtonClickedAudio = MenuClick();

private:
    void OnMoveOutExit() override;
    void OnPlayButtonClicked();
    void LoadGame();

    Ref<Button> playButton;
    Ref<Label> playerLevelText;
    // True from an accepted press until the move out has ended, when LoadGame clears it.
    bool shouldLaunchGame = false;
};
