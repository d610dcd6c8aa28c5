/*
 * Looks up the running platform's ad values, with a "default" entry that must exist for platforms
 * without their own.
 */
#include "foundation/core/configuration.h"

#include "analytics/system_info_manager.h"

const AdConfiguration& Configuration::ResolvedImpressionRev() const {
    const AdConfiguration* own = adImpressionRevenues.Find(Ombrix::SystemInfoManager::PlatformIdentifer());
    return own ? *own : adImpressionRevenues.at("default");
}
