/*
 * Checks the schemas that describe table files and the encoder that writes such files from text.
 * FindTableSchema leads from a file name to a table, and RowSchema from a table, or from one tag's
 * set of rows, to the row type. EncodeTable turns text format into bytes, which are compared one
 * by one, or fails with an error that is checked instead.
 */
#include "config/schemas/table_schema.h"

#include <filesystem>

#include <gmock/gmock.h>

#include "platform/base/errors.h"
#include "rawdata/MiscConf.pb.h"
#include "tests/support/paths.h"

namespace gen::conf {
namespace {

using namespace std::string_literals;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(TableSchema, MiscHasItsKnownEncoding) {
  rawdata::Misc row;
  row.set_boosterbombunlocklevel(5);
  row.set_activityreward(true);
  auto* first = row.add_bmmtokenreward();
  first->add_value(1);
  first->add_value(2);
  row.add_bmmtokenreward();
  // The tag a8 12 is 0x28 + (0x12 << 7) = 2344, so field 293 as a varint, and b2 25 is field 598
  // with a length. The empty second message still takes a tag and a zero length, and that zero
  // byte is why the literal needs its s suffix.
  EXPECT_EQ(row.SerializeAsString(), "\x08\x05\xa8\x12\x01\xb2\x25\x04\x0a\x02\x01\x02\xb2\x25\x00"s);
}

TEST(TableSchema, EveryTableIsLinkedAndHasTheShapeThatTheStoreReads) {
  int tables = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(Testing::SourcePath("src/config/schemas"))) {
    if (!entry.path().string().ends_with("Conf.proto")) continue;
    const std::string file_name = entry.path().stem();
    SCOPED_TRACE(file_name);
    const auto* table = FindTableSchema(file_name);
    ASSERT_NE(table, nullptr);
    const std::string row = RowSchema(*table).name();
    EXPECT_EQ(row + "Conf", file_name);

    const auto* foundation = table->FindFieldByNumber(1);
    const std::string rows = row + (foundation->is_map() ? "Map" : "Slice");
    EXPECT_EQ(foundation->name(), rows);
    for (const auto& [number, suffix] : {std::pair{2, "AB"}, {3, "ABPatch"}}) {
      const auto* sets = table->FindFieldByNumber(number);
      EXPECT_EQ(sets->name(), rows + suffix);
      // Compares addresses, so the tagged sets must use the very row type of the foundation and
      // not a look-alike.
      EXPECT_EQ(&RowSchema(*sets->message_type()->map_value()->message_type()), &RowSchema(*table));
    }
    ++tables;
  }
  // Keeps the walk from passing when it finds too few files; adding or removing a table changes
  // this number.
  EXPECT_EQ(tables, 152);
}

TEST(TableSchema, VariantsOfATableKeepTheirOwnNumbers) {
  const struct {
    const char* file_name;
    const char* column;
    int number;
  } cases[] = {{"AlbumConf", "TopPic", 13},
               {"AlbumBConf", "TopPic", 2},
               {"AreaConf", "reward", 8},
               {"AreaBConf", "reward", 9},
               {"DiscoPassConf", "theme", 13},
               {"DiscoPassBConf", "theme", 10},
               {"TaskConf", "unlock_next_area", 6},
               {"TaskCConf", "unlock_next_area", 5},
               {"TreasureHuntBoardConf", "width", 6},
               {"TreasureHuntBoardDConf", "width", 8}};
  for (const auto& [file_name, column, number] : cases) {
    EXPECT_EQ(RowSchema(*FindTableSchema(file_name)).FindFieldByName(column)->number(), number) << file_name;
  }
}

TEST(EncodeTable, WritesRowsInTheOrderOfTheText) {
  // The keys stay 30, 5, 12 as written, neither sorted nor left to the unspecified order of a
  // protobuf map.
  EXPECT_EQ(EncodeTable("LayerConf", R"(
    LayerMap { key: 30 value { id: 30 name: "a" } }
    LayerMap { key: 5 value { } }
    LayerMap { key: 12 value { id: 12 } })"),
            "\x0a\x09\x08\x1e\x12\x05\x08\x1e\x12\x01\x61"
            "\x0a\x04\x08\x05\x12\x00"
            "\x0a\x06\x08\x0c\x12\x02\x08\x0c"s);
  EXPECT_EQ(EncodeTable("LevelHardConf", "LevelHardMap { key: 1 value { type: super } }"),
            "\x0a\x06\x08\x01\x12\x02\x10\x02");
}

TEST(EncodeTable, SaysWhatIsWrongAndWhere) {
  EXPECT_THAT([] { EncodeTable("LayerConf", "LayerMap { key: 1\n  value { colour: 1 } }"); },
              ThrowsMessage<Engine::FormatError>(testing::AllOf(HasSubstr("LayerConf:2:"), HasSubstr("colour"))));
  EXPECT_THROW(EncodeTable("LayerConf", R"(LayerMap { value { name: "\xff" } })"), Engine::FormatError);
  EXPECT_THROW(EncodeTable("NoSuchConf", ""), Engine::ArgumentError);
  EXPECT_THROW(EncodeTable("BigMapMergePathConf", ""), Engine::ArgumentError);
}

}  // namespace
}  // namespace gen::conf
