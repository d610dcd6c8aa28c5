#include "engine/system/json.h"

#include <array>
#include <map>
#include <set>

#include "engine/system/unicode.h"
#include "support/engine_test.h"

using namespace std::chrono_literals;

namespace {

NAMED_ENUM(Medal, Bronze, Silver, Gold = 7);

struct Prize {
    std::string item;
    int count = 1;
    JSON_FIELDS(item, count)
};

struct Shelf {
    std::vector<Prize> prizes;
    std::map<Medal, float> odds;
    OrderedMap<int, std::set<std::string>> tags;
    std::optional<UtcTime> until;
    std::array<std::uint8_t, 2> pair{};
    Medal medal = Medal::Bronze;
    Vec3 place;
    Json extra;
    JSON_FIELDS(prizes, odds, tags, until, pair, medal, place, extra)
};

struct Ticket {
    std::string id = "a";
    std::optional<int> seat;
    int price = 0;
    Medal medal = Medal::Gold;

    void Describe(JsonFields& fields) {
        fields("Id", id, JsonFields::Required)("Seat", seat, JsonFields::OmitNull);
        fields("Price", price, JsonFields::OmitDefault)("Medal", medal, JsonFields::ByName);
    }
};

struct Shape {
    virtual ~Shape() = default;
    virtual void Describe(JsonFields& fields) = 0;
};

struct Circle : Shape {
    int radius = 0;
    void Describe(JsonFields& fields) override { fields("radius", radius); }
};
const JsonSubtype<Shape, Circle> circleType;

template <class T>
std::string FaultOf(std::string_view text) {
    try {
        Json::Parse(text).As<T>({.typeNames = true});
    } catch (const JsonError& error) {
        return error.what();
    }
    return "none";
}

TEST(JsonText, SurvivesParsingAndPrintingUnchanged) {
    for (const char* text :
         {R"({"z":1,"a":[true,null,-2.5,3.0,1e+30],"":{}})", R"("é\"\\\n\u0001")", "[]", "9223372036854775807"})
        EXPECT_EQ(Json::Parse(text).Dump(), text);
    EXPECT_EQ(Json::Parse(R"({"a":[1],"b":[]})").Dump(true), "{\n  \"a\": [\n    1\n  ],\n  \"b\": []\n}");
}

TEST(JsonText, IsAlwaysReadableAgain) {
    const Json odd = Json::List{"a\xFF", INFINITY, 0.017f};
    EXPECT_EQ(odd.Dump(), "[\"a\uFFFD\",\"Infinity\",0.017]");
    EXPECT_EQ(Json::Parse(odd.Dump())[1].As<float>(), INFINITY);
}

TEST(JsonText, MalformedOrBottomlessIsRefused) {
    for (const std::string& text : std::vector<std::string>{"", "{", "[1,]", "1 2", "1e999", std::string(100'000, '[')})
        EXPECT_FALSE(Json::TryParse(text)) << text.substr(0, 9);
}

TEST(JsonValue, CanBeAssignedItsOwnMember) {
    Json json = Json::Parse(R"({"a":{"b":[1]}})");
    EXPECT_TRUE(json["x"]["y"][3].IsNull());
    EXPECT_EQ(json["x"].Or(4), 4);
    json = json["a"];
    EXPECT_EQ(json["b"][0], 1.0);
}

TEST(JsonRecord, IsWrittenInOrderAndReadBack) {
    const Shelf shelf{{{"coin", 5}},
                      {{Medal::Gold, 0.1f}},
                      {{9, {"x"}}, {2, {}}},
                      std::chrono::sys_days(2024y / 2 / 29) + 61250ms,
                      {1, 2},
                      Medal::Gold,
                      {1, 2, 3},
                      "any"};
    const std::string text = R"({"prizes":[{"item":"coin","count":5}],"odds":{"Gold":0.1},"tags":{"9":["x"],"2":[]},)"
                             R"("until":"2024-02-29T00:01:01.250Z","pair":[1,2],"medal":7,)"
                             R"("place":{"x":1.0,"y":2.0,"z":3.0},"extra":"any"})";
    EXPECT_EQ(Json::From(shelf).Dump(), text);
    EXPECT_EQ(Json::From(Json::Parse(text).As<Shelf>()).Dump(), text);
    EXPECT_EQ(Json::From(Ticket{}).Dump(), R"({"Id":"a","Medal":"Gold"})");
    EXPECT_EQ(Json::From(Ticket{"b", 0, 3}).Dump(), R"({"Id":"b","Seat":0,"Price":3,"Medal":"Gold"})");
}

TEST(JsonRecord, ReadingForgivesWhatLosesNothing) {
    const char* text = R"({"PRIZES":{"$type":"Gone","$values":[{"item":12,"count":"3"},{"new":1}]},"medal":"silver",
                           "tags":null,"place":[4,5],"until":"2025-01-01T01:30:00+01:30"})";
    const auto shelf = Json::Parse(text).As<Shelf>();
    EXPECT_EQ(Json::From(shelf.prizes).Dump(), R"([{"item":"12","count":3},{"item":"","count":1}])");
    EXPECT_EQ(shelf.medal, Medal::Silver);
    EXPECT_EQ(shelf.place, (Vec3{4, 5, 0}));
    EXPECT_EQ(shelf.until, std::chrono::sys_days(2025y / 1 / 1));
    EXPECT_EQ(Json("#FF000000").As<Color>(), (Color{1, 0, 0, 0}));
}

TEST(JsonRecord, FaultsNameThePlaceAndTheExpectedForm) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"prizes":[{},{"count":1.5}]})", "prizes[1].count: expected a whole number, found 1.5"},
        {R"({"pair":[1,256]})", "pair[1]: expected a whole number from 0 to 255, found 256"},
        {R"({"pair":[1]})", "pair: expected a list of 2, found a list"},
        {R"({"odds":{"Tin":1}})", R"(odds.Tin: expected one of Bronze, Silver, Gold, found "Tin")"},
        {R"({"prizes":{"item":"x"}})", "prizes: Unknown token type: an object, expected a list"},
        {R"({"until":"2025-02-30"})", R"(until: expected a time like "2025-01-15T12:00:00Z", found "2025-02-30")"},
        {"3", "expected an object, found 3"},
    };
    for (const auto& [text, fault] : cases) EXPECT_EQ(FaultOf<Shelf>(text), fault);
    EXPECT_EQ(FaultOf<Ticket>("{}"), "Id: expected a value, found none");
}

TEST(JsonRecord, TypeNamesChooseAmongRegisteredSubtypesOnly) {
    const char* text = R"([{"$type":"Prize"},{"$type":"Art.Circle, Game","radius":2},null])";
    const auto shapes = Json::Parse(text).As<std::vector<std::unique_ptr<Shape>>>({.typeNames = true});
    EXPECT_EQ(Json::From(shapes, {.typeNames = true}).Dump(), R"([{"$type":"Circle","radius":2},null])");
    EXPECT_EQ(FaultOf<std::shared_ptr<Shape>>(R"({"$type":"Prize"})"), R"("Prize" is no known kind of Shape)");
}

TEST(UnicodeText, IsHandledByCodePoints) {
    EXPECT_EQ(Unicode::Length("aЖ漢🂡"), 4u);
    EXPECT_EQ(Unicode::Left("aЖ漢🂡", 3), "aЖ漢");
    EXPECT_EQ(Unicode::Trim("\u3000\t a b\u00A0\n"), "a b");
    EXPECT_EQ(Unicode::ToUpper("éжa1"), "ÉЖA1");
    EXPECT_EQ(Unicode::Normalize("e\u0301"), "\u00E9");
    EXPECT_EQ(Unicode::Decode("a\xE6\xBCz"), U"a\uFFFD\uFFFDz");
    EXPECT_EQ(Unicode::KindOf(U'漢'), CharacterKind::OtherLetter);
    EXPECT_EQ(Unicode::KindOf(U'٣'), CharacterKind::Digit);
}

}  // namespace
