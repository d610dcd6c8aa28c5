#pragma once

#include "engagement/local_notification_manager.h"

// The reminder that a membership is about to end.
class SubscriptionExpiredNotification : public LocalPushNotification::ILocalPushNotifierObject {
public:
    explicit SubscriptionExpiredNotification(LocalTime date = {}) : _date(date) {}

    std::string Title() const override { return "Your subscription will be expired!"; }
    std::string Message() const override {
        return "You will lose access to the Dovrane Club soon. Hurry up while you can enjoy the premium experience!";
    }
    std::string Ticker() const override { return "1 hour to subscription expired!"; }
    LocalTime ScheduledDate() const override { return _date; }
    std::string NotificationID() const override { return "Subscription"; }

private:
    LocalTime _date;
};
