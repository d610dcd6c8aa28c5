/*
 * Guards the folder of stored data against a second game, and keeps two notes for the rest of the
 * program: why data couldn't be read, and since when changes have been waiting.
 */
#include "engine/system/data_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/core/clock.h"
#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/system/files.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

Global<std::optional<std::string>> firstExplanation;
Global<std::optional<double>> unsavedSince;

}  // namespace

// A folder that can't be made or locked at all is no reason not to play.
DataFolderLock::DataFolderLock(const fs::path& folder) {
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    fs::permissions(folder, fs::perms::group_all | fs::perms::others_all, fs::perm_options::remove, ignored);
    // The lock belongs to the open folder. Without O_CLOEXEC a program started from here would
    // inherit it and could hold it after the game's end.
    _folder = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (_folder < 0) return;
    if (flock(_folder, LOCK_EX | LOCK_NB) == 0) {
        // Only under the lock, since the drafts could be those of a running game.
        Files::DeleteDrafts(folder);
    } else if (errno == EWOULDBLOCK) {
        close(_folder);
        throw std::runtime_error("The game is already running, on the data in " + folder.string());
    }
}

DataFolderLock::~DataFolderLock() {
    if (_folder >= 0) close(_folder);
}

void UnreadableData::Report(std::string explanation) {
    if (!*firstExplanation) firstExplanation = std::move(explanation);
    Program::Quit();
}

const std::optional<std::string>& UnreadableData::Explanation() { return *firstExplanation; }

void UnsavedData::Report(bool isWaiting) {
    // Repeated reports change nothing, so the time stays that of the first.
    if (isWaiting == unsavedSince->has_value()) return;
    *unsavedSince = isWaiting ? std::optional(Clock::RealTime()) : std::nullopt;
}

std::optional<double> UnsavedData::Since() { return *unsavedSince; }

}  // namespace engine
