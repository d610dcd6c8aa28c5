#pragma once

#include "engagement/local_notification_manager.h"
#include "engine/system/json.h"
#include "foundation/core/singletons.h"

namespace Tournament {

struct TournamentProviderData {
    UtcTime startDate{}, finishDate{};
    bool joined = false;
    JSON_FIELDS(startDate, finishDate, joined)
};

// A reminder of the tournament, at a time when the player usually plays if there is one.
class TournamentPushNotification : public LocalPushNotification::ILocalPushNotifierObject {
public:
    // Who gets it. Only the last kind may come after the finish.
    enum Segment { SegmentNotStarted, SegmentNotJoined, SegmentJoined, SegmentNotCollectedReward };
    using TimeRule = std::optional<UtcTime> (*)(UtcTime start, UtcTime finish);

    TournamentPushNotification(std::string name, Segment segment, TimeRule rule, std::string title,
                               std::string message);

    std::string Title() const override { return _title; }
    std::string Message() const override { return _message; }
    std::string Ticker() const override { return "Tournament"; }
    LocalTime ScheduledDate() const override { return _scheduledDate; }
    std::string NotificationID() const override { return _name + (_isDebug ? "_debug" : "_notificationID"); }

    // Whether it is for this player and still to come; if so, it is scheduled for then.
    bool CheckOnLocalNotification(const TournamentProviderData& tournamentProviderData);
    void ChangePushForDebug(LocalTime dateTime, bool idToDebug);
    std::string ToString() const;

    // The earlier of the last favourite and the last median time of a start; without either, the period's end.
    static UtcTime DetectNotificationTimeBetween(UtcTime startPeriod, UtcTime finishPeriod);
    // Fills "{0}", "{1}" in, or leaves them out where the device can't draw emoji.
    static std::string AddSmilesToText(std::string text, const std::vector<std::string>& smiles);

private:
    bool UpdateNotificationTime(UtcTime scheduleDateTime);

    std::string _name;
    Segment _segment;
    TimeRule _rule;
    std::string _title, _message;
    LocalTime _scheduledDate{};
    bool _isDebug = false;
};

// Keeps the ten reminders in step with the tournament. Their texts are chosen when it is first used.
class TournamentPushNotificationManager : public Trackable, public SingleToneClass<TournamentPushNotificationManager> {
public:
    TournamentPushNotificationManager();

    void UpdatePushNotifications(bool byEvent = false);
    // Lists those that would be scheduled, and hands none over.
    std::string DebugNotifications(const TournamentProviderData& tournamentProviderData, bool utcTime);

    std::vector<std::shared_ptr<TournamentPushNotification>> notifications;
};

}  // namespace Tournament
