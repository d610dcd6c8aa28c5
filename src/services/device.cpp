#include "services/device.h"

#include "engine/core.h"
#include "engine/system/system.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

struct ReachabilityWatch {
    std::function<void(const std::string&)> listener;
    std::optional<bool> reported;
};
Global<ReachabilityWatch> watch;

void ReportReachability() {
    if (!watch->listener) return;
    const bool reachable = LocalNetwork::ConditionOf("device") != Condition::Offline;
    if (std::exchange(watch->reported, reachable) == reachable) return;
    Guard("the device's reachability", [&] { watch->listener(reachable ? "ReachableViaWiFi" : "NotReachable"); });
}

const FrameStep reachabilityStep(Phase::Device, ReportReachability);

const Json& Setting(std::string_view name) { return SettingsOf("device")[name]; }

}  // namespace

void Device::Initialize(std::function<void(const std::string&)> onReachabilityUpdated) {
    watch = ReachabilityWatch{std::move(onReachabilityUpdated)};
    ReportReachability();
}

std::string Device::BundleVersion() { return System::GameVersion(); }
std::string Device::PackageIdentifier() { return Setting("packageIdentifier").Or(""); }
std::string Device::AdvertisingIdentifier() { return Setting("advertisingIdentifier").Or(""); }
std::string Device::Type() { return Setting("type").Or("Phone"); }
std::string Device::Model() { return Setting("model").Or(""); }
float Device::ApiLevel() { return Setting("apiLevel").Or(0.0f); }
bool Device::IsPackageFromAmazon() { return Setting("fromAmazon").Or(false); }

}  // namespace services
