#pragma once

#include "engine/core.h"
#include "engine/system/json.h"
#include "engine/system/system.h"

// How a country writes numbers and dates. The defaults are those of no country.
struct CultureInfo {
    // From assets/data/cultures.json. A code that isn't there has the defaults, and is its own display name.
    static CultureInfo Of(const std::string& code);

    std::string displayName;
    std::string decimalSeparator = ".", groupSeparator = ",";
    std::string shortDate = "MM/dd/yyyy", shortTime = "HH:mm";
    JSON_FIELDS(displayName, decimalSeparator, groupSeparator, shortDate, shortTime)
};

// One language's texts and pictures.
class GameLocale {
public:
    // Lines of `key,value`. A value may stand in quotes; in it "" is a quote and \n a line break.
    struct TextAsset {
        std::string name, text;
        // In data it is the name of a file below assets/data/.
        static TextAsset FromJson(const Json& json);
        Json ToJson() const { return name; }
    };
    struct AssetEntry {
        std::string key;    // found only if it is in upper case
        std::string asset;  // a sprite's name
        JSON_FIELDS(key, asset)
    };
    using Table = std::map<std::string, std::string>;

    // Reads both tables anew. A faulty line or a repeated key is logged and passed over.
    void Load();
    const Table& StringTable();  // by key in upper case
    const Table& AssetTable();
    std::string RawStringTable() const { return stringTable ? stringTable->text : ""; }

    std::string name;
    SystemLanguage language = SystemLanguage::Unknown;
    std::string cultureCode;
    std::optional<TextAsset> stringTable;
    std::vector<std::optional<AssetEntry>> assetTable;
    JSON_FIELDS(name, language, cultureCode, stringTable, assetTable)

private:
    void LoadLine(std::string_view line, int number);

    Table stringDictionary, assetDictionary;
    bool loaded = false;
};
