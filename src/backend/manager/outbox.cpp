#include "backend/manager/outbox.h"

#include "backend/manager/requests.h"
#include "engine/system/preferences.h"
#include "foundation/util/guid.h"
#include "services/purchase_service.h"

namespace play_fab {
namespace {

Global<bool> hasRecovered;

}  // namespace

Outbox& Outbox::Shared() {
    Outbox& outbox = Stored();
    if (outbox.openStatisticsId.empty() || outbox.openSessionsId.empty()) {
        outbox.openStatisticsId = NewGuid();
        outbox.openSessionsId = NewGuid();
        Store::MarkDirty(outbox);
    }
    if (!std::exchange(*hasRecovered, true)) outbox.RecoverAtStart();
    return outbox;
}

void Outbox::RecoverAtStart() {
    // A damaged queue has lost the parcels' share, which their confirmation takes out.
    for (const auto& [name, value] : SealedStatistics())
        if (!Store::statisticsQueue().contains(name)) Change(Store::statisticsQueue())[name] = value;
    std::size_t sealedSessions = 0;
    for (const SessionsParcel& parcel : sessions) sealedSessions += parcel.count;
    if (sealedSessions > Store::sessionQueue().size()) sessions.clear();

    // The last run may have sent more under the open ids than it could store.
    SealStatistics();
    SealSessions();
    if (!Preferences::WasRestored()) return;
    // Settings have no ids, and these may be older than the cloud's.
    for (const auto& [name, value] : Store::settingsQueue()) Change(Store::settings())[name] = value;
    Change(Store::settingsQueue()).clear();
}

StatisticMap Outbox::SealedStatistics() const {
    StatisticMap sealed;
    for (const StatisticsParcel& parcel : statistics)
        for (const auto& [name, value] : parcel.values) sealed[name] = Sum(sealed[name], value);
    return sealed;
}

void Outbox::SealStatistics() {
    StatisticMap open = Store::statisticsQueue();
    for (const auto& [name, value] : SealedStatistics())
        if ((open[name] = Sum(open[name], -std::int64_t{value})) == 0) open.erase(name);
    const std::string id = std::exchange(Change(*this).openStatisticsId, NewGuid());
    if (!open.empty()) statistics.push_back({id, std::move(open)});
}

void Outbox::SealSessions() {
    std::size_t open = Store::sessionQueue().size();
    for (const SessionsParcel& parcel : sessions) open -= parcel.count;
    const std::string id = std::exchange(Change(*this).openSessionsId, NewGuid());
    if (open > 0) sessions.push_back({id, open});
}

const Outbox::StatisticsParcel* Outbox::NextStatistics() {
    if (statistics.empty() && !Store::statisticsQueue().empty()) SealStatistics();
    return statistics.empty() ? nullptr : &statistics.front();
}

const Outbox::SessionsParcel* Outbox::NextSessions() {
    if (sessions.empty() && !Store::sessionQueue().empty()) SealSessions();
    return sessions.empty() ? nullptr : &sessions.front();
}

void Outbox::Assign(const std::string& name) {
    for (StatisticsParcel& parcel : Change(*this).statistics) parcel.values.erase(name);
    if (!Has(assigned, name)) assigned.push_back(name);
}

void Outbox::ConfirmStatistics(const std::string& id, StatisticMap confirmed) {
    if (!statistics.empty() && statistics.front().id == id) {
        const StatisticMap arrived = std::move(Change(*this).statistics.front().values);
        statistics.erase(statistics.begin());
        const StatisticMap sealed = SealedStatistics();
        StatisticMap& queue = Change(Store::statisticsQueue());
        for (const auto& [name, value] : arrived) {
            if (!confirmed.contains(name)) continue;
            queue[name] = Sum(queue[name], -std::int64_t{value});
            // Without its 0, a name that is still in a parcel would pass for lost at the next start.
            if (queue[name] == 0 && !sealed.contains(name)) queue.erase(name);
            std::erase(assigned, name);
        }
    }
    for (const std::string& name : assigned) confirmed.erase(name);
    Change(Store::statistics()) = std::move(confirmed);
}

void Outbox::ConfirmSessions(const std::string& id) {
    if (sessions.empty() || sessions.front().id != id) return;
    std::vector<Session>& queue = Change(Store::sessionQueue());
    queue.erase(queue.begin(), queue.begin() + static_cast<std::ptrdiff_t>(sessions.front().count));
    Change(*this).sessions.erase(sessions.begin());
}

std::size_t CountWhatTheCloudLacks() {
    return Store::settingsQueue().size() + Store::cloudRequestQueue().size() + Store::sessionQueue().size() +
           Store::statisticsQueue().size() + Store::highScoreQueue().size() + Store::unlockedItemQueue().size() +
           Store::challengeQueue().size() + Outbox::Shared().CountSealed() + HasMissedPass() +
           services::PurchaseService::CountUndelivered(Store::Owner());
}

}  // namespace play_fab
