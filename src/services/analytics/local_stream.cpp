#include "services/analytics/local_stream.h"

#include <fstream>

#include "engine/core.h"
#include "engine/system/files.h"

namespace services {
namespace {

constexpr const char *kCurrent = ".jsonl", *kOld = ".old.jsonl";

Files::Path FileOf(std::string_view name, const char* ending) {
    return Files::PathOf(Folder::Persistent, "Analytics/Streams/" + Files::SafeName(name) + ending);
}

}  // namespace

bool LocalStream::Append(std::string_view name, const Json::List& records) {
    // The line break comes first, so that a record cut off by a kill doesn't spoil the next.
    std::string lines;
    for (const Json& record : records) lines += '\n' + record.Dump();

    const Files::Path file = FileOf(name, kCurrent);
    std::error_code missing, ignored;
    const std::uintmax_t size = std::filesystem::file_size(file, missing);
    if (missing) {
        std::filesystem::create_directories(file.parent_path(), ignored);
    } else if (size + lines.size() > kFileSize) {
        std::filesystem::rename(file, FileOf(name, kOld), ignored);
    }
    std::ofstream stream(file, std::ios::binary | std::ios::app);
    return static_cast<bool>(stream << lines << std::flush);
}

Json::List LocalStream::Read(std::string_view name) {
    Json::List records;
    for (const char* ending : {kOld, kCurrent}) {
        const std::string text = Files::Read(FileOf(name, ending)).value_or("");
        for (const std::string_view line : Split(text, '\n'))
            if (std::optional<Json> record = Json::TryParse(line)) records.push_back(std::move(*record));
    }
    return records;
}

}  // namespace services
