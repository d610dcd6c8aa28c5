/*
 * Checks how locale tables are read and how texts, images, numbers and dates follow the chosen
 * language. The first tests parse tables in memory or use the game's own assets. The fixture then
 * replaces the assets folder with one that knows just English and German, so French stands for a
 * language without a locale. Its Start initialises the manager and lets frames pass before a test
 * switches languages.
 */
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/dormant/localized_components.h"
#include "foundation/localisation/localization_manager.h"
#include "support/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {

using enum SystemLanguage;
using enum LocalizationManager::PseudolocLevels;
using Manager = LocalizationManager;
using GameLocaleTest = EngineTest;

TEST_F(GameLocaleTest, FaultyLinesAreLoggedAndTheRestLoads) {
    GameLocale locale;
    // Keys are upper-cased and the first comma alone separates, so a,b,c gives A with b,c. Doubled
    // quotes become one, a backslash with n becomes a line break, and e with a combining accent
    // the single letter é. Of equal keys the first stays.
    locale.stringTable = {"t.csv", "hello,\"Say \"\"hi\"\"\\nnow\"\r\na,b,c\r,\n\n,lost\nno comma\nA,again\né,e\u0301"};
    locale.assetTable = {{{"K", "first"}}, std::nullopt, {{"K", "second"}}};
    EXPECT_THAT(locale.StringTable(),
                ElementsAre(Pair("A", "b,c"), Pair("HELLO", "Say \"hi\"\nnow"), Pair("É", "\u00E9")));
    EXPECT_THAT(locale.AssetTable(), ElementsAre(Pair("K", "first")));
    EXPECT_THAT(Logged(), ElementsAre("String Table: blank key on line 4 : ',lost'\n in file t.csv",
                                      "Non-empty CSV line found missing ','", "Failed to add key 'A', already exists ",
                                      "Failed to add asset key 'K', already exists"));
    EXPECT_EQ(TakeErrors().size(), 3u);
}

TEST_F(GameLocaleTest, TheGameComesWithEnglish) {
    Manager::WorkAroundInitialization();
    Frames();
    EXPECT_EQ(Manager::SupportedLanguages().at("English (United States)"), English);
}

class LocalizationTest : public EngineTest {
protected:
    LocalizationTest() {
        const Files::Path own = options.cacheFolder / "assets";
        Files::Write(own / "data/en.csv", "PLAY,Play\nPOINTS,{{{0}}} of {1:D2}");
        Files::Write(own / "data/de.csv", "PLAY,Spielen");
        Files::Write(own / "data/cultures.json",
                     R"({"de-DE":{"decimalSeparator":",","groupSeparator":".","shortDate":"dd.MM.yyyy"}})");
        Files::Write(own / "data/localization.json",
                     R"({"pseudolocLevel":"PSEUDOLOC_ALL","pseudolocSprite":"bug","locales":[
            {"language":"English","stringTable":"en.csv","assetTable":[{"key":"LOGO","asset":"splash_heart"}]},
            {"language":"German","cultureCode":"de-DE","stringTable":"de.csv"}]})");
        // The sprites still come from the real art folder, through a link; the engine then has to
        // restart to take up the changed path.
        std::filesystem::create_directory_symlink(options.assetsFolder / "art", own / "art");
        options.assetsFolder = own;
        Restart();
    }

    void Start(const char* deviceLocale = "en-US") {
        // Has to precede the initialisation, which may choose the language from it.
        System::SetLocale(deviceLocale);
        Manager::WorkAroundInitialization();
        Frames();
    }
};

TEST_F(LocalizationTest, TheDevicesLanguageIsChosenOnceAndAMissingOneFallsBack) {
    EXPECT_EQ(Manager::GetLocalizedString("play"), "[PLAY]");
    Start("de-AT");
    EXPECT_EQ(Manager::GetLocalizedString("play"), "Spielen");
    EXPECT_EQ(LocalizationExtensionMethods::ToStringLoc(1234.5, "N2"), "1.234,50");
    EXPECT_EQ(LocalizationExtensionMethods::ToStringLoc(Clock::LocalNow(), "d"), "15.01.2025");
    Restart();
    Start("en-US");
    // The German chosen at the first start outlives the restart and beats the new device locale.
    EXPECT_EQ(Manager::Language(), German);

    int changes = 0;
    Manager::OnLocaleChanged->Add(this, [&] { ++changes; });
    // Choosing French twice counts as one change. It has no locale, so texts fall back to English
    // while the preference stays French.
    for (const SystemLanguage language : {French, French}) Manager::SetLanguage(language);
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(Manager::isMissingCurrentLanguage());
    EXPECT_EQ(LocalUserSettings::PreferredLanguage(), French);
    EXPECT_EQ(Manager::GetLocalizedString("play"), "Play");
}

// In the template, doubled braces stand for literal ones and D2 pads to two digits, hence {3} of
// 07. A missing argument gives UNEXPECTED and a logged error instead of an exception.
TEST_F(LocalizationTest, ArgumentsMustFitTheText) {
    Start();
    EXPECT_EQ(Manager::GetLocalizedString("points", 3, 7), "{3} of 07");
    EXPECT_EQ(Manager::GetLocalizedString("points", 3), "UNEXPECTED");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Exception processing key 'points': ")));
}

TEST_F(LocalizationTest, EachLevelReplacesMore) {
    Preferences::SetInt("IsTestFlightBuildOverride", 1);
    Start();
    EXPECT_EQ(Manager::PseudolocLevel(), PSEUDOLOC_ALL);
    EXPECT_EQ(Manager::GetLocalizedAsset("logo").Name(), "bug");
    for (const auto& [level, expected] : {std::pair{PSEUDOLOC_OFF, "---"},
                                          {PSEUDOLOC_MISSING_LANGUAGES, "x--"},
                                          {PSEUDOLOC_MISSING_WORDS, "xx-"},
                                          {PSEUDOLOC_ALL, "xxx"}}) {
        Manager::SetPseudolocLevel(level);
        std::string replaced;
        // The probes are a language without a locale, an absent key and a present one. Each level
        // marks one more of them, so PSEUDOLOC_MISSING_WORDS gives xx-.
        for (const auto& [language, key] : {std::pair{French, "play"}, {English, "absent"}, {English, "play"}}) {
            Manager::SetLanguage(language);
            replaced += Manager::GetLocalizedString(key).starts_with("[[¿¡") ? 'x' : '-';
        }
        EXPECT_EQ(replaced, expected);
    }
}

TEST_F(LocalizationTest, LookAlikesChangeEveryLetterAndNothingElse) {
    std::set<std::string> seen;
    // Each call picks at random, so it takes many draws to see all eight forms of the one letter.
    for (int i = 0; i < 200; ++i) seen.insert(Pseudolocalizer::PseudolocalizeString("e 1"));
    EXPECT_EQ(seen.size(), 8u);  // six marks, two ligatures
    EXPECT_TRUE(seen.contains("[[¿¡\u00E9 1¡¿]]") && seen.contains("[[¿¡œ 1¡¿]]"));
}

TEST_F(LocalizationTest, LabelsAndImagesFollowTheLocaleWhileActive) {
    Start();
    Label& label = Spawn<Label>();
    label.SetText("play");
    auto& text = label.Object().Add<LocalizedText>();
    Image& image = Spawn<Image>("bug");
    image.Object().Add<LocalizedImage>("logo");
    EXPECT_EQ(label.Text(), "Play");

    Manager::SetLanguage(German);
    EXPECT_EQ(label.Text(), "Spielen");
    // German has no asset table, so the English logo is used.
    EXPECT_EQ(image.sprite.Name(), "splash_heart");
    label.Object().SetActive(false);
    Manager::SetLanguage(English);
    // An inactive label misses the change and catches up when it is activated.
    EXPECT_EQ(label.Text(), "Spielen");
    label.Object().SetActive(true);
    EXPECT_EQ(label.Text(), "Play");
    text.SetKey("foo");
    EXPECT_EQ(label.Text(), "[FOO]");
}

}  // namespace
