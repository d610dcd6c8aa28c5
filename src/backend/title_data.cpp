/*
 * Turns the title's settings into typed members and back. The input is an object whose values are
 * themselves JSON texts, so each is parsed a second time. Beside the members, _texts keeps the
 * source text of the keys that were read, and writing back uses those texts. One table of names
 * and members drives both reading and merging.
 */
#include "backend/title_data.h"

#include "ai/classic/ai_data.h"
#include "ai/datadriven/data_ai_profile.h"
#include "challenges/challenge.h"
#include "foundation/core/configuration.h"
#include "lobby/leagues/league.h"
#include "lobby/levels/level_definition.h"
#include "lobby/levels/unlockable_item.h"
#include "profile/player_profile_config.h"
#include "services/cloud/title_files.h"
#include "store/club/dovrane_club_config.h"
#include "store/free_store_data.h"
#include "store/offers/perk.h"
#include "tournament/crowns/season_config.h"

namespace {

constexpr const char* kAiData = "aiData";

// In the order in which they are read.
template <class Visit>
void ForEachKey(Visit visit) {
    // A new key needs a line here, or it is neither read nor filled from the fallback. The order
    // matters after a failure: if the text of "leagues" can't be parsed, the five keys before it
    // stay set and the later ones are never reached.
    visit("configuration", &TitleData::configuration);
    visit("defaults", &TitleData::defaults);
    visit("contactUsInfo", &TitleData::contactUsInfo);
    visit(kAiData, &TitleData::aiData);
    visit("leaguesConfigId", &TitleData::leaguesConfigId);
    visit("leaguesSkinsInfo", &TitleData::leaguesSkinsInfo);
    visit("leagues", &TitleData::leagues);
    visit("levelDefinitions", &TitleData::levelDefinitions);
    visit("challengeConfig", &TitleData::challengeConfig);
    visit("unlockItemsByLevel", &TitleData::unlockItemsByLevel);
    visit("perks", &TitleData::perks);
    visit("dovraneClubSubscriptionConfig", &TitleData::dovraneClubSubscriptionConfig);
    visit("playerProfileConfigs", &TitleData::playerProfileConfigs);
    visit("tournamentCrownsSeasonsConfig", &TitleData::tournamentCrownsSeasonsConfig);
    visit("freeStoreData", &TitleData::freeStoreData);
    visit("aiDataRoot", &TitleData::aiDataRoot);
}

template <class T>
void Read(const Json& json, TitleData::Key<T>& key) {
    json.ReadInto(key);
}

// Without type names and its derived tables, the classic computer players would have nothing to play by.
void Read(const Json& json, TitleData::Key<AIData>& key) {
    const auto data = json.As<std::shared_ptr<AIData>>({.typeNames = true});
    // A JSON null leaves the key unset, so that a fallback can still fill it.
    if (!data) return;
    data->PlayFabKey = kAiData;
    data->Initialize(false);
    // Assigned last, so an exception in Initialize leaves no half-built data in the key.
    key = data;
}

const Json& MemberOf(const Json& container, std::string_view name) {
    for (const auto& [key, value] : container.Members())
        if (EqualsIgnoringCase(key, name)) return value;
    return container[name];
}

void LogFailure(const std::exception& error) {
    Log::Error(Format("Failed to deserialize configuration: {0}", error.what()));
}

}  // namespace

TitleData::TitleData(std::string_view json) {
    try {
        // A failure ends in the log, not at the caller, who gets an object with the keys read so
        // far.
        Initialize(Json::Parse(json));
    } catch (const std::exception& error) {
        LogFailure(error);
    }
}

TitleData TitleData::FromJson(const Json& json) { return TitleData(json.Dump()); }

std::string TitleData::BuiltInText() { return services::ShippedTitleData().Dump(); }

void TitleData::Initialize(const Json& container) {
    const unsigned containerVersion = MemberOf(container, "version").Or(0u);
    ForEachKey([&](const char* name, auto key) {
        try {
            const std::string text = MemberOf(container, name).As<std::string>();
            // An empty text counts as an absent key.
            if (text.empty()) return;
            Read(Json::Parse(text), this->*key);
            if (this->*key) _texts[name] = text;
        } catch (JsonError& error) {
            // Adds the key's name to the error, which then goes on to the caller as the same
            // object.
            error.Within(name);
            throw;
        }
    });
    // Set only after all keys have been read; a container without a version gives 0.
    version = containerVersion;
}

void TitleData::InitializeRawTitleData(const DataContainer& rawTitleData) {
    const std::string* raw = rawTitleData.Find(kAiData);
    // The same text again keeps the data already built.
    if (raw && _texts.contains(kAiData) && _texts.at(kAiData) == *raw) return;
    const auto data = std::make_shared<AIData>(PlayFabData::GetTitleData<AIData>(rawTitleData, kAiData, true));
    aiData = data;
    _texts.erase(kAiData);
    // Without modifiers no text is kept, so ToJson leaves the key out and the next call builds the
    // data again.
    if (raw && !data->AIModifiers.empty()) _texts[kAiData] = *raw;
}

TitleData TitleData::OverrideEmptyKeysWithFallbackData(const TitleData& fallbackData) const {
    TitleData merged = *this;
    ForEachKey([&](const char* name, auto key) {
        // A key that is set wins as a whole; nothing is merged inside it. The version also stays
        // this object's own.
        if (merged.*key) return;
        merged.*key = fallbackData.*key;
        if (const std::string* text = fallbackData._texts.Find(name)) merged._texts[name] = *text;
    });
    return merged;
}

TitleData TitleData::With(const char* key, const std::string& text) const {
    const Json news = Json::Object{{"version", version}, {key, text}};
    // Only the given key is read anew, and the rest comes from this object. An empty text
    // therefore doesn't clear a key: the old value returns as the fallback.
    return FromJson(news).OverrideEmptyKeysWithFallbackData(*this);
}

Json TitleData::ToJson() const {
    // Writes the source texts, so a change made to a typed member doesn't show up here.
    Json json = Json::From(_texts);
    json.Set("version", version);
    return json;
}
