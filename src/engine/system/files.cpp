#include "engine/system/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "engine/core/format.h"
#include "engine/core/program.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kDraftPrefix = ".draft-";
constexpr std::size_t kLongestName = 200;

const fs::path& Root(Folder folder) {
    const ProgramOptions& options = Program::Options();
    switch (folder) {
        case Folder::Persistent: return options.persistentFolder;
        case Folder::Cache: return options.cacheFolder;
        case Folder::Assets: return options.assetsFolder;
        case Folder::Generated: return options.generatedFolder;
    }
    throw std::invalid_argument("no such folder");
}

// A file that is written beside its final place, and is gone again unless it gets there.
class Draft {
public:
    explicit Draft(const fs::path& target) : _target(target), _path(target.parent_path() / kDraftPrefix) {
        if (target.has_parent_path()) fs::create_directories(target.parent_path());
        _path += "XXXXXX";
        _file = mkostemp(_path.data(), O_CLOEXEC);
        if (_file < 0) Fail();
    }
    Draft(const Draft&) = delete;
    ~Draft() {
        close(_file);
        unlink(_path.c_str());
    }

    void Fill(std::string_view bytes, UtcTime now) {
        while (!bytes.empty()) {
            const ssize_t written = write(_file, bytes.data(), bytes.size());
            if (written < 0 && errno != EINTR) Fail();
            if (written > 0) bytes.remove_prefix(written);
        }
        fs::last_write_time(_path, std::chrono::file_clock::from_sys(now));
    }

    // False if the place is taken and the flags forbid replacing.
    bool Publish(unsigned flags) {
        if (renameat2(AT_FDCWD, _path.c_str(), AT_FDCWD, _target.c_str(), flags) == 0) return true;
        if (errno != EEXIST) Fail();
        return false;
    }

private:
    [[noreturn]] void Fail() const {
        const int error = errno;
        throw std::system_error(error, std::generic_category(), "can't write " + _target.string());
    }

    fs::path _target;
    std::string _path;
    int _file;
};

std::uint64_t Hash(std::string_view text) {
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const unsigned char c : text) hash = (hash ^ c) * 0x100000001b3;
    return hash;
}

}  // namespace

fs::path Files::PathOf(Folder folder, std::string_view name) {
    if (!StaysInside(name)) throw std::invalid_argument(Format("\"{0}\" leads out of its folder", name));
    return name.empty() ? Root(folder) : Root(folder) / name;
}

bool Files::StaysInside(std::string_view name) {
    const fs::path path(name);
    return path.is_relative() && name.find('\0') == std::string_view::npos &&
           std::none_of(path.begin(), path.end(), [](const fs::path& step) { return step == ".."; });
}

std::string Files::SafeName(std::string_view text) {
    std::string name;
    for (const unsigned char c : text) {
        const bool stays = (c < 0x80 && std::isalnum(c)) || c == '-' || c == '_' || (c == '.' && !name.empty());
        name += stays ? std::string(1, c) : Format("%{0:X2}", int{c});
    }
    if (name.empty() || name.size() > kLongestName) return Format("{0}~{1}", name.substr(0, kLongestName), Hash(text));
    return name;
}

bool Files::Exists(const Path& file) {
    std::error_code error;
    return fs::is_regular_file(file, error);
}

std::optional<std::string> Files::Read(const Path& file) {
    if (!Exists(file)) return std::nullopt;
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    if (!stream) return std::nullopt;
    std::string bytes(stream.tellg(), '\0');
    if (!stream.seekg(0).read(bytes.data(), std::ssize(bytes))) return std::nullopt;
    return bytes;
}

std::vector<std::string> Files::List(const Path& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
        std::string name = entry.path().filename();
        if (entry.is_regular_file(error) && !name.starts_with(kDraftPrefix)) names.push_back(std::move(name));
    }
    std::ranges::sort(names);
    return names;
}

std::optional<Duration> Files::Age(const Path& file) {
    std::error_code error;
    const auto written = fs::last_write_time(file, error);
    if (error) return std::nullopt;
    return Clock::UtcNow() - std::chrono::floor<Duration>(std::chrono::file_clock::to_sys(written));
}

void Files::Write(const Path& file, std::string_view bytes, UtcTime now) {
    Draft draft(file);
    draft.Fill(bytes, now);
    draft.Publish(0);
}

bool Files::CreateNew(const Path& file, std::string_view bytes, UtcTime now) {
    Draft draft(file);
    draft.Fill(bytes, now);
    return draft.Publish(RENAME_NOREPLACE);
}

bool Files::Delete(const Path& file) { return unlink(file.c_str()) == 0; }

void Files::DeleteDrafts(const Path& folder) {
    std::error_code error;
    for (auto entry = fs::recursive_directory_iterator(folder, error); entry != fs::end(entry); entry.increment(error))
        if (entry->path().filename().string().starts_with(kDraftPrefix)) Delete(entry->path());
}

}  // namespace engine
