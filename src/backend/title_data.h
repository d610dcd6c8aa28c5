#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ordered_map.h"

namespace engine {
class Json;
}

class AIData;
struct ChallengeDataConfig;
struct Configuration;
struct ContactUsInfo;
struct DataAIRoot;
struct DefaultSettings;
struct DovraneClubConfig;
struct FreeStoreData;
struct LeagueDefinition;
struct LeaguesConfigId;
struct LeaguesSkinsInfo;
struct LevelDefinition;
struct Perk;
struct PlayerProfileConfig;
struct SeasonConfig;
struct UnlockableItem;

// The configuration that the back end may replace. A login does so: keep a copy of the pointer to what you hold on to.
// A key that is missing or can't be read is null.
struct TitleData {
    using DataContainer = engine::OrderedMap<std::string, std::string>;  // the raw form: for each key, its JSON
    template <class T>
    using Key = std::shared_ptr<const T>;
    template <class T>
    using Variants = Key<engine::OrderedMap<std::string, T>>;

    TitleData() = default;
    // From the raw form as a JSON object. The first key that fails is logged, and leaves those after it null.
    explicit TitleData(std::string_view json);
    static std::string BuiltInText();  // for that constructor: what the game comes with

    // After this `aiData` is there, an empty one if the map has none to read.
    void InitializeRawTitleData(const DataContainer& rawTitleData);
    TitleData OverrideEmptyKeysWithFallbackData(const TitleData& fallbackData) const;
    // The same with another raw text for that key, if it can be read.
    TitleData With(const char* key, const std::string& text) const;

    // The stored form is the raw one, of the keys that could be read.
    engine::Json ToJson() const;
    static TitleData FromJson(const engine::Json& json);

    unsigned version = 0;
    Key<Configuration> configuration;
    Key<DefaultSettings> defaults;
    Key<ContactUsInfo> contactUsInfo;
    Key<AIData> aiData;
    Key<LeaguesConfigId> leaguesConfigId;
    Key<LeagueDefinition> leagues;
    Key<LeaguesSkinsInfo> leaguesSkinsInfo;
    Key<ChallengeDataConfig> challengeConfig;
    Variants<std::vector<LevelDefinition>> levelDefinitions;
    Variants<std::vector<UnlockableItem>> unlockItemsByLevel;
    Key<std::vector<Perk>> perks;
    Variants<DovraneClubConfig> dovraneClubSubscriptionConfig;
    Variants<PlayerProfileConfig> playerProfileConfigs;
    Key<std::vector<SeasonConfig>> tournamentCrownsSeasonsConfig;
    Variants<FreeStoreData> freeStoreData;
    Key<DataAIRoot> aiDataRoot;  // more profiles for the computer players, if any

private:
    void Initialize(const engine::Json& container);

    DataContainer _texts;
};
