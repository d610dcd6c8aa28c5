/*
 * Gives the game access to the browser, clipboard, languages and screen saver of the machine.
 * Calls reach SDL only when HasDesktop finds a real video driver; otherwise the state in the one
 * Machine answers, or a fixed default. What the program sets itself goes first: a URL opener takes
 * the browser's place, and a set locale that of the system.
 */
#include "engine/system/system.h"

#include <SDL.h>
#include <sys/utsname.h>

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/log.h"
#include "engine/core/program.h"
#include "engine/core/text.h"

namespace engine {
namespace {

constexpr std::string_view kKnownSchemes[] = {"http://", "https://", "market://", "amzn://"};

using enum SystemLanguage;
// A code with a region stands before the same one without.
constexpr std::pair<std::string_view, SystemLanguage> kLanguageCodes[] = {
    // clang-format off
    {"af", Afrikaans}, {"ar", Arabic}, {"eu", Basque}, {"be", Belarusian}, {"bg", Bulgarian}, {"ca", Catalan},
    {"cs", Czech}, {"da", Danish}, {"nl", Dutch}, {"en", English}, {"et", Estonian}, {"fo", Faroese}, {"fi", Finnish},
    {"fr", French}, {"de", German}, {"el", Greek}, {"he", Hebrew}, {"hi", Hindi}, {"hu", Hungarian}, {"is", Icelandic},
    {"id", Indonesian}, {"it", Italian}, {"ja", Japanese}, {"ko", Korean}, {"lv", Latvian}, {"lt", Lithuanian},
    {"nb", Norwegian}, {"nn", Norwegian}, {"no", Norwegian}, {"pl", Polish}, {"pt", Portuguese}, {"ro", Romanian},
    {"ru", Russian}, {"sr", SerboCroatian}, {"hr", SerboCroatian}, {"sk", Slovak}, {"sl", Slovenian}, {"es", Spanish},
    {"sv", Swedish}, {"th", Thai}, {"tr", Turkish}, {"uk", Ukrainian}, {"vi", Vietnamese},
    {"zh-CN", ChineseSimplified}, {"zh-TW", ChineseTraditional}, {"zh-HK", ChineseTraditional}, {"zh", Chinese},
    // clang-format on
};

struct Machine {
    std::function<void(const std::string&)> openUrl;
    std::string clipboard, locale;
    bool screenAwake = false;
};
Global<Machine> machine;

// SDL allocates the clipboard's text and the list of locales with its own allocator, so they must
// go back through SDL_free and not through delete.
struct SdlFree {
    void operator()(void* memory) const { SDL_free(memory); }
};
template <class T>
using FromSdl = std::unique_ptr<T, SdlFree>;

bool HasDesktop() {
    // Null as long as SDL's video isn't initialised; "offscreen" and "dummy" are its drivers
    // without real windows.
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && driver != std::string_view("offscreen") && driver != std::string_view("dummy");
}

bool MayOpen(std::string_view url) {
    const auto isScheme = [&](std::string_view scheme) {
        return EqualsIgnoringCase(url.substr(0, scheme.size()), scheme);
    };
    // As unsigned char the bytes of non-ASCII letters count as 128 and more; a signed char would
    // make them negative and refuse them together with line breaks and other control characters.
    return std::ranges::any_of(kKnownSchemes, isScheme) &&
           std::ranges::none_of(url, [](unsigned char c) { return c < ' '; });
}

}  // namespace

bool System::OpenUrl(const std::string& url) {
    if (!MayOpen(url)) {
        // The log gets the address without its query. If there is no question mark, find gives
        // npos and substr the whole text.
        Log::Warning(Format("Not a web or store address: \"{0}\"", url.substr(0, url.find('?'))));
        return false;
    }
    if (!machine->openUrl) return HasDesktop() && SDL_OpenURL(url.c_str()) == 0;
    machine->openUrl(url);
    return true;
}

void System::SetUrlOpener(std::function<void(const std::string&)> open) { machine->openUrl = std::move(open); }

std::string System::Clipboard() {
    if (!HasDesktop()) return machine->clipboard;
    const FromSdl<char> text(SDL_GetClipboardText());
    return text ? text.get() : "";
}

void System::SetClipboard(const std::string& text) {
    // Kept on a desktop too, though Clipboard reads it only without one.
    machine->clipboard = text;
    if (HasDesktop()) SDL_SetClipboardText(text.c_str());
}

std::string System::Locale() {
    if (!machine->locale.empty()) return machine->locale;
    // SDL lists the locales by preference and ends the list with an entry whose language is null,
    // so an empty list is caught by the check below. Freeing the first entry frees the whole list.
    const FromSdl<SDL_Locale> first(HasDesktop() ? SDL_GetPreferredLocales() : nullptr);
    if (!first || !first->language || std::string_view(first->language).size() < 2) return "en-US";
    return first->country ? Format("{0}-{1}", first->language, first->country) : first->language;
}

void System::SetLocale(std::string locale) { machine->locale = std::move(locale); }

SystemLanguage System::Language() {
    const std::string locale = Locale();
    // The first match wins, which is why order matters in the table: "zh-TW" meets its own entry
    // before "zh", "zh-SG" has none and ends at "zh", and "pt-BR" is found by its "pt".
    for (const auto& [code, language] : kLanguageCodes)
        if (code == locale || code == Split(locale, '-')[0]) return language;
    return Unknown;
}

std::string System::GameVersion() { return Program::Options().version; }

std::string System::OperatingSystem() {
    utsname names{};
    uname(&names);
    // The plus turns each char array into a pointer, which Format takes as a C string.
    return Format("{0} {1}", +names.sysname, +names.release);
}

bool System::KeepsScreenAwake() { return machine->screenAwake; }

void System::KeepScreenAwake(bool awake) {
    machine->screenAwake = awake;
    if (HasDesktop()) awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

}  // namespace engine
