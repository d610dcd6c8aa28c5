#include "foundation/localisation/localization_manager.h"

#include "engine/system/assets.h"
#include "engine/system/unicode.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/date_utils.h"
#include "foundation/util/extensions.h"

namespace {

using enum LocalizationManager::PseudolocLevels;

const Template localizationManager("LocalizationManager", [](SceneObject& root) {
    Assets::Load<Json>("localization").ReadInto(root.Add<LocalizationManager>());
});

}  // namespace

void LocalizationManager::WorkAroundInitialization() {
    Templates::Instantiate("LocalizationManager");
    LogUtils::Log("Initialize Localization", "red");
}

void LocalizationManager::OnCreated() {
    sharedManager = this;
    Object().KeepAcrossLoads();
    if (!AppController::IsDebug()) pseudolocLevel = PSEUDOLOC_OFF;
}

void LocalizationManager::OnFirstFrame() {
    const SystemLanguage preferred = LocalUserSettings::PreferredLanguage();
    SetLanguage(preferred == SystemLanguage::Unknown ? System::Language() : preferred);
    Log::Info(
        Format("Localization manager starting, system language is {0}, Pseudoloc level is {1}, string table is {2}",
               language, pseudolocLevel, currentLocale->name));
}

SystemLanguage LocalizationManager::Language() {
    return *sharedManager ? (*sharedManager)->language : SystemLanguage::Unknown;
}

void LocalizationManager::SetLanguage(SystemLanguage value) {
    LocalizationManager& manager = **sharedManager;
    Log::Info(Format("Set language to {0} from {1}", value, manager.language));
    if (value == manager.language && manager.currentLocale) return;
    manager.language = value;
    LocalUserSettings::SetPreferredLanguage(value);

    const auto own = std::ranges::find(manager.locales, value, &GameLocale::language);
    if (own == manager.locales.end()) Log::Info(Format("No game locale found for language {0}", value));
    manager.currentLocale = own == manager.locales.end() ? &manager.defaultLocale() : &*own;
    manager.currentLocale->Load();
    EventExtensions::SafeInvoke(*OnLocaleChanged);
}

bool LocalizationManager::isMissingCurrentLanguage() {
    const Ref<LocalizationManager>& manager = *sharedManager;
    return manager && manager->currentLocale && manager->currentLocale->language != manager->language;
}

LocalizationManager::PseudolocLevels LocalizationManager::PseudolocLevel() {
    return *sharedManager ? (*sharedManager)->pseudolocLevel : PSEUDOLOC_OFF;
}

void LocalizationManager::SetPseudolocLevel(PseudolocLevels value) {
    if (std::exchange((*sharedManager)->pseudolocLevel, value) != value) EventExtensions::SafeInvoke(*OnLocaleChanged);
}

std::string LocalizationManager::GetLocalizedString(std::string_view key) {
    const Ref<LocalizationManager>& manager = *sharedManager;
    const std::string upper = Unicode::ToUpper(key);
    const std::string* text = manager ? manager->Find(upper, &GameLocale::StringTable) : nullptr;
    if (manager && manager->ShouldPseudolocalize(text))
        return Pseudolocalizer::PseudolocalizeString(text ? *text : upper);
    return text ? *text : Format("[{0}]", upper);
}

Sprite LocalizationManager::GetLocalizedAsset(std::string_view key) {
    const Ref<LocalizationManager>& manager = *sharedManager;
    if (!manager) return nullptr;
    const std::string* name = manager->Find(Unicode::ToUpper(key), &GameLocale::AssetTable);
    if (manager->ShouldPseudolocalize(name)) return manager->pseudolocSprite;
    return name ? Sprite(*name) : Sprite();
}

CultureInfo LocalizationManager::GetCultureInfo() {
    const Ref<LocalizationManager>& manager = *sharedManager;
    return CultureInfo::Of(manager && manager->currentLocale ? manager->currentLocale->cultureCode : "");
}

const OrderedMap<std::string, SystemLanguage>& LocalizationManager::SupportedLanguages() {
    if (supportedLanguages->empty() && *sharedManager) {
        for (const GameLocale& locale : (*sharedManager)->locales) {
            const std::string name = CultureInfo::Of(locale.cultureCode).displayName;
            if (!supportedLanguages->contains(name)) (*supportedLanguages)[name] = locale.language;
        }
    }
    return *supportedLanguages;
}

bool LocalizationManager::CheckPlaces(std::string_view key, std::string_view pattern, std::size_t argumentCount) {
    for (std::size_t at = 0; (at = pattern.find_first_of("{}", at)) != pattern.npos; ++at) {
        const std::string_view rest = pattern.substr(at + 1);
        if (rest.starts_with(pattern[at])) {
            ++at;
            continue;
        }
        const long long index = ParseInteger(rest.substr(0, rest.find_first_of(":}"))).value_or(-1);
        if (pattern[at] == '}' || !Contains(rest, "}") || index < 0 || std::cmp_greater_equal(index, argumentCount)) {
            Log::Error(Format("Exception processing key '{0}': {1}", key, "a brace marks no argument"));
            return false;
        }
        at = pattern.find('}', at);
    }
    return true;
}

const std::string* LocalizationManager::Find(const std::string& key,
                                             const GameLocale::Table& (GameLocale::*table)()) const {
    if (!currentLocale) return nullptr;
    const GameLocale::Table& entries = (currentLocale->*table)();
    if (const auto found = entries.find(key); found != entries.end() && !key.empty()) return &found->second;
    Log::Warning(Format("Missing key '{0}' in language '{1}'", key, currentLocale->language));
    return nullptr;
}

bool LocalizationManager::ShouldPseudolocalize(bool found) const {
    if (currentLocale && !found) return pseudolocLevel >= PSEUDOLOC_MISSING_WORDS;
    const bool languageMissing = !currentLocale || isMissingCurrentLanguage();
    return pseudolocLevel >= (languageMissing ? PSEUDOLOC_MISSING_LANGUAGES : PSEUDOLOC_ALL);
}

std::string LocalizationExtensionMethods::ToStringLoc(double number, std::string_view format) {
    const CultureInfo culture = LocalizationManager::GetCultureInfo();
    std::string text;
    for (const char c : FormatArgument(number).Text(format))
        text += c == '.' ? culture.decimalSeparator : c == ',' ? culture.groupSeparator : std::string(1, c);
    return text;
}

std::string LocalizationExtensionMethods::ToStringLoc(LocalTime time, std::string_view format) {
    const CultureInfo culture = LocalizationManager::GetCultureInfo();
    return FormatDate(time, format == "d" ? culture.shortDate : format == "t" ? culture.shortTime : format);
}

std::string Pseudolocalizer::PseudolocalizeString(std::string_view text) {
    constexpr std::u32string_view diacritics = U"\u0300\u0301\u0302\u0303\u0308\u0327";
    static const OrderedMap<char32_t, std::u32string_view> ligatures{
        {'O', U"Œ"}, {'o', U"œ"}, {'A', U"Æ"}, {'a', U"æ"}, {'S', U"ẞ"}, {'s', U"ß"}, {'E', U"ŒÆ"}, {'e', U"œæ"}};
    const auto anyOf = [](std::u32string_view choices) {
        return choices[Random::Cosmetic().Range(0, static_cast<int>(choices.size()))];
    };

    std::u32string changed;
    for (const char32_t point : Unicode::Decode(text)) {
        const std::u32string_view* substitutes = ligatures.Find(point);
        const bool replaced = substitutes && Random::Cosmetic().Range(0, 2) == 1;
        changed += replaced ? anyOf(*substitutes) : point;
        if (!replaced && Unicode::IsLetter(point)) changed += anyOf(diacritics);
    }
    return Format("[[{0}]]", "¿¡" + Unicode::Normalize(Unicode::Encode(changed)) + "¡¿");
}
