// The tournament itself, and the times of its reminders.

#include "backend/facebook_avatar_manager.h"
#include "debug/tab_panel.h"
#include "engagement/daily_launch_statistics_manager.h"
#include "engine/system/preferences.h"
#include "foundation/util/date_utils.h"
#include "store/offers/tournament_offer_activator.h"
#include "tournament/tournament_manager.h"
#include "tournament/tournament_push_notifications.h"
#include "ui/house/house.h"

using console::Form;
using Launches = DailyLaunchStatisticsManager;
using namespace Tournament;

namespace {

// Turns typed values into calls on the tournament manager. Build makes the fields and buttons, and
// OnFrame decides from the manager's state which of them can be seen.
class TournamentConsoleTab : public TabPanel {
public:
    void Build(Form form) {
        _date = form.Paragraph();
        form.Wide(4).Fact("Crown points", ToText(Manager().CrownPoints()));

        _scoreChanging = form.Wide(2).Field("Score");
        // Join and "Add score" share the one score field, so the same number serves as either
        // argument.
        _joinTournamentBtn = form.Button("Join", With(*_scoreChanging, &TournamentManager::JoinFromDebug));
        // Buttons put in this list are visible just while the player is joined. Those for crown
        // points, days and pictures are left out and stay visible.
        _forJoined.emplace_back(
            form.Button("Add score", With(*_scoreChanging, &TournamentManager::ChangeScoreFromDebug)));

        TextField& name = form.Wide(2).Field("Name");
        // The local name is a reference to the form's field, so capturing it refers to the field
        // itself and remains valid after Build returns.
        _forJoined.emplace_back(
            form.Wide(2).Button("Send name", [&name] { Manager().ChangeNameFromDebug(name.Text()); }));

        TextField& league = form.Wide(2).Field("League");
        _forJoined.emplace_back(
            form.Wide(2).Button("Send league", With(league, &TournamentManager::ChangeLeagueFromDebug)));

        TextField& crowns = form.Wide(2).Field("Crown points to add");
        form.Wide(2).Button("Add crown points", With(crowns, &TournamentManager::ChangeCrownPointsFromDebug));

        TextField& days = form.Wide(2).Field("Days since the last offer");
        // Written out because With takes methods of the tournament manager, and this number goes
        // to the offer activator. Text that isn't a whole number is ignored.
        form.Wide(2).Button("Set days", [&days] {
            if (const auto count = console::WholeNumberIn(days))
                TournamentOfferActivator::Instance().SetTestLastOfferData(*count);
        });

        TextField& id = form.Wide(2).Field("Facebook id");
        // One callback for both sizes, copied into each button's handler so that it can be used at
        // every press.
        const auto show = Bind(this, &TournamentConsoleTab::ShowAvatar);
        form.Button("Small picture", [&id, show] { FacebookAvatarManager::LoadAvatar_38(id.Text(), show); });
        form.Button("Large picture", [&id, show] { FacebookAvatarManager::LoadAvatar_128(id.Text(), show); });
        // Begins without a picture; ShowAvatar puts in the one that was loaded.
        _playerAvatar =
            house::AddPicture(house::AddBox(form.Object(), "Avatar", house::Box::Band(280, 0)), nullptr, {});
    }

    void OnFrame() override {
        // Asked each frame, so the buttons follow a join or an end of the tournament without a
        // notification.
        _joinTournamentBtn->Object().SetActive(Manager().CanBeJoinedToTournament());
        for (const Ref<Button>& button : _forJoined) button->Object().SetActive(Manager().IsJoinedToTournament());
        _date->SetText(Manager().DateInfo());
    }

private:
    static TournamentManager& Manager() { return TournamentManager::Instance(); }

    // Makes a press handler that reads the field when pressed and passes the number to the given
    // method. With 5 in the score field "Add score" calls ChangeScoreFromDebug(5); with letters it
    // calls nothing. The field is held by reference and must outlive the button.
    static Callback With(const TextField& field, void (TournamentManager::*hook)(int)) {
        return [&field, hook] {
            if (const auto number = console::WholeNumberIn(field)) (Manager().*hook)(*number);
        };
    }

    void ShowAvatar(Sprite picture, const std::string&) {
        _playerAvatar->sprite = picture;
        // Without a picture the size becomes zero, so no blank box is left on the page.
        _playerAvatar->Object().SetSize(picture ? picture.Size() : Vec2());
    }

    Ref<Label> _date;
    Ref<TextField> _scoreChanging;
    Ref<Button> _joinTournamentBtn;
    std::vector<Ref<Button>> _forJoined;
    Ref<Image> _playerAvatar;
};

// A local time, as its hour and minute and the days from today. It is stored under its key as "7|30|2".
class DateTimeEnterComponent {
public:
    // Adds a caption and three fields, four cells in all, and fills the fields from what is stored
    // under the key. It has to run before Save or GetDate, which use those fields.
    void AddTo(Form& form, const std::string& caption, const char* key) {
        _key = key;
        form.Caption(caption);
        _hours = form.Field(caption + " hour");
        _minutes = form.Field(caption + " minute");
        _day = form.Field(caption + " days");
        UpdateDate(Preferences::GetString(key));
    }

    // Stores the texts as they stand; numbers are checked and limited in GetDate.
    void Save() const { Preferences::SetString(_key, GetDateForSave()); }

    // None, and a logged error, unless all three are numbers.
    std::optional<LocalTime> GetDate() const {
        using namespace std::chrono;
        // The checks are chained, so the first field without a number ends them and the later ones
        // aren't read. The limits are 23 hours, 59 minutes and 30 days.
        const auto hour = CheckOnLimites(*_hours, 23);
        const auto minute = hour ? CheckOnLimites(*_minutes, 59) : std::nullopt;
        const auto day = minute ? CheckOnLimites(*_day, 30) : std::nullopt;
        // Testing the day is enough, as it is set just when the hour and the minute were too.
        if (!day) return std::nullopt;
        // Counts from the last local midnight: 7, 30 and 2 give half past seven in the morning,
        // two days from today. With 0 days the time can already have passed.
        return floor<days>(Clock::LocalNow()) + days(*day) + hours(*hour) + minutes(*minute);
    }

private:
    void UpdateDate(const std::string& saved) const {
        std::vector<std::string_view> pieces;
        // An empty text isn't split, so the resizing below supplies all three values. Nothing
        // stored gives 0, 0 and 0, while "7|30" gives 7, 30 and 0.
        if (!saved.empty()) pieces = Split(saved, '|');
        pieces.resize(3, "0");
        // The pieces are views into the saved text, so they are copied into strings for the
        // fields.
        _hours->SetText(std::string(pieces[0]));
        _minutes->SetText(std::string(pieces[1]));
        _day->SetText(std::string(pieces[2]));
    }

    std::string GetDateForSave() const { return Join({_hours->Text(), _minutes->Text(), _day->Text()}, "|"); }

    // Writes the limited number back into the field, so the user sees the value that is used: 75
    // minutes become 59, and -3 becomes 0. A text that is no number is left as it is.
    static std::optional<int> CheckOnLimites(TextField& input, int max) {
        std::optional<int> value = console::WholeNumberIn(input);
        if (value) input.SetText(ToText(*value = std::clamp(*value, 0, max)));
        return value;
    }

    // Just the pointer is kept, so the key must outlive this object; the callers pass string
    // literals.
    const char* _key = "";
    Ref<TextField> _hours, _minutes, _day;
};

// Tries out reminders for typed tournament dates. The launch, start and finish times are read when
// a button is pressed, and the results go to three paragraphs, one for each group of buttons.
class DebugConsoleSmartNotification : public TabPanel {
public:
    void Build(Form form) {
        // Leaves the cell above the row captions empty, so the three heads stand over the three
        // fields of each row below.
        form.Skip();
        for (const char* head : {"HOUR", "MINUTE", "DAYS FROM TODAY"}) form.Caption(head);
        // The last argument is the key in the preferences; changing it would leave an already
        // saved date unread.
        _statisticsDate.AddTo(form, "Launch", "_statisticsDate");
        _startTournamentDate.AddTo(form, "Start", "_startTournamentDate");
        _finishTournamentDate.AddTo(form, "Finish", "_finishTournamentDate");
        _inTornanment = form.Switch("Joined");
        form.Button("Save dates", [this] { SaveDefaultDataListener(); });
        form.Button("List reminders", [this] { ShowNotificationsListener(); });
        form.Button("Mode and median", [this] { TraceModeMedianListener(); });
        _tfNotification = form.Paragraph();

        form.Heading("ONE REMINDER");
        form.Button("Next", [this] { NextPushClickListener(); });
        form.Button("Send at start", [this] { SendPushClickListener(); });
        _textPushMessage = form.Paragraph();

        form.Heading("LAUNCHES");
        form.Button("Add launch", [this] { AddStatisticLaunch(); });
        form.Button("Save launches", Launches::SaveCurrentStatistics);
        form.Danger("Clean launches", [this] { CleanStatistics(); });
        _tfStatistics = form.Paragraph();
    }

    // Writes to the paragraphs made by Build, so they must exist by now. It also needs at least
    // one kind of reminder, because the first is shown at once.
    void OnCreated() override {
        for (const auto& kind : TournamentPushNotificationManager::Instance().notifications)
            _notifications.push_back(std::make_shared<TournamentPushNotification>(*kind));
        UpdatePushText();
        _tfStatistics->SetText(Launches::StatisticsDescription());
    }

private:
    // Gathers the tournament's dates, in UTC, and whether the player has joined. Gives nothing
    // when either date is incomplete, and the callers then leave their paragraph as it was.
    std::optional<TournamentProviderData> Entered() const {
        const auto start = _startTournamentDate.GetDate();
        // The finish is read just when the start is complete, so one press reports one wrong
        // field.
        const auto finish = start ? _finishTournamentDate.GetDate() : std::nullopt;
        if (!finish) return std::nullopt;
        return TournamentProviderData{Clock::ToUtc(*start), Clock::ToUtc(*finish), _inTornanment->IsOn()};
    }

    void SaveDefaultDataListener() const {
        for (const auto* date : {&_statisticsDate, &_startTournamentDate, &_finishTournamentDate}) date->Save();
    }

    void ShowNotificationsListener() const {
        const auto facts = Entered();
        if (!facts) return;
        // Equal dates count as wrong too, so a tournament of no length is refused.
        if (facts->startDate >= facts->finishDate) return _tfNotification->SetText("Wrong Date");
        _tfNotification->SetText(TournamentPushNotificationManager::Instance().DebugNotifications(*facts, false));
    }

    void TraceModeMedianListener() const {
        const auto facts = Entered();
        if (!facts) return;
        const UtcTime start = facts->startDate, end = facts->finishDate;
        // Shows three results for the same span. The line breaks inside the headings come on top
        // of those from Join and leave blank lines between the parts.
        _tfNotification->SetText(Join({"MODE:", TraceText(Launches::ModeChunksBetween(start, end, true)),
                                       "\nMODE_LOCAL:", TraceText(Launches::ModeChunksBetween(start, end, false)),
                                       "\nMEDIAN:", TraceText(Launches::MedianChunksBetween(start, end))},
                                      "\n"));
    }

    static std::string TraceText(const std::vector<UtcTime>& dates) {
        const UtcTime now = Clock::UtcNow();
        // Local and UTC times are of different types and can't be subtracted directly, so their
        // durations since the epoch are. The difference is how far local time is ahead now, and it
        // is applied to all the dates below.
        const Duration offset = Clock::ToLocal(now).time_since_epoch() - now.time_since_epoch();
        // Keeps fractions, so an offset of five and a half hours is shown as 5.5 next to its
        // rounded value.
        const double hours = std::chrono::duration<double, std::ratio<3600>>(offset).count();
        std::string text;
        for (const UtcTime date : dates)
            text += Format("\nRound th {0}\nNot round th {1}\nUTC {2}\nLocal {3}", std::lrint(hours), hours,
                           FormatDate(date), FormatDate(date + offset));
        return text;
    }

    void NextPushClickListener() {
        // Goes back to the first reminder after the last: with 3 of them, index 2 leads to 0.
        _index = (_index + 1) % _notifications.size();
        UpdatePushText();
    }

    void UpdatePushText() const { _textPushMessage->SetText(_notifications[_index]->ToString()); }

    void SendPushClickListener() const {
        const auto date = _startTournamentDate.GetDate();
        if (!date) return;
        // Changes the copy on view to the typed start, given as local time, before that same
        // object is handed to the notification manager.
        _notifications[_index]->ChangePushForDebug(*date, true);
        LocalNotificationManager::AddNotificationObject(_notifications[_index]);
        // The reminder was changed above, so its text is read again.
        UpdatePushText();
    }

    // Adds a launch at the typed time, converted to UTC, and shows the new statistics. Storing
    // them is left to "Save launches".
    void AddStatisticLaunch() const {
        const auto date = _statisticsDate.GetDate();
        if (!date) return;
        Launches::AddLaunchStatistics(Clock::ToUtc(*date));
        _tfStatistics->SetText(Launches::StatisticsDescription());
    }

    void CleanStatistics() const {
        Launches::CleanStatistics();
        _tfStatistics->SetText(ToText(LocalNotificationManager::SDKVersion()));
    }

    DateTimeEnterComponent _statisticsDate, _startTournamentDate, _finishTournamentDate;
    Ref<Toggle> _inTornanment;
    Ref<Label> _textPushMessage, _tfStatistics, _tfNotification;
    // The reminder on view, which is also the one that "Send at start" changes and adds.
    std::size_t _index = 0;
    std::vector<std::shared_ptr<TournamentPushNotification>>
        _notifications;  // copies, so the real ones stay as they are
};

const ConsoleTab tournamentTab("Tournament", ScrollingTab<TournamentConsoleTab>);
const ConsoleTab timesTab("Reminder times", ScrollingTab<DebugConsoleSmartNotification>);

}  // namespace
