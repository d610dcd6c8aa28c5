/*
 * Checks how TitleData is read from raw text, an object whose values are themselves JSON written
 * as strings. The tests start from the built-in copy, change or leave out keys, and look at which
 * members are set, which errors are logged and what a fallback fills in. The last test covers the
 * variant lists that such data is made of.
 */
#include "backend/title_data.h"

#include "ai/classic/ai_data.h"
#include "challenges/challenge.h"
#include "lobby/leagues/league.h"
#include "profile/player_profile_config.h"
#include "store/offers/perk.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class TitleDataTest : public EngineTest {
protected:
    // Replaces raw values before anything is parsed, so a test can spoil a single key and keep the
    // rest whole. Without changes it gives the built-in data.
    static TitleData BuiltInWith(const Json::Object& changes) {
        Json raw = Json::Parse(TitleData::BuiltInText());
        for (const auto& [key, value] : changes) raw.Set(key, value);
        return TitleData(raw.Dump());
    }
};

TEST_F(TitleDataTest, TheBuiltInCopyIsWholeAlsoAfterBeingStored) {
    const TitleData built = BuiltInWith({{"aiDataRoot", ""}});
    // The second copy has been written to JSON text and read back, and must pass the same checks.
    for (const TitleData& data : {built, Json::Parse(Json::From(built).Dump()).As<TitleData>()}) {
        // An ASSERT, because the checks below go through these pointers.
        ASSERT_TRUE(data.configuration && data.defaults && data.contactUsInfo && data.aiData && data.leaguesConfigId &&
                    data.leagues && data.leaguesSkinsInfo && data.challengeConfig && data.levelDefinitions &&
                    data.unlockItemsByLevel && data.perks && data.dovraneClubSubscriptionConfig &&
                    data.playerProfileConfigs && data.tournamentCrownsSeasonsConfig && data.freeStoreData);
        EXPECT_GE(data.version, 1u);
        EXPECT_FALSE(data.aiDataRoot);
        EXPECT_FALSE(data.aiData->GetAIModifiers(12)->AvoidPointsPassModifiers.empty());
        EXPECT_EQ(data.leagues->leagues.size(), 12u);
        EXPECT_FALSE(data.challengeConfig->ChallengeGroups.empty());
        EXPECT_EQ(data.perks->at(0).Multiplier(), 2);
        const PlayerProfileConfig& profile = data.playerProfileConfigs->at("ProfileEnabled_Default");
        EXPECT_EQ(profile.TabsConfig.at(ProfileWindowTab::Info), ProfileWindowTabState::Enabled);
        EXPECT_EQ(profile.HudConfig.InGameProfileScreenVariant, InGameProfileScreenVariant::GameHUD);
    }
}

TEST_F(TitleDataTest, ABadKeyStopsThoseAfterItAndTheFallbackFillsOnlyWhatIsMissing) {
    const TitleData broken = BuiltInWith({{"leagues", "{"}});
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Failed to deserialize configuration: leagues")));
    // The skins were read before the bad key and stay. The perks and the version come after it and
    // keep their unset values, null and 0.
    EXPECT_TRUE(broken.leaguesSkinsInfo && !broken.leagues && !broken.perks);
    EXPECT_EQ(broken.version, 0u);

    // An empty list is a value and survives the merge, while "null" counts as missing and is
    // filled from the fallback, like the absent aiData.
    const TitleData sparse(R"({"VERSION": "7", "Perks": "[]", "leagues": "null"})");
    const TitleData merged = Json::From(sparse.OverrideEmptyKeysWithFallbackData(BuiltInWith({}))).As<TitleData>();
    EXPECT_EQ(merged.version, 7u);
    EXPECT_TRUE(merged.perks->empty());
    EXPECT_TRUE(merged.leagues && merged.aiData);
}

TEST_F(TitleDataTest, ALoginWithoutAiDataLeavesAnEmptyOne) {
    TitleData data;
    // Even with no data at all aiData must not be null, since the next check goes through it.
    data.InitializeRawTitleData({});
    EXPECT_EQ(data.aiData->PlayFabKey, "aiData");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("RewardModifiersTSV")));
}

TEST_F(TitleDataTest, VariantsMayBeWrittenAsOneValue) {
    using Lists = PlayFabData::Variants<std::vector<int>>;
    EXPECT_EQ(PlayFabData::GetPropertyVariant("n", Json(5).As<PlayFabData::Variants<int>>(), "Default"), 5);
    // A bare value is stored under "default" in small letters, yet the lookup above finds it as
    // "Default".
    EXPECT_THAT(Json::Parse("[1, 2]").As<Lists>().at("default"), ElementsAre(1, 2));
    const auto named = Json::Parse(R"({"Default": [3]})").As<Lists>();
    EXPECT_EQ(PlayFabData::GetValidVariant("n", named), "Default");
    // A variant asked for by name is not replaced by the default one. It throws, so a caller that
    // wants a fallback must see to it.
    EXPECT_THAT([&] { PlayFabData::GetValidVariant("n", named, "b"); },
                testing::ThrowsMessage<std::out_of_range>("Missing variant b for n"));
    EXPECT_THAT([] { Json("x").As<Lists>(); },
                testing::ThrowsMessage<JsonError>(HasSubstr("Error Deserializing JSON")));
}

}  // namespace
