#pragma once

#include <filesystem>
#include <memory>
#include <string_view>

namespace engine {

// A file's bytes where the system keeps them anyway: for a large file far quicker than reading it into fresh memory.
// Meanwhile the file may be deleted or replaced by another, but not shortened. Any thread may use it.
class MappedFile {
public:
    // None if the file is missing, empty or can't be read.
    static std::shared_ptr<const MappedFile> Open(const std::filesystem::path& file);
    MappedFile(const MappedFile&) = delete;
    ~MappedFile();

    std::string_view Bytes() const { return _bytes; }

private:
    explicit MappedFile(std::string_view bytes) : _bytes(bytes) {}

    std::string_view _bytes;
};

}  // namespace engine
