#pragma once

#include "engine/draw/sprite.h"
#include "foundation/localisation/game_locale.h"

// Turns keys, in any letter case, into the texts and pictures of the player's language, which it chooses in its first
// frame. A missing text is its key in square brackets.
class LocalizationManager : public Component {
public:
    // What is replaced by look-alikes, in debug mode; each level includes the ones before it.
    NESTED_NAMED_ENUM(PseudolocLevels, PSEUDOLOC_OFF, PSEUDOLOC_MISSING_LANGUAGES, PSEUDOLOC_MISSING_WORDS,
                      PSEUDOLOC_ALL);

    // Makes the manager, with the locales of assets/data/localization.json.
    static void WorkAroundInitialization();

    static SystemLanguage Language();  // the one asked for, whether or not it has a locale
    static void SetLanguage(SystemLanguage value);
    static bool isMissingCurrentLanguage();
    static PseudolocLevels PseudolocLevel();
    static void SetPseudolocLevel(PseudolocLevels value);

    static std::string GetLocalizedString(std::string_view key);
    // A text whose places don't fit the arguments is logged, and gives "UNEXPECTED".
    template <class... Args>
    static std::string GetLocalizedString(std::string_view key, const Args&... args) {
        const std::string pattern = GetLocalizedString(key);
        return CheckPlaces(key, pattern, sizeof...(args)) ? Format(pattern, args...) : "UNEXPECTED";
    }
    static Sprite GetLocalizedAsset(std::string_view key);

    static CultureInfo GetCultureInfo();
    static std::string LanguageName() { return GetCultureInfo().displayName; }
    static const OrderedMap<std::string, SystemLanguage>& SupportedLanguages();  // by display name

    // After a change of the language or the level.
    static inline Global<Event<>> OnLocaleChanged;

    void OnCreated() override;
    void OnFirstFrame() override;
    JSON_FIELDS(locales, pseudolocLevel, pseudolocSprite)

private:
    static bool CheckPlaces(std::string_view key, std::string_view pattern, std::size_t argumentCount);
    GameLocale& defaultLocale() { return locales.at(0); }
    const std::string* Find(const std::string& key, const GameLocale::Table& (GameLocale::*table)()) const;
    bool ShouldPseudolocalize(bool found) const;

    static inline Global<Ref<LocalizationManager>> sharedManager;
    static inline Global<OrderedMap<std::string, SystemLanguage>> supportedLanguages;

    std::vector<GameLocale> locales;
    SystemLanguage language = SystemLanguage::Unknown;
    GameLocale* currentLocale = nullptr;
    PseudolocLevels pseudolocLevel = PseudolocLevels::PSEUDOLOC_OFF;
    std::string pseudolocSprite;
};

// In the current locale's culture.
namespace LocalizationExtensionMethods {

std::string ToStringLoc(double number, std::string_view format);   // a style of Format, such as "N2"
std::string ToStringLoc(LocalTime time, std::string_view format);  // "d" and "t" are the short date and time

}  // namespace LocalizationExtensionMethods

namespace Pseudolocalizer {

// The text with random accents and ligatures, in a frame that shows whether it was cut.
std::string PseudolocalizeString(std::string_view text);

}  // namespace Pseudolocalizer
