#include "support/engine_test.h"

namespace {

NAMED_ENUM(Bloom, Rose, Tulip = 5, Clover);

struct Bed {
    NESTED_NAMED_ENUM(Soil, Sand = -1, Clay);
};

TEST(Format, FillsPlacesInTheirStyles) {
    const std::pair<std::string, std::string> cases[] = {
        {Format("{1}, {0}, {1}", "a", 2), "2, a, 2"},
        {Format("{0:D2}:{1:00} {2:D2}", 5, 7, -3), "05:07 -03"},
        {Format("{0} {1:F1} {2:0.00}", 0.1f, 2.25, -0.001), "0.1 2.3 0.00"},
        {Format("{0} {1} {2}", 100000.0f, 0.0001, 1e30), "100000 0.0001 1e+30"},
        {Format("{0:N0} {1:X2}", 1234567, 10), "1,234,567 0A"},
        {Format("{0} {1}", true, Bloom::Clover), "True Clover"},
        {Format("{{{0}}} {1} {x} {", 1), "{1} {1} {x} {"},
    };
    for (const auto& [got, wanted] : cases) EXPECT_EQ(got, wanted);
}

TEST(NamedEnums, GoToTextAndBack) {
    EXPECT_EQ(ParseEnum<Bloom>("Clover"), Bloom{6});
    EXPECT_EQ(ParseEnum<Bloom>("Weed"), std::nullopt);
    EXPECT_EQ(EnumName(Bloom{3}), "3");
    EXPECT_EQ(EnumName(Bed::Soil{0}), "Clay");
}

}  // namespace
