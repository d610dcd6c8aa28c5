#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace engine {

// One game at a time on a folder. The system holds the lock, so it ends with the process, however that ends.
class DataFolderLock {
public:
    // Throws std::runtime_error if another game has the folder. Nobody else may read what is in there.
    explicit DataFolderLock(const std::filesystem::path& folder);
    DataFolderLock(const DataFolderLock&) = delete;
    ~DataFolderLock();

private:
    int _folder;
};

// Stored data that is there but can't be read. Playing on without it would do harm, so the program ends.
class UnreadableData {
public:
    static void Report(std::string explanation);
    // The first report, in words for the player.
    static const std::optional<std::string>& Explanation();
};

// Changes that can't be written for now, and wait in memory.
class UnsavedData {
public:
    static void Report(bool isWaiting);
    // By Clock::RealTime. Nothing once all is stored.
    static std::optional<double> Since();
};

}  // namespace engine
