/*
 * Builds the menu screens and turns their button presses into requests on the UIEvents bus. The
 * Build functions lay out the objects and hand references to the view, Initialize then hooks the
 * buttons, and OnEnter refreshes what is shown before it awaits the base entry. Settings and
 * collection do not know where they lead back to: they post a close event with their own group,
 * and the navigation bar answers it with an advance to the group it remembered in SetViewContext.
 * The tables at the end tie template names to the builders.
 */
#include "ui/dormant/menu_views.h"

#include "analytics/system_info_manager.h"
#include "engine/motion/stock_motion.h"
#include "engine/ui/layout.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/util/ui_extensions.h"
#include "game/dormant/background_data.h"
#include "table/game_instance_manager.h"
#include "table/user_action_manager.h"
#include "ui/house/house.h"
#include "ui/views/view_template.h"

using namespace house;
using Bus = Hearts::NotificationManager;

namespace {

// Puts the view on the root, gives it the screen's canvas and makes one fade of the whole root
// serve for each direction. Content may be added to the root before or after, as the fade is set
// on the root itself.
template <class View>
View& AddFadingView(SceneObject& root) {
    auto& view = root.Add<View>();
    view.canvases = {MakeScreen(root)};
    view.AnimateWith(FadeIn(root), FadeOut(root));
    return view;
}

// Only asks for the change: the groups to leave and to enter travel in the event with the sender's
// View.
void Advance(UIView& view, eUIViewGroup from, eUIViewGroup to) {
    Bus::PostGuarded(UIEvents::OnUIViewGroupAdvanceRequest, &view, {view.View, from, to});
}

// Names just the group to close. NavbarStateView hears the event and supplies the group to go back
// to.
void CloseNavBarMenu(UIView& view, const AudioClipData& click) {
    if (AcceptPress(click)) Bus::PostGuarded(UIEvents::CloseNavBarMenuEvent, &view, {view.CurrentViewGroup});
}

}  // namespace

void TitleStateView::Build(SceneObject& root) {
    AddFadingView<TitleStateView>(root);
    AddPicture(root, "logo", {{520, 520}, {0, 130}});
    AddRibbon(root, "HEARTS", {{660, 128}, {0, -170}});
}

void AreaTitleStateView::Build(SceneObject& root) {
    auto& view = AddFadingView<AreaTitleStateView>(root);
    SceneObject& plaque = AddNightPanel(root, {{480, 150}, {0, -103}, anchor::Top}).Object();
    // Both labels sit on the plaque, so OnEnter shows or hides the whole title through this one
    // object.
    view.areaTitleTextParent = plaque;
    view.areaNameText = AddText(plaque, "", type::Title(66).Colored(color::OnNight), Box::Band(70, 54, 30));
    view.levelNameText = AddText(plaque, "", type::Body(32).Colored(color::OnNightSoft), Box::Band(44, 106, 30));
}

Routine AreaTitleStateView::OnEnter(StateMachineCommandArgs args) {
    // Decided before the base entry is awaited, so the title does not change its visibility after
    // the fade has run.
    areaTitleTextParent->SetActive(DefaultShowTitle && !GameInstanceManager::IsActiveGameTutorial());
    areaNameText->SetText("Area");
    levelNameText->SetText("Level Brgound");
    co_await UIView::OnEnter(args);
}

void BackgroundStateView::Build(SceneObject& root) {
    Image& picture = AddPicture(root, "lobby_back", Box::Fill());
    picture.mode = Image::Mode::Covering;
    auto& view = AddFadingView<BackgroundStateView>(root);
    // The button goes on the picture that fills the screen, so a tap anywhere on the picture
    // reaches it unless something in front takes it.
    view.backgroundButton = picture.Object().Add<Button>();
    view.DrawAtDepth(-1);  // behind the area's title
}

void BackgroundStateView::OnMoveInExit() {
    UIView::OnMoveInExit();
    // Hooked here and not in Initialize, to pair with OnExit: each stay on screen adds the
    // listener once and takes it away once.
    backgroundButton->onClick.Add(this, &BackgroundStateView::OnBackgroundButtonClicked);
}

Routine BackgroundStateView::OnExit(StateMachineCommandArgs args) {
    // Comes before the await, or taps would still count while the screen fades out.
    backgroundButton->onClick.RemoveOwner(this);
    co_await UIView::OnExit(args);
}

void BackgroundStateView::OnBackgroundButtonClicked() {
    // Checks the gate directly instead of using AcceptPress, because a tap on the background makes
    // no click.
    if (UserActionManager::IsUIInputAllowed()) Bus::PostGuarded(UIEvents::OnBackgroundButtonClicked, this, {});
}

void NavbarStateView::Build(SceneObject& root) {
    auto& view = AddFadingView<NavbarStateView>(root);
    SceneObject& bar = AddSafeArea(root);
    // Places a button from the top right corner. The centres at -300, -188 and -76 are 112 apart,
    // which leaves 16 between buttons 96 wide. Silent leaves the click to AcceptPress, which plays
    // it only for a press that counts.
    const auto add = [&bar](Sprite symbol, float x) -> StockButton& {
        return AddSymbolButton(bar, ButtonKind::Night, symbol, {{96, 96}, {x, -76}, anchor::TopRight}).Silent();
    };
    view.storeButton = AddSymbolButton(bar, ButtonKind::Night, "cart", {{96, 96}, {76, -76}, anchor::TopLeft}).Silent();
    view.collectionButton = add("star_full", -300);
    view.dailyGoalsButton = add("trophy_small", -188);
    view.settingsButton = add("gear", -76);
    view.dailyGoalsNotificationText = AddBadge(view.dailyGoalsButton->Object(), "");
    // The badge is the parent of its text, so switching it off hides the number as well.
    view.dailyGoalsNotificationBadge = view.dailyGoalsNotificationText->Object().Parent();
}

void NavbarStateView::Initialize() {
    UIView::Initialize();
    settingsButton->onClick.Add(this, &NavbarStateView::OnSettingsButtonClicked);
    collectionButton->onClick.Add(this, &NavbarStateView::OnCollectionClicked);
    dailyGoalsButton->onClick.Add(this, &NavbarStateView::OnDailyGoalsClicked);
    storeButton->onClick.Add(this, &NavbarStateView::OnStoreButtonClicked);
    // Lasts from Initialize to Uninitialize and not just while the bar is shown, since the event
    // comes from a menu that the bar has opened.
    Bus::AddObserverToEvent(UIEvents::CloseNavBarMenuEvent, this, &NavbarStateView::OnCloseNavBarMenuEvent);
}

void NavbarStateView::Uninitialize() {
    UIView::Uninitialize();
    Bus::RemoveObserverFromEvent(UIEvents::CloseNavBarMenuEvent, this, &NavbarStateView::OnCloseNavBarMenuEvent);
}

void NavbarStateView::SetViewContext(Ref<UiViewState> stateObject, eUIViewGroup viewGroupContext,
                                     eUIViewGroup currentViewGroup) {
    using enum eUIViewGroup;
    // Pairs the group the bar was opened from with the group a closed menu leads to. The two may
    // differ: a bar opened from GameEndScreen leads back to PostGameLobby.
    static constexpr std::pair<eUIViewGroup, eUIViewGroup> waysBack[] = {{None, Lobby},
                                                                         {GameEndRewardSelection, PostGameLobby},
                                                                         {GameEndScreen, PostGameLobby},
                                                                         {PlayerLevelProgressionBar, PostGameLobby},
                                                                         {PauseButton, Pause}};
    // A context that is not in the table leaves groupToReturnTo as it was, so an earlier way back
    // stays in force. For example, PauseButton sets Pause, and a following context of Collection
    // keeps Pause.
    for (const auto& [openedFrom, back] : waysBack)
        if (openedFrom == viewGroupContext) groupToReturnTo = back;
    UIView::SetViewContext(std::move(stateObject), viewGroupContext, currentViewGroup);
}

Routine NavbarStateView::OnEnter(StateMachineCommandArgs args) {
    // Each entry starts with the count at zero and the badge hidden.
    dailyGoalsNotificationText->SetText("0");
    dailyGoalsNotificationBadge->SetActive(false);
    co_await UIView::OnEnter(args);
}

// Shared by the menu buttons: a press that the gate refuses neither clicks nor posts.
void NavbarStateView::Open(eUIViewGroup menu, const AudioClipData& click) {
    if (AcceptPress(click)) Advance(*this, CurrentViewGroup, menu);
}

void NavbarStateView::OnCloseNavBarMenuEvent(Sender, const CloseNavBarMenuEventArgs& args) {
    // The group to leave comes from the event, as it is the menu that closes and not the bar. If
    // the bar's context was PauseButton, closing SettingsMenu asks for SettingsMenu to Pause.
    Advance(*this, args.ViewGroupToClose, groupToReturnTo);
}

void SettingsMenuStateView::Build(SceneObject& root) {
    auto& view = root.Add<SettingsMenuStateView>();
    SceneObject& panel = view.BuildPanel("SETTINGS", {920, 560});
    const auto add = [&panel](const char* text, float down) -> StockButton& {
        return AddButton(panel, ButtonKind::Paper, text, {{500, kButton}, {0, -down}, anchor::Top}).Silent();
    };
    view.sfxButton = add("SOUNDS", 180);
    view.musicButton = add("MUSIC", 326);
    // Left empty here, since Initialize fills in the bundle version.
    view.versionText = AddText(panel, "", type::Caption(), Box::Band(40, 436, 60));
    view.cancelButton = ButtonRow(panel).Primary("DONE").Silent();
}

void SettingsMenuStateView::Initialize() {
    UIView::Initialize();
    cancelButton->onClick.Add(this, &SettingsMenuStateView::OnCancelButtonClicked);
    sfxButton->onClick.Add(this, &SettingsMenuStateView::OnSFXButtonClicked);
    musicButton->onClick.Add(this, &SettingsMenuStateView::OnMusicButtonClicked);
    versionText->SetText(Ombrix::SystemInfoManager::BundleVersion());
}

void SettingsMenuStateView::Uninitialize() {
    UIView::Uninitialize();
    // Takes off the same three listeners that Initialize added, so a later Initialize does not
    // double them.
    for (const auto& button : {cancelButton, sfxButton, musicButton}) button->onClick.RemoveOwner(this);
}

Routine SettingsMenuStateView::OnEnter(StateMachineCommandArgs args) {
    // Both symbols are read afresh on every entry, because the mute flags live in AudioManager and
    // may have changed while the menu was away.
    SetSFXButton();
    SetMusicButton();
    co_await UIView::OnEnter(args);
}

void SettingsMenuStateView::OnCancelButtonClicked() { CloseNavBarMenu(*this, cancelButtonClickedAudio); }

// These two click after the switch, so that muting silences its own click.
void SettingsMenuStateView::OnSFXButtonClicked() {
    const auto audio = AudioManager::Instance();
    // Tests the gate by itself because AcceptPress would play the click before the switch. Without
    // an audio manager the press does nothing.
    if (!audio || !UserActionManager::IsUIInputAllowed()) return;
    audio->SetIsSFXMuted(!audio->IsSFXMuted());
    // Reads the flag back from the manager, so the symbol shows the state that is really in force.
    SetSFXButton();
    AudioManager::Play(sfxButtonClickedAudio);
}

void SettingsMenuStateView::OnMusicButtonClicked() {
    const auto audio = AudioManager::Instance();
    if (!audio || !UserActionManager::IsUIInputAllowed()) return;
    // Flips the manager's own flag. Since no copy is kept in the view, the next press starts from
    // whatever the manager reports.
    audio->SetIsMusicMuted(!audio->IsMusicMuted());
    SetMusicButton();
    AudioManager::Play(musicButtonClickedAudio);
}

void SettingsMenuStateView::SetSFXButton() {
    const auto audio = AudioManager::Instance();
    // With no audio manager the button shows the symbol for sounds being on.
    sfxButton->SetSymbol(audio && audio->IsSFXMuted() ? sfxOffSprite : sfxOnSprite);
}

void SettingsMenuStateView::SetMusicButton() {
    const auto audio = AudioManager::Instance();
    musicButton->SetSymbol(audio && audio->IsMusicMuted() ? musicOffSprite : musicOnSprite);
}

// Builds the locked look: no picture yet, the locked colour and a padlock on top. The first
// Refresh that has data replaces it.
UIAreaBackground& UIAreaBackground::Build(SceneObject& tile) {
    auto& background = tile.Add<UIAreaBackground>();
    background.backgroundImage = AddPicture(tile, nullptr, Box::Band(230, 133, 18), color::Locked);
    background.backgroundImage->mode = Image::Mode::Covering;
    background.lockImage = AddPicture(tile, "padlock", {{96, 96}, {0, 30}}).Object();
    return background;
}

void UIAreaBackground::Initialize(const BackgroundData& data, Label& titleLabel) {
    // Kept by address and not copied, so the data has to outlive the tile's use of it. It must be
    // set before Refresh, which does nothing without it.
    backgroundData = &data;
    titleLabel.SetText(data.ID());
    Refresh();
}

void UIAreaBackground::Refresh() {
    // The order of the two tests matters: without data the flag is not touched, so a later Refresh
    // can still unlock the tile. Once it has done so, further calls return here and do not load
    // the picture again.
    if (!backgroundData || std::exchange(isUnlocked, true)) return;
    lockImage->SetActive(false);
    ImageExtensions::SetSprite(*backgroundImage, backgroundData->ThumbnailTexturePath());
    // Replaces the locked tint with the default colour.
    backgroundImage->color = {};
}

void UIArea::Build(SceneObject& root) {
    auto& area = root.Add<UIArea>();
    // The row is 330 high and centred 165 below the object, so its top edge is level with the
    // object.
    SceneObject& row = AddBox(root, "Tiles", {{1120, 330}, {0, -165}});
    // Three tiles of 350 with two gaps of 24 take 1098 of the row's 1120. A fourth would need
    // 1472.
    row.Add<HorizontalLayout>(24);
    for (const BackgroundDataAsset& asset : BackgroundDatabaseAsset::Load().BackgroundDatas()) {
        SceneObject& tile = AddRow(row, {{350, 330}}).Object();
        UIAreaBackground& background = UIAreaBackground::Build(tile);
        // Initialize writes the name into the label and unlocks the tile at once, so the tile is
        // complete before it is recorded.
        background.Initialize(asset.BackgroundData(), AddText(tile, "", type::Body(32), Box::Band(50, 286, 18)));
        area.areaBackgrounds.emplace_back(background);
    }
}

void UIArea::Refresh() {
    for (const auto& background : areaBackgrounds) background->Refresh();
}

void CollectionStateView::Build(SceneObject& root) {
    auto& view = root.Add<CollectionStateView>();
    SceneObject& panel = view.BuildPanel("COLLECTION", {1220, 550});
    view.areaGroupParent = AddBox(panel, "Areas", Box::Band(0, 110, 50));
    // With the pivot at the top, the height that Initialize sets later extends the box downwards
    // and the first row stays in place.
    view.areaGroupParent->SetPivot(anchor::Top);
    // The rows have no height of their own, so the spacing alone keeps them apart: 330 for the
    // tiles and 24 between rows.
    view.verticalLayoutGroup = view.areaGroupParent->Add<VerticalLayout>(354);
    view.closeButton = ButtonRow(panel).Primary("CLOSE").Silent();
}

void CollectionStateView::Initialize() {
    UIView::Initialize();
    closeButton->onClick.Add(this, &CollectionStateView::OnCloseButtonClicked);
    // Has to come before the sizing below, which counts the areas.
    uiAreas.push_back(Templates::Instantiate<UIArea>(areaGroupTemplate, areaGroupParent));
    // Gives half a row of spare room: one area makes 354 * 1.5 = 531, two would make 885.
    areaGroupParent->SetSize(Vertical, verticalLayoutGroup->spacing * (uiAreas.size() + 0.5f));
}

void CollectionStateView::OnCloseButtonClicked() { CloseNavBarMenu(*this, exitButtonClickedAudio); }

void ContinueWindowStateView::Build(SceneObject& root) {
    AddFadingView<ContinueWindowStateView>(root).continueButton =
        AddButton(root, ButtonKind::Go, "CONTINUE", {{500, kButton}, {0, 150}, anchor::Bottom}).Silent();
}

void ContinueWindowStateView::Initialize() {
    UIView::Initialize();
    continueButton->onClick.Add(this, &ContinueWindowStateView::OnContinueButtonClicked);
}

void ContinueWindowStateView::Uninitialize() {
    UIView::Uninitialize();
    // Balances Initialize, so the view can be initialized again without answering a press twice.
    continueButton->onClick.RemoveOwner(this);
}

void ContinueWindowStateView::OnContinueButtonClicked() {
    // The destination is read at the press, so nextView can be changed up to then.
    if (AcceptPress(continueButtonClickedAudio)) Advance(*this, CurrentViewGroup, nextView);
}

void PlayStateView::Build(SceneObject& root) {
    auto& view = AddFadingView<PlayStateView>(root);
    view.playButton = AddButton(root, ButtonKind::Go, "PLAY", {{640, kMainButton}, {0, 154}, anchor::Bottom}).Silent();
    view.playerLevelText = AddPlaque(root, "", {{240, 60}, {0, 290}, anchor::Bottom});
}

void PlayStateView::Initialize() {
    UIView::Initialize();
    playButton->onClick.Add(this, &PlayStateView::OnPlayButtonClicked);
}

void PlayStateView::Uninitialize() {
    UIView::Uninitialize();
    playButton->onClick.RemoveOwner(this);
}

Routine PlayStateView::OnEnter(StateMachineCommandArgs args) {
    // The level is shown in the lobby alone. CurrentViewGroup must therefore be set before the
    // screen is entered.
    SetPlayerLevelTextVisible(CurrentViewGroup == eUIViewGroup::Lobby);
    co_await UIView::OnEnter(args);
}

Routine PlayStateView::OnExit(StateMachineCommandArgs args) {
    // Sent on every exit, whether or not the finger was shown, so that it cannot stay behind over
    // another screen.
    SetTutorialFinger(false);
    co_await UIView::OnExit(args);
}

void PlayStateView::SetTutorialFinger(bool show) {
    if (show) {
        // Sends where the button is now, with the offset as a separate value. A button that moves
        // afterwards needs another call.
        Bus::PostGuarded(UIEvents::OnSetTutorialFingerPosition, this,
                         {playButton->Object().WorldPosition().XY(), playButtonTutorialFingerOffset});
    } else {
        Bus::PostGuarded(UIEvents::OnSetTutorialFingerVisible, this, {false});
    }
}

void PlayStateView::SetPlayerLevelTextVisible(bool visible) {
    playerLevelText->SetText("Level 42");
    // Switches the text's parent, which is the plaque, so no empty plaque is left behind.
    playerLevelText->Object().Parent()->SetActive(visible);
}

void PlayStateView::OnPlayButtonClicked() {
    if (!AcceptPress(playButtonClickedAudio)) return;
    // The game is not requested here. The press sets this flag and asks for the group's removal,
    // and OnMoveOutExit then starts the game. The flag is set before the post, so it is ready even
    // if the move out follows at once.
    shouldLaunchGame = true;
    Bus::PostGuarded(UIEvents::OnUIViewGroupRemoveRequest, this, {View, CurrentViewGroup, CurrentViewGroup});
}

void PlayStateView::OnMoveOutExit() {
    UIView::OnMoveOutExit();
    LoadGame();
}

void PlayStateView::LoadGame() {
    // Clearing the flag as it is read makes one press start one game, and a move out for another
    // reason starts none.
    if (std::exchange(shouldLaunchGame, false))
        GameInstanceManager::Instance()->RequestGame(GameRequest(GameInstanceManager::HeartsLocalGameData().Model()));
}

namespace {

// Screens are found by these names, so a name changed here must also change wherever it is asked
// for.
const ViewTemplate viewTemplates[] = {
    {"TitleStateView", TitleStateView::Build},
    {"AreaTitleStateView", AreaTitleStateView::Build},
    {"BackgroundStateView", BackgroundStateView::Build},
    {"NavbarStateView", NavbarStateView::Build},
    {"SettingsMenuStateView", SettingsMenuStateView::Build},
    {"CollectionStateView", CollectionStateView::Build},
    {"ContinueWindowStateView", ContinueWindowStateView::Build},
    {"PlayStateView", PlayStateView::Build},
};
// A part of a screen and not a screen, hence a plain Template. CollectionStateView::Initialize
// makes its area through the same constant, which keeps the two names in step.
const Template areaTemplate(CollectionStateView::areaGroupTemplate, UIArea::Build);

}  // namespace
