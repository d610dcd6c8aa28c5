#include "profile/screens/player_profile_dialog.h"

#include "backend/play_fab_manager.h"
#include "foundation/audio/sound_manager.h"
#include "lobby/leagues/league_manager.h"
#include "profile/screens/name_dialogs.h"
#include "profile/screens/profile_panels.h"
#include "profile/screens/tab_button.h"
#include "ui/house/house.h"

using namespace house;

namespace {

constexpr const char* kProfilePath = "Prefabs/UserProfile/PlayerProfileDialog";
constexpr const char* kAchievementFlag = "achievement_ftue_complete_flag";
constexpr const char* kProfileItemFlag = "profileItem_ftue_complete_flag";

// The three pages of the first tab.
struct BasicInfoController : Component {
    void OnCreated() override { PlayerProfileTabButton::Group({basicTabButton, gameplayButton, activityButton}); }

    Ref<PlayerProfileTabButton> basicTabButton, gameplayButton, activityButton;
};

const Template profileTemplate(kProfilePath, PlayerProfileDialog::Build);

Sample TabSample(const std::string& suffix, std::string tab) {
    return {kProfilePath + suffix, [tab](SceneObject&) {
                SceneObject::Create("LeagueManager").Add<LeagueManager>();
                PlayFabManager::LeagueInfo() = LeagueInfo(LeagueType::difficultyLevel05, 5);
                PlayFabManager::UpdateExperience(12, 560);
                PlayerProfileManager::SetCurrentPlayerProfile({"Rowan", {AvatarId::PegsBlue, FrameId::BasicGreen}});
                for (const auto& button : PlayerProfileDialog::Show({})->Object().GetAllBelow<Button>())
                    if (button->Object().Name() == tab) button->onClick.Invoke();
            }};
}

const Sample samples[] = {TabSample("", "BASIC"), TabSample("/gameplay", "GAMEPLAY"),
                          TabSample("/activity", "ACTIVITY"), TabSample("/achievements", "ACHIEVEMENTS")};

}  // namespace

Ref<PlayerProfileDialog> PlayerProfileDialog::Show(Callback callback) {
    const auto dialog = LoadTemplate<PlayerProfileDialog>(kProfilePath);
    dialog->completionHandler = std::move(callback);
    dialog->InitializeProfileData();
    return dialog;
}

bool PlayerProfileDialog::FTUEAchieveComplete() { return PlayFabManager::GetFlag(kAchievementFlag); }
void PlayerProfileDialog::SetFTUEAchieveComplete(bool value) { PlayFabManager::SetFlag(kAchievementFlag, value); }
bool PlayerProfileDialog::FTUEProfileItemTakedComplete() { return PlayFabManager::GetFlag(kProfileItemFlag); }

void PlayerProfileDialog::SetFTUEProfileItemTakedComplete(bool value) {
    PlayFabManager::SetFlag(kProfileItemFlag, value);
}

void PlayerProfileDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<PlayerProfileDialog>();
    DialogPanel panel(root, {1220, 780});
    SceneObject& board = panel.Object();
    const Box inside{{1120, 644}, {0, -394}, anchor::Top};
    SceneObject &info = AddBox(board, "Info", inside), &achievements = AddBox(board, "Achievements", inside);

    const auto addPage = [&](const char* title, Sprite icon, PlayerProfileInfo& (*fill)(SceneObject&)) -> auto& {
        const float y = 220 - 220.0f * static_cast<float>(dialog.profileDataList.size());
        SceneObject& page = AddBox(info, "Page", {{816, 644}, {152, 0}});
        dialog.profileDataList.emplace_back(fill(page));
        return PlayerProfileTabButton::AddTile(info, {{272, 204}, {-424, y}}, title, std::move(icon), page);
    };
    auto& pages = info.Add<BasicInfoController>();
    pages.basicTabButton = addPage("BASIC", "avatar_default", PlayerProfileInfoPanel::AddTo);
    pages.gameplayButton = addPage("GAMEPLAY", "goal_rounds", PlayerProfileGameStats::AddTo);
    pages.activityButton = addPage("ACTIVITY", "goal_win", PlayerProfileActivityStats::AddTo);
    dialog.profileDataList.emplace_back(PlayerProfileLeagueStat::AddTo(achievements));

    dialog.infoTabPanel = PlayerProfileTabButton::AddOnTop(board, "INFO", true, info);
    dialog.achieveTabPanel = PlayerProfileTabButton::AddOnTop(board, "ACHIEVEMENTS", false, achievements);
    panel.CloseButton().onClick.Add(&dialog, &PlayerProfileDialog::CloseDialog);
    dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });
}

void PlayerProfileDialog::InitializeProfileData() {
    for (const auto& panel : profileDataList) Guard("a page of the profile", [&] { panel->Initialize(); });
    PlayerProfileTabButton::Group({infoTabPanel, achieveTabPanel});
}

// The name dialog ends the onboarding, so it never comes twice.
Routine PlayerProfileDialog::TryToShowObording() {
    co_await NextFrame{};
    if (!IsClosing() &&
        PlayerProfileManager::CanShowNameOnBoarding(PlayerProfileManager::OnBoardingPlace::profileFirstOpen))
        CreateRandomNameDialog::Show({});
}

void PlayerProfileDialog::CloseDialog() {
    if (IsClosing()) return;
    if (const Callback handler = std::exchange(completionHandler, {})) handler();
    SoundManager::PlaySound("DialogClose");
    AnimateOut();
}

std::shared_ptr<WaitObject> PlayerProfilePopupController::ShowPopup() {
    _dialog = PlayerProfileDialog::Show({});
    return _dialog->Ended();
}

void PlayerProfilePopupController::ClosePopup() {
    if (_dialog) _dialog->CloseDialog();
}

void PlayerProfileRevampedUserPanel::OnFirstFrame() {
    playerProfileButton->onClick.Add(this, &PlayerProfileRevampedUserPanel::ProfileButtonPress);
}

void PlayerProfileRevampedUserPanel::ProfileButtonPress() {
    PopupManager::ShowPopupWithPreviousClosing(std::make_shared<PlayerProfilePopupController>());
    if (completeAction) completeAction();
}

void PlayerProfileGoSwitcher::OnCreated() {
    const bool enabled = PlayerProfileManager::IsPlayerProfileEnabled();
    for (const auto& object : whenEnabled) object->SetActive(enabled);
    for (const auto& object : whenDisabled) object->SetActive(!enabled);
}

bool PlayerProfilePanelInGameController::IsWanted() {
    return PlayerProfileManager::HudConfig().InGameProfileScreenVariant == InGameProfileScreenVariant::GameHUD;
}

void PlayerProfilePanelInGameController::OnActivated() {
    if (!IsWanted()) Object().SetActive(false);
}
