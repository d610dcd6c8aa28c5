#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/draw/pixels.h"

// Downloaded pictures, kept as PNG files in the cache folder. Any text serves as a name or category.
class CacheManager {
public:
    static std::filesystem::path PathForCategory(std::string_view category);
    static std::filesystem::path PathForName(std::string_view name, std::string_view category);

    // A file that is older than `ttl` seconds (0: no limit), or is no picture, is deleted and counts as missing.
    static std::optional<engine::Pixels> textureNamed(std::string_view name, std::string_view category, unsigned ttl);
    // A failure is only logged.
    static void setTextureNamed(const engine::Pixels& texture, std::string_view name, std::string_view category);
};
