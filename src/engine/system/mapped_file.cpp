/*
 * Maps a whole file into memory for reading and shares it between its owners; when the last of
 * them lets go, the mapping ends.
 */
#include "engine/system/mapped_file.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

std::shared_ptr<const MappedFile> MappedFile::Open(const std::filesystem::path& file) {
    const int handle = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return nullptr;
    struct stat about {};
    // If fstat fails the size is 0, and mmap refuses a length of 0, so both an empty file and this
    // failure end as null below.
    const std::size_t size = fstat(handle, &about) == 0 ? about.st_size : 0;
    const void* start = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, handle, 0);
    close(handle);
    if (start == MAP_FAILED) return nullptr;
    return std::shared_ptr<const MappedFile>(new MappedFile({static_cast<const char*>(start), size}));
}

MappedFile::~MappedFile() { munmap(const_cast<char*>(_bytes.data()), _bytes.size()); }

}  // namespace engine
