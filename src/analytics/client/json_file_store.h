#pragma once

#include "engine/system/files.h"
#include "engine/system/json.h"

namespace Ombrix {

// JSON files in folders below the persistent one. Failures are logged and never thrown; while none can be written, as
// on a full disk, only the first is.
class StorageManager {
public:
    using Path = std::filesystem::path;

    static Path ResolvePath(std::string_view path);
    static Path ResolvePath(const Path& path, const Path& fileName) { return path / fileName; }  // only joined
    static std::string GetTimeStampFileName(std::string_view extension);  // like "2026-12-20T05:31:06.json"
    // A free name in that folder that sorts by time, like "2026-12-20T05-31-06-0000.json".
    static Path GetTimeStampFileName(std::string_view path, std::string_view extension);
    static std::vector<Path> ListFiles(std::string_view path);  // sorted

    // As a new file, whole or not at all.
    static bool WriteJson(const Path& fullPath, const engine::Json& object);
    static bool WriteJson(std::string_view path, const Path& fileName, const engine::Json& object);
    static std::optional<Path> WriteJsonToTimeStampFile(std::string_view path, const engine::Json& object);

    // A file name that is a full path stands for itself.
    static void DeleteFile(std::string_view path, const Path& fileName);
    template <class T>
    static std::optional<T> ReadJson(std::string_view path, const Path& fileName) {
        T value;
        const auto read = [&](const engine::Json& json) { json.ReadInto(value); };
        return Read(ResolvePath(path) / fileName, read) ? std::optional(std::move(value)) : std::nullopt;
    }

private:
    static bool Read(const Path& file, const std::function<void(const engine::Json&)>& take);
};

}  // namespace Ombrix
