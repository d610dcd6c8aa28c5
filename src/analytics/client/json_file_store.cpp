/*
 * Reads and writes JSON files under the persistent folder, turning exceptions into log entries and
 * a false or empty result. Relative folders go through ResolvePath, and new files get a name made
 * from the UTC time, so that a sorted listing gives them back oldest first. A flag shared by all
 * writes keeps a lasting failure from filling the log.
 */
#include "analytics/client/json_file_store.h"

#include "foundation/util/date_utils.h"

namespace Ombrix {

using Path = StorageManager::Path;

namespace {

// Set by a write that throws and cleared by the next one that doesn't, so a later run of failures
// is logged again.
Global<bool> isWritingFailing;

}  // namespace

Path StorageManager::ResolvePath(std::string_view path) { return Files::PathOf(Folder::Persistent, path); }

std::string StorageManager::GetTimeStampFileName(std::string_view extension) {
    return FormatDate(Clock::UtcNow(), "yyyy-MM-dd'T'HH:mm:ss").append(extension);
}

Path StorageManager::GetTimeStampFileName(std::string_view path, std::string_view extension) {
    std::string time = GetTimeStampFileName("");
    std::ranges::replace(time, ':', '-');
    // Files of the same second differ by the counter: after "-0000" comes "-0001". The four digits
    // with leading zeros keep their order when names are sorted as text.
    for (int counter = 0;; ++counter) {
        Path file = ResolvePath(path) / Format("{0}-{1:D4}{2}", time, counter, extension);
        if (!Files::Exists(file)) return file;
    }
}

std::vector<Path> StorageManager::ListFiles(std::string_view path) {
    const Path folder = ResolvePath(path);
    std::vector<Path> files;
    for (const std::string& name : Files::List(folder)) files.push_back(folder / name);
    return files;
}

bool StorageManager::WriteJson(const Path& fullPath, const Json& object) {
    try {
        if (!is_directory(fullPath.parent_path()))
            Log::Info(Format("Creating path: {0}", fullPath.parent_path().string()));
        // An existing file is left as it is and gives false.
        const bool written = Files::CreateNew(fullPath, object.Dump());
        if (!written) Log::Error(Format("Filename exists at path: {0}; this should not happen", fullPath.string()));
        *isWritingFailing = false;
        return written;
    } catch (...) {
        // The exchange returns the previous state, so the first failure finds false and logs, and
        // those after it find true and stay silent.
        if (!std::exchange(*isWritingFailing, true)) Log::Exception("WriteJson");
        return false;
    }
}

bool StorageManager::WriteJson(std::string_view path, const Path& fileName, const Json& object) {
    return WriteJson(ResolvePath(path) / fileName, object);
}

std::optional<Path> StorageManager::WriteJsonToTimeStampFile(std::string_view path, const Json& object) {
    const Path file = GetTimeStampFileName(path, ".json");
    return WriteJson(file, object) ? std::optional(file) : std::nullopt;
}

void StorageManager::DeleteFile(std::string_view path, const Path& fileName) {
    Files::Delete(ResolvePath(path) / fileName);
}

bool StorageManager::Read(const Path& file, const std::function<void(const Json&)>& take) {
    // A missing file, malformed JSON and a failure inside `take` all end here as a logged false,
    // under the file's name.
    return Guard(file.string(), [&] {
        const std::optional<std::string> text = Files::Read(file);
        if (!text) throw std::runtime_error("the file can't be read");
        take(Json::Parse(*text));
    });
}

}  // namespace Ombrix
