#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/clock.h"

namespace engine {

// The folders of ProgramOptions.
enum class Folder { Persistent, Cache, Assets, Generated };

// Whole files, as bytes. Worker threads may use all but PathOf and Age, if they give the time of writing themselves.
class Files {
public:
    using Path = std::filesystem::path;

    // The name may have sub-folders. Throws std::invalid_argument for one that would lead out of the folder.
    static Path PathOf(Folder folder, std::string_view name = {});
    static bool StaysInside(std::string_view name);
    // Makes one harmless file name of any text from outside. Letters, digits, '-', '_' and inner dots stay.
    static std::string SafeName(std::string_view text);

    static bool Exists(const Path& file);
    // Nothing if the file is missing or can't be read.
    static std::optional<std::string> Read(const Path& file);
    // The names of the files directly in a folder, sorted; none if it is missing.
    static std::vector<std::string> List(const Path& folder);
    // How long ago it was written, by the engine's clock.
    static std::optional<Duration> Age(const Path& file);

    // Makes missing folders. After a kill there is the old file or the new one, never a piece. Throws
    // std::system_error.
    static void Write(const Path& file, std::string_view bytes, UtcTime now = Clock::UtcNow());
    // Like Write, but false if the file is there already.
    static bool CreateNew(const Path& file, std::string_view bytes, UtcTime now = Clock::UtcNow());
    // False if nothing was deleted.
    static bool Delete(const Path& file);
    // What kills have left of files that were just being written, here and in the folders below.
    static void DeleteDrafts(const Path& folder);
};

}  // namespace engine
