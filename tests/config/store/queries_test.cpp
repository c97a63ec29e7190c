/*
 * Checks how a query picks its rows, and what it reports when there are none. A tag is first
 * resolved, to itself or through a fallback list, and the lookup by key, index or filter then runs
 * on the rows of the resolved tag. The tests of the fixture share one layer table whose tags have
 * distinct ids, so the ids show which set has answered. The last tests cover the whole catalogue
 * and the names of enumeration members.
 */
#include <algorithm>

#include "rawdata/EHard.pb.h"
#include "rawdata/LangConf.pb.h"
#include "rawdata/MiscConf.pb.h"
#include "tests/config/store/store_fixture.h"

namespace gen::conf::conf_loader {
namespace {

// Ids 1 to 3 stand for the foundation, 4 for B and 5 for E. Id 6 sits under a tag spelled like the
// foundation's name and must not turn up, since that name means the real foundation.
class Queries : public StoreFixture {
 protected:
  Queries() {
    Merge("LayerConf", Layers({3, 1, 2}) + Tagged("LayerMapAB", "B", Layers({4})) +
                           Tagged("LayerMapAB", "E", Layers({5})) +
                           Tagged("LayerMapAB", "$$foundation$$", Layers({6})));
  }

  // AllWithTag returns the rows together with the tag they were found under; an empty tag means
  // that nothing was found.
  static std::string Resolved(std::string_view tag) { return LayerVisitor::Untyped().AllWithTag(tag).second; }
};

TEST_F(Queries, ATagResolvesToItselfOrThroughOneFallbackList) {
  const struct {
    Texts list_of_c;
    const char* resolved;
  } cases[] = {{{"D", "E", "$$foundation$$"}, "E"},
               {{"$$foundation$$", "E"}, "$$foundation$$"},
               {{"D"}, ""},
               {{}, "$$foundation$$"}};
  // D has no rows, but a list of its own that leads to B. C's lists with D in them show that this
  // second list is not followed: {D, E, foundation} gives E, and {D} alone gives nothing.
  ConfManager::SetABFallback("D", Names({"B"}));
  for (const auto& [list, resolved] : cases) {
    ConfManager::SetABFallback("C", Names(list));
    EXPECT_EQ(Resolved("C"), resolved) << testing::PrintToString(list);
  }
  // B has rows, so its fallback list is not consulted.
  ConfManager::SetABFallback("B", Names({"E"}));
  EXPECT_EQ(Resolved("B"), "B");
  EXPECT_THAT(Data::KeysLayerMap("$$foundation$$"), ElementsAre(3, 1, 2));
  EXPECT_THAT(*Data::SortedKeysLayerMap("$$foundation$$"), ElementsAre(1, 2, 3));
  // Sorted keys take the tag as it stands: C now falls back to the foundation in other queries,
  // but is missing here.
  EXPECT_THROW(Data::SortedKeysLayerMap("C"), Engine::MissingKeyError);
}

TEST_F(Queries, TheDefaultTagResolvesLikeAnyOtherAndFallbackListsStayLive) {
  ConfManager::SetABDefault("B");
  EXPECT_THAT(Data::KeysLayerMap(), ElementsAre(4));
  EXPECT_THAT(*Data::SortedKeysLayerMap(), ElementsAre(4));

  const auto common = Names({"X"});
  // The list under "*" serves tags without a list of their own, such as C.
  ConfManager::SetABFallback("*", common);
  ConfManager::SetABDefault("C");
  EXPECT_EQ(Data::GetCountLayerMap(), 0);
  // The store holds this very list, not a copy, so the added tag counts from the next query on.
  common->push_back("E");
  EXPECT_THAT(Data::KeysLayerMap(), ElementsAre(5));
}

TEST_F(Queries, WhatIsMissingIsReportedUnderTheResolvedTag) {
  Data::Loaders().at("TeamIconConf")(TwoIcons());
  const auto never = [](const auto&) { return false; };
  // C has no rows and no list, so it falls back to the foundation, and the report names that
  // instead of C.
  EXPECT_EQ(Data::GetLayer(7, "C"), nullptr);
  EXPECT_EQ(Data::GetOneLayerByFilter(never, "B"), nullptr);
  EXPECT_EQ(Data::GetTeamIconByIndex(-1), nullptr);
  EXPECT_EQ(Data::GetTeamIconByIndex(2), nullptr);
  EXPECT_EQ(Data::GetTeamIconByIndex(1)->key(), "b");
  // A filter that wants many rows and a missing Instance give an empty result or null without a
  // report, so five reports are expected below.
  EXPECT_THAT(Data::GetLayerByFilter(never), IsEmpty());
  EXPECT_EQ(MiscVisitor::Instance(), nullptr);
  // With the "*" list gone C resolves to nothing, so even key 1, which the foundation has, is
  // missing, and the reported tag is empty.
  ConfManager::SetABFallback("*", nullptr);
  EXPECT_EQ(Data::GetLayer(1, "C"), nullptr);

  EXPECT_THAT(reports_, ElementsAre("LayerConf|$$foundation$$|key: 7 not exist", "LayerConf|B|GetOneByFilter not exist",
                                    "TeamIconConf|$$foundation$$|Index: -1 not exist",
                                    "TeamIconConf|$$foundation$$|Index: 2 not exist", "LayerConf||key: 1 not exist"));
}

TEST_F(Queries, FiltersGoInFileOrderAndAreNeededOnlyWhenThereAreRows) {
  const auto odd = [](const rawdata::Layer& row) { return row.id() % 2 == 1; };
  EXPECT_THAT(Data::GetLayerByFilter(odd), ElementsAre(Data::GetLayer(3), Data::GetLayer(1)));
  EXPECT_EQ(Data::GetOneLayerByFilter(odd)->id(), 3);

  EXPECT_THROW(Data::GetLayerByFilter(nullptr), Engine::NullReferenceError);
  EXPECT_THROW(Data::GetOneLayerByFilter(nullptr), Engine::NullReferenceError);
  // No icons are loaded, so the null filter is not called and does no harm.
  EXPECT_THAT(Data::GetTeamIconByFilter(nullptr), IsEmpty());
  // Unlike a filter, a null callback is accepted even though there are rows.
  Data::RangeLayerMap(nullptr);
}

TEST_F(Queries, TextKeysMatchExactlyButSortAsAReaderWould) {
  std::string text;
  // Writes each key twice, as the map's key and as a column of the row, because MapKey reads it
  // from the row.
  for (const std::string key : {"b", "Z", "é", "B", "a"}) text += Tagged("LangMap", key, "key: '" + key + "'");
  Merge("LangConf", text);

  EXPECT_THAT(Data::KeysLangMap(), ElementsAre("b", "Z", "é", "B", "a"));
  // Byte order would give B, Z, a, b, é; the sorted keys put letters before case and accents.
  EXPECT_THAT(*Data::SortedKeysLangMap(), ElementsAre("a", "b", "B", "é", "Z"));
  EXPECT_EQ(LangVisitor::MapKey(*Data::GetLang("B")), "B");
  EXPECT_EQ(Data::GetLang("A"), nullptr);
  EXPECT_THAT(reports_, ElementsAre("LangConf|$$foundation$$|key: A not exist"));
}

TEST(Store, PrintsWhatIsMissingUntilGivenAHandler) {
  // This test makes its own world because the fixture would install a handler, and the default
  // output is what is wanted here.
  Engine::World world;
  ConfManager::SetOnDataNotFound(nullptr);
  testing::internal::CaptureStdout();
  Data::GetLayer(7);
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "[WARNING] visit data got null, FileName: LayerConf, Tag: $$foundation$$, Message: key: 7 not exist\n");
}

TEST(Store, ServesEveryTableOfTheCatalogueInTheShapeOfItsSchema) {
  Engine::World world;
  EXPECT_TRUE(std::ranges::is_sorted(kCatalogue, {}, &TableInfo::name));
  EXPECT_EQ(ConfManager::NameList().size(), 129u);
  EXPECT_EQ(Data::Loaders().TryGet("AreaWorldConf"), nullptr);
  EXPECT_EQ(Data::GetFileNameBigMapMergePathConfMap(), "BigMapMergePathConfConf");

  for (const TableInfo& table : kCatalogue) {
    const std::string name(table.name);
    const std::string& file_name = ConfManager::NameList()[IndexOf(table.id)];
    const bool by_text = table.shape == TableShape::StringMap;
    // Map rows get key 7, quoted where the table is keyed by text; a slice row has no key and is
    // found by position instead.
    const std::string row = table.IsMap() ? name + "Map { key: " + (by_text ? "'7'" : "7") + " }" : name + "Slice { }";
    Data::Loaders().at(file_name)(EncodeTable(file_name, row));
    // An empty tag passed to a map function stands for no tag, so the row just loaded has to be
    // there.
    const RowSetPtr rows = Data::GetMapFunctions().at(file_name)("");
    const AnyRow* found = !table.IsMap() ? &rows->At(0) : by_text ? rows->Find("7") : rows->Find(7);
    ASSERT_NE(found, nullptr) << name;
    EXPECT_EQ((*found)->GetTypeName(), "rawdata." + name);
  }
}

// This enumeration has no protobuf schema; its names come from the macro.
enum class Plain { First };
LUMO_ENUM_NAMES(Plain, First)

TEST(Store, NamesEnumerationMembersAsTheirSchemaDoes) {
  EXPECT_EQ(ConfManager::GetOriginalName(rawdata::super), "super");
  // A value without a name is given as its number.
  EXPECT_EQ(ConfManager::GetOriginalName(static_cast<rawdata::EHard>(99)), "99");
  EXPECT_EQ(ConfManager::GetOriginalName(Plain::First), "First");
}

}  // namespace
}  // namespace gen::conf::conf_loader
