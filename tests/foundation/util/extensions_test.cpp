/*
 * Checks small helpers for events, enums, loosely typed data, lists, texts, nested exceptions and
 * tab-separated tables, mostly at their edges: empty, unreadable or oversized input. The tests do
 * not build on each other; where a helper reports a failure by logging it, the engine fixture's
 * error list is counted.
 */
#include "foundation/util/extensions.h"

#include "foundation/util/colored_text.h"
#include "foundation/util/tsv_parser.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using ExtensionsTest = EngineTest;

// The values are bits, so that "Quick, Full" reads as 2 | 1 = 3, which is Both.
NAMED_ENUM(Mode, Unset = -1, Quick = 2, Full = 1, Both = 3);

TEST_F(ExtensionsTest, SafeInvokeLogsAFailureAndGoesOn) {
    int sum = 0;
    const std::function<void(int)> add = [&](int n) { sum += n; }, fail = [](int) { throw std::runtime_error("no"); };
    Event<int> event;
    for (const auto& handler : {add, fail, add}) event.Add(this, handler);
    // The failing handler in the middle is logged and the next one still runs: 2 + 2 = 4. The
    // direct call of fail logs the second error, and an empty callback does nothing.
    EventExtensions::SafeInvoke(event, 2);
    EventExtensions::SafeInvoke(fail, 2);
    EventExtensions::SafeInvoke(Callback());
    EXPECT_EQ(sum, 4);
    EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(ExtensionsTest, EnumsAreReadByNameNumberOrList) {
    EXPECT_THAT(EnumTool::ConvertStringArray<Mode>({"Quick", "1", "Quick, Full"}),
                ElementsAre(Mode::Quick, Mode::Full, Mode::Both));
    // Sorted by unsigned value, which puts -1 last.
    EXPECT_THAT(EnumTool::GetEnumNames<Mode>(), ElementsAre("Full", "Quick", "Both", "Unset"));
    // 4294967297 is 2^32 + 1 and would turn into 1, the value of Full, if it were cut to 32 bits.
    for (const char* text : {"quick", "", "Quick,", "4294967297"}) {
        Mode mode = Mode::Full;
        EXPECT_FALSE(SorvendHearts::Enums::TryParse(text, Mode::Unset, mode)) << text;
        EXPECT_EQ(mode, Mode::Unset);
        EXPECT_THROW(SorvendHearts::Enums::Parse<Mode>(text), std::invalid_argument);
    }
}

TEST_F(ExtensionsTest, TryGetAsConvertsOrSaysWhyNot) {
    const std::map<std::string, std::any> values{
        {"text", std::string("12")}, {"half", 2.5f}, {"word", std::string("abc")}, {"huge", 1e12}, {"count", 3}};
    const auto asInt = [&](const char* key) -> std::string {
        try {
            // Starts at something other than 0, to show that an absent key resets it.
            int value = 9;
            const bool found = DataExtensions::TryGetAs(values, key, value);
            return Format("{0} {1}", found, value);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
    };
    EXPECT_EQ(asInt("count"), "True 3");
    EXPECT_EQ(asInt("text"), "True 12");
    EXPECT_EQ(asInt("half"), "True 2");
    EXPECT_EQ(asInt("absent"), "False 0");
    EXPECT_EQ(asInt("word"), "TryGetAs key [word] expected [int] got a [abc]");
    EXPECT_THAT(asInt("huge"), testing::StartsWith("TryGetAs key [huge]"));
    EXPECT_EQ(DataExtensions::Convert<float>(values.at("count")), 3.0f);
}

TEST_F(ExtensionsTest, ListsAndNumbersAtTheirEdges) {
    EXPECT_EQ(DoubleExtensions::FixNaN(NAN, 0), 0);
    EXPECT_EQ(DoubleExtensions::FixNaN(INFINITY, 0), INFINITY);
    EXPECT_EQ(ListExtensions::LastItem(std::vector<int>()), 0);
    EXPECT_THAT(ArrayExtensions::Concat<int>({1}, {2, 3}), ElementsAre(1, 2, 3));

    std::set<int> drawn;
    for (int i = 0; i < 50; ++i) drawn.insert(Helpers::GetRandomValueInArray(std::array{4, 5, 6}));
    EXPECT_THAT(drawn, ElementsAre(4, 5, 6));
}

TEST_F(ExtensionsTest, Texts) {
    EXPECT_EQ(StringExtensions::ToCamelCase("Game_Over_now"), "gameOvernow");
    EXPECT_EQ(StringExtensions::FirstCharToLowerCase(""), "");
    EXPECT_EQ(ColoredText("X", {1, 0, 0, 1}).Text(), "<color=#FF0000>X</color>");
}

TEST_F(ExtensionsTest, AnExceptionIsFollowedByItsCauses) {
    std::exception_ptr cause, outer;
    try {
        try {
            throw std::runtime_error("cause");
        } catch (...) {
            cause = std::current_exception();
            // Stores the exception being handled, so it must be called inside the catch block; the
            // list then runs from the outer one to its cause.
            std::throw_with_nested(std::runtime_error("outer"));
        }
    } catch (...) {
        outer = std::current_exception();
    }
    EXPECT_TRUE(ExceptionExtensions::InnerExceptionsAndSelf(outer) == std::vector({outer, cause}));
    EXPECT_TRUE(ExceptionExtensions::InnerExceptionsAndSelf(nullptr).empty());
}

TEST_F(ExtensionsTest, TableRowsEndAtCarriageReturnsAndAreTrimmed) {
    const std::vector<std::vector<std::string>> rows{{"one", "two"}, {"three", "", "four"}, {"a\nb"}, {""}};
    // A row ends at \r; the \n after it is trimmed away, while the one inside a\nb stays. Inner
    // empty cells are kept, a trailing tab adds none, and the end after the last \r gives a row
    // with one empty cell.
    EXPECT_EQ(TSVParser::Parse("one\ttwo\r\nthree\t\tfour\r\ta\nb\t\r"), rows);
}

}  // namespace
