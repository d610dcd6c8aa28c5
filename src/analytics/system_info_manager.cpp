#include "analytics/system_info_manager.h"

#include "engine/core.h"

std::uint64_t Ombrix::BundleVersionUtils::BundleVersionToInt(std::string_view bundleVersion) {
    constexpr int kShifts[] = {48, 40, 32, 0};
    const auto parts = Split(bundleVersion, '.');
    std::uint64_t packed = 0;
    for (std::size_t i = 0; i < std::min(parts.size(), std::size(kShifts)); ++i) {
        const auto number = ParseInteger(parts[i]);
        if (!number || *number < 0) throw std::invalid_argument(Format("\"{0}\" is no version", bundleVersion));
        packed += static_cast<std::uint64_t>(*number) << kShifts[i];
    }
    return packed;
}
