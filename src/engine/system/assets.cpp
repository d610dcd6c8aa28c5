/*
 * Reads JSON files below the data folder and keeps each resulting object until the program ends.
 * Load looks in `loaded` first, and otherwise parses the file and has `make` build the object.
 */
#include "engine/system/assets.h"

#include <map>
#include <typeindex>

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/system/files.h"

namespace engine {
namespace {

// The type is part of the key: one file read as two types gives two objects.
Global<std::map<std::pair<std::string, std::type_index>, std::shared_ptr<const void>>> loaded;

Files::Path DataFile(std::string_view name) { return Files::PathOf(Folder::Assets, Format("data/{0}", name)); }
std::string JsonName(std::string_view path) { return Format("{0}.json", path); }

}  // namespace

bool Assets::Exists(std::string_view path) {
    return Files::StaysInside(path) && Files::Exists(DataFile(JsonName(path)));
}

std::string Assets::ReadText(std::string_view name) {
    if (auto text = Files::Read(DataFile(name))) return std::move(*text);
    throw std::runtime_error(Format("assets/data/{0}: no such file", name));
}

const void* Assets::Load(std::string_view path, const std::type_info& type, Maker make) {
    const std::pair<std::string, std::type_index> key(path, type);
    if (const auto found = loaded->find(key); found != loaded->end()) return found->second.get();
    try {
        if (!Exists(path)) throw JsonError("no such file");
        auto asset = make(Json::Parse(ReadText(JsonName(path))));
        // Stored only once it is complete, so a failed load is tried again next time. An asset
        // that loads another in OnLoaded adds its own file name in front of the other's error.
        return loaded->emplace(key, std::move(asset)).first->second.get();
    } catch (const JsonError& error) {
        throw JsonError(Format("assets/data/{0}: {1}", JsonName(path), error.what()));
    }
}

}  // namespace engine
