// The tabs that call the back end directly: single calls, the catalog, the statistics.

#include "backend/catalog_records.h"
#include "backend/facebook_manager.h"
#include "backend/login_dialogs.h"
#include "backend/play_fab_manager.h"
#include "backend/script_records.h"
#include "challenges/statistics/statistics_keys_holder.h"
#include "challenges/statistics/statistics_manager.h"
#include "debug/tab_panel.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "lobby/experience/player_earned_experience_view.h"
#include "store/club/subscription_expired_notification.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/activity_overlay.h"

using console::Form;

namespace {

// Its handlers are static and use nothing of the tab, so they can be passed as plain functions. An
// answer that comes after the console has closed finds all it needs in its own captures.
class DebugConsoleDebugCallsTab : public TabPanel {
public:
    // A new call is one more line.
    void Build(Form form) {
        const auto button = [&form](const char* label, Callback call) { form.Wide(2).Button(label, std::move(call)); };
        // Takes a plain function pointer, so a handler can't capture the tab, and it is added
        // without an owner. It runs when editing ends, not at each key.
        const auto input = [&form](const std::string& label, void (*call)(const std::string&)) {
            form.Wide(2).Field("Enter " + label).onEndEdit.Add(nullptr, call);
        };
        button("ShowPromptDialog", [] { LoginPromptDialog::Show({}); });
        button("ShowLoginScreenDialog", [] { LoginScreenDialog::Show({}, {}, {}); });
        button("ShowLoadDataDialog", [] { LoginLoadDataDialog::Show(); });
        button("SendLocalNotification30Sec", SendLocalNotification30Sec);
        button("PlayFabDropTableCalls", PlayFabDripTableCall);
        button("PlayFabFbUnlink", PlayfabUnlinkAccount);
        input("DelayBeforeEarnedExtraXp", DelayBeforeEarnedExtraXp);
    }

private:
    static void SendLocalNotification30Sec() {
        // The time is absolute and taken at the press: at 12:00:00 local time the notification is
        // set for 12:00:30.
        LocalNotificationManager::AddNotificationObject(
            std::make_shared<SubscriptionExpiredNotification>(Clock::LocalNow() + std::chrono::seconds(30)));
    }

    static void PlayFabDripTableCall() {
        const auto onAnswer = [](const DropTableResult* result, const PlayFabError*) {
            // Only a result is logged. A failed call leaves no trace here, because the error isn't
            // looked at.
            if (result) ServiceLogCommand::Instance().AddLog(result->ResultItemId);
        };
        PlayFabManager::EvaluateRandomResultTable("BonusRewardDropTableDefault", onAnswer);
    }

    static void PlayfabUnlinkAccount() {
        // Shows the activity overlay and returns the call that ends it. Both answers below have to
        // make that call, or the overlay would stay; they do so before opening their dialog.
        const Callback done = ShowActivity();
        if (!FacebookManager::IsSignedIn()) ErrorCanvas::Show("Facebook in not signin candy");
        PlayFabManager::UnlinkFacebookAccount(
            [done](const EmptyResult&) {
                done();
                // Adds Facebook's own sign-in state, since unlinking the account is a separate
                // matter from being signed in.
                InfoDialog::Show("Successfully unlinked facebook! FB state " + ToText(FacebookManager::IsSignedIn()));
            },
            [done](const PlayFabError& error) {
                done();
                ErrorCanvas::Show(Format("Error unlinking facebook id: {0}", error.ErrorMessage));
            });
    }

    // Text that isn't a number leaves the stored delay as it was. A number is brought into the
    // range from 0 to 3 seconds, so 5 is stored as 3 and -1 as 0, and the log gives the stored
    // figure.
    static void DelayBeforeEarnedExtraXp(const std::string& text) {
        const std::optional<float> typed = console::ParseFloat(text);
        if (!typed) return Log::Info("DelayBeforeEarnedExtraXp cant be setted! Incorrect input: " + text);
        const float seconds = std::clamp(*typed, 0.0f, 3.0f);
        Preferences::SetFloat(PlayerEarnedExperienceView::DelayBeforeEarnedExtraXpKey, seconds);
        Log::Info("Set DelayBeforeEarnedExtraXp to sec: " + ToText(seconds));
    }
};

// Grants an offer picked from the catalog or an item by its typed id. The offers arrive by a call,
// so their list is empty until it is answered.
class DebugConsolePlayFabTab : public TabPanel {
public:
    void Build(Form form) {
        offerDropdown = form.Wide(3).Choice("Offers");
        form.Button("Grant offer", [this] { GrantSelectedListOffer(); });
        itemIdInputField = form.Wide(3).Field("Item id");
        form.Button("Grant item", [this] { GrantCustomItemItem(); });
    }

    // Asks for the catalog each time the tab is chosen, not just the first time, so coming back to
    // the tab also retries after a failure.
    void OnActivated() override {
        PlayFabManager::GetCatalogItems("Offers", Bind(this, &DebugConsolePlayFabTab::UpdateOfferList));
    }

private:
    void UpdateOfferList(const GetCatalogItemsResult* result, const PlayFabError* error) {
        // The error is checked first because the code below reads the result without a check.
        // After a failure the earlier list stays.
        if (error) return Log::Error(Format("Error getting offers: {0}", error->ErrorMessage));
        std::vector<std::string> offerList;
        for (const CatalogItem& item : result->Catalog) offerList.push_back(item.ItemId);
        console::SortIgnoringCase(offerList);
        // Without clearing, every return to the tab would add the whole list once more.
        offerDropdown->ClearOptions();
        offerDropdown->AddOptions(offerList);
    }

    void GrantSelectedListOffer() {
        // The list is empty until the catalog has come, and then there is no offer to grant.
        if (!offerDropdown->Options().empty()) GrantOffer(offerDropdown->ChosenText());
    }

    static void GrantOffer(const std::string& offerId) {
        Log::Info(Format("Granting offer: {0}", offerId));
        // ShowActivity runs while this callback is being made, so the overlay is up before the
        // call goes out. The answer ends it in either case, and a success shows nothing more.
        PlayFabManager::GrantOffer(offerId, [done = ShowActivity()](const auto&, const PlayFabManager::Text& error) {
            done();
            if (error) ErrorCanvas::Show(*error);
        });
    }

    void GrantCustomItemItem() {
        PlayFabManager::GrantItem(
            itemIdInputField->Text(), [done = ShowActivity()](const auto&, const PlayFabError* error) {
                done();
                if (!error) return;
                // Shows the error as JSON, with its code as a number beside the message.
                ErrorCanvas::Show(
                    Json(Json::Object{{"Error", static_cast<int>(error->Error)}, {"ErrorMessage", error->ErrorMessage}})
                        .Dump());
            });
    }

    Ref<Dropdown> offerDropdown;
    Ref<TextField> itemIdInputField;
};

class DebugConsoleStatisticTab : public TabPanel {
public:
    void Build(Form form) {
        std::vector<std::string> keys;
        // The keys become the dropdown's options, and SetStatisticData reads them back from there,
        // so the list and the choice always hold the same statistics.
        for (const auto& key : StatisticsKeysHolder::All()) keys.emplace_back(key.value);
        debugStatisticdropdown = form.Wide(3).Choice("Statistic", keys);
        form.Button("Add 1", [this] { IncrementStatisticByKey(); });
        debugStatisticText = form.Log();
    }

    void OnFirstFrame() override { SetStatisticData(); }

private:
    void SetStatisticData() {
        // Counts the markup too. "Name:<color=lime>" and "</color>" take 25 characters, which
        // leaves 40 for the key: one of 12 letters is followed by 28 spaces.
        constexpr std::size_t kNameWidth = 65;
        std::string text = "<color=cyan>STATISTIC DATA</color> \n";
        for (const std::string& key : debugStatisticdropdown->Options()) {
            std::string name = "Name:<color=lime>" + key + "</color>";
            // The maximum keeps a longer key whole, since resizing to less than its length would
            // cut off the closing tag.
            name.resize(std::max(name.size(), kNameWidth), ' ');
            text += name +
                    Format("<color=red>====></color> <color=yellow>{0}</color>\n", PlayFabManager::GetStatistic(key));
        }
        debugStatisticText->SetText(text);
    }

    void IncrementStatisticByKey() {
        // The tab doesn't count by itself: it posts the chosen key and leaves the increment to the
        // listener.
        NotificationManager::PostNotification(this, StatisticsManager::DebugIncrementNotification,
                                              debugStatisticdropdown->ChosenText());
    }

    Ref<console::LogView> debugStatisticText;
    Ref<Dropdown> debugStatisticdropdown;
};

const ConsoleTab callsTab("Debug calls", ScrollingTab<DebugConsoleDebugCallsTab>);
const ConsoleTab catalogTab("Catalog", ScrollingTab<DebugConsolePlayFabTab>);
// Built with FixedTab, so unlike the two above its form isn't a scrolling one.
const ConsoleTab statisticsTab("Statistics", FixedTab<DebugConsoleStatisticTab>);

}  // namespace
