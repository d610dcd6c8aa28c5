/*
 * Fills two tabs of a debug console: one shows facts about the device, app and player above
 * buttons that change progress, game, ads and account, and the other opens stock dialogs. Build
 * lays out the controls and keeps the labels that change later; OnFirstFrame and OnFrame write to
 * those labels, so Build has to come first. Presses go to the managers, mostly through static
 * handlers. Unlinking the account is a chain of callbacks: the confirmation, the custom id, then
 * Facebook if signed in, and last the quitting of the program.
 */
#include "analytics/system_info_manager.h"
#include "backend/authorization_manager.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_manager.h"
#include "debug/tab_panel.h"
#include "engagement/ads/ad_manager.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/util/event_names.h"
#include "game/model/game_data.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"
#include "profile/screens/name_dialogs.h"
#include "services/cloud/cloud_session.h"
#include "services/service_settings.h"
#include "table/game_hearts_manager.h"
#include "tutorial/ftue_manager.h"
#include "ui/dialogs/choice_dialogs.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/activity_overlay.h"

using console::Form;
using Ombrix::SystemInfoManager;
using services::CloudSession;

// A declaration is enough here, as the type is used just for a null pointer in BtnForfeit.
class HeartsGame;

namespace {

// --- Widgets: each adds itself to a form

void PlayFabTitleIdLabel(Form& form) {
    const std::string id = CloudSession::TitleId(AppController::IsDebug());
    // The suffix comes from comparing ids, not from the debug flag, so it describes the id that is
    // shown.
    form.Fact("Title", id + (id == CloudSession::TitleId(true) ? "-Dev" : "-Prod"));
}

// The press reads the label through a reference, so it copies the text shown at that moment. The
// label must therefore live as long as the button; both callers pass one from the same form.
void CopyLabelToClipboard(Form& form, const Label& labelToCopy) {
    form.Button("Copy", [&labelToCopy] {
        Log::Info("Setting clipboard");
        SystemInfoManager::SetClipboardContents(labelToCopy.Text());
    });
}

void DebugPlayFabUserIdLabel(Form& form) {
    // The fact is an argument, so it is added to the form before the Copy button that the call
    // then adds.
    CopyLabelToClipboard(form, form.Wide(3).Fact("Player id", PlayFabManager::PlayFabId()));
}

void DebugAdvertisingIdLabel(Form& form) {
    CopyLabelToClipboard(form, form.Wide(3).Fact("Advertising id", SystemInfoManager::AdvertisingIdentifier()));
}

void CustomIDInfo(Form& form) {
    // A fact without a value, used for its place: the text field is put there and takes over its
    // offsets.
    const SceneObject& place = form.Wide(3).Fact("Custom id").Object();
    TextField& input = form.InSamePlace().Field("Empty for a new account");
    input.Object().SetOffsets(place.OffsetMin(), place.OffsetMax());
    input.SetText(AuthorizationManager::CustomID());
    // The text is stored as it stands, even when empty, and the program quits right after. The
    // captured reference is to the form's field, not to a local copy.
    form.Button("Set and quit", [&input] {
        Preferences::SetString(AuthorizationData::kCustomIDKey, input.Text());
        Program::Quit();
    });
}

void TestFlightOverrideDropdown(Form& form) {
    // Must keep the order of the captions below, because the position in the dropdown is the index
    // into this table. Position 2, for instance, is false and reads "Force OFF".
    static constexpr std::optional<bool> kValues[] = {std::nullopt, true, false};
    Dropdown& choice =
        form.Choice("TestFlight", {"TestFlight: Default", "TestFlight: Force ON", "TestFlight: Force OFF"});
    // Turns the present override into its position: true is found at entry 1, so "Force ON" is
    // shown. Setting it without notifying keeps the display from writing the override back.
    choice.SetValueWithoutNotify(std::ranges::find(kValues, TestFlightUtility::IsTestFlightBuildOverride()) - kValues);
    // The table is static, so the handler can read it without a capture after this function has
    // returned.
    choice.onValueChanged.Add(&choice,
                              [](int index) { TestFlightUtility::SetIsTestFlightBuildOverride(kValues[index]); });
}

// Also shows a change that was made elsewhere.
class TimescaleButton : public Component {
public:
    static void AddTo(Form& form) {
        Button& key = form.Button("Normal", HandleClick);
        // The caption is handed over at once, since OnFrame uses it without a check.
        key.Object().Add<TimescaleButton>().buttonLabel = console::CaptionOf(key);
    }

    void OnFrame() override { buttonLabel->SetText(Clock::TimeScale() >= 2 ? "Fast" : "Normal"); }

private:
    // Goes from 1 to 2, and from whatever else back to 1, so a scale set elsewhere, such as 0.5,
    // returns to normal with one press.
    static void HandleClick() { Clock::SetTimeScale(Clock::TimeScale() == 1 ? 2 : 1); }

    Ref<Label> buttonLabel;
};

// --- The tab

class DebugConsoleGeneralTab : public TabPanel {
public:
    void Build(Form form) {
        // The widths of the first three facts add up to 4 (1.6 + 1.2 + 1.2), as do those of the
        // next three, so widening one calls for narrowing a neighbour.
        form.Wide(1.6f).Fact("System", System::OperatingSystem());
        form.Wide(1.2f).Fact("Version", SystemInfoManager::BundleVersion());
        // Left empty here, because OnFrame writes it.
        netState = form.Wide(1.2f).Fact("Online");
        PlayFabTitleIdLabel(form.Wide(1.6f));
        // This and the Facebook label stay empty until SetStatePlatformLoggedIn fills them on the
        // first frame.
        appleVersion = form.Wide(1.2f).Fact("Apple link");
        fbVersion = form.Wide(1.2f).Fact("Facebook link");
        DebugPlayFabUserIdLabel(form);
        DebugAdvertisingIdLabel(form);
        CustomIDInfo(form);

        form.Heading("PROGRESS");
        form.Button("+1 medal", AddOneMedal);
        form.Button("+10 medals", AddTenMedal);
        form.Button("+100 medals", AddHundredMedal);
        form.Button("Level -1", MinusLevel);
        form.Button("+50 XP", AddXP50);
        form.Button("+1000 XP", AddXP);
        form.Button("XP overflow", AddXPOverFlow);
        form.Button("Change name", OpenChangeName);
        form.Button("+1000 gems", AddCoins);
        form.Button("+1000000 gems", AddMillionCoins);

        form.Heading("GAME AND ADS");
        TimescaleButton::AddTo(form);
        // Captures the tab because the handler posts a notification with it as the sender.
        form.Button("Forfeit", [this] { BtnForfeit(); });
        form.Button("Go to lobby", BtnHardGoLobby);
        form.Button("Show interstitial", ShowInterstitial);
        form.Button("Show banner", ShowBanner);

        form.Heading("ACCOUNT");
        form.Button("Dev title", SwitchToDevTitle);
        form.Button("Prod title", SwitchToProdTitle);
        form.Button("Player page", GoToUserPage);
        form.Button("Restart", RestartGame);
        form.Danger("Delete local data", DeleteLocalData);
        form.Danger("Delete account", [this] { DeletePlayfabAccount(); });
        TestFlightOverrideDropdown(form.Wide(2));
    }

    void OnFirstFrame() override {
        // Read once by hand, as the observer added next reports just the later changes.
        SetStatePlatformLoggedIn();
        NotificationManager::AddObserver(AuthorizationManager::UPDATE_ACCOUNT_INFO, this,
                                         [this](const Notification&) { SetStatePlatformLoggedIn(); });
    }

    // Polled each frame, so the label needs no observer for the connection.
    void OnFrame() override { netState->SetText(ToText(NetCheckerManager::InternetConnectonIsAvalible())); }

private:
    void SetStatePlatformLoggedIn() {
        const IAccountInfo& account = AuthorizationManager::Instance().AccountInfo();
        fbVersion->SetText(ToText(account.LoginedToFacebook()));
        appleVersion->SetText(ToText(account.LoginedToApple()));
    }

    static void AddOneMedal() { AddMedals(1); }
    static void AddTenMedal() { AddMedals(10); }
    static void AddHundredMedal() { AddMedals(100); }
    static void AddXP50() { LevelManager::AddExperience(50); }
    static void AddXP() { LevelManager::AddExperience(1000); }
    // Nothing on this tab shows the name, so the callback has nothing to refresh.
    static void OpenChangeName() {
        CreateRandomNameDialog::Show([] {});
    }
    static void AddCoins() { PlayFabManager::LogCoinReward("Debug", 1000); }
    static void AddMillionCoins() { PlayFabManager::LogCoinReward("Debug", 1'000'000); }
    static void SwitchToDevTitle() { SwitchToTitle(CloudSession::TitleId(true)); }
    static void SwitchToProdTitle() { SwitchToTitle(CloudSession::TitleId(false)); }
    static void MinusLevel() { LevelManager::DecrementLevel(); }
    static void RestartGame() { Program::Quit(); }

    // Levelling up and syncing wait for the callback of the medal call, and the sync comes last so
    // that it follows the change of league.
    static void AddMedals(int count) {
        LeagueManager::AddMedals(count, LeagueManager::AddMedalSource::ChallengeComplete, [] {
            LeagueManager::LevelUp();
            PlayFabManager::Sync();
        });
    }

    static void AddXPOverFlow() {
        // Starting from zero makes the result independent of the experience the player had before
        // the million is added.
        LevelManager::SetZeroExperience();
        LevelManager::AddExperience(1'000'000);
    }

    void BtnForfeit() {
        const auto table = GameHeartsManager::Instance();
        // The table is tested first, so the end-of-game info is looked at just when there is a
        // table. If that info is already there, the game is over and there is nothing to forfeit.
        if (!table || GameData::currentGameInfoEndGame->haveInfoEndGame) return;
        // The cast gives the null a type, so observers receive a HeartsGame pointer that is null
        // and not a bare nullptr.
        NotificationManager::PostNotification(this, StatisticEventsHolder::GameEndedNotification,
                                              static_cast<HeartsGame*>(nullptr));
        // Outside the FTUE the forfeit happens at once. During it the game is first ended by
        // HardVeryBadEndGame, and the forfeit follows after a delay.
        if (!FtueManager::IsFtueNow()) return table->ForfeitGame();
        table->HardVeryBadEndGame();
        Timers::After(nullptr, 1, [] {
            // The table is looked up again, as the one from the press may be gone when the timer
            // fires; without one nothing happens.
            if (const auto tableByThen = GameHeartsManager::Instance()) tableByThen->ForfeitGame();
        });
    }

    static void BtnHardGoLobby() {
        if (const auto table = GameHeartsManager::Instance()) table->HardGoLobby();
    }

    static void ShowInterstitial() {
        Log::Info("Showing");
        AdManager::ShowInterstitialAd([](bool) { Log::Info("Shown"); }, InterstitialPlacements::All, false);
    }

    static void ShowBanner() {
        // Removes the banner of an earlier press before a new one is invoked.
        AdManager::DestroyBanner();
        AdManager::InvokeBanner();
    }

    static void SwitchToTitle(const std::string& titleId) {
        Log::Error("Tried to Switch Playfab TitleID to [" + titleId +
                   "] - this won't work, the mechanism it relies on has been disabled for being disruptive");
        // With no title stored the comparison is false, as an empty optional equals no string, so
        // the id goes on to be stored. An equal id shows the message and leaves the program
        // running.
        if (titleId == LocalUserSettings::lastPlayFabTitleId())
            return ErrorCanvas::Show(Format("You are already running title {0}", titleId));
        LocalUserSettings::SetLastPlayFabTitleId(titleId);
        Program::Quit();
    }

    static void GoToUserPage() {
        const std::string portal = services::SettingsOf("backEnd")["portalAddress"].ToText();
        if (portal.empty()) return InfoDialog::Show("The local cloud has no web portal.");
        // For a title AB12 and a player 77 the path is /en-us/AB12/players/77/data. The title is
        // the stored one, not the one from the cloud session.
        System::OpenUrl(portal + Format("/en-us/{0}/players/{1}/data",
                                        LocalUserSettings::lastPlayFabTitleId().value_or(""),
                                        PlayFabManager::PlayFabId()));
    }

    static void DeleteLocalData() {
        ConfirmDialog::Show([](bool confirmed) {
            if (!confirmed) return;
            // Saving comes before the wipe, so this handler writes nothing to the storage after
            // it.
            StorageManager::Save();
            Preferences::Wipe({StorageManager::PreferenceKey});
            Program::Quit();
        });
    }

    void DeletePlayfabAccount() {
        // The overlay is created just on a yes and then handed along the chain, so that a failure
        // at either step can dismiss it.
        ConfirmDialog::Show(Bind(this, [](bool confirmed) {
            if (confirmed) UnlinkCustomID(ActivityOverlay::Show());
        }));
    }

    // The shared end of both failures: the program keeps running, so the overlay has to go. It may
    // already be gone when the answer arrives, hence the check. On success the program quits and
    // nothing is dismissed.
    static void GiveUp(const Ref<ActivityOverlay>& overlay, std::string_view link, const PlayFabError& error) {
        Log::Error(Format("Error unlinking {0} id: {1}", link, error.ErrorMessage));
        if (overlay) overlay->Dismiss();
    }

    static void UnlinkCustomID(Ref<ActivityOverlay> overlay) {
        // The overlay is captured by value, because the answer can come after this function has
        // returned.
        const auto onAnswer = [overlay](const services::CloudAnswer& answer) {
            // Stops the chain here, so Facebook stays linked when the custom id could not be
            // unlinked.
            if (answer.error) return GiveUp(overlay, "custom", *answer.error);
            Log::Info("Successfully unlinked id: ***!");  // the id is as good as a password
            FacebookManager::IsSignedIn() ? UnlinkFacebook(overlay) : Program::Quit();
        };
        PlayFabManager::Session().Send("UnlinkCustomID", Json::Object{{"CustomId", AuthorizationManager::CustomID()}},
                                       onAnswer);
    }

    // Reached after the custom id is unlinked. An error here doesn't link that id again; it is
    // logged and the overlay closes.
    static void UnlinkFacebook(Ref<ActivityOverlay> overlay) {
        PlayFabManager::UnlinkFacebookAccount(
            [](const EmptyResult&) {
                Log::Info("Successfully unlinked facebook!");
                Program::Quit();
            },
            [overlay](const PlayFabError& error) { GiveUp(overlay, "facebook", error); });
    }

    // Made by Build and used without a check by the frame methods and the account observer.
    Ref<Label> appleVersion, fbVersion, netState;
};

// Opens dialogs directly, without the conditions they report, so their look can be checked at
// will. It keeps no state.
class DebugConsolePopupsTab : public TabPanel {
public:
    void Build(Form form) {
        form.Button("No connection", [] { ErrorCanvas::ShowOfflineConnection(); });
        form.Button("Sync failed", [] { ErrorCanvas::ShowSynchronizeFail(); });
        form.Button("Purchase pending", [] { InfoDialog::ShowPurchaseInProgress(); });
        form.Button("Feature offline", [] { InfoDialog::ShowFeatureOffline("DebugConsole", ""); });
    }
};

// Being at namespace scope, this is constructed during static initialisation, so no function here
// has to create the tab.
const ConsoleTab generalTab("General", ScrollingTab<DebugConsoleGeneralTab>);
const ConsoleTab popupsTab("Popups", ScrollingTab<DebugConsolePopupsTab>);

}  // namespace
