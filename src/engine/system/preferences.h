#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"

namespace engine {

// Small values of this device, by key; the empty key is as good as any. What is set in a frame is committed at that
// frame's end, all of it or nothing, and likewise after a pause and the quit: a kill loses no finished frame. A failed
// commit is logged, and its changes wait for a later one. The file is looked after as every Database is; if it can't be
// read, it is never written, and the program ends.
class Preferences {
public:
    // The fallback answers for an absent key and for a value of another type.
    static int GetInt(std::string_view key, int fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);
    static std::string GetString(std::string_view key, std::string_view fallback = {});
    static bool HasKey(std::string_view key);

    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetString(std::string_view key, std::string value);
    static void DeleteKey(std::string_view key);
    static void DeleteAll();  // from the last good copy too
    // Deletes all but the kept keys, for good: nothing that is set later in this run is stored, since everybody still
    // has old values in memory.
    static void Wipe(const std::vector<std::string>& keptKeys = {});

    // Between frames, commits now. Inside a frame it leaves that to the frame's end, so that no frame is split.
    static void Flush();
    // Comes just before every commit, so in every frame: whoever holds changes of their own sets them now.
    static Event<>& OnCommitting();

    // This run began with the last good copy, so the values may be older than those in other files.
    static bool WasRestored();
    // Reads the file now, not at the first use.
    static void Load();
};

}  // namespace engine
