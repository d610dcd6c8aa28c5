#include "services/device.h"

#include "engine/system/system.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {

std::string Device::BundleVersion() { return engine::System::GameVersion(); }
std::string Device::PackageIdentifier() { return SettingsOf("device")["packageIdentifier"].Or(""); }
bool Device::IsReachable() { return LocalNetwork::ConditionOf("device") != Condition::Offline; }

}  // namespace services
