#pragma once

#include <string>
#include <string_view>

namespace engine {

// Small values of this device, by key; the empty key is as good as any. They are kept in memory and reach the disk
// with Flush, and when the program is paused or quits. A kill at any moment loses nothing that was flushed.
// A damaged file is set aside under another name, and the store starts empty.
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
    static void DeleteAll();

    // Writes what has changed, all of it or nothing; cheap enough for every frame. A failure is logged, and the changes
    // wait for the next flush. A handler of Program::OnSuspending that sets something calls this itself.
    static void Flush();
};

}  // namespace engine
