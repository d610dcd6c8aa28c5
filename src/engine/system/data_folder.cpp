#include "engine/system/data_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/core/global.h"
#include "engine/core/program.h"

namespace engine {
namespace {

Global<std::optional<std::string>> firstExplanation;

}  // namespace

// A folder that can't be made or locked at all is no reason not to play.
DataFolderLock::DataFolderLock(const std::filesystem::path& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    _folder = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (_folder < 0 || flock(_folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    close(_folder);
    throw std::runtime_error("it is already running, on the data in " + folder.string());
}

DataFolderLock::~DataFolderLock() {
    if (_folder >= 0) close(_folder);
}

void UnreadableData::Report(std::string explanation) {
    if (!*firstExplanation) firstExplanation = std::move(explanation);
    Program::Quit();
}

const std::optional<std::string>& UnreadableData::Explanation() { return *firstExplanation; }

}  // namespace engine
