#include "tournament/tournament_push_notifications.h"

#include "engagement/daily_launch_statistics_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/date_utils.h"
#include "tournament/tournament_manager.h"

namespace Tournament {
namespace {

using namespace std::chrono;
using Launches = DailyLaunchStatisticsManager;
using Push = TournamentPushNotification;
using When = std::optional<UtcTime>;

When First(const std::vector<UtcTime>& times) { return times.empty() ? When() : times.front(); }
When Last(const std::vector<UtcTime>& times) { return times.empty() ? When() : times.back(); }
std::vector<UtcTime> FavouritesWithin(UtcTime from, UtcTime to) { return Launches::ModeChunksBetween(from, to, false); }
LocalTime LocalMidnightBefore(UtcTime time) { return floor<days>(Clock::ToLocal(time)); }

When StartingSoon(UtcTime start, UtcTime) {
    const UtcTime from = start - 4h, to = start - 90min;
    if (const When favourite = Last(Launches::ModeChunksBetween(from, to, true))) return favourite;
    return Last(Launches::MedianChunksBetween(from, to)).value_or(start - 2h);
}

When ReminderStart(UtcTime start, UtcTime) {
    return First(FavouritesWithin(start + 30min, Clock::ToUtc(LocalMidnightBefore(start)) + days(1)))
        .value_or(start + 90min);
}

When Started(UtcTime start, UtcTime) { return start + 5min; }

When RegistrationWarning(UtcTime start, UtcTime) {
    const LocalTime nextDay = LocalMidnightBefore(start) + days(1);
    return First(FavouritesWithin(Clock::ToUtc(nextDay), Clock::ToUtc(nextDay + days(1))))
        .value_or(Clock::ToUtc(Clock::ToLocal(start) + days(1)));
}

When ReEngage1(UtcTime start, UtcTime) {
    const UtcTime nextDay(LocalMidnightBefore(start).time_since_epoch() + days(1));  // the local date, as a day of UTC
    return Last(FavouritesWithin(nextDay, nextDay + days(1))).value_or(start + days(1));
}

When ReEngage2(UtcTime, UtcTime finish) {
    return First(FavouritesWithin(Clock::ToUtc(LocalMidnightBefore(finish - 6h)), finish - 6h)).value_or(finish - 9h);
}

When ReEngage3(UtcTime, UtcTime finish) { return Push::DetectNotificationTimeBetween(finish - 330min, finish - 1h); }
When Completed(UtcTime, UtcTime finish) { return finish + 10min; }

When CompleteReminder1(UtcTime, UtcTime finish) {
    return Push::DetectNotificationTimeBetween(finish + 2h, finish + 26h);
}

When CompleteReminder2(UtcTime start, UtcTime finish) {
    const UtcTime first = *CompleteReminder1(start, finish);
    const UtcTime second = Push::DetectNotificationTimeBetween(first + 90min, finish + 26h);
    return second == first ? When() : second;
}

std::vector<Push> AllNotifications(bool crowns) {
    const auto with = Push::AddSmilesToText;
    const std::string prize = crowns ? "👑" : "🏆";
    using enum Push::Segment;
    return {
        {"TPNStartingSoon", SegmentNotStarted, StartingSoon, with("{0} Weekend Tournament A Few Hours Away!{0}", {"⏰"}),
         "Get started straight away for a head start!"},
        {"TPNReminderStart", SegmentNotStarted, ReminderStart, "Dominate the leaderboard this weekend!",
         crowns ? with("Your friends will be jealous of your new crown {0}", {"👑"})
                : with("Your friends will wonder how you got so good! {0}", {"😵"})},
        {"TPNStarted", SegmentNotStarted, Started, with("{0}PLAY IN THE WEEKEND TOURNAMENT{0}", {prize}),
         with("{0} Join now to get a head start! {0}", {"\u26A1\uFE0F"})},
        {"TPNRegistrationWarning", SegmentNotJoined, RegistrationWarning,
         with("{0} Tournament Registration Ends Soon {0}", {"🚨"}),
         crowns ? "Don’t miss out on earning a new crown!" : "Don’t miss out on the chance to win big!"},
        {"TPNReEngage1", SegmentJoined, ReEngage1, "Someone just passed you on the leaderboard...",
         "Come on in and fight back!"},
        {"TPNReEngage2", SegmentJoined, ReEngage2, with("{0} AWOOGA {0} Tournament ends soon!", {"🚨"}),
         with("{0}Last chance to be #1{0} Play now!", {"🏆"})},
        {"TPNReEngage3", SegmentJoined, ReEngage3, with("{0} {1} TOURNAMENT ENDING SOON {1} {0}", {"🚨", "⏰"}),
         with(crowns ? "{0}Last chance to earn more crown points!{0}" : "{0}Last chance to up your rank!{0}", {prize})},
        {"TPNCompleted", SegmentNotCollectedReward, Completed,
         with(crowns ? "{0}{1} Tournament Over {0}{1}" : "{0} Tournament Over {0}", {"🎁", "👑"}),
         with("{0}Come on in and see how you did!", {"😯"})},
        {"TPNCompleteReminder1", SegmentNotCollectedReward, CompleteReminder1,
         with("{0}{1}{0} COLLECT YOUR PRIZE {0}{1}{0}", {"🎁", "🏆"}), "You earned it!"},
        {"TPNCompleteReminder2", SegmentNotCollectedReward, CompleteReminder2, "Don’t forget to collect your reward! ",
         crowns ? "Don’t miss out on what’s yours! " : "Don’t miss out on what’s yours!"},
    };
}

}  // namespace

TournamentPushNotification::TournamentPushNotification(std::string name, Segment segment, TimeRule rule,
                                                       std::string title, std::string message)
    : _name(std::move(name)), _segment(segment), _rule(rule), _title(std::move(title)), _message(std::move(message)) {}

bool TournamentPushNotification::CheckOnLocalNotification(const TournamentProviderData& tournament) {
    if (tournament.joined != (_segment == SegmentJoined || _segment == SegmentNotCollectedReward)) return false;
    const When time = _rule(tournament.startDate, tournament.finishDate);
    if (!time || (*time > tournament.finishDate && _segment != SegmentNotCollectedReward)) return false;
    return UpdateNotificationTime(*time);
}

bool TournamentPushNotification::UpdateNotificationTime(UtcTime scheduleDateTime) {
    if (scheduleDateTime <= Clock::UtcNow()) return false;
    _scheduledDate = Clock::ToLocal(scheduleDateTime);
    return true;
}

void TournamentPushNotification::ChangePushForDebug(LocalTime dateTime, bool idToDebug) {
    _scheduledDate = dateTime;
    if (idToDebug) _isDebug = true;
}

std::string TournamentPushNotification::ToString() const {
    return Format("{0}\nTitle: {1}\nMsg: {2}\nDate: {3}", NotificationID(), _title, _message,
                  FormatDate(_scheduledDate));
}

UtcTime TournamentPushNotification::DetectNotificationTimeBetween(UtcTime startPeriod, UtcTime finishPeriod) {
    if (startPeriod >= finishPeriod) return startPeriod;
    return std::min(Last(Launches::ModeChunksBetween(startPeriod, finishPeriod, true)).value_or(finishPeriod),
                    Last(Launches::MedianChunksBetween(startPeriod, finishPeriod)).value_or(finishPeriod));
}

std::string TournamentPushNotification::AddSmilesToText(std::string text, const std::vector<std::string>& smiles) {
    const bool plain = LocalNotificationManager::ShouldRemoveEmojis();
    for (std::size_t i = 0; i < smiles.size(); ++i)
        text = ReplaceAll(std::move(text), "{" + ToText(i) + "}", plain ? "" : smiles[i]);
    return text;
}

TournamentPushNotificationManager::TournamentPushNotificationManager() {
    for (const Push& push : AllNotifications(TournamentManager::Instance().CrownsData() != nullptr))
        notifications.push_back(std::make_shared<Push>(push));
    for (const char* change : {TournamentNotifications::TOURNAMENT_OUT, TournamentNotifications::TOURNAMENT_JOIN})
        NotificationManager::AddObserver(change, this, [this](const Notification&) { UpdatePushNotifications(true); });
}

void TournamentPushNotificationManager::UpdatePushNotifications(bool byEvent) {
    const TournamentLog& log = TournamentLog::Instance();
    try {
        const TournamentManager& manager = TournamentManager::Instance();
        const ITournamentData* tournament = manager.TournamentData();
        if (!tournament) throw std::logic_error("there is no tournament data");
        const TournamentProviderData data{tournament->StartDate(), tournament->FinishDate(),
                                          manager.IsJoinedToTournament()};
        log.AddLog(byEvent ? "TN:Update by event" : "TN:Update", data);
        for (const auto& push : notifications) {
            if (push->CheckOnLocalNotification(data)) {
                log.AddLog(Format("TN:Added next notification {0} : {1}", push->NotificationID(),
                                  FormatDate(push->ScheduledDate())));
                LocalNotificationManager::AddNotificationObject(push);
            } else {
                LocalNotificationManager::RemoveNotificationObject(*push);
                log.AddLog("TN:Remove notification " + push->NotificationID());
            }
        }
        LocalNotificationManager::ManualUpdateLocalPushNotifications();
    } catch (const std::exception& error) {
        const std::string line = Format("TN:Tournament error - {0}", error.what());
        log.AddLog(line);
        Log::Error(line);
    }
}

std::string TournamentPushNotificationManager::DebugNotifications(const TournamentProviderData& tournamentProviderData,
                                                                  bool utcTime) {
    std::string text = utcTime ? "Utc Time" : "Local Time";
    for (const auto& push : notifications)
        if (push->CheckOnLocalNotification(tournamentProviderData)) text += "\n\n\n" + push->ToString();
    return text;
}

}  // namespace Tournament
