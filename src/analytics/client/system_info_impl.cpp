/*
 * Answers questions about the device by passing them to the device service and the engine, and
 * keeps two pieces of state: the last reported reachability and the latest logged errors. Reports
 * arrive as text, are turned into an enumeration member, and raise OnReachabilityChanged if they
 * differ from the last one.
 */
#include "analytics/client/system_info_impl.h"

#include "engine/system/system.h"
#include "services/device.h"

namespace Ombrix {
namespace {

using services::Device;
using Impl = SystemInfoManager::SystemInfoImpl;
using Android = SystemInfoManager::SystemInfoAndroid;

constexpr std::size_t kErrorsKept = 10;

// Looks the text up among the enumeration's member names, and throws where there is no match
// instead of falling back to a default.
template <class E>
E Named(const std::string& name) {
    if (const std::optional<E> member = ParseEnum<E>(name)) return *member;
    throw std::invalid_argument(Format("\"{0}\" is no {1}", name, TypeName<E>()));
}

}  // namespace

Impl::SystemInfoImpl() { Log::OnEntry().Add(this, &Impl::RememberError); }

std::string Impl::ClipboardContents() const { return System::Clipboard(); }
void Impl::SetClipboardContents(const std::string& text) { System::SetClipboard(text); }

void Impl::onReachabilityUpdated(const std::string& value) {
    Log::Info("onReachabilityUpdated: " + value);
    const auto reachability = Named<Reachability>(value);
    if (reachability == lastReachabilty) return;
    Log::Info("updating reachability: " + value);
    // Stored before the event is raised, so that a subscriber who asks IsReachable gets the new
    // state.
    lastReachabilty = reachability;
    OnReachabilityChanged->Invoke();
}

void Impl::RememberError(const LogEntry& entry) {
    // Relies on the order of LogKind: kinds below Error are ignored, Error and those above it are
    // kept.
    if (entry.kind < LogKind::Error) return;
    m_loggedStatements.push_back(Format("<color=red>ERROR: {0}\n{1}</color>", entry.text, entry.source));
    // The eleventh error pushes out the oldest.
    if (m_loggedStatements.size() > kErrorsKept) m_loggedStatements.pop_front();
}

std::string Android::locale() const { return System::Locale(); }
SystemInfoManager::DeviceType Android::deviceType() const { return Named<DeviceType>(Device::Type()); }
std::string Android::bundleVersion() const { return Device::BundleVersion(); }
std::string Android::bundleIdentifier() const { return Device::PackageIdentifier(); }
std::string Android::advertisingIdentifier() const { return Device::AdvertisingIdentifier(); }
bool Android::IsAmazonStore() const { return Device::IsPackageFromAmazon(); }
float Android::ApiLevel() const { return Device::ApiLevel(); }

// False while the state is still Unknown, that is, until a first report names one of these two
// connections.
bool Android::IsReachable() const {
    return lastReachabilty == Reachability::ReachableViaWiFi || lastReachabilty == Reachability::ReachableViaWWAN;
}

std::string SystemInfoManager::SystemInfoDummy::bundleVersion() const { return System::GameVersion(); }

}  // namespace Ombrix
