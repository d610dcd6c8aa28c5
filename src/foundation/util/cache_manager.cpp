/*
 * Maps a category to a folder and a name to a file in it, and keeps pictures there. Reading and
 * writing build the path in the same way, so a picture is found again only under the name and
 * category it was stored with.
 */
#include "foundation/util/cache_manager.h"

#include "engine/core.h"
#include "engine/system/files.h"

Files::Path CacheManager::PathForCategory(std::string_view category) {
    return Files::PathOf(Folder::Cache, Files::SafeName(category));
}

Files::Path CacheManager::PathForName(std::string_view name, std::string_view category) {
    return PathForCategory(category) / Files::SafeName(name);
}

std::optional<Pixels> CacheManager::textureNamed(std::string_view name, std::string_view category, unsigned ttl) {
    const Files::Path file = PathForName(name, category);
    const bool expired = ttl != 0 && Files::Age(file) > std::chrono::seconds(ttl);
    const std::optional<std::string> bytes = expired ? std::nullopt : Files::Read(file);
    std::optional<Pixels> texture = bytes ? Pixels::Decode(*bytes) : std::nullopt;
    // Reached for an expired, unreadable or undecodable file alike, so a bad one isn't decoded
    // again next time.
    if (!texture) Files::Delete(file);
    return texture;
}

void CacheManager::setTextureNamed(const Pixels& texture, std::string_view name, std::string_view category) {
    Guard("caching a picture", [&] { Files::Write(PathForName(name, category), texture.EncodePng()); });
}
