/*
 * Checks the local settings store, the typed user settings built on it and the compression it
 * offers, along with a few shared constants and configuration values. Values go in as JSON and are
 * read back by type, and the settings are kept as one text under "localSettings" in the
 * preferences. Restart makes the store read that text again, so a case that restarts tests the
 * stored form and not just memory.
 */
#include "foundation/core/storage_manager.h"

#include "engine/system/preferences.h"
#include "foundation/core/configuration.h"
#include "foundation/core/constants.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/codecs.h"
#include "support/engine_test.h"

using testing::ElementsAre;

namespace {

using StorageManagerTest = EngineTest;
using SharedValuesTest = EngineTest;

struct Perk {
    std::string id;
    std::vector<int> days;
    JSON_FIELDS(id, days)
    bool operator==(const Perk&) const = default;
};

TEST_F(StorageManagerTest, StartsWithTheDefaultsAndAnnouncesItselfOnce) {
    std::vector<Json> seen;
    NotificationManager::AddObserver("StorageManagerInitializedNotification", this, [&](const Notification&) {
        seen.push_back(StorageManager::LocalValue("sessions"));
    });
    EXPECT_TRUE(StorageManager::IsReady());
    const Ref<StorageManager> second = Spawn<StorageManager>();
    // A second store removes itself, so the announcement is not repeated.
    EXPECT_FALSE(second);
    EXPECT_THAT(seen, ElementsAre(Json(Json::Object())));

    StorageManager::ClearLocalValues({"sessions", "statistics", "absent"});
    EXPECT_EQ(Preferences::GetString("localSettings", "absent"), "");
    Restart();
    // One known name in the list is enough for true: "statistics" has come back with the defaults,
    // while "absent" never had a value.
    EXPECT_TRUE(StorageManager::HasLocalValues({"absent", "statistics"}));
}

TEST_F(StorageManagerTest, ValuesOfEveryKindSurviveARestart) {
    const std::map<std::string, Perk> perks{{"first", {"gold", {1, 2}}}};
    StorageManager::SetLocalValue("number", 5);
    StorageManager::SetLocalValue("perks", perks);
    // Reading an unset flag answers false without creating the "flags" entry.
    EXPECT_FALSE(StorageManager::LocalFlag("paid"));
    EXPECT_FALSE(StorageManager::HasLocalValues({"flags"}));
    StorageManager::SetLocalFlag("paid", true);
    Restart();

    EXPECT_EQ(StorageManager::LocalValue<int>("number"), 5);
    EXPECT_EQ(StorageManager::LocalValue<int>("absent"), 0);
    EXPECT_EQ((StorageManager::LocalValue<std::map<std::string, Perk>>("perks")), perks);
    EXPECT_EQ(StorageManager::LocalFlags(), (Json::Object{{"paid", true}}));
    // Type names are stored with the objects. A list has no place for one, so it is wrapped in an
    // object with its items under "$values"; plain numbers and texts stay bare.
    EXPECT_EQ(StorageManager::ObjectToJson(perks),
              R"({"$type":"map","first":{"$type":"Perk","id":"gold","days":{"$type":"list","$values":[1,2]}}})");
}

TEST_F(StorageManagerTest, AValueOfAnotherTypeReadsAsAbsentAndIsLoggedOnce) {
    using Store = StorageManager;
    // Each row stores a value that its reader cannot use, such as 2 to the power of 40 for an int,
    // and expects the reader's default.
    const struct {
        const char* name;
        Json stored;
        bool (*readsAsAbsent)();
    } cases[] = {
        {"a", 1, [] { return !Store::LocalValue<bool>("a"); }},
        {"b", 1, [] { return !LocalUserSettings::GetString("b"); }},
        {"c", "1", [] { return LocalUserSettings::GetInt("c", 7) == 7; }},
        {"d", 1LL << 40, [] { return Store::LocalValue<int>("d") == 0; }},
        {"e", Json::From(Perk{}, {.typeNames = true}),
         [] { return !Store::LocalValue<std::optional<AppSettings>>("e"); }},
        {"flags", Json::Object{{"paid", "x"}}, [] { return !Store::LocalFlag("paid"); }},
        {"LoginScreenDisplayedKey", "x", [] { return !LocalUserSettings::LoginScreenDisplayed(); }},
    };
    for (const auto& c : cases) {
        Store::SetLocalValue(c.name, c.stored);
        // Two reads, but one error: a mismatch is logged the first time only, so a setting read
        // every frame cannot flood the log.
        EXPECT_TRUE(c.readsAsAbsent() && c.readsAsAbsent()) << c.name;
        EXPECT_EQ(TakeErrors().size(), 1u) << c.name;
    }
}

TEST_F(StorageManagerTest, AnUnreadableTextIsKeptAndReplacedByTheDefaults) {
    // The first text is cut off; the second is valid JSON but not an object. Both must end in the
    // defaults.
    for (const char* text : {R"({"cut":)", "[1]"}) {
        Preferences::SetString("localSettings", text);
        Restart();
        StorageManager::SetLocalValue("new", 1);
        EXPECT_EQ(TakeErrors().size(), 1u);
        EXPECT_TRUE(StorageManager::HasLocalValues({"sessions"}));
        // The write above replaces the stored settings, so this copy is all that remains of the
        // old text.
        EXPECT_EQ(Preferences::GetString("localSettings.unreadable"), text);
    }
}

TEST_F(StorageManagerTest, UserSettingsHaveTheirDefaultsAndStoredForms) {
    EXPECT_EQ(LocalUserSettings::GetTestBucket("deal"), -1);
    LocalUserSettings::SetTestBucket("deal", 2);
    EXPECT_EQ(StorageManager::LocalValue("abt:deal"), 2);
    // The stored 2 is used, not the fallback, and it does not count as true.
    EXPECT_FALSE(LocalUserSettings::GetBool("abt:deal", true));
    EXPECT_TRUE(LocalUserSettings::GetBool("absent", true));

    EXPECT_FALSE(LocalUserSettings::HasLoggedInToFacebook());
    EXPECT_EQ(StorageManager::LocalValue("AutoLoginToFacebook"), 0);
    // The setting starts as the number 0, yet a stored boolean has to be understood as well.
    StorageManager::SetLocalValue("AutoLoginToFacebook", true);
    EXPECT_TRUE(LocalUserSettings::HasLoggedInToFacebook());

    LocalUserSettings::SetActiveDailyGoal("win");
    // Setting no goal removes the entry instead of storing an empty one.
    LocalUserSettings::SetActiveDailyGoal(std::nullopt);
    EXPECT_FALSE(StorageManager::HasLocalValues({"activeDailyGoal"}));

    // A stored 14 is taken as it is, while 99 is no known language and reads as 43.
    for (const auto& [stored, read] : {std::pair{14, 14}, {99, 43}}) {
        Preferences::SetInt("PreferredLanguage", stored);
        EXPECT_EQ(static_cast<int>(LocalUserSettings::PreferredLanguage()), read);
    }
}

TEST_F(StorageManagerTest, ZipIsLzfInBase64) {
    std::string noise;
    while (noise.size() < 9000) noise += static_cast<char>(Random::Range(0, 256));
    // LZF can refer back 8192 bytes at most. Doubling this piece puts the repeat exactly at that
    // limit, while doubling the full 9000 bytes puts it out of reach.
    const std::string edge = noise.substr(0, 8192);
    for (const std::string& text :
         std::vector<std::string>{"", "a", "é", noise + noise, edge + edge, std::string(999, 'x')})
        EXPECT_EQ(StorageManager::UnZip(StorageManager::Zip(text)), text);

    using namespace std::string_literals;
    // A literal run starts with its length less one, so the bytes are 2, a, b, c before Base64.
    EXPECT_EQ(StorageManager::Zip("abc"), "AmFiYw==");
    // After two literals comes a long copy: 7 + 3 + 2 = 12 bytes from distance 1 + 1 = 2,
    // overlapping its own output, and then the single literal X.
    EXPECT_EQ(Lzf::Compress("abababababababX"), "\1ab\xE0\3\1\0X"s);
    // In turn: characters outside Base64, a wrong length, a copy reaching 6 bytes back when only
    // one has been written, and a run that promises six literals but holds two.
    for (const std::string& bad : {"no!!"s, "abc"s, Base64::Encode("\0a\x20\5"s), Base64::Encode("\5ab")})
        EXPECT_THROW(StorageManager::UnZip(bad), std::invalid_argument) << bad;
}

TEST_F(SharedValuesTest, TheScreensShapeFollowsTheWindow) {
    // 1620 by 1080 is exactly 1.5 and still counts as low; one pixel more does not.
    for (const auto& [width, isLow] : {std::pair{1440.0f, true}, {1620.0f, true}, {1621.0f, false}}) {
        Screen::Resize({width, 1080});
        EXPECT_EQ(Constants::isLowAspectRatio(), isLow) << width;
    }
}

TEST_F(SharedValuesTest, AdValuesAreThePlatformsOrTheDefaultEntrys) {
    const char* text = R"({"adImpressionRevenues":{"default":{"BannerValue":1},"goog":{"BannerValue":2}}})";
    auto configuration = Json::Parse(text).As<Configuration>();
    EXPECT_EQ(configuration.BannerValue(), 2);
    // The entry for "goog" has no such field, so the field's own default applies.
    EXPECT_EQ(configuration.InterstitialAdValue(), 0.017f);
    configuration.adImpressionRevenues.erase("goog");
    EXPECT_EQ(configuration.BannerValue(), 1);
    configuration.adImpressionRevenues.clear();
    // With neither a platform entry nor a "default" one there is nothing to fall back on, and
    // reading throws.
    EXPECT_THROW(configuration.BannerValue(), std::out_of_range);
}

}  // namespace
