#pragma once

#include "backend/play_fab_records.h"

namespace play_fab {

// Statistics and sessions are added up by the cloud, so each must arrive once, whatever is lost on the way there or
// back. They travel in parcels. A sealed parcel goes out with the same id until it is confirmed, and the cloud takes an
// id once. The mirror's queues hold all that is pending, the sealed parcels' share too.
class Outbox {
public:
    struct StatisticsParcel {
        std::string id;
        StatisticMap values;
        JSON_FIELDS(id, values)
    };
    struct SessionsParcel {
        std::string id;
        std::size_t count = 0;  // from the front of the queue
        JSON_FIELDS(id, count)
    };

    // Ask for it before changing either queue. Stored with the mirror.
    static Outbox& Shared();

    // What to send now, or null if nothing is pending.
    const StatisticsParcel* NextStatistics();
    const SessionsParcel* NextSessions();
    bool HasSealedStatistics() const { return !statistics.empty(); }
    bool HasSealedSessions() const { return !sessions.empty(); }
    std::size_t CountSealed() const { return statistics.size() + sessions.size(); }

    // The pending value of this statistic is about to replace what it had, not add to it.
    void Assign(const std::string& name);

    // Takes the cloud's statistics into the mirror; they include the parcel of that id, if one was sent.
    void ConfirmStatistics(const std::string& id, StatisticMap confirmed);
    void ConfirmSessions(const std::string& id);

    JSON_FIELDS(statistics, sessions, assigned, openStatisticsId, openSessionsId)

private:
    static Outbox& Stored();
    StatisticMap SealedStatistics() const;  // of all parcels
    void SealStatistics();
    void SealSessions();
    void RecoverAtStart();

    std::vector<StatisticsParcel> statistics;
    std::vector<SessionsParcel> sessions;
    std::vector<std::string> assigned;
    // Chosen ahead, so that an older copy of the mirror knows under which id its pending changes may have gone since.
    std::string openStatisticsId, openSessionsId;
};

// How much of what has happened on this device the account in the cloud still lacks; every pass that gets through makes
// it less. Undelivered payments count, flags don't: one may wait for good.
std::size_t CountWhatTheCloudLacks();

}  // namespace play_fab
