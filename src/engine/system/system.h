#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/type_name.h"

namespace engine {

// The numbers are stored.
NAMED_ENUM(SystemLanguage, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch,
           English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian,
           Italian, Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian,
           SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified,
           ChineseTraditional, Hindi, Unknown = 43);

// The machine around the game. A program without a window on a desktop leaves it alone: it opens no browser, has a
// clipboard of its own, and its locale is "en-US".
class System {
public:
    // Only web and store addresses; any other is logged and refused. No shell is involved.
    static bool OpenUrl(const std::string& url);
    // Gets the addresses in the browser's place.
    static void SetUrlOpener(std::function<void(const std::string&)> open);

    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

    static std::string Locale();  // "pt-BR", or "pt"
    static void SetLocale(std::string locale);
    static SystemLanguage Language();

    static std::string GameVersion();      // "1.0.0"
    static std::string OperatingSystem();  // its name and release

    static bool KeepsScreenAwake();
    static void KeepScreenAwake(bool awake);
};

}  // namespace engine
