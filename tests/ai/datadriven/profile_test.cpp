/*
 * Checks the profile-driven player from the bottom up: reading values from a move's context,
 * weighing a tree of conditions, drawing among weighted choices, finding the playable cards, and
 * finally the decisions of the competent profile. A turn is first turned into a context of named
 * values, which the fetcher reads for the weight trees, and the weights feed the draw. The
 * registry tests cover how profiles are loaded, merged, sorted and looked up by name. Because
 * choices are drawn at random, the behaviour tests repeat their turns.
 */
#include "ai/datadriven/ai_profile_data_container.h"
#include "ai/datadriven/data_driven_player.h"
#include "ai/datadriven/scene_context_value_fetcher.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "engine/system/json.h"
#include "game/rules/card_data.h"
#include "game/rules/deck.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// "2C 10H QS"
PlayingCards Cards(std::string_view ids) {
    std::vector<const CardData*> cards;
    for (const std::string_view id : Split(ids, ' '))
        if (!id.empty()) cards.push_back(&CardCatalog::Card(id));
    return DataModelExtensions::ConvertDataModel(CardFactory::CreateCards(cards));
}

using ProfileRules = EngineTest;

TEST_F(ProfileRules, CardsKeepTheirIdsAndHaveShortTexts) {
    for (const CardData& card : CardCatalog::Cards()) EXPECT_EQ(Cards(card.ID())[0].ConvertToCardId(), card.ID());
    EXPECT_EQ(LoggingExtensions::ToSmallString(Cards("QS 10H AD")), "(S12)(H10)(D14)");
    EXPECT_EQ(Cards("QS")[0].ToString(), "(Sq)");
}

TEST_F(ProfileRules, KeysAndMeasures) {
    // Total and fifteens count a king as 10, so 3D 4D 4H 5S KS gives 3 + 4 + 4 + 5 + 10 = 26 and
    // one fifteen, 5 and K. Distance uses ranks instead: 13 - 3 = 10. The pair of fours makes the
    // run 3 4 5 count twice, so RunScore is 6.
    const MoveContext context{{"Card", Cards("JC")[0]},
                              {"TopTrick", Cards("9C")[0]},
                              {"HandCards", Cards("3D 4D 4H 5S KS")},
                              {"XHand", Cards("JD 10S QS QD")},
                              {"DiscardCards", Cards("2D JH JS")},
                              {"PegPile", Cards("5D 10D QH")},
                              {"Trick", Cards("9C 2H")},
                              {"PegTotal", 2.f},
                              {"ClubS", 20},
                              {"HeartsBroken", true},
                              {"HeartsValue", 2.5f}};
    // For JC, Half drops the fraction of 11 / 2, SuitStrength reads ClubS from the context, and
    // TopTrickFarUp is the lead over 9C, 11 - 9 = 2. An unknown measure falls back to the plain
    // value. StarterCard and MoonRun, which the context lacks, read as 0.
    const std::tuple<const char*, const char*, float> cases[] = {
        {"Card", "", 11},
        {"Card", "Club", 1},
        {"Card", "Heart", 0},
        {"Card", "Half", 5},
        {"Card", "Dovrane", 10},
        {"Card", "SuitStrength", 20},
        {"Card", "TrickMatch", 1},
        {"Card", "TopTrickFarUp", 2},
        {"Card", "TopTrickCloseUp", 8},
        {"Card", "TopTrickFarDown", 0},
        {"Card", "TopTrickCloseDown", 0},
        {"Card", "Nonsense", 11},
        {"StarterCard", "", 0},
        {"HandCards", "", 5},
        {"HandCards", "Total", 26},
        {"HandCards", "Distance", 10},
        {"HandCards", "10", 1},
        {"HandCards", "SameRankScore", 2},
        {"HandCards", "RunScore", 6},
        {"HandCards", "FifteensCount", 1},
        {"HandCards", "Nonsense", 5},
        {"DiscardCards", "SameRankCard", 2},
        {"DiscardCards", "PegRankScore", 6},
        {"DiscardCards", "PegSpecialScore", 1},
        {"XHand", "PegRun", 4},
        {"XHand", "PegSpecialRunCount", 0},
        {"PegPile", "PegRun", 3},
        {"PegCurrent", "Half", 1},
        {"PegTotal", "", 12},
        {"PegDistance", "", 1},
        {"Trick", "Total", 11},
        {"TopTrick", "", 1},
        {"HeartsBroken", "", 1},
        {"HeartsValue", "Half", 2.5f},
        {"MoonRun", "", 0},
    };
    const SceneContextValueFetcher fetcher;
    for (const auto& [key, measure, value] : cases)
        EXPECT_EQ(fetcher.FetchValue(key, context, measure), value) << key << " " << measure;

    // JH outranks 9C but is of another suit, so there is no lead to measure.
    EXPECT_EQ(fetcher.FetchValue("Card", {{"Card", Cards("JH")[0]}, {"TopTrick", Cards("9C")[0]}}, "TopTrickFarUp"), 0);
    // A number under a key that should hold a card is an error and does not read as 0.
    EXPECT_ANY_THROW(fetcher.FetchValue("Card", {{"Card", 5}}, ""));
}

TEST_F(ProfileRules, WeightTrees) {
    // x is 4.5 but is compared as the whole number 4. So yes passes, and NotEqual 4 and
    // GreaterThan 4 both fail below.
    const std::string yes = R"({"contextKey": "x", "comparison": 4})", no = R"({"contextKey": "x", "comparison": 5})";
    // This flag belongs to the weight node. A nested condition has its own, passOnAnyChild, and
    // without it needs all its children to pass.
    const auto guarded = [](const std::string& conditions, bool any = false) {
        return Format(R"("passOnAnyCondition": {0}, "conditions": [{1}])", int{any}, conditions);
    };
    // The operation joins the value with x, and the children's sum of 1 is added afterwards:
    // Multiply gives 9 * 4.5 + 1 = 41.5 and Divide gives 9 / 4.5 + 1 = 3. AddMultiplyChildren
    // applies x to the children instead: 9 + 1 * 4.5 = 13.5. An unknown operation drops the value
    // and leaves the children's 1.
    const auto reading = [](const char* operation) {
        return Format(R"("valueContextKey": "x", "valueContextOperation": "{0}")", operation);
    };
    // A failed condition silences the node together with its children, so the result is 0 and not
    // their 1.
    const auto compared = [&](const char* type, int with) {
        return guarded(Format(R"({{"contextKey": "x", "comparisonType": "{0}", "comparison": {1}}})", type, with));
    };
    // The value is 9, the children weigh 1 and x is 4.5.
    const std::pair<std::string, float> cases[] = {
        {reading(""), 10},
        {reading("Multiply"), 41.5f},
        {reading("AddMultiplyChildren"), 13.5f},
        {reading("Add"), 14.5f},
        {reading("Difference"), 5.5f},
        {reading("Divide"), 3},
        {reading("Nonsense"), 1},
        {compared("NotEqual", 4), 0},
        {compared("LessThan", 4), 0},
        {compared("LessThanOrEqual", 4), 10},
        {compared("GreaterThan", 4), 0},
        {compared("GreaterThanOrEqual", 4), 10},
        {compared("Nonsense", 0), 10},
        {guarded("", true), 10},
        {guarded(yes + "," + no + "," + yes), 0},
        {guarded(no + "," + yes + "," + no, true), 10},
        {guarded(no + ", {}", true), 0},
        {guarded(R"({"conditions": [)" + no + "," + yes + "]}"), 0},
        {guarded(R"({"passOnAnyChild": true, "conditions": [)" + no + "," + yes + "]}"), 10},
    };
    const DataDrivenProcessor processor(std::make_unique<SceneContextValueFetcher>());
    for (const auto& [members, weight] : cases) {
        const Json node = Json::Parse(R"({"value": 9, "weights": [{"value": 3}, {"value": -2}], )" + members + "}");
        EXPECT_EQ(processor.CalculateWeight(node.As<DataWeight>(), {{"x", 4.5f}}), weight) << members;
    }
}

TEST_F(ProfileRules, TheDrawGoesByWeightAmongThoseNearTheBest) {
    RandomSource random(1);
    const auto draw = [&](std::vector<float> weights, float threshold) {
        std::vector<WeightedChoice> choices;
        // The size is read before the element is added, so each choice carries its own index.
        for (const float weight : weights) choices.emplace_back(weight, std::vector{static_cast<int>(choices.size())});
        return DataDrivenProcessor::Choose(choices, random, threshold).choices[0];
    };
    std::array<int, 3> drawn{};
    // The threshold keeps weights from 0.5 * 10 = 5 up, which rules out the 4. The 10 then has 10
    // / 16 of 1600 draws, 1000 on average, and the margin of 60 is about three standard
    // deviations.
    for (int i = 0; i < 1600; ++i) ++drawn[draw({10, 4, 6}, 0.5f)];
    EXPECT_NEAR(drawn[0], 1000, 60);
    EXPECT_EQ(drawn[1], 0);

    // With no weight above zero the first choice is taken, even though -5 is the lowest.
    EXPECT_EQ(draw({-5, 0, -1}, 1), 0);
    EXPECT_EQ(draw({3e38f, 3e38f}, 0), 1) << "the total is beyond every choice";
    EXPECT_ANY_THROW(draw({}, 0));
    EXPECT_ANY_THROW(draw({1}, 2));
    EXPECT_ANY_THROW(draw({NAN}, 0));
}

TEST_F(ProfileRules, PlayableCards) {
    // A hand that leads with 2C in it has to play it. 2C at the head of a trick marks the first
    // trick, where hearts and QS are held back unless there is nothing else; on 3C the same hand
    // may throw anything. Unbroken hearts may be led only from a hand without other suits.
    const std::tuple<const char*, const char*, bool, const char*> cases[] = {
        {"5D 2C", "", true, "2C"},          {"5D 2H QS", "", false, "5D QS"},      {"5D 2H", "", true, "5D 2H"},
        {"2H 3H", "", false, "2H 3H"},      {"5D 2H 6D", "9D", false, "5D 6D"},    {"5D 2H QS", "2C", false, "5D"},
        {"2H QS", "2C 3C", false, "2H QS"}, {"5D 2H QS", "3C", false, "5D 2H QS"},
    };
    for (const auto& [hand, trick, broken, playable] : cases)
        EXPECT_EQ(DataDrivenPlayer::GetPlayableCards(Cards(hand), Cards(trick), broken), Cards(playable)) << hand;
}

TEST_F(ProfileRules, WhatAProfileIsToldOfATurn) {
    DataDrivenPlayer player(AIProfileDataContainer::GetData("competent"));
    const auto read = [&](std::vector<int> scores, std::initializer_list<const char*> keys) {
        // ChoosePlay fills the context that is read below, so it has to come first.
        player.ChoosePlay({Cards("2D KD 5H"), Cards("7C AS 9C"), {false, true}, true, std::move(scores), 1}, 3);
        std::vector<float> values;
        for (const char* key : keys) values.push_back(SceneContextValueFetcher().FetchValue(key, player.Context(), ""));
        return values;
    };
    const auto moon = {"MoonRun", "IsMoonRunning", "IsMoonRunHuman"};
    EXPECT_THAT(read({0, 13, 0, 0}, moon), ElementsAre(1, 1, 1));
    EXPECT_THAT(read({0, 0, 12, 0}, moon), ElementsAre(12, 0, 0));
    EXPECT_THAT(read({0, 5, 3, 0}, moon), ElementsAre(0, 0, 1));
    // 2D and KD are two diamonds with ranks adding up to 2 + 13 = 15, and 5H brings the hand to
    // 20.
    EXPECT_THAT(read({0, 0, 0, 0}, {"DiamondC", "DiamondS", "ClubC", "HandStrength", "Difficulty", "IsMoonRunHuman"}),
                ElementsAre(2, 15, 0, 20, 3, 0));
    // AS is higher but off suit, so 9C is the card to beat.
    EXPECT_EQ(std::any_cast<PlayingCard>(player.Context().at("TopTrick")), Cards("9C")[0]);
}

using ProfileRegistry = EngineTest;

TEST_F(ProfileRegistry, TheTitleDataIsMergedOnlyWhenANameIsMissing) {
    PlayFabManager::TitleData().aiDataRoot =
        Json::Parse(R"({"profileByName": {"remote": {"sortPriority": 1}, "competent": {"sortPriority": 3}}})")
            .As<std::shared_ptr<DataAIRoot>>();
    // The order of the lookups matters. competent is already loaded, so the title data stays
    // unread; asking for remote merges it, and its competent then replaces the loaded one. Names
    // are case-sensitive.
    EXPECT_EQ(AIProfileDataContainer::GetData("competent")->sortPriority, 0);
    EXPECT_TRUE(AIProfileDataContainer::GetData("remote"));
    EXPECT_EQ(AIProfileDataContainer::GetData("competent")->sortPriority, 3);
    EXPECT_FALSE(AIProfileDataContainer::GetData("Remote"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("asked for [Remote] but it didn't exist!")));

    // The text opens with a UTF-8 byte order mark, which must not reach the JSON parser.
    AIProfileDataContainer::AddProfileFromStream(
        "\xEF\xBB\xBF"
        R"({"profileByName": {"marked": {"sortPriority": 2}}})");
    std::vector<std::string> names;
    // A newly made container lists the profiles added through the static calls, so containers
    // share them. The lowest priority number comes first.
    for (const NamedData& named : AIProfileDataContainer().GetAllSorted()) names.push_back(named.name);
    EXPECT_THAT(names, ElementsAre("remote", "marked", "competent"));
}

TEST_F(ProfileRegistry, AMissingFileIsPassedOver) {
    AIProfileDataContainer container({"AIProfiles/Missing.json", "AIProfiles/Competent.json"});
    container.Load();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Some Error when geting file: AIProfiles/Missing.json")));
    EXPECT_TRUE(container.FromName("competent"));
}

TEST_F(ProfileRegistry, TheStricterLoadEndsAtAMissingFile) {
    // Unlike Load, which logs a missing file and goes on, this call throws. Competent.json was
    // registered before that and stays so.
    EXPECT_ANY_THROW(AIProfileDataContainer::LoadFilesIOS({"AIProfiles/Competent.json", "AIProfiles/Missing.json"}));
    EXPECT_TRUE(AIProfileDataContainer().FromName("competent"));
}

// What a person at the table would hold against a computer player.
class CompetentProfile : public EngineTest {
protected:
    struct Case {
        const char *hand, *trick, *card;
        std::vector<int> roundScores = {0, 0, 0, 0};  // it sits at seat 1
    };

    void Expect(std::initializer_list<Case> cases, std::initializer_list<int> difficulties) {
        for (const Case& c : cases) {
            // Hearts count as broken here as soon as a seat has points in the round.
            const bool broken = std::ranges::max(c.roundScores) > 0;
            const DataDrivenPlayer::Turn turn{Cards(c.hand), Cards(c.trick), {}, broken, c.roundScores, 1};
            // One right answer could be luck, so each turn is asked ten times at each difficulty.
            // ASSERT_EQ leaves Expect at the first wrong card, skipping its remaining cases.
            for (const int difficulty : difficulties)
                for (int attempt = 0; attempt < 10; ++attempt)
                    ASSERT_EQ(player.ChoosePlay(turn, difficulty), c.card) << c.hand << " on " << c.trick;
        }
    }

    DataDrivenPlayer player{AIProfileDataContainer::GetData("competent")};
};

TEST_F(CompetentProfile, HandlesTheQueenAtEveryDifficulty) {
    // QS is thrown where she cannot take the trick, on a club lead that the hand cannot follow or
    // under KS. Where she would win, as on 5S 6S 7S, 9S goes in her place.
    Expect({{"QS AH AD 2S", "5C", "QS"},
            {"QS JS 2S", "5S KS", "QS"},
            {"QS 9S", "5S 6S 7S", "9S"},
            {"AS KS 2S", "5S QS 7S", "2S"},
            {"3D AD 2H 3H 4H 2C 3C 4C 2S 3S", "9D QS 7D", "3D"},
            {"3D AD 2H 3H 4H 2C 3C 4C 2S 3S", "KD QS 7D", "3D"},
            {"QS AD", "", "AD"}},
           {0, 1, 6, 12, 99});
}

TEST_F(CompetentProfile, AnEasySeatErrsButNotAbsurdly) {
    // 8H is the highest heart in the hand that still stays under 9H, so it is shed without taking
    // the points.
    Expect({{"8H KH 5D 6D", "9H 3H", "8H", {1, 0, 2, 0}},
            {"AS 3S 5D 6D 7D 2H 3H 4H", "5S", "3S"},
            {"KH 2D 3D 2S", "5C", "KH", {1, 0, 2, 0}},
            {"AS 3S 4H", "", "3S"}},
           {1, 6});

    // One pass shows just part of the range. Over 50 passes the union has to be exactly these five
    // cards, so a low card passed even once fails the test, and so does a listed card that is
    // never passed.
    std::set<std::string> passed;
    for (int attempt = 0; attempt < 50; ++attempt)
        for (const std::string& id : player.ChoosePass(Cards("3C 5C KC 2D 4D 10D AD 3H JH AH 2S 4S 6S"), 1))
            passed.insert(id);
    EXPECT_THAT(passed, testing::UnorderedElementsAre("KC", "10D", "AD", "JH", "AH"));
}

TEST_F(CompetentProfile, DucksShedsAndWatchesForTheMoon) {
    // Some cases differ in a single thing. AS is shed as the last card on 5S 6S 7S, a trick
    // without points, but held back on 5S alone, when QS can still fall. On KH 3H 4H the hand
    // ducks with 2H while two seats have points, but takes the trick with AH once seat 0 alone has
    // 21, because that breaks up a moon.
    Expect({{"2H 8H KH 5D", "9H 3H", "8H", {1, 0, 2, 0}},
            {"3H AH 2D 3D 4D 5D 2C 3C 2S 3S", "9H 8H 7H", "3H", {1, 0, 2, 0}},
            {"3D 9D AD 5C 6C", "10D", "9D", {1, 0, 2, 0}},
            {"AS 3S 5D 6D 7D 2H 3H 4H", "5S 6S 7S", "AS"},
            {"AS 3S 5D 6D 7D 2H 3H 4H", "5S", "3S"},
            {"3C AC 2D 3D 4D 5D 6D 2H 3H 4H 2S 3S 4S", "2C 5C", "AC"},
            {"KH 3H 2D 3D 2S", "5C", "KH", {1, 0, 2, 0}},
            {"2D KD 9C AC", "", "2D", {1, 0, 2, 0}},
            {"2H AH 5D 6D", "KH 3H 4H", "2H", {9, 0, 1, 0}},
            {"2H AH 5D 6D", "KH 3H 4H", "AH", {21, 0, 0, 0}},
            {"3D KD 5C 6C 7C 2S 3S 4H", "AD", "KD", {1, 0, 2, 0}},
            {"3D KD 5C 6C 7C 2S 3S 4H", "AD", "3D", {1, 0, 0, 0}},
            {"2H 9H QH 5D 6D 2S 3S 4S", "KH", "9H", {1, 0, 0, 0}},
            {"4H 5H 6H KD 5D 2S 3S 4S", "5C", "KD", {1, 0, 2, 0}},
            {"4H 5H 6H KD 5D 2S 3S 4S", "5C", "6H", {1, 0, 0, 0}}},
           {12});
    EXPECT_THAT(player.ChoosePass(Cards("QS AS 2S AH 3H 4H 3D 4D 5D 6D 3C 4C 5C"), 12),
                testing::UnorderedElementsAre("QS", "AS", "AH"));
}

}  // namespace
