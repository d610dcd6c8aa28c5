/*
 * Checks JSON with type names, log files and encryption. What is read back matches what was
 * written, while most faulty input gives an empty result and a logged error; a missing persistent
 * file throws instead.
 */
#include "foundation/util/json_logger.h"

#include "support/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using JsonLoggerTest = EngineTest;

struct Move {
    std::vector<int> cards;
    JSON_FIELDS(cards)
};

TEST_F(JsonLoggerTest, AnUnknownTypeCostsAListItsElementAndAnObjectEverything) {
    const char* gone = R"({"$type":"Gone","cards":[1]})";
    const std::string move = JsonLogger::GetJsonString(Move{{2}}, false, true);
    EXPECT_EQ(move, R"({"$type":"Move","cards":[2]})");
    // The Gone element is dropped without an error and the Move remains. With type names off, as
    // below, $type is ignored and the same text reads as a Move.
    const auto moves = JsonLogger::GetJsonObject<std::vector<Move>>(Format("[{0},{1}]", gone, move), true);
    EXPECT_EQ(ToJsonExtensions::ToJson(moves), R"([{"cards":[2]}])");
    EXPECT_TRUE(JsonLogger::GetJsonObject<Move>(gone, false));
    EXPECT_TRUE(TakeErrors().empty());

    EXPECT_FALSE(JsonLogger::GetJsonObject<Move>(gone, true));
    EXPECT_FALSE(JsonLogger::GetJsonObject<Move>(R"({"cards":5})", false));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Gone"), HasSubstr("Unknown token type: 5")));
}

TEST_F(JsonLoggerTest, FilesAreWrittenListedAndRead) {
    for (const char* name : {"save.txt", "old_save.txt.1", "other.txt"})
        JsonLogger::Write(name, Move{{7}}, true, true, DataType::PersistentData);
    // Finds names that contain the given one, hence old_save.txt.1 but not other.txt.
    EXPECT_THAT(JsonLogger::GetLogs("save.txt"), ElementsAre("old_save.txt.1", "save.txt"));
    EXPECT_THAT(JsonLogger::Read<Move>("save.txt", DataType::PersistentData, true).value().cards, ElementsAre(7));

    EXPECT_THROW(JsonLogger::Read("missing", DataType::PersistentData), std::runtime_error);
    EXPECT_EQ(JsonLogger::Read("missing", DataType::StreamingAsset), "");
    // save.txt is a file here, so nothing can be written below it; the failure is logged, not
    // thrown.
    JsonLogger::Write("save.txt/below", "{}", DataType::PersistentData);
    EXPECT_EQ(JsonLogger::GetFilePath("x", static_cast<DataType>(2)), "");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("doesn't exist in StreamingAssets"), HasSubstr("writing"),
                                          HasSubstr("File type not supported yet")));
}

TEST_F(JsonLoggerTest, OnlyThePasswordOpensAnEncryptedText) {
    const std::string sealed = JsonLogger::Encrypt("Dame ♠", "right");
    // The same text and password give a different result each time, so encrypted texts can't be
    // compared with each other.
    EXPECT_NE(JsonLogger::Encrypt("Dame ♠", "right"), sealed);
    EXPECT_EQ(JsonLogger::Decrypt(sealed, "right"), "Dame ♠");
    EXPECT_EQ(JsonLogger::Decrypt(sealed, "wrong"), "");
    EXPECT_EQ(JsonLogger::Decrypt("not Base64!", "right"), "");
    // Well-formed Base64, but just three bytes; like the two failures above, it gives an empty
    // text and one logged error.
    EXPECT_EQ(JsonLogger::Decrypt("AAAA", "right"), "");
    EXPECT_EQ(TakeErrors().size(), 3u);
}

}  // namespace
