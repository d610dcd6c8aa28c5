#include "foundation/localisation/game_locale.h"

#include "engine/system/assets.h"
#include "engine/system/unicode.h"

namespace {

std::string Unescape(std::string_view value) {
    if (value.size() >= 2 && value.starts_with('"') && value.ends_with('"')) value = value.substr(1, value.size() - 2);
    return ReplaceAll(ReplaceAll(std::string(value), "\"\"", "\""), "\\n", "\n");
}

}  // namespace

CultureInfo CultureInfo::Of(const std::string& code) {
    const CultureInfo* known = Assets::Load<OrderedMap<std::string, CultureInfo>>("cultures").Find(code);
    return known ? *known : CultureInfo{code};
}

GameLocale::TextAsset GameLocale::TextAsset::FromJson(const Json& json) {
    const auto file = json.As<std::string>();
    return {file, Assets::ReadText(file)};
}

void GameLocale::Load() {
    stringDictionary.clear();
    assetDictionary.clear();
    const std::string text = ReplaceAll(ReplaceAll(RawStringTable(), "\r\n", "\n"), "\r", "\n");
    int number = 0;
    for (const std::string_view line : Split(text, '\n')) LoadLine(line, number++);
    for (const std::optional<AssetEntry>& entry : assetTable) {
        if (entry && !assetDictionary.emplace(entry->key, entry->asset).second)
            Log::Error(Format("Failed to add asset key '{0}', already exists", entry->key));
    }
    loaded = true;
}

void GameLocale::LoadLine(std::string_view line, int number) {
    if (line.empty() || line == ",") return;
    const std::size_t comma = line.find(',');
    if (comma == std::string_view::npos) return Log::Warning("Non-empty CSV line found missing ','");
    if (comma == 0) {
        Log::Error(
            Format("String Table: blank key on line {0} : '{1}'\n in file {2}", number, line, stringTable->name));
        return;
    }
    const std::string key = Unicode::ToUpper(line.substr(0, comma));
    if (!stringDictionary.emplace(key, Unicode::Normalize(Unescape(line.substr(comma + 1)))).second)
        Log::Error(Format("Failed to add key '{0}', already exists ", key));
}

const GameLocale::Table& GameLocale::StringTable() {
    if (!loaded) Load();
    return stringDictionary;
}

const GameLocale::Table& GameLocale::AssetTable() {
    if (!loaded) Load();
    return assetDictionary;
}
