/*
 * Records the session, then compares the stored version with the running one, and only then stores
 * the running one for the next start.
 */
#include "foundation/core/session_manager.h"

#include "analytics/system_info_manager.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/logging/log_utils.h"

namespace {

constexpr const char* kLastLaunchVersion = "lastLaunchVersion";

// Counts from 0. A missing part reads as "0", so "2" and "2.0" have the same minor part.
std::string_view PartOf(std::string_view version, std::size_t index) {
    const auto parts = Split(version, '.');
    return index < parts.size() ? parts[index] : "0";
}

}  // namespace

void SessionManager::Initialize() {
    sharedManager = this;
    RecordSessionStart();
    const std::string current = Ombrix::SystemInfoManager::BundleVersion();
    // Comes after RecordSessionStart, because the count must include this start.
    if (!IsFirstSession())
        CompareVersions(StorageManager::LocalValue<std::optional<std::string>>(kLastLaunchVersion), current);
    StorageManager::SetLocalValue(kLastLaunchVersion, current);
    LogUtils::Log("Initialize SessionManager", "red");
}

// From 1.9 to 2.9 the minor flag stays false, which is why IsNewMinorVersion asks for the major
// one too.
void SessionManager::CompareVersions(const std::optional<std::string>& last, std::string_view current) {
    isNewVersion = last != current;
    isNewMajorVersion = !last || PartOf(*last, 0) != PartOf(current, 0);
    isNewMinorVersion = !last || PartOf(*last, 1) != PartOf(current, 1);
}

void SessionManager::RecordSessionStart() {
    PlayFabManager::RecordSession(Clock::UtcNow());
    gameCount = 0;
}

std::int64_t SessionManager::SessionCount() { return PlayFabManager::sessionCount(); }
